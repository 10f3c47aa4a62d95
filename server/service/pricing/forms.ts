import { z } from 'zod'
import { blockChecks, pricedLineChecks } from '@common/price-check'
import { recompute } from '@common/priced-line'
import type { Call } from '../core/call'
import { field, insist, LARGEST_FIGURE, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { linesOfPlan } from '../plans/views'
import type { PricedLine } from './records'

const periodForm = z.object({
  contractNumber: field.number,
  contractDays: field.days.refine((days) => !days || days > 0, '账期天数不能小于0'),
  // As text, the way it is typed: that is how a share of 0 passes the line's checks.
  contractProportion: field.number.transform((share) => String(share ?? '')),
  collectionTime: field.day,
  collectionMoney: field.number,
})

const lineForm = z.object({
  id: field.id,
  planItemId: field.id,
  goodsMaterial: field.text,
  goodsSteelmill: field.text,
  weight: field.weight,
  selfLiftPrice: field.number,
  freightPrice: field.number.transform((price) => price ?? 0),
  netPrice: field.number,
  floatPrice: field.number.transform((price) => price ?? 0),
  rate: field.number,
  purchaseTime: field.day,
  sysUserName: field.text,
  remark: field.text,
  steelContractPricing: field.list(periodForm),
})

const blockForm = z.object({
  id: field.id,
  planId: field.id,
  pricingId: field.id,
  supplierId: field.id,
  remark: field.text,
  removed: field.flag,
  // Read only where the block stays: nobody can mend the lines of a hidden one.
  itemList: field.list(z.unknown()),
})

export type BlockForm = z.output<typeof blockForm>

export function readBlockForms(call: Call) {
  const forms = parse(field.list(blockForm), call.body)
  return forms.length ? forms : refuse('核价列表为空')
}

const NOT_COMPUTED = { purchasePrice: 0, statementPrice: 0, costPrice: 0, averageNetProfit: 0 }

/** What a line prices. That is the plan's to say, not the form's. */
type Goods = Pick<
  PricedLine,
  'planItemId' | 'projectId' | 'projectName' | 'goodsCate' | 'goodsSpec' | 'unitPrice' | 'warehouse'
>

export const goodsOfPlan = (call: Call, planId: number): Goods[] =>
  linesOfPlan(call, { id: planId }).map((line) => ({ ...line, planItemId: line.id }))

/** The figures are worked out here, whatever the form had computed. */
function readLine(sent: unknown, goods: Goods[]) {
  const { id, planItemId: named, steelContractPricing, ...terms } = parse(lineForm, sent)
  const { planItemId, projectId, projectName, goodsCate, goodsSpec, unitPrice, warehouse } =
    goods.find((line) => line.planItemId === named) ??
    refuse('有产品已不在采购计划中，请删除后再保存')
  const priced: PricedLine = {
    ...{ planItemId, projectId, projectName, goodsCate, goodsSpec, unitPrice, warehouse },
    ...terms,
    ...NOT_COMPUTED,
    steelContractPricing: steelContractPricing.map((period) => ({ ...period, collectionCost: 0 })),
  }
  insist(pricedLineChecks(priced))
  recompute(priced)
  const amounts = [priced.purchasePrice, priced.statementPrice, priced.costPrice].map(Number)
  insist(
    amounts.map((amount) => [Math.abs(amount) <= LARGEST_FIGURE, '金额过大，请核对重量和价格']),
  )
  return { id, priced }
}

export function readBlock(call: Call, form: BlockForm, goods: Goods[]) {
  insist(blockChecks(form))
  const supplier = partnerOf(call, form.supplierId, ROLE.supplier)
  const itemList = form.itemList.map((line) => readLine(line, goods))
  const planItemIds = new Set(itemList.map((line) => line.priced.planItemId))
  if (planItemIds.size < itemList.length) refuse('同一供应商下的产品不能重复')
  return {
    supplierId: supplier.id,
    memberFullname: supplier.entName,
    remark: form.remark,
    itemList,
  }
}
