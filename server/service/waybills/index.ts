import { OPERATION, WAYBILL_STATES, type WaybillDetail } from '@common/waybill'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { follow } from '../core/kind'
import { listPage, resource } from '../core/resource'
import { get, post } from '../core/route'
import { drivers } from '../fleet/records'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { REQUIREMENT_PATH, requirements } from '../transport/records'
import { keepRequirements } from './corrections'
import { demandOf, finishReopened, keepDelivery, keepToCutOrder } from './delivery'
import {
  dispatchTruck,
  finishDispatch,
  keepDriver,
  keepParties,
  keepTrucks,
  requirementOf,
} from './dispatching'
import { editWaybill } from './editing'
import { listRatings, rateWaybill } from './rating'
import { keepReceipt, receiptRoutes, signedFor } from './receipts'
import {
  carriageOf,
  trackOf,
  WAYBILL_PATHS as PATHS,
  waybillRow,
  waybills,
  type WaybillRecord,
} from './records'
import { seedWaybills } from './seed'
import { confirmLoading, confirmUnloading, reject } from './steps'

function detail(waybill: WaybillRecord, call: Call): WaybillDetail {
  call.subjects.add(waybill.id)
  const requirement = requirementOf(call, waybill)
  const { pushCompany, pushName, pushTel, publishReceiveCompany } = requirement
  return {
    model: waybillRow(waybill),
    require: requirement,
    orderInfo: { pushCompany, pushName, pushTel, publishReceiveCompany },
    itemList: waybill.itemList,
    requireItem: requirement.itemList.map((item) => ({ ...item, expressOrderId: requirement.id })),
    trackList: trackOf(call, waybill),
  }
}

/** The supplier that an order was pushed to sees the order, but none of the buyer's waybills. */
const listOfOrder = (call: Call) =>
  waybills
    .all(call, {
      purchaseOrderId: purchaseOrders.visible(call, call.path.id).id,
      firm: call.firmId,
    })
    .map(waybillRow)

/**
 * A waybill is one trip of one truck, made when that is dispatched to a requirement. It ends
 * unloaded, or irregular: then it has carried nothing, and its goods can be published again, after
 * which they are no longer this trip's. Its lines, like the requirement's, name the order's line in
 * `externalCode`. When the last trip of an order ends, `delivery.ts` adds up what has arrived of each
 * line, and the order takes that in; a corrected waybill does so again.
 *
 * A correction may set any state, so it stands outside `waybillFlow`. The driver's own steps stand
 * in that table, though only seeds and tests take them, through `tripOf`. An unloaded waybill has a
 * receipt, which the receiver signs; then the waybill can be rated once.
 */
export const waybillsArea: Area = {
  name: 'waybills',
  routes: [
    post(`${REQUIREMENT_PATH}/dispatchCarrierAndTruck`, dispatchTruck),
    post(`${REQUIREMENT_PATH}/finishDispatch/:id`, finishDispatch),
    get(PATHS.list, (call) => listPage(call, waybills, { firm: call.firmId }, { row: waybillRow })),
    get(`${ORDER_PATH}/listWaybillByPurchaseOrder/:id`, listOfOrder),
    ...resource(PATHS.detail, waybills, { getVisible: detail }),
    // What the yard reports goes into the waybill as the office has corrected it meanwhile.
    post(`${PATHS.verify}/entruckApplyAndPass`, confirmLoading('load'), { adds: true }),
    post(`${PATHS.verify}/entruckAgree`, confirmLoading('passLoading'), { adds: true }),
    post(`${PATHS.verify}/entruckReject`, reject('rejectLoading', OPERATION.loadingRejected)),
    post(`${PATHS.verify}/unloadApplyAndPass`, confirmUnloading('unload'), { adds: true }),
    post(`${PATHS.verify}/unloadAgree`, confirmUnloading('passUnloading')),
    post(`${PATHS.verify}/unloadReject`, reject('rejectUnloading', OPERATION.unloadingRejected)),
    post(PATHS.edit, editWaybill),
    post(PATHS.rate, rateWaybill),
    get(`${PATHS.rate}/getTenantEvaluate`, listRatings),
    ...receiptRoutes,
  ],
  follows: [
    follow(drivers, keepDriver),
    follow(requirements, keepTrucks),
    follow(waybills, keepParties),
    follow(waybills, keepReceipt, signedFor),
    follow(waybills, finishReopened),
    follow(purchaseOrders, keepRequirements),
    follow(purchaseOrders, keepToCutOrder),
    follow(requirements, keepDelivery, demandOf),
    follow(waybills, keepDelivery, carriageOf),
  ],
  dictionaries: { express_accept_status: WAYBILL_STATES },
  seed: seedWaybills,
}
