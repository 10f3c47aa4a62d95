// A tap belongs to what it was meant for. The rest of a double tap must not press what the first
// tap has brought under the finger: another page, a sheet, or other rows.

const DOUBLE_TAP_MS = 400
/** In pixels. A finger does not come down twice on the same spot. */
const SLACK = 24

/** What takes a tap as a whole, with the icons and texts in it. */
const CONTROL = 'button, a, label, input, textarea, select, [tabindex], [contenteditable]'
const controlOf = (element: Element | null) => element?.closest(CONTROL) ?? element

/**
 * These take one tap of the two, though they stay under the finger. After a deletion the button may
 * belong to the next row, and what the first tap unfolds would be folded again.
 */
const ONCE = '[data-once], [aria-expanded]'

let last: { control: Element | null; x: number; y: number; time: number } | undefined

function isRestOfDoubleTap(
  { target, timeStamp }: UIEvent,
  { clientX, clientY }: MouseEvent | Touch,
) {
  if (!last || timeStamp - last.time >= DOUBLE_TAP_MS) return false
  const { control, x, y } = last
  if (Math.hypot(clientX - x, clientY - y) >= SLACK) return false
  const tapped = controlOf(target as Element)
  if (tapped === control) return !!tapped?.matches(ONCE)
  // While the first control is still in its place, the finger has moved on to its neighbour.
  return controlOf(document.elementFromPoint(x, y)) !== control
}

/** The picture viewer goes by touches alone, and would close again. */
function onTouchEnd(event: TouchEvent) {
  if (isRestOfDoubleTap(event, event.changedTouches[0])) event.stopImmediatePropagation()
}

/** Without this, the tap would still put the focus into a field, and raise the phone's keyboard. */
function onMouseDown(event: MouseEvent) {
  if (isRestOfDoubleTap(event, event)) event.preventDefault()
}

function onClick(event: MouseEvent) {
  const { target, clientX: x, clientY: y, timeStamp: time, detail } = event
  // Keyboards and `click()` tap what they mean.
  if (!detail) return
  if (last && isRestOfDoubleTap(event, event)) {
    last.time = time
    event.preventDefault()
    event.stopImmediatePropagation()
  } else last = { control: controlOf(target as Element), x, y, time }
}

export function dropStrayTaps() {
  window.addEventListener('touchend', onTouchEnd, { capture: true, passive: true })
  window.addEventListener('mousedown', onMouseDown, true)
  window.addEventListener('click', onClick, true)
}
