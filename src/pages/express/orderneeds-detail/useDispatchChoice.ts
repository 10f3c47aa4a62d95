/*
 * Keeps the choice of a carrier, a truck and a driver in two refs and three paged lists. The lists
 * are set to manual and are searched when their step is reached. They read the refs at that
 * moment, so a choice has to be stored before the next list is searched. At the end dispatchTo
 * flattens the carrier, the truck and the driver into one record.
 */
import { shallowRef } from 'vue'
import type { TruckDriver, TruckRow } from '@common/fleet'
import type { Id, ListQuery } from '@common/protocol'
import type { Dispatch } from '@common/requirement'
import type { LogisticsCarrier } from '@common/tenant'
import { findListByCompanyId, listtruckByCarrier } from '@/api/express/drivinglicense'
import { getPurchaseorder } from '@/api/purchaseorder'
import { dataOf } from '@/api/request'
import { wuliuCarrierList } from '@/api/tenant'
import { findDriverList } from '@/api/user'
import { usePagedList } from '@/composables/usePagedList'

/** An order that pays freight has agreed on its carrier, and no other is offered. */
async function offeredCarriers(query: ListQuery, orderId?: Id) {
  if (orderId == null) return wuliuCarrierList(query)
  const order = dataOf(await getPurchaseorder(orderId))
  // With a carrier on the order and a carrierPrice of 85, the list is that carrier alone and the
  // query is not applied to it. With a price of 0 the general list answers the query.
  return order.carrier && order.carrierPrice > 0 ? [order.carrier] : wuliuCarrierList(query)
}

/** The three steps to a dispatch: a carrier, one of its trucks, a driver of that truck. */
export function useDispatchChoice(orderId: () => Id | undefined) {
  const carrier = shallowRef<LogisticsCarrier>()
  const truck = shallowRef<TruckRow>()

  const onDemand = { manual: true }
  const carriers = usePagedList<LogisticsCarrier>(
    (query) => offeredCarriers(query, orderId()),
    onDemand,
  )
  // A plate is searched without a carrier id, so trucks of other carriers can turn up. With no
  // plate the list needs a chosen carrier, whose id it reads.
  const trucks = usePagedList<TruckRow>(
    ({ truckNum }) =>
      truckNum
        ? listtruckByCarrier({ truckNum, pageNum: 1, pageSize: 10_000 })
        : findListByCompanyId(carrier.value!.id),
    onDemand,
  )
  // Asks by plate and carrier together, so a truck found by its plate may yield no drivers when
  // they work for another carrier.
  const drivers = usePagedList<TruckDriver>(
    () => findDriverList(truck.value!.truckNum, carrier.value!.id),
    onDemand,
  )

  function showCarriers(entName = '') {
    // Both choices are dropped, so that no truck is left over from an earlier carrier.
    carrier.value = truck.value = undefined
    carriers.search({ entName })
  }

  function showTrucks(truckNum = '') {
    truck.value = undefined
    trucks.search({ truckNum })
  }

  return {
    carrier,
    truck,
    carriers,
    trucks,
    drivers,
    showCarriers,
    /** Clearing the plate starts over. */
    searchPlate: (truckNum: string) => (truckNum ? showTrucks(truckNum) : showCarriers()),
    chooseCarrier(row: LogisticsCarrier) {
      // Must come first, as the truck search that follows reads this carrier's id.
      carrier.value = row
      showTrucks()
    },
    chooseTruck(row: TruckRow) {
      truck.value = row
      drivers.search({})
    },
    // From the drivers this just clears the truck, without a new search, so the trucks found
    // before are still there. From the trucks it starts over with an unfiltered search for
    // carriers.
    stepBack: () => (truck.value ? (truck.value = undefined) : showCarriers()),
    // Needs both a carrier and a truck to be chosen, and throws otherwise. The carrier's id and
    // name each go out under two keys.
    dispatchTo(driver: TruckDriver): Dispatch {
      const { id, entName, corporateName, tel } = carrier.value!
      return {
        carrierTenantId: id,
        entId: id,
        transportCompany: entName,
        entName,
        transportContact: corporateName,
        transportContactTel: tel,
        truckNum: truck.value!.truckNum,
        driverId: driver.userId,
        driverName: driver.realName,
        phonenumber: driver.phonenumber,
      }
    },
  }
}
