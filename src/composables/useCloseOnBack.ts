import type { Ref } from 'vue'
import { onBackPress } from '@/kit/page'

/** While a sheet is open, going back closes it and not its page. */
export function useCloseOnBack(open: Ref<boolean>) {
  onBackPress(() => {
    if (!open.value) return false
    open.value = false
    return true
  })
}
