import { usePageIfAny } from '@/kit/page'
import { actAs } from '@/kit/stack'

/**
 * For what a page opens or closes after a call: `followUp(() => navigateBack())`. The user may have gone
 * on by then, and the page that they are on stays as it is. `useSave` does so for its `after`.
 */
export function useFollowUp() {
  const context = usePageIfAny()
  return <Result>(steps: () => Result) => actAs(context?.page, steps)
}
