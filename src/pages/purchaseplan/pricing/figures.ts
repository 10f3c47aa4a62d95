import { toNumber, type Figure } from '@common/decimal'
import type { PricingLine } from '@common/priced-line'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { money } from '@/utils/format'

export const tone = (isGood: boolean) => (isGood ? 'success' : 'danger')

const amount = (label: string, value: Figure): GridFigure => [label, money(value) || '暂无']

/** Green for a gain, red for anything else. */
const gain = (label: string, value: Figure): GridFigure =>
  money(value) ? [label, money(value), tone(toNumber(value) > 0)] : amount(label, value)

/** A line's prices and what follows from them. With one figure before, they fill rows of three. */
export const priceFigures = (line: PricingLine): GridFigure[] => [
  amount('自提价格', line.selfLiftPrice),
  amount('运费', line.freightPrice),
  amount('进价', line.purchasePrice),
  amount('当日网价', line.netPrice),
  gain('浮动价格', line.floatPrice),
  amount('结算价', line.statementPrice),
  gain('利润', line.profitPrice),
  ['年利率', toNumber(line.rate) ? `${line.rate}%` : '暂无'],
  amount('成本', line.costPrice),
  gain('平均利润', line.averageNetProfit),
  gain('净利润', line.netProfitPrice),
]
