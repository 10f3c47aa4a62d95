import { ref } from 'vue'
import { sameId } from '@common/loose'
import { OUTDATED, type ApiResult } from '@common/protocol'
import { hasExamineWait } from '@/api/approval'
import { onAppEvent } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { newestOnly } from '@/utils/async'
import type { RecordSource } from './useRecord'
import { SHOWN_ANEW } from './useSave'

type Task = Parameters<typeof hasExamineWait>[0]

/**
 * The step of an approval that waits for the viewer. They decide on what they have read: once that was
 * withdrawn and submitted anew, they are told so, and write another opinion.
 */
export function useStep(
  source: Pick<RecordSource<unknown>, 'reloadWhenFree'>,
  task: () => Task,
  dropOpinion: () => unknown,
) {
  /** null: there is none; undefined: that is not known yet. */
  const waitId = ref<number | null>()
  /** The latest that was shown, also when it has been withdrawn since. */
  let lastShown: number | undefined
  let decision: Promise<unknown> | undefined
  const ask = newestOnly(hasExamineWait)

  /** Called each time that the record was read. */
  async function readStep() {
    // What is asked beside a decision may be answered as before it, or as after.
    await decision
    const asked = decision
    const reply = await ask(task())
    if (!reply || decision !== asked) return
    const former = waitId.value ?? null
    const step = reply.code === 200 ? reply.data?.waitId || null : former
    waitId.value = step
    if (former && !sameId(step, former)) dropOpinion()
    if (!step) return
    if (lastShown && !sameId(step, lastShown)) toast(SHOWN_ANEW)
    lastShown = step
  }

  /**
   * Answers the reply to the viewer's decision, or to their withdrawal. The step after it may be theirs
   * again, and is no news to them.
   */
  function decide(call: Promise<ApiResult>) {
    const decided = call.then((reply) => {
      if (reply.code === 200) lastShown = waitId.value = undefined
      if (reply.code !== OUTDATED) return reply
      // The step is still there, so with the same opinion a second tap would decide unread.
      dropOpinion()
      return { ...reply, msg: SHOWN_ANEW }
    })
    decision = decided.catch(() => {})
    return decided
  }

  // The step belongs to what is read of the record, which may have been submitted anew since.
  onAppEvent('reconnected', () => waitId.value === undefined && source.reloadWhenFree())

  return { waitId, readStep, decide }
}
