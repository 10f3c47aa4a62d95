import type { DriverField, TruckField } from '@common/fleet'
import type { Call, Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'

export const TRUCK_PATH = '/express/tms/truckCompanybind'
export const DRIVER_PATH = '/express/tms/drivercompanybind'

/** Trucks and drivers belong to a carrier, as one firm keeps it among its partners. */
interface OfCarrier {
  companyId: number
}

export type TruckFields = Record<TruckField | 'truckNum', string>
export type DriverFields = Record<DriverField, string>

/** Who drives what is stored on the truck alone. */
type StoredTruck = OfCarrier & TruckFields & { driverIds: number[] }
export type TruckRecord = Owned<StoredTruck>
export type DriverRecord = Owned<OfCarrier & DriverFields>

export const trucks = new FirmKind<StoredTruck>('truck', {
  label: '车辆',
  indexes: ['companyId', 'truckNum'],
  search: (truck) => [truck.truckNum],
})

export const drivers = new FirmKind<OfCarrier & DriverFields>('driver', {
  label: '司机',
  indexes: ['companyId'],
})

/** Those who drive this truck for this carrier; nobody where the carrier has no such truck. */
export function driversOf(call: Call, carrierId: number, truckNum: string) {
  const truck = trucks.first(call, { firm: call.firmId, companyId: carrierId, truckNum })
  return truck?.driverIds.map((id) => drivers.get(call, id)) ?? []
}

export const trucksOf = (context: Context, { id, companyId }: DriverRecord) =>
  trucks.all(context, { companyId }).filter((truck) => truck.driverIds.includes(id))
