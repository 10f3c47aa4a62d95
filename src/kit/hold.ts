// While a page is being saved, or its record is read again, it shows what is about to change. What one
// taps or types then would go to something else, or be lost. So the page refuses it, and says so.
import { toast } from './feedback'
import type { Hold, PageContext } from './page'

export const PLEASE_WAIT = '正在处理，请稍候'

/** A held page can still be left. */
const WAYS_OUT = '[data-way-out]'

/** A long press, and the focus that a tap gives. */
const BEFORE_TAP = ['pointerdown', 'mousedown', 'contextmenu']
const KEYS = ['keydown', 'keypress']
const ENTRIES = ['click', 'beforeinput', 'paste', 'cut', 'drop']

/** Answers a function that gives a field back its text, and the caret its place. */
function remember(field: EventTarget | null) {
  if (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement) {
    const { value, selectionEnd: caret } = field
    return () => {
      field.value = value
      // A date field has none.
      if (caret !== null) field.setSelectionRange(caret, caret)
    }
  }
  // In the rich-text editor, the caret stands in a text or in an empty line.
  const selection = getSelection()!
  const { focusNode: place, focusOffset: caret } = selection
  const [text, nodes] = [place!.nodeValue, [...place!.childNodes]]
  return () => {
    if (text === null) (place as Element).replaceChildren(...nodes)
    else place!.nodeValue = text
    selection.collapse(place, caret)
  }
}

/**
 * Has the page and its sheets take nothing by finger, key or input method, until the function that
 * this answers is called. The page still scrolls, and the focus stays where it is. Several holds of
 * one page go on until the last has ended. Questions and notices stand outside of the page.
 */
export function holdPage({ holds, regions: { root } }: PageContext, hold: Hold = {}) {
  const held = new AbortController()
  holds.add(hold)

  /** Captured, since a listener that bubbles would also get the tap by which the page is held. */
  function refuse(events: string[], how: (event: Event) => unknown) {
    const listener = (event: Event) => {
      if ((event.target as Element).closest(WAYS_OUT)) return
      event.stopImmediatePropagation()
      how(event)
    }
    const options = { capture: true, signal: held.signal }
    for (const event of events) root.addEventListener(event, listener, options)
  }

  refuse(BEFORE_TAP, (event) => event.preventDefault())
  // The other keys scroll, or lead to one of the entries.
  refuse(KEYS, (event) => (event as KeyboardEvent).key === 'Tab' && event.preventDefault())

  let endNotice: (() => void) | undefined
  let putBack: (() => void) | undefined
  refuse(ENTRIES, (event) => {
    event.preventDefault()
    endNotice = toast(PLEASE_WAIT)
    // The listener of the first hold keeps the event from the others.
    holds.forEach(({ onRefused }) => onRefused?.())
    // The text of an input method can't be refused, but taken out again.
    if (event.type === 'beforeinput' && !event.cancelable) putBack = remember(event.target)
  })
  refuse(['input'], () => {
    putBack?.()
    putBack = undefined
  })

  return () => {
    holds.delete(hold)
    held.abort()
    endNotice?.()
  }
}
