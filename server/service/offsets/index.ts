/*
 * Puts the offsets behind their routes and passes their result on to the waybills. Making and
 * editing are left to the functions of `./editing`, while this code shapes the answers. Whenever
 * an offset changes, `tellWaybills` writes its weights to the lines of the order's waybills or
 * takes them off again, depending on the offset's status.
 */
import { sumOf } from '@common/decimal'
import type { Offset, OffsetGroup, OffsetLine, OffsetRow } from '@common/offset'
import { REVIEW_IN_FORCE } from '@common/review'
import { LAPSED_STATE } from '../approvals/lapsing'
import { REVIEW_STATES } from '../approvals/review'
import type { Area } from '../core/area'
import type { Call, Context } from '../core/call'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { get, post } from '../core/route'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { purchaseOrderView } from '../purchase/views'
import { waybills } from '../waybills/records'
import { deliveredLines, editOffset, offsetAsTyped, offsetFromWaybills } from './editing'
import {
  OFFSET_PATHS as PATHS,
  offsetApproval,
  offsets,
  offsetting,
  type OffsetRecord,
} from './records'
import { seedOffsets } from './seed'

/**
 * Lists do without the lines and the basis; a single offset shows its lines in groups instead.
 */
const offsetRow = ({ lines, basis, ...record }: OffsetRecord): OffsetRow => record

/**
 * Gathers the lines with a weight on this side, so a line with both weights stands in both groups.
 * Returns of 0.3 and 0 give one group of one line with a total of 0.3; with none at all the answer
 * is an empty list, not a group of zero.
 */
function groupsOf(lines: OffsetLine[], side: 'ruturnWeight' | 'replenishWeight'): OffsetGroup[] {
  const steelItemList = lines.filter((line) => line[side])
  const totalWeight = sumOf(steelItemList, (line) => line[side])
  return totalWeight ? [{ steelItemList, totalWeight }] : []
}

/**
 * The addresses are not stored in the offset but read from its order at each call.
 */
const offsetView = (offset: OffsetRecord, call: Call): Offset => ({
  ...offsetRow(offset),
  receiveAddressList: purchaseOrderView(call, purchaseOrders.get(call, offset.purchaseOrderId))
    .receiveAddressList,
  returnList: groupsOf(offset.lines, 'ruturnWeight'),
  replenishList: groupsOf(offset.lines, 'replenishWeight'),
})

/**
 * Answers the bare list, the same shape that `updateOffset` takes back, with the ids by which the
 * typed lines are matched.
 */
function linesToEdit(call: Call) {
  const { id, lines } = offsets.own(call, call.path.id)
  call.subjects.add(id)
  return lines
}

/** For as long as an offset stands approved, its waybills' lines are offered at its weights. */
function tellWaybills(context: Context, { status, purchaseOrderId, lines }: OffsetRecord) {
  // An offset that is not in force counts as having no lines. The map is then empty, and the loop
  // below clears the weights that an earlier approval had set.
  const counted = REVIEW_IN_FORCE.includes(status) ? lines : []
  // The keys are the ids of the waybill lines, which the offset's lines took over when it was
  // made.
  const weights = new Map(counted.map((line) => [line.id, Number(line.salesWeightNew)]))
  // Goes through all waybills of the order, not just those with a line in the offset, so that no
  // old weight stays behind.
  for (const waybill of waybills.all(context, { purchaseOrderId })) {
    const itemList = waybill.itemList.map((line) => ({
      ...line,
      salesWeightNew: weights.get(line.id),
    }))
    // The whole list is replaced, so each line is copied with its other fields unchanged.
    waybills.update(context, waybill, { itemList })
  }
}

/** Offsets: the weights at which an order's deliveries are sold on. They move no money. */
export const offsetsArea: Area = {
  name: 'offsets',
  routes: [
    ...resource(PATHS.record, offsets, { list: { row: offsetRow }, getVisible: offsetView }),
    post(`${PATHS.fromWaybills}/:id`, offsetFromWaybills),
    post(`${ORDER_PATH}/getPurchaseOffsetItem/:id`, (call) => ({
      itemList: deliveredLines(call, purchaseOrders.own(call, call.path.id)),
    })),
    post(`${ORDER_PATH}/addPurchaseOffset`, offsetAsTyped),
    get(`${ORDER_PATH}/rejectOffset/:id`, linesToEdit),
    post(`${ORDER_PATH}/updateOffset`, editOffset),
  ],
  approvals: [offsetApproval],
  follows: [...offsetting.follows, follow(offsets, tellWaybills)],
  // Purchase invoices take their labels from it too.
  dictionaries: { purchase_offset_status: [...REVIEW_STATES, ...LAPSED_STATE] },
  seed: seedOffsets,
}
