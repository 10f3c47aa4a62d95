import type { Emitter } from 'mitt'
import {
  hasInjectionContext,
  inject,
  onMounted,
  onScopeDispose,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { questionAsked } from './feedback'
import type { Page } from './stack'

export type PageEvents = {
  scroll: { scrollTop: number }
  barButton: void
  /** Something was not saved; `outdated` where the page may show what is not stored any more. */
  refused: { outdated: boolean }
}

/** Why a page takes no taps just now; see `holdPage`. */
export interface Hold {
  /** What was entered is on its way, so the way back waits until that has ended. */
  sends?: boolean
  /** Called when the user taps or types all the same. */
  onRefused?(): unknown
}

/** What a page and its components know of the frame that shows them. */
export interface PageContext {
  page: Page
  /** On top of the stack, with the app in the foreground. */
  shown: Readonly<Ref<boolean>>
  title: Ref<string>
  /** Whether the title bar's button shows that it is in force. */
  buttonMarked: Ref<boolean>
  /** What holds the page just now. */
  holds: Set<Hold>
  events: Emitter<PageEvents>
  /** Whether the user has entered something into a form that is read again until then. */
  isEdited?(): boolean
  /** The frame's elements: the whole page, its scrolling body, and what stays above and below. */
  regions: Record<'root' | 'header' | 'body' | 'footer', HTMLElement>
}

export const PAGE_CONTEXT: InjectionKey<PageContext> = Symbol('page')

export const usePage = () => inject(PAGE_CONTEXT)!

/** For machines that also work without a page. */
export const usePageIfAny = () =>
  hasInjectionContext() ? inject(PAGE_CONTEXT, undefined) : undefined

/** The page's query values: decoded, as text. */
export const useQuery = () => usePage().page.query as Record<string, string | undefined>

/** What the opener handed over under this name; undefined after a reload. */
export const useChannel = <Value>(name: string) => usePage().page.channel[name] as Value | undefined

/** The text of the title bar; assign to change it. */
export const usePageTitle = () => usePage().title

/** Each time the page is shown after it was covered or in the background. */
export function onShowAgain(handler: () => unknown) {
  watch(usePage().shown, (shown) => shown && handler())
}

/** These are open on pages like sheets, but hold no copy of what the page shows. */
const menus = new WeakSet<object>()

/** The dialogs, sheets and questions that may hold copies of what the page shows. */
export const openOver = (page: Page) =>
  [...page.sheets, questionAsked()].filter((open) => open && !menus.has(open))

/** The first showing too. */
export function onShow(handler: () => unknown) {
  const { shown } = usePage()
  onMounted(() => shown.value && handler())
  onShowAgain(handler)
}

export function onHide(handler: () => unknown) {
  watch(usePage().shown, (shown) => shown || handler())
}

function listen<Name extends keyof PageEvents>(
  name: Name,
  handler: (value: PageEvents[Name]) => unknown,
) {
  const { events } = usePage()
  events.on(name, handler)
  onScopeDispose(() => events.off(name, handler))
}

export const onPageScroll = (handler: (at: PageEvents['scroll']) => unknown) =>
  listen('scroll', handler)

export const onNavigationBarButtonTap = (handler: () => unknown) => listen('barButton', handler)

export const onRefused = (handler: (why: PageEvents['refused']) => unknown) =>
  listen('refused', handler)

/** While `open` is true, going back sets it to false, and the page stays. */
export function useCloseOnBack(open: Ref<boolean>, { isMenu }: { isMenu?: boolean } = {}) {
  const { sheets } = usePage().page
  const close = () => (open.value = false)
  if (isMenu) menus.add(close)
  const follow = (isOpen: boolean) => (isOpen ? sheets.add(close) : sheets.delete(close))
  watch(open, follow, { immediate: true, flush: 'sync' })
  onScopeDispose(() => sheets.delete(close))
}
