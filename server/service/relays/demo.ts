/*
 * Pushes a plan as the buying trader, then quotes and sends the relay as the supplier's trader,
 * through the service's own routes, so their checks apply. The supplier also does the reading,
 * since the buyer is refused a relay's contents.
 */
import { RELAY, type Relay } from '@common/relay'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { PLAN_PATH } from '../plans/records'
import { RELAY_PATH } from './records'

/** What the quote form would send. */
export const quoteForm = (relay: Relay, changes: object = {}) => ({
  ...relay,
  itemList: relay.itemList.map((line) => ({
    ...line,
    selfLiftPrice: '3720',
    freightPrice: '65',
    ...changes,
  })),
})

/** Sends a plan of the buying firm to the supplying firm, which takes the relay to `status`. */
export async function demoRelay(
  demo: Demo,
  plan: { id: number },
  status: number = RELAY.open,
  receiver: { userId?: number } = {},
) {
  const trader = demo.as(PEOPLE.trader)
  const supplier = demo.as(PEOPLE.supplierTrader)
  const supplierId = demoPartner(trader, PARTNERS.settledSupplier).id
  const push = { ...receiver, planId: plan.id, supplierId }
  const { relayId } = await trader.post(`${PLAN_PATH}/pushPlan`, push)
  const read = () => supplier.get<Relay>(`${RELAY_PATH}/${relayId}`)
  // Both later states pass through here, because only a quoted relay can be sent: `sent` takes the
  // put and the post, `quoted` the put alone.
  if (status !== RELAY.open) await supplier.put(RELAY_PATH, quoteForm(await read()))
  if (status === RELAY.sent) await supplier.post(`${RELAY_PATH}/confirmPlanrelay/${relayId}`)
  return read()
}
