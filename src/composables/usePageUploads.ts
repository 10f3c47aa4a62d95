import { usePageIfAny, type PageContext } from '@/kit/page'

const byPage = new WeakMap<PageContext, Set<object>>()

/** The uploads and the recognitions of papers that are running on this page; its form is not complete until they end. */
export function usePageUploads() {
  const page = usePageIfAny()
  if (!page) return new Set<object>()
  if (!byPage.has(page)) byPage.set(page, new Set())
  return byPage.get(page)!
}
