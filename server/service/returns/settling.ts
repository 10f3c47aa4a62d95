import {
  NOTHING_TO_SETTLE,
  PURCHASE_ORDER,
  PURCHASE_ORDER_UNDER_CONTRACT,
  READY_TO_SETTLE,
  SETTLEMENT_MADE,
} from '@common/purchase-order'
import { REVIEW, REVIEW_IN_FORCE } from '@common/review'
import { WAYBILL_UNLOADED, type WaybillAccitem } from '@common/waybill'
import { keepLapsed } from '../approvals/lapsing'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
import { follow, type FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { orderLines } from '../purchase/lines'
import { projectOf, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { checkSoldWeights } from '../sales-orders/offer'
import { carriageOf, waybills } from '../waybills/records'

// What returns and offsets share. An order has at most one of each, made from its delivery.

export interface SettlementFields {
  status: number
  examineStatus?: number | null
  purchaseOrderId: number
  sellerFullName: string
  project: string
  /** What the record was made from; once the order's differs, the record is out of date. */
  basis: string
}

export const settlementSearch = (record: Owned<SettlementFields>) => [
  record.purchaseOrderId,
  record.project,
  record.sellerFullName,
  record.sysUserName,
]

export const unloadedWaybills = (context: Context, order: { id: number }) =>
  waybills.all(context, { purchaseOrderId: order.id, status: WAYBILL_UNLOADED })

const carriedLine = (line: WaybillAccitem) => [line.id, line.actualWeight, line.dischargeWeight]

/** Whether a truck's line still has the weights from which the record was made. */
export const isWeighedAs = ({ basis }: SettlementFields, line: WaybillAccitem) =>
  basis.includes(JSON.stringify(carriedLine(line)))

/** The supplier, goods, prices and weights of an order and its delivery, as one text to compare. */
function basisOf(context: Context, order: PurchaseOrderRecord) {
  const ordered = orderLines
    .of(context, order)
    .map((line) => [
      line.id,
      line.goodsCate,
      line.goodsMaterial,
      line.goodsSpec,
      line.goodsSteelmill,
      line.preWeight,
      line.actualWeight,
      line.unitPrice,
      line.freight,
      line.sundryCharges,
      line.sdjustPrice || 0,
    ])
  const carried = unloadedWaybills(context, order)
    .flatMap((waybill) => waybill.itemList)
    .map(carriedLine)
  return JSON.stringify([order.sellerId, ordered, carried])
}

/** Goods have come, and their trucks no longer change what the order owes. */
const isDelivered = (order: PurchaseOrderRecord) =>
  order.actualWeight > 0 && order.status !== PURCHASE_ORDER.returned

const WAY_TO_REOPEN: Record<number, string> = {
  [REVIEW.inApproval]: '撤回该单的审批，',
  [REVIEW.approved]: '对该单提交修改审核，通过后',
  [REVIEW.inModificationApproval]: '等该单的修改审批通过，',
}

interface Options {
  /** The order's field that tells whether the record can be made. */
  flag: 'retrieveStatus' | 'offsetStatus'
  /** The entry of the order's menu that makes it. */
  action: string
  /** The entry of the workbench where it is found. */
  page: string
  /** Whether there is anything to settle on a delivered order; there is where absent. */
  isDue?(context: Context, order: PurchaseOrderRecord): boolean
}

export function defineSettlement<Own extends object>(
  ownKind: FirmKind<Own & SettlementFields>,
  { flag, action, page, isDue = () => true }: Options,
) {
  const kind = ownKind as unknown as FirmKind<SettlementFields>
  const { label } = kind
  const ofOrder = (context: Context, { id }: { id: number }) =>
    kind.first(context, { purchaseOrderId: id })

  /**
   * Makes the order's record. One that is out of date is filled anew, from what was agreed with the
   * same supplier, and becomes the caller's.
   */
  function make(
    call: Call,
    order: PurchaseOrderRecord,
    fill: (before?: Own & SettlementFields) => Own,
  ) {
    const held = ofOrder(call, order)
    insist([
      [order.status !== PURCHASE_ORDER.returned, `采购单已退款退货，不能${action}`],
      [order[flag] !== SETTLEMENT_MADE, `该采购单已有${label}，请勿重复操作`],
      [isDelivered(order), `运单全部卸货后才能${action}`],
      [order[flag] === READY_TO_SETTLE, `没有退货或补货重量，无需${action}`],
    ])
    const isAgreed = held?.sellerFullName === order.sellerFullName
    const fields = {
      ...fill(isAgreed ? (held as typeof held & Own) : undefined),
      status: REVIEW.draft,
      purchaseOrderId: order.id,
      sellerFullName: order.sellerFullName,
      project: projectOf(order),
      basis: basisOf(call, order),
    }
    const handler = { sysUserId: call.user.id, sysUserName: call.user.nickName }
    const { id } = held
      ? kind.update(call, held, { ...fields, ...handler })
      : kind.create(call, fields)
    call.touched.add(id)
    purchaseOrders.update(call, order, { [flag]: SETTLEMENT_MADE })
    return { id }
  }

  function checkCurrent(context: Context, record: SettlementFields) {
    const order = purchaseOrders.get(context, record.purchaseOrderId)
    insist([
      [order.status !== PURCHASE_ORDER.returned, `采购单已退款退货，无需再办理${label}`],
      [
        order[flag] === SETTLEMENT_MADE,
        `采购单的重量或价格已变动，请在采购单${order.id}中重新操作“${action}”`,
      ],
    ])
    return order
  }

  /** The order's credits follow its terms only under contract, and the record must match them. */
  function checkApprovable(context: Context, record: SettlementFields) {
    const { id, status } = checkCurrent(context, record)
    if (!PURCHASE_ORDER_UNDER_CONTRACT.includes(status)) {
      refuse(`采购单${id}正在修改，请在其审批通过并上传合同后再提交`)
    }
  }

  /**
   * Marks a delivered order as ready to be settled, and again once its record is out of date. Once
   * that is submitted, refuses any change of the order that it was made from.
   */
  function watch(context: Context, orderId: number) {
    const order = purchaseOrders.get(context, orderId)
    const record = ofOrder(context, order)
    const isCurrent = !!record && record.basis === basisOf(context, order)

    if (record && [REVIEW.inApproval, ...REVIEW_IN_FORCE].includes(record.status)) {
      const isAgreed = [...PURCHASE_ORDER_UNDER_CONTRACT, PURCHASE_ORDER.returned]
      // Nobody should reopen the record for a truck that its sale holds too.
      if (!isCurrent) checkSoldWeights(context, orderId)
      const advice = `该采购单的${label}已提交，请先在“${page}”中${WAY_TO_REOPEN[record.status]}再`
      insist([
        [isAgreed.includes(order.status), `${advice}修改采购单`],
        [isCurrent, `${advice}继续发货或改变重量`],
      ])
    }
    const isReady = isDelivered(order) && isDue(context, order)
    const wanted = isCurrent ? SETTLEMENT_MADE : isReady ? READY_TO_SETTLE : NOTHING_TO_SETTLE
    purchaseOrders.update(context, order, { [flag]: wanted })
  }

  /** A returned order has nothing left to settle. */
  function lapse(context: Context, orderId: number) {
    const record = ofOrder(context, { id: orderId })
    const isNeeded = () => purchaseOrders.get(context, orderId).status !== PURCHASE_ORDER.returned
    if (record) keepLapsed(context, kind, record, isNeeded)
  }

  return {
    make,
    checkCurrent,
    /** For its `defineApproval`. */
    hooks: {
      summary: (record: SettlementFields) => ({ customer: record.sellerFullName }),
      onSubmitted: checkApprovable,
      onApproved: checkApprovable,
    },
    follows: [
      follow(purchaseOrders, (context, order) => watch(context, order.id)),
      follow(purchaseOrders, (context, order) => lapse(context, order.id)),
      follow(kind, (context, record) => lapse(context, record.purchaseOrderId)),
      follow(waybills, (context, waybill) => watch(context, waybill.purchaseOrderId), carriageOf),
    ],
  }
}
