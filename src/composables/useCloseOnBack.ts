import { onScopeDispose, watch, type Ref } from 'vue'
import { onCloseRequest } from '@/kit/history'
import { onBackPress, usePage } from '@/kit/page'

/** While a sheet is open, going back closes it and not its page. */
export function useCloseOnBack(open: Ref<boolean>) {
  const { page, shown } = usePage()

  onBackPress(() => {
    if (!open.value) return false
    open.value = false
    return true
  })

  // A tab has no page behind it, so its back button would leave the app without asking.
  let stop: () => unknown = () => {}
  watch(
    () => page.isTab && shown.value && open.value,
    (due) => {
      stop()
      stop = due ? onCloseRequest(() => (open.value = false)) : () => {}
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => stop())
}
