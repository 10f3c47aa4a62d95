import { readonly, ref } from 'vue'

const visible = ref(!document.hidden)
let shownAt = 0
document.addEventListener('visibilitychange', () => {
  visible.value = !document.hidden
  shownAt = Date.now()
})

/** False while the app is in the background. */
export const inForeground = readonly(visible)

/** For how long the user has been waiting for what has begun then. In the background, nobody waits. */
export const waitedSince = (begun: number) =>
  visible.value ? Date.now() - Math.max(begun, shownAt) : 0
