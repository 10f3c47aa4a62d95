import { onMounted, onScopeDispose, type Ref } from 'vue'

/**
 * Calls `handler` when the element comes into view. Answers a function that looks again, for
 * when the element may have stayed in view through a change of content.
 */
export function onInView(element: Readonly<Ref<Element | null>>, handler: () => unknown) {
  const observer = new IntersectionObserver(
    (entries) => entries.at(-1)?.isIntersecting && handler(),
  )
  function lookAgain() {
    observer.disconnect()
    if (element.value) observer.observe(element.value)
  }
  onMounted(lookAgain)
  onScopeDispose(() => observer.disconnect())
  return lookAgain
}
