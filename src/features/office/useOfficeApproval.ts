/*
 * Keeps the approval state of one office form in step with its record. Each change of
 * `source.record` reads the viewer's step and the rounds again, so decisions and news from others
 * merely reload the record and the rest follows. The three actions share one path through
 * `conclude`, which reports the outcome before it reloads.
 */
import { reactive, ref, shallowRef, watch } from 'vue'
import { OFFICE_FORM as taskFrom } from '@common/approval'
import { MESSAGE } from '@common/conversation'
import { sameId } from '@common/loose'
import type { OfficeForm, OfficeRound } from '@common/office'
import type { ApiResult, Id } from '@common/protocol'
import { approvalRevoke, examineAdopt, examineReject } from '@/api/approval'
import { getWorkTimeline } from '@/api/office'
import { noteSuccess } from '@/api/saves'
import { useBusy } from '@/composables/useBusy'
import type { RecordSource } from '@/composables/useRecord'
import { useStep } from '@/composables/useStep'
import { onAppEvent } from '@/kit/events'
import { reportFailure, toast, toastSuccess } from '@/kit/feedback'
import { usePage } from '@/kit/page'
import { newestOnly } from '@/utils/async'

/** The approval of the office form on a detail page: its latest round, and the viewer's steps. */
export function useOfficeApproval(source: RecordSource<OfficeForm>, type: number, id: Id) {
  const { page } = usePage()
  const round = shallowRef<OfficeRound>()
  const opinion = ref('')

  const task = () => ({ bissinessId: id, examineType: type, taskFrom })
  const { waitId, readStep, decide } = useStep(source, task, () => (opinion.value = ''))

  const askForRounds = newestOnly(getWorkTimeline)

  async function readRound() {
    const reply = await askForRounds({ id, type })
    // An empty list clears the round, while a missing reply or another code leaves the one shown
    // before.
    if (reply?.code === 200) round.value = reply.data?.at(-1)
  }

  // Not immediate: the first reading waits until the record changes. Step and round are read side
  // by side, and a failure of either is reported here.
  watch(
    () => source.record,
    () => Promise.all([readStep(), readRound()]).catch(reportFailure),
  )

  // News reaches every open page, so it counts only if message, kind of form and id all match this
  // one.
  onAppEvent('approvalNews', ({ msgType, bissinessType, bissinessId }) => {
    const isOurs = msgType === MESSAGE.officeApproval && bissinessType === type
    if (isOurs && sameId(bissinessId, id)) source.reloadWhenFree()
  })

  /** Reads the form again whatever the reply: a refusal means that somebody else was quicker. */
  async function conclude(call: Promise<ApiResult>) {
    const reply = await call
    if (reply.code === 200) {
      noteSuccess(reply, page)
      toastSuccess('操作成功')
      opinion.value = ''
      // Cleared before the reload, so that a step already taken isn't held as waiting while the
      // form is read.
      waitId.value = undefined
    } else toast(reply.msg || '操作失败')
    await source.reload()
  }
  const { run: take } = useBusy(conclude, { holds: true })

  // A function, so that id and opinion are read at the tap. Adopting and rejecting need a
  // `waitId`; revoking goes by the form's own id and type.
  const decision = () => ({ waitId: waitId.value!, text: opinion.value, taskFrom })

  const adopt = () => take(decide(examineAdopt(decision())))
  const reject = () => take(decide(examineReject(decision())))
  const revoke = () => take(decide(approvalRevoke({ bissId: id, bissType: type, taskFrom })))

  // `reactive` unwraps the refs: a page reads `waitId` and writes `opinion` without `.value`.
  return reactive({ waitId, round, opinion, adopt, reject, revoke })
}
