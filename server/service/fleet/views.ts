/*
 * Shapes stored trucks and drivers for the pages: short rows for lists, and full views in which a
 * truck carries its drivers or a driver their trucks. The carrier's name is looked up at each
 * reading, as the records hold only its id.
 */
import { NO } from '@common/flag'
import {
  DRIVER_FIELDS,
  TRUCK_FIELDS,
  type Driver,
  type DriverRow,
  type Truck,
  type TruckRow,
} from '@common/fleet'
import { pick } from '@common/loose'
import type { Call, Context } from '../core/call'
import { partners } from '../partners/records'
import { drivers, trucksOf, type DriverRecord, type TruckRecord } from './records'

const carrierOf = (context: Context, { companyId }: { companyId: number }) => ({
  companyId,
  companyName: partners.get(context, companyId).entName,
})

export const truckRow = (context: Context, truck: TruckRecord): TruckRow => ({
  ...pick(truck, ['id', 'truckNum', 'truckCate', 'truckImage']),
  ...carrierOf(context, truck),
})

export const driverRow = (context: Context, driver: DriverRecord): DriverRow => ({
  ...pick(driver, ['id', 'realName', 'phonenumber']),
  ...carrierOf(context, driver),
})

/**
 * Used for the record itself and inside the other side's list. It leaves out the bindings, so
 * views do not nest without end. The form sends `removed` back as 1 to unbind.
 */
const truckEntry = (truck: TruckRecord) => ({
  ...pick(truck, ['id', 'createTime', 'truckNum', ...TRUCK_FIELDS]),
  removed: NO,
})

const driverEntry = (driver: DriverRecord) => ({
  ...pick(driver, ['id', 'createTime', ...DRIVER_FIELDS]),
  removed: NO,
})

/** The form saves the listed drivers too, so the page comes to know their latest saves. */
export function truckView(truck: TruckRecord, call: Call): Truck {
  for (const id of truck.driverIds) call.subjects.add(id)
  const driverList = truck.driverIds.map((id) => driverEntry(drivers.get(call, id)))
  return { ...truckEntry(truck), ...carrierOf(call, truck), driverList }
}

export function driverView(driver: DriverRecord, call: Call): Driver {
  // A driver's record does not name its trucks, so they are found by searching those of the
  // carrier.
  const bound = trucksOf(call, driver)
  for (const { id } of bound) call.subjects.add(id)
  return { ...driverEntry(driver), ...carrierOf(call, driver), truckList: bound.map(truckEntry) }
}
