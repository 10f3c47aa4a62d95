import { sum } from '@common/decimal'
import { pick } from '@common/loose'
import { ENTERED_BY_HAND, GOODS_FIELDS, type StoredGoods } from '@common/warehouse'
import type { Call } from '../core/call'
import { inboundRows, outboundRows, stocks, type InboundRow } from './records'

// Stock is never added to or taken from: it is counted anew from the rows, so it cannot drift.

/** The stock line of these goods and this origin, made at their first arrival. */
export function stockLineOf(call: Call, goods: StoredGoods) {
  const { goodsSkuId, goodsSteelmill } = goods
  const lines = stocks.all(call, { firm: call.firmId, goodsSkuId })
  return (
    lines.find((line) => line.goodsSteelmill === goodsSteelmill) ??
    stocks.create(call, { ...pick(goods, GOODS_FIELDS), source: ENTERED_BY_HAND, stockWeight: 0 })
  )
}

export const drawnOf = (call: Call, row: InboundRow) =>
  outboundRows.sum(call, 'changeWeight', { orderNoId: row.id })

/** Brings these inbound rows, where they still exist, and their stock lines up to date. */
export function recount(call: Call, touched: InboundRow[]) {
  for (const { id } of touched) {
    const row = inboundRows.find(call, id)
    if (!row) continue
    inboundRows.update(call, row, { stockWeight: sum([row.changeWeight, -drawnOf(call, row)]) })
  }
  for (const stockId of new Set(touched.map((row) => row.stockId))) {
    const stockWeight = inboundRows.sum(call, 'stockWeight', { stockId })
    if (inboundRows.count(call, { stockId })) stocks.update(call, { id: stockId }, { stockWeight })
    else stocks.remove(call, { id: stockId })
  }
}
