import { z } from 'zod'
import { isInUse } from '@common/priced-line'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { planLines, plans, priceChecks, projects } from '../plans/records'
import { prepareOrder } from '../purchase/drafts'
import {
  blocks,
  checkFlow,
  decidedPlanLines,
  lines,
  linesOf,
  recount,
  type Line,
  type PriceCheck,
  type PricedLine,
} from './records'

/** The lines that a call is about, with their price check. */
interface Subject {
  check: PriceCheck
  named: Line[]
}

export function wholeBlock(call: Call, id: unknown = call.path.id) {
  const block = blocks.own(call, id)
  return { block, check: priceChecks.own(call, block.pricingId), named: linesOf(call, block) }
}

export function oneLine(call: Call): Subject {
  const line = lines.own(call, call.path.id)
  return { check: wholeBlock(call, line.blockId).check, named: [line] }
}

function setStatus(call: Call, { check, named }: Subject, status: number) {
  for (const line of named) lines.update(call, line, { status })
  recount(call, check)
}

/** A plan line is bought from one supplier: lines that another one has won are passed over. */
export function takeIntoUse(call: Call, { check, named }: Subject) {
  checkFlow.check(call, check, 'use')
  const decided = decidedPlanLines(call, check)
  const free = named.filter((line) => isInUse(line) || !decided.has(line.priced.planItemId))
  if (!free.length) refuse('该产品已确认使用其他供应商，请先取消')
  setStatus(call, { check, named: free }, 1)
}

export const takeOutOfUse = (call: Call, subject: Subject) => setStatus(call, subject, 0)

const choiceForm = z.object({
  id: field.id,
  selectedItemList: field.list(z.object({ id: field.id })),
})

/** A line's delivery project as an order's receiving address; blank if it has been deleted since. */
function destination(call: Call, { projectId, projectName }: PricedLine) {
  const project = projects.find(call, projectId)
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
  const ids = new Set(selectedItemList.map((line) => line.id))
  if (!ids.size) refuse('请选择需要采购的商品')
  const chosen = named
    .filter((line) => ids.has(line.id) && isInUse(line))
    .map((line) => line.priced)
  if (chosen.length < ids.size) refuse('只能采购已确认使用的产品')

  const plan = plans.own(call, check.planId)
  const planned = planLines.of(call, plan)
  const byProject = new Map(chosen.map((line) => [line.projectId, line]))
  const uuid = prepareOrder(call, {
    sellerId: block.supplierId,
    pricingId: check.id,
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
