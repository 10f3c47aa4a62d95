import type { PurchaseRetrieve, ReturnPart } from '@common/purchase-return'
import { REVIEW_IN_FORCE } from '@common/review'
import { LAPSED_STATE } from '../approvals/lapsing'
import { REVIEW_STATES } from '../approvals/review'
import type { Area } from '../core/area'
import type { Call, Context } from '../core/call'
import { follow } from '../core/kind'
import { rowsReply } from '../core/reply'
import { resource } from '../core/resource'
import { get, post } from '../core/route'
import { postReturn } from '../credits/keeping'
import { ORDER_PATH } from '../purchase/records'
import { returnAsTyped, returnFromWaybills, saveAdjustments } from './editing'
import { linesOn, type ReturnLineSide } from './lines'
import {
  RETURN_PATHS as PATHS,
  returnApproval,
  returning,
  returns,
  type ReturnRecord,
} from './records'
import { seedReturns } from './seed'

const returnView = ({ lines, basis, ...record }: ReturnRecord): PurchaseRetrieve => record

/** The pages take a side as a list of parts. Here it is one part, under the return's own id. */
const listSide = (side: ReturnLineSide) => (call: Call) => {
  const { id, lines } = returns.own(call, call.input.retrieveId)
  const part: ReturnPart = { id, steelItemList: linesOn(side, lines) }
  return rowsReply(part.steelItemList.length ? [part] : [])
}

/** The credits count a return's weights and adjustments for as long as it stands approved. */
function tellCredits(context: Context, { status, purchaseOrderId, lines }: ReturnRecord) {
  const counted = lines.map((line) => ({
    lineId: line.id,
    weight: line.actualWeight,
    adjustment: line.sdjustPrice,
  }))
  const order = { id: purchaseOrderId }
  postReturn(context, order, REVIEW_IN_FORCE.includes(status) ? counted : undefined)
}

/**
 * Returns and replenishment: what arrived of an order beside what was ordered, in money. The
 * credits count a short or surplus delivery at once, so an approved return adds only its
 * adjustments and the weights that were typed. Made again after a correction, it keeps the
 * adjustments. What it shares with an offset is in `settling.ts`.
 */
export const returnsArea: Area = {
  name: 'returns',
  routes: [
    ...resource(PATHS.record, returns, { list: { row: returnView }, getVisible: returnView }),
    post(`${PATHS.fromWaybills}/:id`, returnFromWaybills),
    post(`${ORDER_PATH}/addPurchaseTuiBu`, returnAsTyped),
    get(`${PATHS.returned}/list`, listSide('returned')),
    get(`${PATHS.replenished}/list`, listSide('replenished')),
    post(`${PATHS.returned}/updatePurchaseOrder`, saveAdjustments('returned')),
    post(
      `${PATHS.returned}/updatePurchasesteelPurchaseReplenishes`,
      saveAdjustments('replenished'),
    ),
  ],
  approvals: [returnApproval],
  follows: [...returning.follows, follow(returns, tellCredits)],
  dictionaries: { purchase_retrieve_status: [...REVIEW_STATES, ...LAPSED_STATE] },
  seed: seedReturns,
}
