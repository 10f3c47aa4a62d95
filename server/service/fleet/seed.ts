/*
 * Fills the demo with trucks and drivers by posting to the same routes as the forms, so the
 * records pass the same checks and bindings. `TRUCKS` is the shared description: `seedFleet` hands
 * it to `keepTrucks` once for the buying firm and in part for the supplier's, and each trader's
 * carriers are looked up among their own partners.
 */
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { demoPartner } from '../partners/demo'
import { ROLE } from '../partners/records'
import { PARTNERS } from '../partners/seed'
import { DRIVER_PATH, TRUCK_PATH } from './records'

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

/**
 * Taken by a truck's position in the fleet, so a fifth truck would get no category.
 */
const CATEGORIES = ['半挂式平板', '重型货车', '全挂式平板', '普通货车']

const TRUCK_PAPERS = {
  overallDimension: '13.75',
  truckLoadWeight: '33',
  drivingImagePositive: DEMO_FILES.licence,
  drivingImageCopy: DEMO_FILES.licence,
  roadTransportPositive: DEMO_FILES.licence,
  truckImage: DEMO_FILES.truck,
}
const DRIVER_PAPERS = {
  idcardNum: '13020019800101001X',
  cardUrlPositive: DEMO_FILES.idCard,
  licenseImagePositive: DEMO_FILES.licence,
  licenseImageOther: DEMO_FILES.licence,
  qualificationPositive: DEMO_FILES.licence,
}

const carrierId = (trader: Actor, name: string) => demoPartner(trader, name, ROLE.carrier).id

/** The usual truck and its first driver have their papers; the others' are still to come. */
async function keepTrucks(trader: Actor, fleet: DemoTruck[]) {
  // Phone numbers are built from both positions: the second driver of the first truck gets
  // 13700005501, the first of the fourth 13700005530. Both positions must stay below 10 to keep
  // eleven digits.
  for (const [serial, truck] of fleet.entries()) {
    // Compares the object itself, so a copy of the usual truck would get no papers.
    const hasPapers = truck === TRUCKS.usual
    await trader.post(`${TRUCK_PATH}/addTruckWithDriver`, {
      companyId: carrierId(trader, truck.carrier),
      truckNum: truck.truckNum,
      truckCate: CATEGORIES[serial],
      ...(hasPapers && TRUCK_PAPERS),
      driverList: truck.drivers.map((realName, at) => ({
        realName,
        phonenumber: `137000055${serial}${at}`,
        ...(hasPapers && at === 0 && DRIVER_PAPERS),
      })),
    })
  }
}

export async function seedFleet({ as }: Demo) {
  const trader = as(PEOPLE.trader)
  await keepTrucks(trader, Object.values(TRUCKS))
  // Positions start again at 0, so these drivers repeat the names and numbers above, as separate
  // records of the other firm.
  await keepTrucks(as(PEOPLE.supplierTrader), [TRUCKS.usual, TRUCKS.second])

  // A driver with neither a name nor a truck yet.
  await trader.post(`${DRIVER_PATH}/addDriverWithTruck`, {
    companyId: carrierId(trader, PARTNERS.carrierWithChoices),
    phonenumber: '13700005590',
  })
}
