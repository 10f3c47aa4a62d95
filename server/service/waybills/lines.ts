import { sumOf, toNumber } from '@common/decimal'
import type { RequireItem } from '@common/requirement'
import {
  truckWeightChecks,
  truckWeightName,
  type TruckWeight,
  type WaybillAccitem,
} from '@common/waybill'
import type { Context } from '../core/call'
import { insist } from '../core/fields'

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

/** The line with one of its weights set; refuses what is no weight, naming the line. */
export function weighed(
  line: WaybillAccitem,
  which: TruckWeight,
  tonnes: number | null,
  { needed = true } = {},
): WaybillAccitem {
  if (needed) insist([[tonnes !== null, `请输入${truckWeightName(line, which)}`]])
  insist(truckWeightChecks(line, which, tonnes))
  return { ...line, [which]: tonnes }
}
