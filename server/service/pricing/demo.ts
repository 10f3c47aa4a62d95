import { APPROVAL } from '@common/approval'
import type { PurchasePlan } from '@common/plan'
import { blankLine, pricingKey, type BlockDraft, type SupplierBlock } from '@common/price-check'
import type { PricingLine } from '@common/priced-line'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { CONTRACT_PATH } from '../contracts/records'
import type { Actor, Demo } from '../core/demo'
import { demoPartner } from '../partners/demo'
import { ROLE } from '../partners/records'
import { PLAN_PATH } from '../plans/records'

// For the seeds and tests of this and other areas.

/** A supplier, how far its price lies under the plan's, and its freight: both in yuan a tonne. */
export type Offer = [supplier: string, margin: number, freight: number]

/** What the price check form would send. */
export async function pricingForm(actor: Actor, plan: PurchasePlan, offers: Offer[]) {
  const contract = await actor.get(`${CONTRACT_PATH}/${plan.salesContractId}`)
  return offers.map(([supplier, margin, freightPrice]): BlockDraft => ({
    planId: plan.id,
    supplierId: demoPartner(actor, supplier, ROLE.supplier).id,
    remark: '',
    itemList: plan.itemList.map((planLine): PricingLine => ({
      ...blankLine(plan, planLine, contract.steelContractPricing),
      selfLiftPrice: Number(planLine.unitPrice) - margin,
      freightPrice,
      floatPrice: 20,
      rate: 6.5,
    })),
  }))
}

/** Prices a plan of the buying firm; answers the means to take the price check further. */
export async function makePriceCheck(demo: Demo, plan: PurchasePlan, offers: Offer[]) {
  const trader = demo.as(PEOPLE.trader)
  const form = await pricingForm(trader, plan, offers)
  const { id } = await trader.post<{ id: number }>(`${PLAN_PATH}/addPurchasePricing`, form)
  const key = pricingKey({ planId: plan.id, id })
  return {
    id,
    key,
    approval: approvalOf(demo, APPROVAL.priceCheck, key),
    blocks: async (): Promise<SupplierBlock[]> =>
      (await trader.get(`${PLAN_PATH}/getPricingByPlanId/${key}`)).pricingSupplierList,
  }
}
