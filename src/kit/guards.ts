import { watch } from 'vue'
import { isAsking } from './feedback'
import { isLeaving, navigateBack } from './navigation'
import { stack, topPage, type Page } from './stack'

/** Knows of something that the user would lose with a page, such as what they have typed there. */
interface Guard {
  wouldLose(): boolean
  /** Calls `go` once nothing would be lost, or the user agrees to that. */
  leave(go: () => unknown): unknown
}

const byPage = new WeakMap<Page, Guard[]>()
const guardsOf = (page?: Page) => (page && byPage.get(page)) ?? []
/** Tabs have nothing to lose. */
const openGuards = () => stack.value.filter((page) => !page?.isTab).flatMap(guardsOf)
const losing = () => openGuards().filter((guard) => guard.wouldLose())

/** Where the user reloads or closes the app, the browser asks in its own words. */
function askToUnload(event: BeforeUnloadEvent) {
  if (!isLeaving() && losing().length) event.preventDefault()
}

/**
 * Listens only while there is something to guard: some browsers load an app that listens anew when the
 * user comes back to it.
 */
watch(stack, () => openGuards().length || window.removeEventListener('beforeunload', askToUnload))

/**
 * Has `guard` decide before the page is closed, by the user's way back or by `leavePages`, and before the
 * browser closes the app.
 */
export function guardPage(page: Page, guard: Guard) {
  byPage.set(page, [...guardsOf(page), guard])
  if (!page.isTab) window.addEventListener('beforeunload', askToUnload)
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
  const last = losing().at(-1)
  // Who agrees to lose this gives up the rest too. Once it is saved, the rest is still to be asked about.
  return last ? last.leave(() => (last.wouldLose() ? go() : leavePages(go))) : go()
}
