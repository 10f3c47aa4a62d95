import { onScopeDispose } from 'vue'
import type { Check } from '@common/check'
import { ALREADY_DONE, OPEN_ANEW, OUTDATED, UNANSWERED } from '@common/protocol'
import { hasReadRecords, noteSuccess } from '@/api/saves'
import { endTries, sendForm, type Tries } from '@/kit/cloud'
import { clearNotices, confirm, noteSaid, toast, toastSuccess } from '@/kit/feedback'
import { showFailure } from '@/kit/fields'
import { atRest, navigateBack, reopenPage } from '@/kit/navigation'
import { usePageIfAny } from '@/kit/page'
import { actAs, stack, topPage } from '@/kit/stack'
import { until } from '@/utils/async'
import { useBusy } from './useBusy'
import { usePageUploads } from './usePageUploads'
import { useGuardedPage } from './useUnsaved'

// The way of a save, from the tap on its button to the page that follows:
//
// 1. The page is held until the way has ended (`kit/hold.ts`). So what stood there at the tap is what is
//    checked, asked about and sent. The user can leave, and is asked about nothing that is being saved
//    (`useUnsaved`).
// 2. Uploads have ended, the checks pass, and the questions are agreed to.
// 3. The call leaves, and tells the service two things: which saves of others the page has seen
//    (`api/saves.ts`), and which earlier tries of this form got no reply (`kit/cloud.ts`). By these the
//    service refuses to undo a colleague's save, and stores nothing twice.
// 4. After a refusal or a lost reply the input stays, and the page reads again what it shows.
// 5. After a success nothing is left to lose, the user is told, and the page goes on (`after`). Pages that
//    show what was saved take no taps while they read it again (`useReading`).

type Question = Parameters<typeof confirm>[0]

interface Options<Args extends unknown[], Reply> {
  /** Run in order. The text of the first that fails is shown, and nothing is sent. */
  checks?(...args: Args): Check[]
  /** How failed checks and refusals are shown; a toast where absent. */
  say?(text: string): void
  /** How refusals are shown, where not as failed checks are. */
  sayRefusal?(text: string): void
  /** Asked after the checks; a function may find that there is nothing to ask. */
  question?: Question | ((...args: Args) => Question | undefined | Promise<Question | undefined>)
  /**
   * A call that makes a new record leaves before any `await`: only then does one form make one record
   * (`sendForm`).
   */
  send(...args: Args): Promise<Reply>
  /** The toast after a success. */
  success?: string
  /** How that is shown; with the success mark where absent. */
  saySuccess?(text: string, reply: Reply): void
  /**
   * What follows a success, and only a success; nothing follows once the page is closed. What it opens
   * or closes after an `await` of its own goes through `useFollowUp`.
   */
  after?(reply: Reply, ...args: Args): unknown
  /** Opens what an earlier try has stored, where the page on which `after` ends does not show it. */
  showStored?(): unknown
  /** The text for a refusal that brings none. */
  failure?: string
  /** Said of every refusal, above the service's reason. */
  refused?: string
  /** What is entered on the page is no part of it: it stays unsaved, and the user goes on entering. */
  aside?: boolean
  /** It stores nothing, but fetches what `after` opens with. */
  prepares?: boolean
  /** Once `after` has run, the page shows what was saved, and need not be read again for that. */
  showsSaved?: boolean
}

const IS_OPENED_ANEW = '现在显示的是最新内容，请核对后再操作'
export const SHOWN_ANEW = `内容已被修改，${IS_OPENED_ANEW}`

/** A page that has read nothing itself acts on what the one below shows, which is read again there. */
const showLatest = () => (hasReadRecords() ? reopenPage() : navigateBack())

/** What was typed would undo what a colleague has saved meanwhile. It stays until the user agrees. */
async function offerToReopen(reason = '') {
  const agreed = await confirm({
    title: reason,
    text: '重新打开会显示最新内容，您在本页填写的内容不会保留。',
    confirmText: '重新打开',
    cancelText: '留在本页',
  })
  if (agreed) await showLatest()
}

