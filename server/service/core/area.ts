import type { ApprovalRule } from '../approvals/rule'
import type { AreaShare, Context } from './call'
import type { Demo } from './demo'
import type { Route } from './route'

/** One kind of business, as the service sees it. `areas.ts` lists them all. */
export interface Area extends AreaShare {
  routes: Route[]
  approvals?: ApprovalRule[]
  /**
   * Runs at each start, and fills what every firm needs where that is empty, such as the catalogue. Or does
   * what an older version has left undone.
   */
  reference?(context: Context): void
  /**
   * Demo business, made in a new database after that of the areas listed before it. It is rehearsed
   * once, and then runs under a clock that begins weeks ago and moves on with each save.
   */
  seed?(demo: Demo): Promise<void> | void
}

/** The context that the service starts with. */
export interface ServiceContext extends Context {
  areas: readonly Area[]
}

/** Of two dictionaries with one name, one would silently stand in for the other. */
export function checkDictionaries(areas: readonly Area[]) {
  const names = areas.flatMap((area) => Object.keys(area.dictionaries ?? {}))
  const doubled = names.find((name, at) => names.indexOf(name) !== at)
  if (doubled) throw new Error(`Two dictionaries are named ${doubled}`)
}
