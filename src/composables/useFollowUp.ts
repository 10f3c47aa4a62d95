import { hasInjectionContext, inject } from 'vue'
import { PAGE_CONTEXT } from '@/kit/page'
import { actAs } from '@/kit/stack'

/**
 * For what a page opens or closes after a call: `followUp(() => navigateBack())`. The user may have gone
 * on by then, and the page that they are on stays as it is. `useSave` does so for its `after`.
 */
export function useFollowUp() {
  const context = hasInjectionContext() ? inject(PAGE_CONTEXT, undefined) : undefined
  return <Result>(steps: () => Result) => actAs(context?.page, steps)
}
