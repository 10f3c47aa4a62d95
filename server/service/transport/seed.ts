/*
 * Fills the demo with three requirements, each from an order of its own: one finished with two
 * trucks, one dispatched with one truck, and one still waiting for a truck. The steps go through
 * the helpers of demo.ts and are awaited one after another, since each needs the id or the status
 * that the one before it leaves.
 */
import { PURCHASE_ORDER, type PurchaseOrderForm } from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { TRUCKS } from '../fleet/seed'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { demoDispatch, demoFinish, demoPublish } from './demo'

/** Bought without freight, so any carrier may be given it. */
const PLATES = [
  demoOrderLine('中厚板 Q355B 25×2500 苍梧岭钢铁', 1286.475, 4120, { remark: '防雨，垫木运输' }),
]

export async function seedRequirements(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)

  // Answers the first requirement's id, which is enough for an order that goes to one address.
  async function publish(changes?: Partial<PurchaseOrderForm>, remark = '') {
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, changes)
    const [id] = await demoPublish(trader, order, { remark })
    return id
  }

  const finished = await publish()
  await demoDispatch(trader, finished)
  await demoDispatch(trader, finished, TRUCKS.second)
  // Finishing has to follow both dispatches, because it closes the requirement to more trucks.
  await demoFinish(trader, finished)

  await demoDispatch(trader, await publish(demoPayee(trader, 'seller', PARTNERS.supplier)))

  await publish(
    { ...demoPayee(trader, 'seller', PARTNERS.longNamedSupplier), itemList: PLATES },
    '工地白天限行，请于20点后进场',
  )
}
