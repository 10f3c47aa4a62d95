import { isIOS } from './platform'

/** The browser's list of the app's own history entries; older browsers have none. */
interface OwnEntries {
  currentEntry: { index: number } | null
  entries(): { key: string }[]
  traverseTo(key: string): unknown
}

const PATIENCE = 1000

/**
 * Goes back by `steps` pages of the app. Links followed inside a framed web page are in the
 * browser's history too; where it cannot pass over them, the step may be spent inside the frame,
 * and `onMissed` says that the app has not moved. After an iPhone has loaded a private tab anew, its
 * own list lacks entries, so it is asked there only while a frame is open.
 */
export function stepBack(steps: number, onMissed: () => void) {
  const isAsked = !isIOS || document.querySelector('iframe')
  const own = isAsked ? (window as { navigation?: OwnEntries }).navigation : undefined
  const target = own?.currentEntry && own.entries()[own.currentEntry.index - steps]
  if (target) return void own.traverseTo(target.key)

  const missed = setTimeout(onMissed, PATIENCE)
  window.addEventListener('popstate', () => clearTimeout(missed), { once: true })
  history.go(-steps)
}
