import type { Check } from '@common/check'
import {
  DRIVER_FIELDS,
  PLATE_LENGTH,
  TRUCK_FIELDS,
  type DriverEntry,
  type TruckEntry,
} from '@common/fleet'

const blank = (fields: readonly string[]) => Object.fromEntries(fields.map((name) => [name, null]))

export const blankDriver = (): DriverEntry => blank(DRIVER_FIELDS)

export const blankTruck = (): TruckEntry => ({ carNum: [], truckNum: null, ...blank(TRUCK_FIELDS) })

/** `truckNum` keeps the last whole plate, so one that was shortened since shows in `carNum` alone. */
export const plateChecks = (truck: TruckEntry, missing: string): Check[] => [
  [truck.truckNum, missing],
  [truck.createTime || truck.carNum!.length >= PLATE_LENGTH.shortest, '请输入完整车牌号'],
]
