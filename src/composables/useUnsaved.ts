import {
  hasInjectionContext,
  inject,
  onMounted,
  onScopeDispose,
  provide,
  toRaw,
  type InjectionKey,
} from 'vue'
import { confirm, toast } from '@/kit/feedback'
import { guardPage } from '@/kit/guards'
import { PLEASE_WAIT } from '@/kit/hold'
import { usePageIfAny, type PageContext } from '@/kit/page'
import { until } from '@/utils/async'
import { usePageUploads } from './usePageUploads'

/** Whatever is typed, chosen or ticked, and shows its value. */
const FIELDS = '.pick-field, [role=radiogroup], [role=checkbox], textarea, input:not(.pick-field *)'
/** A login and a search have nothing to lose, nor have ticks that only choose rows for another page. */
const NO_ENTRY = 'form, [role=search], .search-bar, .no-entry'

function shownBy(field: Element) {
  if (field.matches('input, textarea')) return (field as HTMLInputElement).value
  const choices = [field, ...field.querySelectorAll('[role=radio]')]
  return field.textContent + choices.map((choice) => choice.getAttribute('aria-checked'))
}

/** An upload that is cut off meanwhile is asked about in its place, and not on the page that comes next. */
export const askToLeave = (title = '填写的内容还没有保存', cancelText = '继续填写') =>
  confirm({ title, confirmText: '离开', cancelText, deletes: true, about: 'unsent' })

/**
 * What the user has entered since the last save. A form also fills in fields by itself, so only those
 * count that the user has touched.
 */
function trackEntries(context: PageContext | undefined, uploads: Set<object>, ofSheet = false) {
  /** With what each field showed before the first touch. */
  const touched = new Map<Element, string>()
  /** Entries that no field shows. */
  const others = new Set<unknown>()

  function remember({ target }: Event) {
    const tapped = target as Element
    // A button beside a field may fill it.
    const field = tapped.closest(FIELDS) ?? tapped.closest('.van-field')?.querySelector(FIELDS)
    if (field && !field.closest(NO_ENTRY) && !touched.has(field)) touched.set(field, shownBy(field))
  }

  const wouldLose = () =>
    others.size + uploads.size > 0 ||
    [...touched].some(([field, before]) => field.isConnected && shownBy(field) !== before)

  return {
    wouldLose,

    /** Notices by itself what the user enters into the fields of `area`. */
    watchFields(area: Element) {
      for (const event of ['click', 'focusin', 'beforeinput'])
        area.addEventListener(event, remember, true)
    },

    /** Notes a line, a file or the like that was added or taken out. The one undoes the other. */
    toggle(thing: unknown) {
      if (!others.delete(toRaw(thing))) others.add(toRaw(thing))
    },

    /** Notes anything else that is no field. */
    mark: () => void others.add(Symbol()),

    clear() {
      touched.clear()
      others.clear()
    },

    /**
     * Calls `go` unless something would be lost and the user stays for it. While that is being sent,
     * there may soon be nothing left to ask; what a sheet sends is shown by its owner.
     */
    async leave(go: () => unknown) {
      const isSending = () => [...(context?.holds ?? [])].some(({ sends }) => sends)
      if (isSending() && (ofSheet || wouldLose())) {
        toast(PLEASE_WAIT)
        await until(() => !isSending())
        // After a refusal the user stays with what it was about.
        if (!wouldLose()) go()
      } else if (!wouldLose() || (await askToLeave())) go()
    },
  }
}

export type Unsaved = ReturnType<typeof trackEntries>

const OF_SHEET: InjectionKey<Unsaved> = Symbol('unsaved')
const ofPages = new WeakMap<PageContext, Unsaved>()
const guarded = new WeakSet<PageContext>()

function useUnsavedOfPage() {
  const context = usePageIfAny()
  const unsaved = (context && ofPages.get(context)) ?? trackEntries(context, usePageUploads())
  if (context) ofPages.set(context, unsaved)
  return unsaved
}

/** What is entered in this sheet, where that is a form of its own, or else on this page. */
export const useUnsaved = () =>
  (hasInjectionContext() && inject(OF_SHEET, null)) || useUnsavedOfPage()

/** The same for a page that can be saved: going back from it asks before anything is lost. */
export function useGuardedPage() {
  const context = usePageIfAny()
  const unsaved = useUnsavedOfPage()
  if (!context || guarded.has(context)) return unsaved
  guarded.add(context)

  const { page, regions } = context
  guardPage(page, unsaved)
  // Sheets stand outside of these.
  onMounted(() => [regions.body, regions.footer].forEach(unsaved.watchFields))
  return unsaved
}

/** For a sheet or a dialog whose content is lost when it closes. */
export function useUnsavedOfSheet() {
  const context = usePageIfAny()
  const unsaved = trackEntries(context, usePageUploads(), true)
  if (context) guardPage(context.page, unsaved)
  // A dialog goes with what was entered, or once that is saved.
  onScopeDispose(unsaved.clear)
  provide(OF_SHEET, unsaved)
  return unsaved
}
