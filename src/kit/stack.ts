import { computed, shallowReactive, shallowRef, type Component } from 'vue'
import type { PageStyle } from './page-table'

/** What an opener hands to the opened page outside the address, by event name. */
export type Channel = Record<string, unknown>

/** A page that is open: shown, or covered and kept as it was. */
export interface Page {
  key: number
  route: string
  query: Record<string, string>
  channel: Channel
  style: PageStyle
  component: Component
  isTab: boolean
  /** What the page offers through `defineExpose`. */
  exposed?: unknown
  /** The last one that answers true keeps the page from going back. */
  backHandlers: Set<() => boolean | void>
}

/** By depth. After a reload the places below the top are empty until the user returns there. */
export const stack = shallowRef<(Page | undefined)[]>([])

/** Tab pages are made once and outlive their place on the stack. */
export const tabPages = shallowReactive(new Map<string, Page>())

export const tabBadges = shallowReactive<Record<number, string | undefined>>({})

export const topPage = computed(() => stack.value.at(-1))

export const openPages = computed(() => [
  ...tabPages.values(),
  ...stack.value.filter((page): page is Page => !!page && !page.isTab),
])

export function placeOnTop(page: Page, depth: number) {
  if (page.isTab) tabPages.set(page.route, page)
  stack.value = [...Array.from({ length: depth }, (_, at) => stack.value[at]), page]
}

/** Sets the text on a tab's badge; nothing removes it. */
export function setTabBadge(index: number, text?: string) {
  tabBadges[index] = text
}
