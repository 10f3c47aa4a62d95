import type { DictStyle } from '@/api/dict'
import type { MailList } from '@/api/tenant'
import type { Call } from './call'
import type { Demo } from './demo'
import type { Route } from './route'

/** The entries of one dictionary, in the order in which they are offered. */
export type Dictionary = [value: number | string, label: string, style?: DictStyle][]

/** One kind of business, as the service sees it. `areas.ts` lists them all. */
export interface Area {
  name: string
  routes: Route[]
  dictionaries?: Record<string, Dictionary>
  /** This area's share of the home page's figures, by their field names. */
  counters?(call: Call): Record<string, number>
  /** The sizes of those directories of the contacts tab that this area keeps. */
  directorySizes?(call: Call): Partial<Omit<MailList, 'userList'>>
  /** Runs once on a database, after the seeds of the areas listed before it. */
  seed?(demo: Demo): Promise<void> | void
}
