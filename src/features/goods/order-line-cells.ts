import { toNumber } from '@common/decimal'
import type { GoodsItem, GoodsNames, LineTerms } from '@common/goods-line'
import { joined } from '@common/loose'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { money, price, weight } from '@/utils/format'

/** Where there is one: without it the line's total would not follow from its other figures. */
export const adjustmentCell = ({ sdjustPrice }: LineTerms): GridFigure[] =>
  toNumber(sdjustPrice) ? [['调整金额', money(sdjustPrice)]] : []

/** The figures on the card of a purchase order's line. */
export const orderLineCells = (line: GoodsItem, weightLabel = '采购重量'): GridFigure[] => [
  ['产地', line.goodsSteelmill],
  [weightLabel, weight(line.preWeight)],
  ['采购单价', price(line.unitPrice)],
  ['运费', price(line.freight)],
  ['运费总额', money(line.freightTotal)],
  ['合计单价', money(line.fsuunitPrice)],
  ['杂费', price(line.sundryCharges)],
  ['杂费总额', money(line.sundryTotalCharges)],
  ['小计不含运杂', money(line.totalPrice), true],
  ...adjustmentCell(line),
]

/** The subtitle of a card that has no cell for the origin. */
export const goodsDetails = (line: GoodsNames & { goodsSteelmill: string }) =>
  joined([line.goodsMaterial, line.goodsSteelmill, line.goodsSpec], '-')
