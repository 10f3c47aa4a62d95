import { LINE_BILLED, LINE_UNBILLED } from '@common/sales-line'
import type { Context } from '../core/call'
import { lineKind } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import { salesOrderLines, soldLineById, type SoldLine } from './records'

// How bills and statements mark the sales orders' lines that they hold.

function mark(context: Context, lineIds: number[], billing: Partial<SoldLine>) {
  const orderIds = new Set(lineIds.map((id) => soldLineById(context, id).bissinessId))
  for (const id of orderIds) {
    const lines = salesOrderLines
      .of(context, { id })
      .map((line) => (lineIds.includes(line.id) ? { ...line, ...billing } : line))
    salesOrderLines.save(context, { id }, lines)
  }
}

export const markBilled = (context: Context, lineIds: number[], billId: number) =>
  mark(context, lineIds, { statementStatus: LINE_BILLED, billId })

/** The line has left its statement, and can be billed again, under the steel mill that its purchase names by now. */
export function releaseLine(context: Context, lineId: number) {
  const { purchaseLineId } = soldLineById(context, lineId)
  const { goodsSteelmill } = lineKind<OrderLine>().get(context, purchaseLineId)
  mark(context, [lineId], { statementStatus: LINE_UNBILLED, billId: undefined, goodsSteelmill })
}
