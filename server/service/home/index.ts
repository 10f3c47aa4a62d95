import { sumOf } from '@common/decimal'
import { isYes } from '@common/flag'
import type { IndexInfo, TradeTotals, UnfinishedOrders } from '@common/home'
import type { Area } from '../core/area'
import type { UserCall } from '../core/call'
import { refuse } from '../core/reply'
import { loggedIn } from '../core/route'

// prettier-ignore
const NO_COUNTS: IndexInfo = {
  HJCount: 0, DSPCount: 0, DZDCount: 0,
  CGFKCount: 0, CGFKAmount: 0,
  JSDCount: 0, DSKAmount: 0, DSKCount: 0,
  purchaseCGHJCount: 0, HJDTJCount: 0, HJDCGAmount: 0, HJSPZAmount: 0, HJBHAmount: 0,
  salesTotalCount: 0, salesDTJCount: 0, salesDJSCount: 0, salesDQRCount: 0, salesDCGCount: 0,
  purchaseTotalCount: 0, purchaseDTJCount: 0, purchaseDSCHTCount: 0, purchaseDFHCount: 0,
  purchaseDXSCount: 0, purchaseFPWSHCount: 0,
}

const NO_TOTALS: TradeTotals = { purchaseTotalMoney: 0, salesTotalMoney: 0 }

const NO_ORDERS: UnfinishedOrders = { remainPurchaseOrderList: [], remainSalesOrderList: [] }

/** Each area's part of the home page; none until the user is certified and has chosen a company. */
function sharesOf(call: UserCall, part: 'counters' | 'unfinished') {
  const { firmId, user, areas } = call
  if (!firmId || !isYes(user.isAuth)) return []
  return areas.map((area) => area[part]?.({ ...call, firmId }) ?? {})
}

/** Adds up the areas' shares of the figures that `zeros` names. */
function figures(call: UserCall, zeros: IndexInfo | TradeTotals) {
  const shares = sharesOf(call, 'counters') as Partial<Record<string, number>>[]
  return Object.fromEntries(
    Object.keys(zeros).map((name) => [name, sumOf(shares, (share) => share[name])]),
  )
}

const overview = (call: UserCall) =>
  Object.assign(figures(call, NO_TOTALS), NO_ORDERS, ...sharesOf(call, 'unfinished'))

/** The figures of the home page, added up from the `counters` and `unfinished` of all areas. */
export const homeArea: Area = {
  name: 'home',
  routes: [
    loggedIn.post('/steel/steel/getIndexInfo', (call) => figures(call, NO_COUNTS)),
    loggedIn.post('/steel/steel/getSysIndexInfo', overview),
    // Login codes are shown by a service's desktop client. This one has none, so it knows no code.
    loggedIn.post('/auth/scanLogin', () => refuse('二维码无效或已过期', 404)),
  ],
}
