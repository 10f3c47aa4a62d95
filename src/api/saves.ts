import { stack, topPage, type Page } from '@/kit/stack'

/** By record id, the latest save of it that a page has seen. */
type Saves = Record<string, string>

const byPage = new WeakMap<Page, Saves>()

/** A page may be handed a record by the one below it, and so starts with what that one has seen. */
function savesSeenBy(page: Page) {
  const below = stack.value[stack.value.indexOf(page) - 1]
  if (!byPage.has(page)) byPage.set(page, { ...(below && byPage.get(below)) })
  return byPage.get(page)!
}

/** Those of the page on top. The service tells them with each record, and `request` keeps them here. */
export const seenSaves = () => (topPage.value ? savesSeenBy(topPage.value) : {})
