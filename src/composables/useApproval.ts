import { computed, reactive, ref, watch } from 'vue'
import {
  BUSINESS_RECORD as taskFrom,
  UNDER_MODIFICATION_APPROVAL,
  type Decision,
} from '@common/approval'
import { firstFailure, type Check } from '@common/check'
import { MESSAGE } from '@common/conversation'
import { joined, sameId } from '@common/loose'
import type { ApiResult, Id } from '@common/protocol'
import { approvalRevoke, examineAdopt, examineReject, handleSubmitCancle } from '@/api/approval'
import { onAppEvent } from '@/kit/events'
import { messageBar, toast, toastSuccess } from '@/kit/feedback'
import { navigateTo } from '@/kit/navigation'
import { useUserStore } from '@/store/modules/user'
import { offered, type Action } from '@/utils/actions'
import { SUBMISSION_PAGE } from '@/utils/approvalRoutes'
import type { RecordSource } from './useRecord'
import { SHOWN_ANEW, useSave } from './useSave'
import { useStep } from './useStep'

interface Approvable {
  id: Id
  status?: number
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  sysUserId?: Id | null
  /** Who asked to modify it, and stands in for the handler until it is approved again. */
  modifyUserId?: Id | null
}

interface Options<Data> {
  type: number
  /** Where the record is approved under another id than its own. */
  id?: Id
  /** The states at which each request can be made; a request without any is never offered. */
  submitAt?: number[]
  withdrawAt?: number[]
  /** Further ones, at which only a request to modify the record can be withdrawn. */
  withdrawModificationAt?: number[]
  modifyAt?: number[]
  /** What leads to such a state, or to a change, where the record's approval does not. */
  wayToModify?(record: Data): string | undefined
  /** The states at which a pending step can be decided; all where absent. */
  decideAt?: number[]
  /** Who is offered to submit and withdraw; the handler where absent. */
  by?: 'handler' | 'anyone'
  /** What must hold before the submission page opens. */
  submitChecks?(record: Data): Check[]
  rejectLabel?: string
  /** false: an adoption does not say whether it is of a modification. */
  recall?: boolean
}

/** What the opinion dialog asks, and where the answer goes. */
export interface OpinionQuestion {
  title: string
  hint: string
  send(text: string): Promise<void>
}

export const NOT_IN_THIS_STATE = '此订单当前状态不符合此操作⊙_⊙'
export const WITHDRAW_QUESTION = { title: '订单正在审核中, 是否需要撤回?' }

/**
 * The approval of the record on a detail page. `ApprovalBar` offers its actions, and
 * `<Examine v-bind="approval.timeline" />` shows its history.
 */
