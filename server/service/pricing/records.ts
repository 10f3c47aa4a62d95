import { roundWeight, sumOf } from '@common/decimal'
import { PLAN, PLAN_EDITABLE } from '@common/plan'
import type { SupplierBlock } from '@common/price-check'
import { isInUse, type PricingLine } from '@common/priced-line'
import type { Context } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { priceChecks, type PriceCheckFields } from '../plans/records'

export type PriceCheck = Owned<PriceCheckFields>

type BlockFields = Pick<
  SupplierBlock,
  'planId' | 'pricingId' | 'supplierId' | 'memberFullname' | 'remark'
>
export type Block = Owned<BlockFields>

/** A line as it was priced: without its place in a price check, and without what was decided. */
export type PricedLine = Omit<PricingLine, 'id' | 'status' | 'gray' | 'showDetail'>

/** `priced` is nested because the user chooses its `sysUserName`, which would replace the record's. */
interface LineFields {
  blockId: number
  status: number
  priced: PricedLine
}
export type Line = Owned<LineFields>

export const blocks = new FirmKind<BlockFields>('pricingsupplier', {
  label: '供应商核价',
  indexes: ['pricingId'],
})

export const lines = new FirmKind<LineFields>('pricingitem', {
  label: '核价产品',
  indexes: ['blockId'],
})

const { draft, withdrawn, running, approved } = PLAN

export const checkFlow = defineFlow(priceChecks, {
  edit: { from: PLAN_EDITABLE, refusal: '核价单正在审批或已审批通过，不能修改' },
  remove: { from: PLAN_EDITABLE, refusal: '核价单正在审批或已审批通过，不能删除' },
  use: {
    from: [draft, withdrawn, running, approved],
    refusal: '核价单已被驳回，请重新提交后再确认使用',
  },
  buy: { from: [approved], refusal: '核价单审批通过后才能采购' },
})

export const blocksOf = (context: Context, { id }: { id: number }) =>
  blocks.all(context, { pricingId: id })

export const linesOf = (context: Context, { id }: { id: number }) =>
  lines.all(context, { blockId: id })

export const allLinesOf = (context: Context, check: { id: number }) =>
  blocksOf(context, check).flatMap((block) => linesOf(context, block))

/** The plan lines that a price check has settled on a supplier for. */
export function decidedPlanLines(context: Context, check: { id: number }) {
  const inUse = allLinesOf(context, check).filter(isInUse)
  return new Set(inUse.map((line) => line.priced.planItemId))
}

/** After any change of its blocks or lines: the figures that its plan lists it with. */
export function recount(context: Context, check: { id: number }) {
  const inUse = allLinesOf(context, check).filter(isInUse)
  priceChecks.update(context, check, {
    supplierNum: blocks.count(context, { pricingId: check.id }),
    okWeight: roundWeight(sumOf(inUse, (line) => line.priced.weight)),
  })
}

/** A price check takes its blocks along, and a block its lines. */
export function removeContents(context: Context, id: number) {
  blocks.removeAll(context, { pricingId: id })
  lines.removeAll(context, { blockId: id })
}
