import { hasInjectionContext, inject, onMounted } from 'vue'
import { confirm } from '@/kit/feedback'
import { navigateBack } from '@/kit/navigation'
import { PAGE_CONTEXT, type PageContext } from '@/kit/page'

const byPage = new WeakMap<PageContext, Set<HTMLInputElement>>()

async function askToLeave() {
  const buttons = { confirmText: '离开', cancelText: '继续填写', deletes: true }
  if (await confirm({ title: '填写的内容还没有保存', ...buttons })) await navigateBack()
}

/** The fields of this page in which the user has typed since the last save; going back asks first. */
export function useUnsaved() {
  const context = hasInjectionContext() && inject(PAGE_CONTEXT, null)
  if (!context) return new Set<HTMLInputElement>()
  const known = byPage.get(context)
  if (known) return known

  const typed = new Set<HTMLInputElement>()
  byPage.set(context, typed)
  context.page.backHandlers.add(() => {
    const wouldLose = [...typed].some((field) => field.isConnected && field.value)
    if (wouldLose) askToLeave()
    return wouldLose
  })
  // Sheets stand outside of the body, and neither a login nor a search has anything to lose.
  onMounted(() =>
    context.regions.body.addEventListener('input', ({ target }) => {
      const field = target as HTMLInputElement
      if (!field.closest('form, .search-bar')) typed.add(field)
    }),
  )
  return typed
}
