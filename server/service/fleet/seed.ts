import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { demoPartner } from '../partners/demo'
import { ROLE } from '../partners/records'
import { PARTNERS } from '../partners/seed'
import { drivers, trucks } from './records'

/** Trucks of the buying firm's carriers, for other seeds and for tests. */
export const TRUCKS = {
  usual: { carrier: PARTNERS.carrier, truckNum: '冀B6K218', drivers: ['赵铁柱', '孙建军'] },
  second: { carrier: PARTNERS.carrier, truckNum: '冀B9F507', drivers: ['李保田'] },
  withoutDriver: { carrier: PARTNERS.carrier, truckNum: '冀B3M862', drivers: [] },
  ofOtherCarrier: {
    carrier: PARTNERS.carrierWithChoices,
    truckNum: '沪D58T16',
    drivers: ['钱大勇', '冯长顺'],
  },
}

export type DemoTruck = (typeof TRUCKS)[keyof typeof TRUCKS]

const CATEGORIES = ['半挂式平板', '重型货车', '全挂式平板', '普通货车']

function keepTrucks(trader: Actor, fleet: DemoTruck[]) {
  const { call } = trader
  fleet.forEach(({ carrier, truckNum, drivers: names }, serial) => {
    const companyId = demoPartner(trader, carrier, ROLE.carrier).id
    const driverIds = names.map(
      (realName, at) =>
        drivers.create(call, { companyId, realName, phonenumber: `137000055${serial}${at}` }).id,
    )
    const truckCate = CATEGORIES[serial]
    trucks.create(call, { companyId, truckNum, truckCate, truckImage: '', driverIds })
  })
}

export function seedFleet({ as }: Demo) {
  keepTrucks(as(PEOPLE.trader), Object.values(TRUCKS))
  keepTrucks(as(PEOPLE.supplierTrader), [TRUCKS.usual, TRUCKS.second])
}
