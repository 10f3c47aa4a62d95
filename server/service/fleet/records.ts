import type { TruckRow } from '@common/fleet'
import type { Call } from '../core/call'
import { FirmKind } from '../core/kind'

/** Trucks and drivers belong to a carrier, as one firm keeps it among its partners. */
interface OfCarrier {
  companyId: number
}

interface TruckFields extends OfCarrier, Omit<TruckRow, 'id'> {
  driverIds: number[]
}

export const trucks = new FirmKind<TruckFields>('truck', {
  label: '车辆',
  indexes: ['companyId', 'truckNum'],
  search: (truck) => [truck.truckNum],
})

export const drivers = new FirmKind<OfCarrier & { realName: string; phonenumber: string }>(
  'driver',
  { label: '司机', indexes: ['companyId'] },
)

/** Those who drive this truck for this carrier; nobody where the carrier has no such truck. */
export function driversOf(call: Call, carrierId: number, truckNum: string) {
  const truck = trucks.first(call, { firm: call.firmId, companyId: carrierId, truckNum })
  return truck?.driverIds.map((id) => drivers.get(call, id)) ?? []
}
