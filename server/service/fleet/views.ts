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
import type { Context } from '../core/call'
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

const truckEntry = (truck: TruckRecord) => ({
  ...pick(truck, ['id', 'createTime', 'truckNum', ...TRUCK_FIELDS]),
  removed: NO,
})

const driverEntry = (driver: DriverRecord) => ({
  ...pick(driver, ['id', 'createTime', ...DRIVER_FIELDS]),
  removed: NO,
})

export const truckView = (truck: TruckRecord, context: Context): Truck => ({
  ...truckEntry(truck),
  ...carrierOf(context, truck),
  driverList: truck.driverIds.map((id) => driverEntry(drivers.get(context, id))),
})

export const driverView = (driver: DriverRecord, context: Context): Driver => ({
  ...driverEntry(driver),
  ...carrierOf(context, driver),
  truckList: trucksOf(context, driver).map(truckEntry),
})
