import { watchEffect } from 'vue'
import type { DictEntry } from '@common/dictionary'
import type { ListQuery } from '@common/protocol'
import type { PagedList } from '@/composables/usePagedList'
import { usePage } from '@/kit/page'

/** The chips of a dictionary; the chosen one's value goes into `field` of the list's query. */
interface FilterGroup {
  label: string
  field: string
  /** By its type. It is read with the sheet, so that it does not hold up the rows. */
  dictionary: string
}

/** Whether these filters leave any rows out. */
export const isFiltered = ({ params, ...fields }: ListQuery) =>
  Object.values({ ...fields, ...params }).some((value) => value != null && value !== '')

/** Marks the title bar's button while a filter holds. */
export function useFilterMark(list: Pick<PagedList<unknown>, 'filters'>) {
  const { buttonMarked } = usePage()
  watchEffect(() => (buttonMarked.value = isFiltered(list.filters)))
}

export interface SearchOptions {
  list: Pick<PagedList<unknown>, 'filters' | 'search' | 'reloads'>
  placeholder: string
  /** The entries of the `status` group. */
  options?: DictEntry[]
  groups?: FilterGroup[]
  /** The query field of the typed text. */
  textField?: string
  /** How the list's call spells the range of dates in its `params`. */
  dateNames?: 'beginTime' | 'timeBegin'
  noDates?: boolean
  noHandler?: boolean
  /** "关闭" also takes the status and the dates out of the list's filters. */
  resetOnClose?: boolean
}

/** What a page's own rows in the sheet read and write. */
export interface SearchChoices {
  chosen: Record<string, string | number | undefined>
  choose(field: string, value?: string | number): void
}
