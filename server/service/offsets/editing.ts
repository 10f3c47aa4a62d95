/*
 * Works out how much of each delivered line may be sold on, from what was loaded, what was
 * unloaded and what the trader typed. `deliveredLines` proposes the weights, and `offsetFields`
 * checks them, adds the weight to sell and totals them. An offset is made from the proposal or
 * from typed lines, both through `offsetting.make`. Editing starts from the lines held in the
 * offset instead, after checking that they are still editable and current.
 */
import type { z } from 'zod'
import { sum, toNumber } from '@common/decimal'
import { goodsName } from '@common/goods-line'
import { MOST_ON_A_TRUCK } from '@common/limits'
import { pick } from '@common/loose'
import { offsetTotals, weightToSell, type OffsetLine } from '@common/offset'
import { checkEditable } from '../approvals/review'
import type { Call, Context } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { orderLines } from '../purchase/lines'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { LINES_CHANGED, typedFor, typedLine } from '../returns/editing'
import { isWeighedAs, unloadedWaybills, type SettlementFields } from '../returns/settling'
import { offsets, offsetting, type OffsetFields } from './records'

type Before = OffsetFields & SettlementFields

/**
 * Each unloaded line of the order, with the difference between its loading and its unloading. A line that
 * has not been weighed anew keeps what was agreed on it `before`.
 */
export function deliveredLines(
  context: Context,
  order: PurchaseOrderRecord,
  before?: Before,
): OffsetLine[] {
  const ordered = orderLines.of(context, order)
  return unloadedWaybills(context, order).flatMap((waybill) =>
    waybill.itemList.map((line) => {
      const purchaseWeight = toNumber(line.actualWeight)
      // Loaded 32.4 and unloaded 32.1 gives -0.3, a return of 0.3; loaded 18.3 and unloaded 18.35
      // gives 0.05 to replenish. At most one side is above zero.
      const surplus = sum([line.dischargeWeight, -purchaseWeight])
      // False when there is no earlier offset or the line was weighed anew; spreading it below
      // then adds nothing. Otherwise just the two agreed weights carry over, and the rest is read
      // afresh.
      const agreed =
        before && isWeighedAs(before, line) && before.lines.find(({ id }) => id === line.id)
      return {
        ...pick(line, ['id', 'goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill']),
        purchaseOrderId: order.id,
        purchaseWeight,
        preWeight: purchaseWeight,
        ruturnWeight: Math.max(-surplus, 0),
        replenishWeight: Math.max(surplus, 0),
        unitPrice: ordered.find(({ id }) => id === line.externalCode)?.unitPrice,
        truckNum: waybill.truckNum,
        receiveTime: waybill.dischargeTime,
        ...(agreed && pick(agreed, ['ruturnWeight', 'replenishWeight'])),
      }
    }),
  )
}

const typedLines = field.list(typedLine.extend({ purchaseOrderId: field.id }))

/** Several trucks bring the same goods. */
const nameOf = (line: OffsetLine) => `${line.truckNum}的${goodsName(line)}`

/** The lines as they are, or with what was typed for all of them. */
function offsetFields(held: OffsetLine[], typed?: z.output<typeof typedLines>): OffsetFields {
  // A typed id that is not among the held lines means the page is out of date. The reverse, a held
  // line left out of what was typed, is refused by `typedFor` with the line's name.
  insist([[!typed || typed.every(({ id }) => held.some((line) => line.id === id)), LINES_CHANGED]])
  const lines = held.map((before) => {
    const { ruturnWeight, replenishWeight } = typed
      ? typedFor(typed, before.id, nameOf(before))
      : before
    // An empty input becomes 0 here, so filling in one side is enough.
    const line = {
      ...before,
      ruturnWeight: toNumber(ruturnWeight),
      replenishWeight: toNumber(replenishWeight),
    }
    // Loaded 32.4 with 2.5 to return leaves 29.9. It is always worked out here, so a
    // `salesWeightNew` in the body has no effect.
    const salesWeightNew = weightToSell(line)
    // The return has a limit of its own, because a huge return with an equally huge replenishment
    // would still leave a plausible weight to sell.
    insist([
      [salesWeightNew >= 0, `${nameOf(line)}的冲抵后销售重量不能小于0`],
      [
        Math.max(salesWeightNew, line.ruturnWeight) <= MOST_ON_A_TRUCK,
        `${nameOf(line)}的重量不能超过${MOST_ON_A_TRUCK}吨`,
      ],
    ])
    return { ...line, salesWeightNew }
  })
  const totals = offsetTotals(lines)
  if (!totals.totalReturnWeight && !totals.totalReplenishWeight) {
    refuse('没有退货或补货重量，无需冲抵')
  }
  return { lines, ...totals }
}

/** Each line names the order, which the body does not. */
function readTyped(call: Call, body: unknown) {
  // The first line supplies the order, so an empty list has to be refused before it is read.
  const typed = parse(typedLines, body)
  if (!typed.length) refuse('请至少保留一个产品')
  return { typed, order: purchaseOrders.own(call, typed[0].purchaseOrderId) }
}

export function offsetFromWaybills(call: Call) {
  const order = purchaseOrders.own(call, call.path.id)
  // `before` is the earlier offset, if there is one, so making it again keeps the weights agreed
  // on lines that still weigh the same.
  return offsetting.make(call, order, (before) => offsetFields(deliveredLines(call, order, before)))
}

export function offsetAsTyped(call: Call) {
  const { typed, order } = readTyped(call, call.input.steelItemList)
  // What was typed covers each line, so nothing needs to be carried over from an earlier offset.
  return offsetting.make(call, order, () => offsetFields(deliveredLines(call, order), typed))
}

export function editOffset(call: Call) {
  // Here the body is itself the list of lines, not an object that holds it.
  const { typed, order } = readTyped(call, call.body)
  const offset = offsets.first(call, { purchaseOrderId: order.id }) ?? refuse('该采购单尚未冲抵')
  call.subjects.add(offset.id)
  checkEditable(offsets, offset)
  // The lines below come from the stored offset, not from the waybills, so one whose weighings
  // have changed since must be stopped first.
  offsetting.checkCurrent(call, offset)
  offsets.update(call, offset, offsetFields(offset.lines, typed))
}
