import { z } from 'zod'
import { sum, toNumber } from '@common/decimal'
import { goodsName } from '@common/goods-line'
import { checkEditable } from '../approvals/review'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { orderLines } from '../purchase/lines'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { adjusted, linesOn, returnLine, withAgreed, withTotals, type ReturnLineSide } from './lines'
import { returning, returns } from './records'

export const LINES_CHANGED = '产品明细已有变动，请返回后重新填写'

const tonnes = field.weight.refine((value) => (value ?? 0) >= 0, '重量不能小于0')

/** A line's returned and replenished weights as they were typed; null where left empty. */
export const typedLine = z.object({ id: field.id, ruturnWeight: tonnes, replenishWeight: tonnes })

type TypedLine = z.output<typeof typedLine>

/**
 * What was typed for a stored line. The pages leave deleted and emptied lines out of their totals, so
 * storing anything for one would be other than they show.
 */
export function typedFor<Typed extends TypedLine>(typed: Typed[], id: number, name: string) {
  const line = typed.find((it) => it.id === id) ?? refuse(`${name}不能删除，请重新打开后填写`)
  if (line.ruturnWeight === null && line.replenishWeight === null) {
    refuse(`请输入${name}的重量`)
  }
  return line
}

/** Each line counts with what was unloaded of it, or with the differences that were typed for all. */
function makeReturn(call: Call, order: PurchaseOrderRecord, typedLines?: TypedLine[]) {
  return returning.make(call, order, (before) => {
    const ordered = orderLines.of(call, order)
    const isOrdered = ({ id }: TypedLine) => ordered.some((line) => line.id === id)
    insist([[!typedLines || typedLines.every(isOrdered), LINES_CHANGED]])
    function weightOf(line: (typeof ordered)[number]) {
      if (!typedLines) return toNumber(line.actualWeight)
      const { ruturnWeight, replenishWeight } = typedFor(typedLines, line.id, goodsName(line))
      return sum([line.preWeight, replenishWeight, -toNumber(ruturnWeight)])
    }
    const lines = ordered.map((line) =>
      withAgreed(
        returnLine(line, weightOf(line)),
        before?.lines.find(({ id }) => id === line.id),
      ),
    )
    return withTotals(lines)
  })
}

export const returnFromWaybills = (call: Call) =>
  makeReturn(call, purchaseOrders.own(call, call.path.id))

const entry = z.object({
  id: field.id,
  steelItemList: field.list(typedLine.extend({ bissinessId: field.id })),
  itemList: field.list(typedLine),
})

/** One page posts the lines alone, each naming its order; another posts the whole order. */
export function returnAsTyped(call: Call) {
  const { id, steelItemList, itemList } = parse(entry, call.body)
  const typedLines = [...steelItemList, ...itemList]
  if (!typedLines.length) refuse('请至少保留一个产品')
  return makeReturn(call, purchaseOrders.own(call, steelItemList[0]?.bissinessId ?? id), typedLines)
}

const adjustments = field.list(
  z.object({
    id: field.id,
    steelItemList: field.list(z.object({ id: field.id, sdjustPrice: field.number })),
  }),
)

/** Takes the adjustments of one side's lines, in place of their former ones, and nothing else. */
export const saveAdjustments = (side: ReturnLineSide) => (call: Call) => {
  for (const { id, steelItemList } of parse(adjustments, call.body)) {
    const record = returns.own(call, id)
    checkEditable(returns, record)
    returning.checkCurrent(call, record)
    const onSide = linesOn(side, record.lines).map((line) => line.id)
    insist([[steelItemList.every((typed) => onSide.includes(typed.id!)), LINES_CHANGED]])

    const lines = record.lines.map((line) => {
      const typed = steelItemList.find(({ id }) => id === line.id)
      return typed ? adjusted(line, typed.sdjustPrice) : line
    })
    returns.update(call, record, withTotals(lines))
  }
}
