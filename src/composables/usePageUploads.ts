import { hasInjectionContext, inject } from 'vue'
import { PAGE_CONTEXT, type PageContext } from '@/kit/page'

const byPage = new WeakMap<PageContext, Set<object>>()

/** The uploads and the recognitions of papers that are running on this page; its form is not complete until they end. */
export function usePageUploads() {
  const page = hasInjectionContext() && inject(PAGE_CONTEXT, null)
  if (!page) return new Set<object>()
  if (!byPage.has(page)) byPage.set(page, new Set())
  return byPage.get(page)!
}
