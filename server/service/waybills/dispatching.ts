import { z } from 'zod'
import { toNumber } from '@common/decimal'
import { NO } from '@common/flag'
import { pick } from '@common/loose'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { OPERATION, WAYBILL } from '@common/waybill'
import type { Call, Context } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { driversOf, type DriverRecord } from '../fleet/records'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { goodsOf } from '../transport/publishing'
import {
  requirementFlow,
  requirementRow,
  requirements,
  type RequirementRecord,
} from '../transport/records'
import { BEFORE_LOADING } from './delivery'
import { lineFor, withTotals } from './lines'
import {
  isSigned,
  isUnderWay,
  partiesOf,
  track,
  UNDER_WAY,
  waybills,
  type WaybillRecord,
} from './records'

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

/** A waybill keeps its parties once the trip has ended: later trucks of the requirement may have others. */
export function keepParties(context: Context, waybill: WaybillRecord, before = waybill) {
  if (isUnderWay(waybill) === isUnderWay(before)) return
  const parties = partiesOf(requirements.get(context, waybill.requireId))
  waybills.update(context, waybill, { parties: isUnderWay(waybill) ? undefined : parties })
}

/** The requirement as it was for this truck. */
export function requirementOf(context: Context, waybill: WaybillRecord) {
  const requirement = requirementRow(requirements.get(context, waybill.requireId))
  const { deliverAddress, receiveAddress, parties } = waybill
  // An older version of the program doesn't keep them up: neither with the address nor on the road.
  const areCurrent = !isUnderWay(waybill) && parties?.receiveFullAddress === receiveAddress
  return {
    ...requirement,
    ...(areCurrent && parties),
    ...(requirement.deliverFullAddress !== deliverAddress && {
      publishDeliverProvince: '',
      publishDeliverCity: '',
      publishDeliverDistrict: '',
      publishDeliverAddress: deliverAddress,
    }),
    ...(requirement.receiveFullAddress !== receiveAddress && {
      publishReceiveProvince: '',
      publishReceiveCity: '',
      publishReceiveDistrict: '',
      publishReceiveAddress: receiveAddress,
    }),
  }
}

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

/** `held` after a correction from `former` to `present`. What it said otherwise before, it goes on saying. */
function corrected<Fields extends object>(
  held: Fields,
  former: Partial<Fields>,
  present: Partial<Fields>,
): Fields {
  const names = Object.keys(present) as (keyof Fields)[]
  const wrong = names.filter((name) => held[name] === former[name])
  return { ...held, ...pick(present, wrong) }
}

/**
 * Trucks on their way get a corrected address and remark too. The goods are called by their right names
 * until they are signed for, and corrected weights count until they are loaded.
 */
export function keepTrucks(
  context: Context & { subjects?: Set<number> },
  requirement: RequirementRecord,
  before = requirement,
) {
  // Corrected by itself, and not along with its order, it was wrong for what it has brought, too.
  const wasWrong = context.subjects?.has(requirement.id)
  const query = { purchaseOrderId: requirement.purchaseOrderId, requireId: requirement.id }
  for (const waybill of waybills.all(context, query)) {
    if (isSigned(waybill)) continue
    const { parties } = waybill
    const wasToldWrong = wasWrong && waybill.receiveAddress === before.receiveFullAddress
    const isWaiting = BEFORE_LOADING.includes(waybill.status)
    const itemList = waybill.itemList.map((line) => {
      const asked = requirement.itemList.find(
        ({ externalCode }) => externalCode === line.externalCode,
      )
      if (!asked) return line
      const preWeight = isWaiting ? toNumber(asked.publishWeight) : line.preWeight
      return { ...line, ...goodsOf(asked), preWeight }
    })
    waybills.update(context, waybill, {
      ...(wasToldWrong && {
        ...corrected(waybill, routeOf(before), routeOf(requirement)),
        parties: parties && corrected(parties, partiesOf(before), partiesOf(requirement)),
      }),
      ...(isUnderWay(waybill) && { ...routeOf(requirement), remark: requirement.remark }),
      itemList,
    })
  }
}

/** Drivers on the road are called by the name and the number on their waybill, so a correction reaches it. */
export function keepDriver(context: Context, { id, firmId, realName, phonenumber }: DriverRecord) {
  for (const waybill of waybills.all(context, { firm: firmId, status: UNDER_WAY })) {
    if (waybill.driverId !== id) continue
    waybills.update(context, waybill, {
      phonenumber: phonenumber || waybill.phonenumber,
      driver: realName || waybill.driver,
    })
  }
}
