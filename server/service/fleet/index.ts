import type { TruckDriver } from '@common/fleet'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { filterText, listPage } from '../core/resource'
import { get } from '../core/route'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { drivers, driversOf, trucks } from './records'
import { seedFleet } from './seed'

const carrierInPath = (call: Call) => partnerOf(call, call.path.carrierId, ROLE.carrier).id

const truckDrivers = (call: Call): TruckDriver[] =>
  driversOf(call, carrierInPath(call), call.path.truckNum).map(({ id, realName, phonenumber }) => ({
    userId: id,
    realName,
    phonenumber,
  }))

export const fleetArea: Area = {
  name: 'fleet',
  routes: [
    get('/express/tms/truckCompanybind/findListByCompanyId/:carrierId', (call) =>
      trucks.all(call, { companyId: carrierInPath(call) }),
    ),
    get('/express/express/drivinglicense/listByCarrier', (call) =>
      listPage(call, trucks, { firm: call.firmId, search: filterText(call.input.truckNum) }),
    ),
    get('/tms/truckCompanybind/findDriverList/:carrierId/:truckNum', truckDrivers),
  ],
  directorySizes: (call) => ({ steelDriverAmount: drivers.count(call, { firm: call.firmId }) }),
  seed: seedFleet,
}
