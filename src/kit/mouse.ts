const TOUCHES = {
  pointerdown: 'touchstart',
  pointermove: 'touchmove',
  pointerup: 'touchend',
  pointercancel: 'touchcancel',
}
const ENDS = ['pointerup', 'pointercancel']

/** For what goes by touches alone: passes the mouse's left button on as a finger, until `signal`. */
export function mouseAsFinger(signal: AbortSignal) {
  function passOn(event: PointerEvent) {
    const { type, pointerType, pointerId, button, clientX, clientY } = event
    if (pointerType !== 'mouse') return
    const pressed = event.target as Element
    // Like a finger, it keeps what it was pressed on until it is lifted, wherever that is.
    if (type === 'pointerdown' && button === 0) pressed.setPointerCapture(pointerId)
    if (!pressed.hasPointerCapture?.(pointerId)) return

    // Browsers know no `TouchEvent` where there is no touch screen.
    const touch = new Event(TOUCHES[type as keyof typeof TOUCHES], {
      bubbles: true,
      cancelable: true,
    })
    const changedTouches = [{ clientX, clientY }]
    const touches = ENDS.includes(type) ? [] : changedTouches
    pressed.dispatchEvent(Object.assign(touch, { touches, changedTouches }))
  }

  for (const type of Object.keys(TOUCHES) as (keyof typeof TOUCHES)[]) {
    window.addEventListener(type, passOn, { signal })
  }
  // Firefox would drag the picture itself.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
}
