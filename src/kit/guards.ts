import { isAsking } from './feedback'
import { navigateBack } from './navigation'
import { stack, topPage, type Page } from './stack'

/** Knows of something that the user would lose with a page, such as what they have typed there. */
interface Guard {
  wouldLose(): boolean
  /** Calls `go` once nothing would be lost, or the user agrees to that. */
  leave(go: () => unknown): unknown
}

const byPage = new WeakMap<Page, Guard[]>()
const guardsOf = (page?: Page) => (page && byPage.get(page)) ?? []

/** Has `guard` decide before the page is closed, by the user's way back or by `leavePages`. */
export function guardPage(page: Page, guard: Guard) {
  byPage.set(page, [...guardsOf(page), guard])
  page.backHandlers.add(() => {
    const loses = guard.wouldLose()
    if (loses) guard.leave(() => topPage.value === page && navigateBack())
    return loses
  })
}

/**
 * For a tap outside of the app, which knows nothing of what is open in it: `go` closes all pages but the
 * tabs, once the guards agree. While a question is on screen, nothing happens.
 */
export function leavePages(go: () => unknown): unknown {
  if (isAsking()) return
  const closing = stack.value.filter((page) => !page?.isTab)
  const last = closing
    .flatMap(guardsOf)
    .filter((guard) => guard.wouldLose())
    .at(-1)
  // Who agrees to lose this gives up the rest too. Once it is saved, the rest is still to be asked about.
  return last ? last.leave(() => (last.wouldLose() ? go() : leavePages(go))) : go()
}
