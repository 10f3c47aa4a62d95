import { toNumber, type Figure } from '@common/decimal'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { money, weight } from '@/utils/format'

/** For a cell that shows its figure unformatted, and takes 0 for none. */
export const unlessZero = (value: Figure) => (toNumber(value) ? value : null)

export const withUnit = (value: Figure, unit: string) =>
  value == null || value === '' ? '' : value + unit

/** The row under the lines of a sales order, a bill or a statement. */
export const totalFigures = (totals: { totalWeight: Figure; totalPrice: Figure }): GridFigure[] => [
  ['总重量：', withUnit(weight(totals.totalWeight), '吨')],
  ['总金额：', withUnit(money(totals.totalPrice), '元'), true],
]
