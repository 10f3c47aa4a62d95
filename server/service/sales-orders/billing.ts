import { LINE_BILLED, LINE_UNBILLED } from '@common/sales-line'
import type { Context } from '../core/call'
import { salesOrderLines, soldLineById } from './records'

// How bills and statements mark the sales orders' lines that they hold.

function mark(context: Context, lineIds: number[], statementStatus: number) {
  const orderIds = new Set(lineIds.map((id) => soldLineById(context, id).bissinessId))
  for (const id of orderIds) {
    const lines = salesOrderLines
      .of(context, { id })
      .map((line) => (lineIds.includes(line.id) ? { ...line, statementStatus } : line))
    salesOrderLines.save(context, { id }, lines)
  }
}

export const markBilled = (context: Context, lineIds: number[]) =>
  mark(context, lineIds, LINE_BILLED)

/** The line has left its statement, and can be billed again. */
export const releaseLine = (context: Context, lineId: number) =>
  mark(context, [lineId], LINE_UNBILLED)
