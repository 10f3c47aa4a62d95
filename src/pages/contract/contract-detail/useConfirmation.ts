import { computed, ref, watch } from 'vue'
import { CONTRACT, SIGNING, signingIs, type Contract } from '@common/contract'
import { OUTDATED } from '@common/protocol'
import { pushContractBack, pushContractConfirm, signConrtactByType } from '@/api/contract'
import type { RecordSource } from '@/composables/useRecord'
import { SHOWN_ANEW, useSave } from '@/composables/useSave'
import { noteSaid, toast } from '@/kit/feedback'
import type { BarMenu } from '@/utils/actions'
import { isPushedToUs } from '@/utils/pushed'

/** The e-sign service does not answer 200. */
const SIGNING_SUCCESS = 0

/**
 * Answering a contract that another firm has pushed to ours. Of a contract that our firm has pushed,
 * it notes the answer of a supplier who is not on the service, and calls any back.
 */
export function useConfirmation(source: RecordSource<Contract>) {
  /** Where the electronic contract can be signed; good until the contract is read again. */
  const signUrl = ref<string>()
  watch(
    () => source.record,
    () => (signUrl.value = undefined),
  )

  const { save: accept } = useSave({
    question: { title: '是否确认该合同 ？' },
    send: () => pushContractConfirm(source.record!.id),
    success: '确认成功',
    after: source.reload,
  })

  const { save: sendBack } = useSave({
    question: { title: '是否确认退回该合同 ？' },
    send: () => pushContractBack(source.record!.id),
    success: '退回成功',
    after: source.reload,
  })

  async function startSigning() {
    const { letsignCode } = source.record!
    if (!letsignCode) return
    const { code, msg, data } = await signConrtactByType(letsignCode)
    if (code === SIGNING_SUCCESS) signUrl.value = data?.signUrl
    else if (code === OUTDATED) {
      await source.reload()
      toast(SHOWN_ANEW)
    } else {
      // The reason is in the description, and the text may say no more than that it failed.
      if (msg && data?.description) noteSaid(msg)
      toast(`合同内容中${data?.description ?? ''}`)
    }
  }

  const menu = computed((): BarMenu | undefined => {
    if (source.record?.status !== CONTRACT.pushed) return undefined
    const isOurs = !isPushedToUs(source.record)
    const unsigned = !isOurs && signingIs(source.record, SIGNING.awaitsReceiver)
    return {
      label: '待确认合同',
      entries: [
        {
          label: '确认',
          when: !isOurs || !source.record.otherFirmId,
          run: unsigned ? startSigning : accept,
        },
        { label: '退回', look: 'danger', run: sendBack },
      ],
    }
  })

  return { menu, signUrl }
}
