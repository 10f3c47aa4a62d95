import { readonly, ref } from 'vue'

const visible = ref(!document.hidden)
document.addEventListener('visibilitychange', () => (visible.value = !document.hidden))

/** False while the app is in the background. */
export const inForeground = readonly(visible)
