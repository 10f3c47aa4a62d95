import type { Check } from '@common/check'
import type { Figure } from '@common/decimal'
import { salesTotals } from '@common/sales-line'
import { orderLineFigures, type OfferedLine, type OfferedWaybill } from '@common/sales-order'
import { money, weight } from '@/utils/format'

/** A line without a net price is not sold, so it must not count in the totals either. */
const isPriced = (line: OfferedLine) =>
  line.statementBasicprice != null &&
  line.statementBasicprice !== '' &&
  line.statementTrimprice != null &&
  line.statementFreight != null

/** The line as it is shown and sent. */
export function withPrice(line: OfferedLine): OfferedLine {
  if (!isPriced(line)) return { ...line, statementPrice: null, statementTotalPrice: null }
  const figures = orderLineFigures({ ...line, statementWeight: line.dischargeWeight })
  const price = money(figures.statementPrice)
  return {
    ...line,
    statementPrice: price,
    unitPrice: price,
    statementTotalPrice: money(figures.statementTotalPrice),
  }
}

const linesOf = (waybills: OfferedWaybill[]) => waybills.flatMap(({ itemList }) => itemList)

export function waybillTotals(waybills: OfferedWaybill[]) {
  const sold = linesOf(waybills).filter(isPriced).map(withPrice)
  const totals = salesTotals(
    sold.map((line) => ({ ...line, statementWeight: line.dischargeWeight })),
  )
  return { totalWeight: weight(totals.totalWeight), totalPrice: money(totals.totalPrice) }
}

/** What is typed is text, so a "0" passes and a 0 that came with the draft does not. */
const isEntered = (figure: Figure) => !!figure

export const saleChecks = (waybills: OfferedWaybill[]): Check[] => [
  [waybills.length, '没有可以销售的产品'],
  ...linesOf(waybills).flatMap((line): Check[] => [
    [isEntered(line.statementTrimprice), '请输入调整幅度'],
    [isEntered(line.statementFreight), '请输入运费'],
  ]),
]

export const sentWaybill = (waybill: OfferedWaybill): OfferedWaybill => ({
  ...waybill,
  itemList: waybill.itemList?.map((line) => ({ ...withPrice(line), remark: line.remark?.trim() })),
})
