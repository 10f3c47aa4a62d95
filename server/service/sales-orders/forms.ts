import { z } from 'zod'
import { namedChecks } from '@common/check'
import { roundMoney, toNumber } from '@common/decimal'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import {
  salesLineChecks,
  salesLineName,
  salesTotals,
  withSalesFigures,
  type SalesFigures,
} from '@common/sales-line'
import { orderLineFigures, soldLineChecks } from '@common/sales-order'
import { field, insist } from '../core/fields'
import { refuse } from '../core/reply'
import type { DeliveredGoods } from './records'

/** What may be typed on a line of a bill or a statement. */
export const typedTerms = z.object({
  id: field.id,
  statementWeight: field.weight,
  statementBasicprice: field.number,
  statementTrimprice: field.number,
  statementInterest: field.number,
  statementFreight: field.number,
})

/** The typed terms of a bill's or a statement's line as they are stored, with their figures. */
export function settledTerms(typed: Omit<z.output<typeof typedTerms>, 'id'>, line: DeliveredGoods) {
  insist(salesLineChecks(typed, salesLineName(line)))
  return withSalesFigures({
    statementWeight: toNumber(typed.statementWeight),
    statementBasicprice: typed.statementBasicprice ?? 0,
    statementTrimprice: typed.statementTrimprice ?? 0,
    statementInterest: typed.statementInterest ?? 0,
    statementFreight: typed.statementFreight ?? 0,
  })
}

/** What may be typed on a sales order's line. */
export const typedLine = typedTerms.omit({ statementInterest: true }).extend({
  statementTotalPrice: field.number,
  receiveTime: field.day,
  remark: field.text,
})

export type TypedLine = z.output<typeof typedLine>

/** The same for a sales order's line, named in refusals. Only here does an amount that was typed stand. */
export function priced(typed: TypedLine, name: string) {
  const terms = {
    statementWeight: toNumber(typed.statementWeight),
    statementBasicprice: typed.statementBasicprice ?? 0,
    statementTrimprice: typed.statementTrimprice ?? 0,
    statementFreight: typed.statementFreight ?? 0,
  }
  const figures = orderLineFigures(terms)
  const statementTotalPrice = roundMoney(typed.statementTotalPrice ?? figures.statementTotalPrice)
  const line = { ...terms, ...figures, statementTotalPrice, remark: typed.remark }
  insist(namedChecks(soldLineChecks(line), name))
  return line
}

export function checkAmounts(lines: SalesFigures[]) {
  if (salesTotals(lines).totalPrice > LARGEST_FIGURE) refuse(TOO_MUCH)
}
