import { toNumber, type Figure } from '@common/decimal'
import type { PricingLine } from '@common/priced-line'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { money, price } from '@/utils/format'

export const tone = (isGood: boolean) => (isGood ? 'success' : 'danger')

const orNone = (label: string, text: string): GridFigure => [label, text || '暂无']

/** Green for a gain, red for anything else. */
const gain = (label: string, value: Figure, format = money): GridFigure =>
  format(value) ? [label, format(value), tone(toNumber(value) > 0)] : orNone(label, '')

/** A line's prices and what follows from them. With one figure before, they fill rows of three. */
export const priceFigures = (line: PricingLine): GridFigure[] => [
  orNone('自提价格', price(line.selfLiftPrice)),
  orNone('运费', price(line.freightPrice)),
  orNone('进价', money(line.purchasePrice)),
  orNone('当日网价', price(line.netPrice)),
  gain('浮动价格', line.floatPrice, price),
  orNone('结算价', money(line.statementPrice)),
  gain('利润', line.profitPrice),
  ['年利率', toNumber(line.rate) ? `${line.rate}%` : '暂无'],
  orNone('成本', money(line.costPrice)),
  gain('平均利润', line.averageNetProfit),
  gain('净利润', line.netProfitPrice),
]
