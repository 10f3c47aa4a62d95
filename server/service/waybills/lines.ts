import { roundWeight, sumOf, toNumber } from '@common/decimal'
import type { RequireItem } from '@common/requirement'
import type { WaybillAccitem } from '@common/waybill'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'

/** A requirement's line on a truck, not weighed yet. */
export const lineFor = (
  { store }: Context,
  { publishWeight, remark, ...goods }: RequireItem,
): WaybillAccitem => ({
  ...goods,
  id: store.nextId(),
  preWeight: toNumber(publishWeight),
  actualWeight: null,
  dischargeWeight: null,
})

/** The lines, with the totals that follow from them. */
export const withTotals = (itemList: WaybillAccitem[]) => ({
  itemList,
  actualWeight: sumOf(itemList, (line) => line.actualWeight),
  dischargeWeight: sumOf(itemList, (line) => line.dischargeWeight),
})

/** The tonnes with which an unloaded line is offered for sale. */
export const weightOnOffer = (line: WaybillAccitem) =>
  toNumber(line.salesWeightNew ?? line.dischargeWeight)

/** No truck carries as many tonnes: such a figure was meant as kilograms, or mistyped. */
export const HEAVIEST = 10_000

const WEIGHT_NAMES = { actualWeight: '装车重量', dischargeWeight: '卸车重量' }

/** The line with one of its weights set; refuses what is no weight, naming the line. */
export function weighed(
  line: WaybillAccitem,
  which: keyof typeof WEIGHT_NAMES,
  tonnes: number | null,
  { needed = true } = {},
): WaybillAccitem {
  const name = `${line.goodsCate} ${line.goodsSpec}的${WEIGHT_NAMES[which]}`
  if (tonnes === null) return needed ? refuse(`请输入${name}`) : { ...line, [which]: null }
  if (Number.isNaN(tonnes) || tonnes < 0 || tonnes > HEAVIEST) refuse(`${name}有误`)
  return { ...line, [which]: roundWeight(tonnes) }
}
