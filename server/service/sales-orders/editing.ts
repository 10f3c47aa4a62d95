/*
 * Rewrites the stored lines of an open sales order from a posted form, together with its customer.
 * The order's state, the line ids, the amounts and the buyer are checked before the first write. A
 * stored line that the form leaves out stays as it is.
 */
import { z } from 'zod'
import { filterTime } from '@common/days'
import { isBilled, salesLineName } from '@common/sales-line'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { readBuyer } from './customers'
import { checkAmounts, priced, typedLine, type TypedLine } from './forms'
import {
  billedName,
  salesOrderFlow,
  salesOrderLines,
  salesOrders,
  UNBILL_FIRST,
  type SoldLine,
} from './records'

function edited(line: SoldLine, typed: TypedLine): SoldLine {
  // The form knows only the day; an unchanged one keeps its hour.
  const isSameDay = !typed.receiveTime || typed.receiveTime === filterTime(line.receiveTime ?? '')
  const changes = {
    ...priced(typed, salesLineName(line)),
    receiveTime: isSameDay ? line.receiveTime : typed.receiveTime,
  }
  // A billed line may be posted along with the others as long as its values equal the stored ones,
  // so a reopened order can still be edited around it.
  const isChanged = Object.entries(changes).some(
    ([name, value]) => line[name as keyof SoldLine] !== value,
  )
  if (isChanged && isBilled(line)) refuse(`${billedName(line)}，不能修改。${UNBILL_FIRST}`)
  return { ...line, ...changes }
}

/** Changes the customer and the lines' terms. Lines are deleted by a call of their own. */
export function editSalesOrder(call: Call) {
  const order = salesOrders.own(call, call.input.id)
  salesOrderFlow.check(call, order, 'edit')
  const { itemList } = parse(z.object({ itemList: field.list(typedLine) }), call.body)
  const stored = salesOrderLines.of(call, order)
  if (itemList.some((typed) => !stored.some(({ id }) => id === typed.id))) {
    refuse('销售单的产品已有变动，请返回后重新修改')
  }
  const lines = stored.map((line) => {
    const typed = itemList.find(({ id }) => id === line.id)
    return typed ? edited(line, typed) : line
  })
  // The limit holds for the whole order, so lines that were not posted count too.
  checkAmounts(lines)

  const buyer = readBuyer(call, order)
  if (buyer.buyerId !== order.buyerId && stored.some(isBilled))
    refuse(`销售单已有产品结算，不能更换客户。${UNBILL_FIRST}`)
  salesOrders.update(call, order, buyer)
  salesOrderLines.save(call, order, lines)
}
