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
  /** What the page shows is read again whenever it is shown, and after a refusal. */
  followsStored?: boolean
  /** Each closes something that is open on the page, the latest last. Going back does that first. */
  sheets: Set<() => unknown>
  /** The last one that answers true keeps the page from going back. */
  backHandlers: Set<() => boolean | void>
}

/** By depth. After a reload the places below the top are empty until the user returns there. */
export const stack = shallowRef<(Page | undefined)[]>([])

/** Tab pages are made once and outlive their place on the stack. */
export const tabPages = shallowReactive(new Map<string, Page>())

export const tabBadges = shallowReactive<Record<number, string | undefined>>({})

export const topPage = computed(() => stack.value.at(-1))

/** While the top page changes: one page slides in or out, over the other. */
export const slide = shallowRef<{ way: 'in' | 'out'; moving: Page; beneath: Page }>()

/** The pages to draw, oldest first. A closed one stays until its slide has ended. */
export const openPages = computed(() => {
  const pages = [...tabPages.values(), ...stack.value, slide.value?.moving, slide.value?.beneath]
  return [...new Set(pages)].filter((page) => !!page).sort((a, b) => a.key - b.key)
})

export function placeOnTop(page: Page, depth: number, sliding = false) {
  const [former, goesBack] = [topPage.value, depth < stack.value.length - 1]
  if (page.isTab) tabPages.set(page.route, page)
  stack.value = [...Array.from({ length: depth }, (_, at) => stack.value[at]), page]

  if (!sliding || !former || former === page) slide.value = undefined
  else if (goesBack) slide.value = { way: 'out', moving: former, beneath: page }
  else slide.value = page.isTab ? undefined : { way: 'in', moving: page, beneath: former }
}

/** Covered pages are opened anew when the user returns to them. Tabs stay: they follow the login. */
export function forgetCovered() {
  const isKept = (page?: Page) => page?.isTab || page === topPage.value
  stack.value = stack.value.map((page) => (isKept(page) ? page : undefined))
}

/** Sets the text on a tab's badge; without a text, removes it. */
export function setTabBadge(index: number, text?: string) {
  tabBadges[index] = text
}

let acting: Page | undefined

/** The page that acts by itself just now; undefined where the user has asked for what happens. */
export const actingPage = () => acting

/**
 * Runs what a page does by itself, as after a call. The user may have gone on by then: what `steps`
 * open or close is dropped unless the page is still on top when its turn comes, and what they read is
 * read by this page.
 */
export function actAs<Result>(page: Page | undefined, steps: () => Result) {
  const outer = acting
  acting = page
  try {
    return steps()
  } finally {
    acting = outer
  }
}
