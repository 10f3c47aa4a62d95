import { onScopeDispose } from 'vue'

const HOLD_MS = 500
/** A resting finger trembles by a few pixels. */
const SLACK = 10

/** Tells a tap from a long press. Answers the listeners for one row: `v-on="press(row)"`. */
export function useLongPress<Row>(on: { tap(row: Row): unknown; hold(row: Row): unknown }) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let held = false
  let byKeyboard = false

  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)

  return (row: Row) => ({
    pointerdown({ clientX, clientY }: PointerEvent) {
      stop()
      start = { x: clientX, y: clientY }
      held = byKeyboard = false
      timer = setTimeout(() => {
        held = true
        on.hold(row)
      }, HOLD_MS)
    },
    pointermove({ clientX, clientY }: PointerEvent) {
      if (Math.hypot(clientX - start.x, clientY - start.y) > SLACK) stop()
    },
    pointerup: stop,
    pointercancel: stop,
    keydown() {
      held = false
      byKeyboard = true
    },
    // The menu key, or Shift+F10, is the keyboard's long press.
    contextmenu(event: Event) {
      event.preventDefault()
      if (byKeyboard) on.hold(row)
    },
    // Lifting the finger must not tap what the press has just opened.
    touchend: (event: Event) => held && event.cancelable && event.preventDefault(),
    click: () => held || on.tap(row),
  })
}
