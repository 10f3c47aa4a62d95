/*
 * Links price checks with purchase orders in both directions. `pricingToPurchase` turns chosen
 * lines of one supplier's block into a prepared order and answers its `uuid`; `keepOrderedWeight`
 * carries the weight of the orders made from a price check back to that check.
 */
import { z } from 'zod'
import { roundWeight, sumOf } from '@common/decimal'
import { isInUse } from '@common/priced-line'
import { PURCHASE_ORDER } from '@common/purchase-order'
import type { Call, Context } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { planLines, plans, priceChecks, projects } from '../plans/records'
import { prepareOrder } from '../purchase/drafts'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { wholeBlock } from './deciding'
import { checkFlow, type PricedLine } from './records'

const choiceForm = z.object({
  id: field.id,
  selectedItemList: field.list(z.object({ id: field.id })),
})

/** A line's delivery project as an order's receiving address; blank if it has been deleted since. */
function destination(call: Call, { projectId, projectName }: PricedLine) {
  const project = projects.find(call, projectId)
  // Only the name has a fallback, the one kept with the priced line; the other fields stay
  // undefined without a project.
  return {
    id: projectId,
    projectName: project?.projectName ?? projectName,
    receiveCompany: project?.projectCompany,
    receiveName: project?.receivePerson,
    receiveTel: project?.receivePersonTel,
    receiveProvince: project?.province,
    receiveCity: project?.city,
    receiveDistrict: project?.district,
    receiveAddress: project?.receiveAddress,
  }
}

/** The body only says which lines: their weights and prices are those that were approved. */
export function pricingToPurchase(call: Call) {
  const { id, selectedItemList } = parse(choiceForm, call.body)
  const { block, check, named } = wholeBlock(call, id)
  checkFlow.check(call, check, 'buy')
  // As a set, so that a line named twice counts once: 7, 7 and 9 are two lines.
  const ids = new Set(selectedItemList.map((line) => line.id))
  if (!ids.size) refuse('请选择需要采购的商品')
  const inUse = named.filter((line) => ids.has(line.id) && isInUse(line))
  const chosen = inUse.map((line) => line.priced)
  // Ids from another block, or of lines not in use, find no match above. If three are asked for
  // and two match, the whole request is refused rather than cut down to two.
  if (chosen.length < ids.size) refuse('只能采购已确认使用的产品')

  const plan = plans.own(call, check.planId)
  const planned = planLines.of(call, plan)
  // One destination for each project, however many of the lines go there.
  const byProject = new Map(chosen.map((line) => [line.projectId, line]))
  // The line ids go along as `sources`: taking a line out of use touches the same ids, which ends
  // the order forms begun from it.
  const uuid = prepareOrder(call, {
    sellerId: block.supplierId,
    pricingId: check.id,
    sources: inUse.map((line) => line.id),
    contractId: plan.salesContractId,
    itemList: chosen.map((line) => {
      const planLine = planned.find(({ id }) => id === line.planItemId)
      return {
        ...line,
        // Priced in another material, the goods are no longer the plan's catalogue item.
        goodsSkuId: planLine?.goodsMaterial === line.goodsMaterial ? planLine.goodsSkuId : null,
        preWeight: line.weight,
        unitPrice: line.selfLiftPrice,
        freight: line.freightPrice,
      }
    }),
    projects: [...byProject.values()].map((line) => destination(call, line)),
  })
  return { uuid }
}

/** A price check shows how much of it has been ordered. */
export function keepOrderedWeight(context: Context, { pricingId }: PurchaseOrderRecord) {
  if (!pricingId) return
  // Summed afresh from all the orders rather than adjusted, so a returned order gives its weight
  // back. With orders of 30 and 20 tonnes, returning the second leaves 30.
  const kept = purchaseOrders
    .all(context, { pricingId })
    .filter(({ status }) => status !== PURCHASE_ORDER.returned)
  const purchaseWeight = roundWeight(sumOf(kept, (order) => order.totalWeight))
  priceChecks.update(context, { id: pricingId }, { purchaseWeight })
}
