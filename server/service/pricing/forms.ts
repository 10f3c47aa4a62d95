import { z } from 'zod'
import { namedChecks } from '@common/check'
import { goodsName } from '@common/goods-line'
import { pick } from '@common/loose'
import { blockChecks, pricedLineChecks, pricedLineName } from '@common/price-check'
import { recompute } from '@common/priced-line'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { linesOfPlan } from '../plans/views'
import type { Block, Line, PricedLine } from './records'

const periodForm = z.object({
  contractNumber: field.number,
  contractDays: field.number,
  // As text, the way it is typed: that is how a share of 0 passes the line's checks.
  contractProportion: field.number.transform((share) => String(share ?? '')),
  collectionTime: field.day,
  collectionMoney: field.number,
})

const lineForm = z.object({
  id: field.id,
  planItemId: field.id,
  goodsCate: field.text,
  goodsSpec: field.text,
  goodsMaterial: field.text,
  goodsSteelmill: field.text,
  weight: field.number,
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
  memberFullname: field.text,
  remark: field.text,
  removed: field.flag,
  // Read only where the block stays: nobody can mend the lines of a hidden one.
  itemList: field.list(z.unknown()),
})

type BlockForm = z.output<typeof blockForm>

export function readBlockForms(call: Call) {
  const forms = parse(field.list(blockForm), call.body)
  return forms.length ? forms : refuse('核价列表为空')
}

const NOT_COMPUTED = { purchasePrice: 0, statementPrice: 0, costPrice: 0, averageNetProfit: 0 }

/** What a line prices. That is the plan's to say, not the form's. */
const GOODS = [
  'planItemId',
  'projectId',
  'projectName',
  'goodsCate',
  'goodsSpec',
  'unitPrice',
  'warehouse',
] as const
type Goods = Pick<PricedLine, (typeof GOODS)[number]>

type GoodsOf = (planItemId: number | null, lineId: number | null) => Goods | undefined

/** Those of a plan. A line of the price check, as `held`, keeps what it has priced. */
export function goodsOfPlan(call: Call, planId: number, held: Line[] = []): GoodsOf {
  const goods = linesOfPlan(call, { id: planId }).map((line) => ({ ...line, planItemId: line.id }))
  return (planItemId, lineId) =>
    held.find((line) => line.id === lineId)?.priced ??
    goods.find((line) => line.planItemId === planItemId) ??
    // What has been priced can stay after it was taken out of the plan.
    held.find((line) => line.priced.planItemId === planItemId)?.priced
}

/** The figures are worked out here, whatever the form had computed. */
function readLine(sent: unknown, goodsOf: GoodsOf) {
  const { id, steelContractPricing, ...terms } = parse(lineForm, sent)
  const shownName = goodsName(terms) || '有产品'
  const goods =
    goodsOf(terms.planItemId, id) ?? refuse(`${shownName}已不在采购计划中，请删除后再保存`)
  const priced: PricedLine = {
    ...terms,
    ...pick(goods, GOODS),
    ...NOT_COMPUTED,
    steelContractPricing: steelContractPricing.map((period) => ({ ...period, collectionCost: 0 })),
  }
  recompute(priced)
  insist(namedChecks(pricedLineChecks(priced), pricedLineName(priced)))
  return { id, priced }
}

function supplierOf(call: Call, form: BlockForm) {
  const { id, entName } = partnerOf(call, form.supplierId, ROLE.supplier)
  return { supplierId: id, memberFullname: entName }
}

export function readBlock(call: Call, form: BlockForm, goodsOf: GoodsOf, stored?: Block) {
  insist(blockChecks(form))
  const kept = keptCopy(stored && pick(stored, ['supplierId', 'memberFullname']), form)
  const itemList = form.itemList.map((line) => readLine(line, goodsOf))
  const planItemIds = new Set(itemList.map((line) => line.priced.planItemId))
  if (planItemIds.size < itemList.length) refuse('同一供应商下的产品不能重复')
  return {
    ...(kept ?? supplierOf(call, form)),
    remark: form.remark,
    itemList,
  }
}
