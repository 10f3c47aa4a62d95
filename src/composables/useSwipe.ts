/** The least sideways travel, in pixels, that counts as a swipe. */
const SWIPE = 60

/** Listeners for `v-on`. `turn` gets 1 for a swipe towards the next pane, -1 for the one before. */
export function useSwipe(turn: (by: number) => unknown) {
  let start: Touch
  return {
    touchstart: ({ changedTouches }: TouchEvent) => void (start = changedTouches[0]),
    touchend({ changedTouches: [end] }: TouchEvent) {
      const across = start.clientX - end.clientX
      const down = Math.abs(start.clientY - end.clientY)
      if (Math.abs(across) > Math.max(SWIPE, 2 * down)) turn(Math.sign(across))
    },
  }
}
