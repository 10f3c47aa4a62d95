/*
 * Fills a demo with price checks in different states of approval, each made from a plan and two
 * offers. One is approved and bought, one approved with a single line confirmed, and the others
 * are left running, rejected, withdrawn or unsubmitted. The steps are awaited one after another
 * because each needs the state that the last one left: `checkFlow` lets a check be bought only
 * once it is approved.
 */
import type { SupplierBlock } from '@common/price-check'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { PARTNERS } from '../partners/seed'
import { demoPlan } from '../plans/demo'
import { PLAN_PATH } from '../plans/records'
import { PLANS } from '../plans/seed'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { makePriceCheck, type Offer } from './demo'

const NEAR_AND_FAR: Offer[] = [
  [PARTNERS.settledSupplier, 265, 85],
  [PARTNERS.supplier, 190, 42.5],
]

/** With its freight, the second of these sells at a loss. */
const THIN_MARGINS: Offer[] = [
  [PARTNERS.supplierWithChoices, 120, 60],
  [PARTNERS.longNamedSupplier, 150, 168],
]

/** Takes a whole block of an approved price check into use, and orders it. */
async function buy(demo: Demo, block: SupplierBlock) {
  const trader = demo.as(PEOPLE.trader)
  await trader.post(`${PLAN_PATH}/pricingSupplierSure/${block.id}`)
  // `selectedItemList` repeats all lines of the block, so the order takes the whole offer and not
  // a choice from it.
  const choice = { ...block, selectedItemList: block.itemList }
  const { uuid } = await trader.post(`${PLAN_PATH}/pricingToPurchase`, choice)
  // The conversion answers with a uuid alone. The prepared order is fetched by it and then handed
  // to `demoOrder` as its form.
  const { purchaseOrder } = await trader.post(`${ORDER_PATH}/getPurchaseOrderByUuid/${uuid}`)
  await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, purchaseOrder)
}

export async function seedPriceChecks(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const price = (plan: string, offers: Offer[]) =>
    makePriceCheck(demo, demoPlan(trader, plan), offers)

  // The seed of the waybills delivers this one.
  const bought = await price(PLANS.secondRebar, NEAR_AND_FAR)
  await bought.approval.approve()
  await buy(demo, (await bought.blocks())[0])

  // Approved, with one line in use: ready to be bought.
  const approved = await price(PLANS.rebar, NEAR_AND_FAR)
  await approved.approval.approve()
  const [{ itemList }] = await approved.blocks()
  // Confirms one line of the first block. `blockViews` then also grays the line of the other block
  // that prices the same plan line.
  await trader.post(`${PLAN_PATH}/pricingItemSure/${itemList[0].id}`)

  const running = await price(PLANS.sections, NEAR_AND_FAR)
  await running.approval.submit()

  const rejected = await price(PLANS.secondSections, THIN_MARGINS)
  await rejected.approval.submit()
  await rejected.approval.reject('扣除资金成本后利润过低，请再询价')

  const withdrawn = await price(PLANS.secondPlate, THIN_MARGINS)
  await withdrawn.approval.submit()
  await withdrawn.approval.withdraw()

  await price(PLANS.plate, THIN_MARGINS)
}
