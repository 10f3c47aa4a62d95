import type { TruckDriver } from '@common/fleet'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { filterText, listPage, resource } from '../core/resource'
import { get, post, put } from '../core/route'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { DRIVER_PATH, drivers, driversOf, TRUCK_PATH, trucks } from './records'
import { addDriver, addTruck, editDriver, editTruck } from './saving'
import { seedFleet } from './seed'
import { driverRow, driverView, truckRow, truckView } from './views'

const carrierInPath = (call: Call) => partnerOf(call, call.path.carrierId, ROLE.carrier).id

const truckDrivers = (call: Call): TruckDriver[] =>
  driversOf(call, carrierInPath(call), call.path.truckNum).map(({ id, realName, phonenumber }) => ({
    userId: id,
    realName,
    phonenumber,
  }))

function listTrucks(call: Call) {
  const scope = { firm: call.firmId, search: filterText(call.input.truckNum) }
  return listPage(call, trucks, scope, { row: (truck) => truckRow(call, truck) })
}

const listDrivers = (call: Call) =>
  listPage(
    call,
    drivers,
    { firm: call.firmId },
    { contain: ['phonenumber'], row: (driver) => driverRow(call, driver) },
  )

/**
 * Each carrier's trucks, known by their plates, and drivers, known by their phone numbers. Saving a
 * truck also saves the drivers in its list and binds them to it, and the other way round. A plate
 * or number that the carrier already has binds that record.
 */
export const fleetArea: Area = {
  name: 'fleet',
  routes: [
    get(`${TRUCK_PATH}/truckList`, listTrucks),
    ...resource(TRUCK_PATH, trucks, { getVisible: truckView }),
    post(`${TRUCK_PATH}/addTruckWithDriver`, addTruck),
    put(`${TRUCK_PATH}/editTruckWithDriver`, editTruck),

    get(`${DRIVER_PATH}/driverList`, listDrivers),
    ...resource(DRIVER_PATH, drivers, { getVisible: driverView }),
    post(`${DRIVER_PATH}/addDriverWithTruck`, addDriver),
    put(`${DRIVER_PATH}/editDriverWithTruck`, editDriver),

    // The steps of a dispatch.
    get(`${TRUCK_PATH}/findListByCompanyId/:carrierId`, (call) =>
      trucks.all(call, { companyId: carrierInPath(call) }).map((truck) => truckRow(call, truck)),
    ),
    get('/express/express/drivinglicense/listByCarrier', listTrucks),
    get('/tms/truckCompanybind/findDriverList/:carrierId/:truckNum', truckDrivers),
  ],
  directorySizes: (call) => ({ steelDriverAmount: drivers.count(call, { firm: call.firmId }) }),
  seed: seedFleet,
}
