import { z } from 'zod'
import { toNumber } from '@common/decimal'
import { NO } from '@common/flag'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { OPERATION, TRIP_ENDED, WAYBILL, type WaybillAccitem } from '@common/waybill'
import type { Call, Context } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { driversOf, type DriverRecord } from '../fleet/records'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { requirementFlow, requirements, type RequirementRecord } from '../transport/records'
import { BEFORE_LOADING } from './delivery'
import { lineFor, withTotals } from './lines'
import { track, waybills } from './records'

const choice = z.object({ carrierTenantId: field.id, truckNum: field.text, driverId: field.id })

/** Where the order pays freight, it is owed to the order's carrier, so no other may carry. */
function carrierFor(call: Call, { carrierId, carrierPrice }: PurchaseOrderRecord, id: unknown) {
  const carrier = partnerOf(call, id, ROLE.carrier)
  if (carrierPrice > 0 && carrierId !== carrier.id) refuse('只能指派给采购单约定的承运商')
  return carrier
}

/** What a waybill repeats of its requirement, for lists to show. */
const routeOf = (requirement: RequirementRecord) => ({
  deliverAddress: requirement.deliverFullAddress,
  receiveAddress: requirement.receiveFullAddress,
})

/** Each dispatch is one trip of one truck, and makes its waybill. */
export function dispatchTruck(call: Call) {
  const { carrierTenantId, truckNum, driverId } = parse(choice, call.body)
  const requirement = requirements.own(call, call.input.requireId)
  const order = purchaseOrders.get(call, requirement.purchaseOrderId)
  if (order.status === PURCHASE_ORDER.returned) refuse('采购单已退款退货，不能再指派')
  requirementFlow.move(call, requirement, 'dispatch')
  const carrier = carrierFor(call, order, carrierTenantId)
  const driver =
    driversOf(call, carrier.id, truckNum).find(({ id }) => id === driverId) ??
    refuse('该承运商没有这辆车或这位司机，请重新选择')

  const waybill = waybills.create(call, {
    ...routeOf(requirement),
    status: WAYBILL.awaitsLoading,
    requireId: requirement.id,
    purchaseOrderId: order.id,
    tenantId: call.firmId,
    carrierTenantId: carrier.id,
    transportCompany: carrier.entName,
    truckNum,
    driverId: driver.id,
    driver: driver.realName,
    phonenumber: driver.phonenumber,
    ...withTotals(requirement.itemList.map((item) => lineFor(call, item))),
    remark: requirement.remark,
    evaluate: NO,
  })
  call.touched.add(besides(order.id))
  track(call, waybill, OPERATION.created, { handleUserName: waybill.driver })
  return { id: waybill.id }
}

export function finishDispatch(call: Call) {
  requirementFlow.move(call, requirements.own(call, call.path.id), 'finish')
}

/** Trucks that are dispatched already get a corrected address too, and corrected weights until loaded. */
export function keepTrucks(context: Context, requirement: RequirementRecord) {
  const query = { purchaseOrderId: requirement.purchaseOrderId, requireId: requirement.id }
  const askedOf = (line: WaybillAccitem) =>
    requirement.itemList.find(({ externalCode }) => externalCode === line.externalCode)
  for (const waybill of waybills.all(context, query)) {
    const itemList = waybill.itemList.map((line) => ({
      ...line,
      preWeight: toNumber(askedOf(line)?.publishWeight ?? line.preWeight),
    }))
    const isWaiting = BEFORE_LOADING.includes(waybill.status)
    waybills.update(context, waybill, {
      ...routeOf(requirement),
      ...(isWaiting ? { itemList } : {}),
    })
  }
}

const UNDER_WAY = Object.values(WAYBILL).filter((status) => !TRIP_ENDED.includes(status))

/** Drivers on the road are called by the name and the number on their waybill, so a correction reaches it. */
export function keepDriver(context: Context, { id, firmId, realName, phonenumber }: DriverRecord) {
  if (!phonenumber) return
  for (const waybill of waybills.all(context, { firm: firmId, status: UNDER_WAY })) {
    if (waybill.driverId !== id) continue
    waybills.update(context, waybill, { phonenumber, driver: realName || waybill.driver })
  }
}