export function useApproval<Data extends Approvable>(
  source: RecordSource<Data>,
  options: Options<Data>,
) {
  const { type, submitAt, withdrawAt, modifyAt, decideAt, rejectLabel = '驳回' } = options
  const user = useUserStore()
  const question = ref<OpinionQuestion>()
  const refresh = ref(false)

  const id = computed(() => options.id ?? source.record?.id ?? '')
  const isHandler = computed(() => {
    const { sysUserId, modifyUserId } = source.record ?? {}
    return [sysUserId, modifyUserId].some((id) => sameId(user.userid, id))
  })
  const isModification = computed(
    () => source.record?.examineStatus === UNDER_MODIFICATION_APPROVAL,
  )
  const isAt = (states: number[] = []) => states.some((state) => state === source.record?.status)
  const task = () => ({ examineType: type, bissinessId: id.value, taskFrom })

  const dismiss = () => (question.value = undefined)
  const { waitId, readStep, decide } = useStep(source, task, dismiss)
  watch(() => source.record, readStep)

  /** After a step was taken: the record, and with it the pending step, and the timeline. */
  function readAgain(read: () => unknown = source.reload) {
    refresh.value = !refresh.value
    return read()
  }

  onAppEvent('approvalNews', ({ msgType, bissinessType, bissinessId }) => {
    const isOurs = msgType === MESSAGE.approval && bissinessType === type
    if (isOurs && sameId(bissinessId, id.value)) readAgain(source.reloadWhenFree)
  })

  function reload() {
    dismiss()
    return readAgain()
  }

  function askOpinion(title: string, hint: string, call: (made: Decision) => Promise<ApiResult>) {
    const step = { waitId: waitId.value!, taskFrom }
    async function send(text: string) {
      const { code, msg } = await decide(call({ ...step, text }))
      if (code === 200) {
        toastSuccess('操作成功')
        dismiss()
      } else toast(msg || '操作失败')
      // After a refusal the opinion stays for another try, unless the step is gone by now.
      await readAgain()
    }
    question.value = { title, hint, send }
  }

  function adopt() {
    const recall = options.recall === false ? undefined : Number(isModification.value)
    askOpinion('审核通过', '请输入审批意见', (decision) => examineAdopt({ ...decision, recall }))
  }

  const reject = () => askOpinion('审核驳回', '请输入驳回意见', examineReject)

  function submit() {
    const fault = firstFailure(options.submitChecks?.(source.record!) ?? [])
    return fault ? toast(fault) : navigateTo(SUBMISSION_PAGE, { type, id: id.value })
  }

  const { save: withdraw } = useSave({
    question: WITHDRAW_QUESTION,
    send: () => decide(approvalRevoke({ bissType: type, bissId: id.value, taskFrom })),
    success: '操作成功',
    after: reload,
  })

  const { save: sendReason } = useSave({
    send: (examineText: string) => handleSubmitCancle({ ...task(), examineText }),
    success: '操作成功',
    after: reload,
  })

  function requestModification() {
    if (!isAt(modifyAt)) return refuse(NOT_IN_THIS_STATE)
    async function send(text: string) {
      await sendReason(text)
      // After a refusal the reason stays for another try, unless the state is another by now.
      if (question.value) await readAgain()
      if (!isAt(modifyAt)) dismiss()
    }
    question.value = { title: '修改原因', hint: '请输入修改审批原因', send }
  }

  const mayAct = computed(() => options.by === 'anyone' || isHandler.value)
  const mayWithdraw = computed(
    () =>
      mayAct.value &&
      (isAt(withdrawAt) || (isModification.value && isAt(options.withdrawModificationAt))),
  )

  function wayOn() {
    if (isAt(submitAt)) return '请直接“修改”'
    if (isAt(modifyAt)) return '请先“提交修改审核”'
    // Withdrawn, a request to modify the record would have to be made again.
    if (isModification.value) return '请等待修改审批通过'
    return mayWithdraw.value ? '请先“撤回审批”' : options.wayToModify?.(source.record!)
  }

  /**
   * Says that the record's state forbids something, and what the user can do about it. The page may
   * show an old state, so it is read again.
   */
  async function refuse(text: string) {
    const status = source.record?.status
    messageBar.warning(joined([text, wayOn()], '，'))
    await readAgain()
    if (source.record?.status !== status) messageBar.warning(SHOWN_ANEW)
  }

  const decisions = computed((): Action[] => {
    if (!waitId.value || (decideAt && !isAt(decideAt))) return []
    const [no, yes] = isModification.value
      ? ['修改审批驳回', '修改审批通过']
      : [rejectLabel, '审核通过']
    return [
      { label: no, look: 'danger', run: reject },
      { label: yes, run: adopt },
    ]
  })

  /** With `onlyPossible`, a modification is offered like the others: when it can be asked for. */
  function requests(onlyPossible?: boolean) {
    const mayModify = onlyPossible ? mayAct.value && isAt(modifyAt) : modifyAt
    return offered([
      { label: '提交审核', when: mayAct.value && isAt(submitAt), run: submit },
      { label: '撤回审批', when: mayWithdraw.value, look: 'plain', run: withdraw },
      { label: '提交修改审核', when: mayModify, look: 'plain', run: requestModification },
    ])
  }

  const timeline = computed(() => ({ id: id.value, type, refresh: refresh.value }))

  return reactive({ waitId, isHandler, question, dismiss, decisions, requests, refuse, timeline })
}

export type Approval = ReturnType<typeof useApproval>
