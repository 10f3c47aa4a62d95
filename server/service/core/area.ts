import type { DictStyle } from '@common/dictionary'
import type { IndexInfo, TradeTotals, UnfinishedOrders } from '@common/home'
import type { MailList } from '@common/tenant'
import type { ApprovalRule } from '../approvals/rule'
import type { Call, Context } from './call'
import type { Demo } from './demo'
import type { Follower } from './kind'
import type { Route } from './route'

/** The entries of one dictionary, in the order in which they are offered. */
export type Dictionary = [value: number | string, label: string, style?: DictStyle][]

/** One kind of business, as the service sees it. `areas.ts` lists them all. */
export interface Area {
  name: string
  routes: Route[]
  dictionaries?: Record<string, Dictionary>
  /** This area's share of the home page's figures, by their field names. */
  counters?(call: Call): Partial<IndexInfo & TradeTotals>
  /** The newest of this area's orders that still need work, for the older home page. */
  unfinished?(call: Call): Partial<UnfinishedOrders>
  /** The sizes of those directories of the contacts tab that this area keeps. */
  directorySizes?(call: Call): Partial<Omit<MailList, 'userList'>>
  /** The kinds of record that go through approval: one `defineApproval` for each. */
  approvals?: ApprovalRule[]
  /** What this area derives from records, so that their own area need not know of it. */
  follows?: Follower[]
  /** Clears away what this area keeps on a record, of whatever kind, that has been deleted. */
  onRemoved?(context: Context, id: number): void
  /** What every firm needs, such as the catalogue. Runs at each start, and adds what is missing. */
  reference?(context: Context): void
  /**
   * Demo business, made in a new database after that of the areas listed before it. It is rehearsed
   * once, and then runs under a clock that begins weeks ago and moves on with each save.
   */
  seed?(demo: Demo): Promise<void> | void
}

/** Of two dictionaries with one name, one would silently stand in for the other. */
export function checkDictionaries(areas: readonly Area[]) {
  const names = areas.flatMap((area) => Object.keys(area.dictionaries ?? {}))
  const doubled = names.find((name, at) => names.indexOf(name) !== at)
  if (doubled) throw new Error(`Two dictionaries are named ${doubled}`)
}
