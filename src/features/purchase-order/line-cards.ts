/*
 * Two ways to turn a goods line into the cells of its card: one for a line of an order being made,
 * which leaves the layout to `orderLineCells`, and one for a stored order, which spells out its
 * own cells and adds a subtitle.
 */
import type { GoodsItem } from '@common/goods-line'
import { joined } from '@common/loose'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { orderLineCells } from '@/features/goods/order-line-cells'
import { money, price, weight } from '@/utils/format'

/** What the card of a goods line shows. */
export type Card = (line: GoodsItem) => { subtitle?: string; cells: GridFigure[] }

/**
 * A total of 0 or an empty one is passed on as null, on a copy, so the line itself keeps its
 * value.
 */
export const newOrderCard: Card = (line) => ({
  cells: orderLineCells({ ...line, totalPrice: line.totalPrice || null }, '采购重量:吨'),
})

export const storedOrderCard: Card = (line) => ({
  subtitle: joined([line.goodsMaterial, line.goodsSpec, line.goodsSteelmill || '暂无'], '-'),
  cells: [
    ['采购重量', weight(line.preWeight)],
    ['运费', price(line.freight)],
    ['杂费', price(line.sundryCharges)],
    ['采购单价', price(line.unitPrice)],
    ['运费总额', money(line.freightTotal)],
    ['杂费总额', money(line.sundryTotalCharges)],
    ['调整金额', money(line.sdjustPrice || 0)],
    ['小计不含运杂', money(line.totalPrice), true],
  ],
})
