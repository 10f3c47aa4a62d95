import { ref } from 'vue'

/** While true, `App.vue` shows the one-tap login over whatever page is open. */
export const oneTapLoginOpen = ref(false)

export function univerifyManagerLogin() {
  oneTapLoginOpen.value = true
}