const MAYBE_DONE = {
  title: '可能重复提交',
  text: '上次操作没有得到应答，可能已经完成。请先查看，确认没有完成再提交。',
  confirmText: '仍要提交',
}

/** A button that sends something. Whatever goes wrong, the user is told and the input stays. */
export function useSave<Reply extends { code: number; msg?: string }, Args extends unknown[] = []>(
  options: Options<Args, Reply>,
) {
  const {
    checks,
    say = toast,
    question,
    send,
    success,
    after,
    aside,
    prepares,
    showsSaved,
  } = options
  const { sayRefusal = say, saySuccess = toastSuccess, refused, failure = '操作失败' } = options
  const uploads = usePageUploads()
  const unsaved = useGuardedPage()
  const context = usePageIfAny()

  // Going back or on from a page that is closed would close the one that the user is on by now.
  let left = false
  onScopeDispose(() => (left = true), true)

  /** The user has opened another page over this one meanwhile. */
  const isCovered = () => !!context && stack.value.slice(0, -1).includes(context.page)

  let maybeDone = false
  const tries: Tries = new Set()

  async function run(...args: Args) {
    if (uploads.size) return say('文件上传中，请稍候')
    const fault = showFailure(checks?.(...args) ?? [])
    if (fault) return say(fault)
    const asked = typeof question === 'function' ? await question(...args) : question
    if (asked && (left || !(await confirm(asked)))) return
    if (maybeDone) {
      if (!(await confirm(MAYBE_DONE))) return
      endTries(tries)
    }

    clearNotices()
    const answer = await sendForm(tries, () => send(...args)).catch((reason) => {
      noteRefusal(true)
      throw reason
    })
    const isStored = answer.code === ALREADY_DONE
    const reply = isStored ? (answer as unknown as { first: Reply }).first : answer
    maybeDone = reply.code === UNANSWERED
    if (reply.code !== 200) return refuse(reply)

    endTries(tries)
    tries.clear()
    if (!aside) unsaved.clear()
    // Whoever has left the page may be on one that was read before this.
    const isShown = showsSaved && context?.page === topPage.value
    if (!prepares) noteSuccess(reply, isShown ? undefined : context?.page)
    // The page goes on as after a success, since that leads to what is stored.
    if (isStored) await confirm({ text: answer.msg, confirmText: '查看', cancelText: false })
    else if (success) saySuccess(success, reply)
    // What follows would close the page that the user is on by now.
    if (isCovered()) {
      await until(() => !isCovered())
      await atRest()
    }
    if (!left) await actAs(context?.page, () => after?.(reply, ...args))
    if (isStored && !left) await actAs(context?.page, () => options.showStored?.())
  }

  /** What got no reply may have been carried out all the same. */
  const noteRefusal = (outdated: boolean) => context?.events.emit('refused', { outdated })

  function refuse({ code, msg }: Reply) {
    const outdated = code === OUTDATED
    noteRefusal(outdated || maybeDone)
    if (outdated && !left && !isCovered()) return showOutdated(msg)
    // The page may have other words for it.
    if (msg) noteSaid(msg)
    return sayRefusal([refused, msg].filter(Boolean).join('\n') || failure)
  }

  /** Where nothing was entered, the latest content is shown without a question. */
  async function showOutdated(reason?: string) {
    const isUntouched = context && !context.page.sheets.size && !unsaved.wouldLose()
    if (!isUntouched) return offerToReopen(reason)
    if (!context.page.followsStored) await showLatest()
    sayRefusal(reason?.endsWith(OPEN_ANEW) ? reason.replace(OPEN_ANEW, IS_OPENED_ANEW) : SHOWN_ANEW)
  }

  const { run: save, busy: saving } = useBusy(run, { holds: !aside })
  return { save, saving }
}
