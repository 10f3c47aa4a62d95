// Working the app by keyboard. It goes by roles alone, so pages and machines need no key handlers.
import { dismissQuestion } from './feedback'
import { closeFrontSheet } from './navigation'

const POPUP = '[role=dialog], [role=menu]'
const LAYER = `${POPUP}, .page`
/** What slides away is closed already. */
const NOT_IN_FRONT = '.covered, [class*="-leave-"]'
const NATIVE =
  'button, input, textarea, select, iframe, a[href], video[controls], [contenteditable]'
const GROUP = '[role=tablist], [role=menu], [role=radiogroup]'
const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }

const all = (within: ParentNode, selector: string) => [
  ...within.querySelectorAll<HTMLElement>(selector),
]
const isShown = (element: Element) => element.getClientRects().length > 0

const stopsIn = (within: Element) =>
  all(within, `:is(${NATIVE}, [tabindex]):not(:disabled, [tabindex="-1"])`).filter(isShown)

/** The topmost open sheet, dialog or menu. */
const frontPopup = () =>
  all(document, POPUP)
    .filter((popup) => !popup.closest(NOT_IN_FRONT) && isShown(popup))
    .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex))
    .at(-1)

/** Where the focus last was in each page and popup. */
const lastFocus = new WeakMap<Element, HTMLElement>()

function rememberFocus({ target }: Event) {
  const layer = (target as Element).closest?.(LAYER)
  if (layer) lastFocus.set(layer, target as HTMLElement)
}

/** Moves the focus into what is in front: back to where it was there, or else to its start. */
function settleFocus() {
  const front = frontPopup() ?? document.querySelector<HTMLElement>('.page:not(.covered)')
  if (!front || front.contains(document.activeElement)) return
  const former = lastFocus.get(front)
  const start = front.querySelector<HTMLElement>(':scope > :is(main, [role=menuitem])') ?? front
  const target = former && isShown(former) && !former.matches(':disabled') ? former : start
  target.focus({ preventScroll: true })
}

let settling = 0

/** Not at once: between leaving one element and reaching the next, the focus is nowhere. */
function settleSoon() {
  cancelAnimationFrame(settling)
  settling = requestAnimationFrame(settleFocus)
}

// Watches only while the keyboard is in use: under a finger it would cost time, and a focus
// that returns to a field would raise the phone's keyboard.
const changes = new MutationObserver(settleSoon)
const WATCHED = { subtree: true, childList: true, attributeFilter: ['class', 'style'] }

/** Tab goes round within an open popup. */
function holdTab(event: KeyboardEvent, target: HTMLElement) {
  const popup = frontPopup()
  if (!popup) return
  const stops = stopsIn(popup)
  const [next, last] = event.shiftKey ? [stops.at(-1), stops[0]] : [stops[0], stops.at(-1)]
  if (target !== last && target !== popup && popup.contains(target)) return
  event.preventDefault()
  next?.focus()
}

function stepInGroup(event: KeyboardEvent, target: HTMLElement) {
  const group = target.closest(GROUP)
  if (!group) return
  event.preventDefault()
  const stops = stopsIn(group)
  stops.at((stops.indexOf(target) + STEPS[event.key]) % stops.length)?.focus()
}

/** Enter and Space tap what has the focus, as they do a button: a card, a cell, a tick. */
function press(event: KeyboardEvent, target: HTMLElement) {
  if (!target.matches('[tabindex="0"]') || target.matches(`main, ${NATIVE}, ${POPUP}`)) return
  event.preventDefault()
  if (!event.repeat) target.click()
}

/** What is open closes as it does on going back. The page always stays. */
function closeFront() {
  if (!dismissQuestion() && frontPopup()) closeFrontSheet()
}

function onKey(event: KeyboardEvent) {
  const { key, isComposing } = event
  const target = event.target as HTMLElement
  // While a word is being composed, the keys belong to the input method.
  if (isComposing) return
  if (key === 'Tab' || key === 'Escape') changes.observe(document.body, WATCHED)

  if (key === 'Tab') holdTab(event, target)
  else if (key === 'Escape') closeFront()
  else if (key === 'Enter' || key === ' ') press(event, target)
  else if (key in STEPS) stepInGroup(event, target)
}

export function listenToKeyboard() {
  // Captured, as Vant's dialog keeps its keys to itself.
  document.addEventListener('keydown', onKey, true)
  document.addEventListener('focusin', rememberFocus)
  document.addEventListener('pointerdown', () => changes.disconnect(), true)
  // Safari shows `:active` only where something listens for touches.
  document.addEventListener('touchstart', () => {}, { passive: true })
}
