/*
 * Turns unloaded goods of purchase orders into a draft sales order. Two forms lead here: one
 * prices whole waybills of several purchase orders for a buyer, the other sells a single purchase
 * order as a flat list. Each entry point parses its own form, gets a selection of purchases and
 * their offers, and hands both to the shared last step. That step matches typed lines to offers by
 * waybill line id, refuses what is already sold, and stores the order before its lines.
 */
import { z } from 'zod'
import { toNumber } from '@common/decimal'
import { joinedOnce } from '@common/loose'
import { LINE_UNBILLED, salesLineName } from '@common/sales-line'
import { BILLED, PURCHASE, SALES_ORDER, type PurchaseToSell } from '@common/sales-order'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { goodsOf } from '../transport/publishing'
import { pricedOrders } from './changes'
import { readBuyer } from './customers'
import { contractOf, offeredLine, receiversOf, selectionOf, type Selection } from './drafts'
import { checkAmounts, priced, typedLine, type TypedLine } from './forms'
import type { Offer } from './offer'
import { salesOrderLines, salesOrders, soldLinesOf, type SoldLine } from './records'

/** Takes the offer that the typed line's `id` names out of `offers`. */
function sell(offers: Offer[], typed: TypedLine): SoldLine {
  // A typed id that is no longer among the offers gives -1, and the refusal has to end the call
  // there, since splice(-1, 1) would take the last offer instead. Because a match is removed, the
  // same id typed twice is refused the second time.
  const at = offers.findIndex(({ line }) => line.id === typed.id)
  if (at < 0) refuse('有产品已被销售，或不是这些采购单已卸货的产品，请返回后重新选择')
  const [{ waybill, line }] = offers.splice(at, 1)
  const name = salesLineName({ ...line, truckNum: waybill.truckNum })
  // Later entries win over the spreads. The typed id belongs to the waybill line, so the sold line
  // starts with a null id and keeps the other as waybillLineId. A total typed in the form is
  // cleared before pricing, and an empty receive time falls back to the waybill's discharge time.
  return {
    ...goodsOf(line),
    ...priced({ ...typed, statementTotalPrice: null }, name),
    id: null,
    purchaseOrderId: waybill.purchaseOrderId,
    purchaseLineId: line.externalCode,
    waybillId: waybill.id,
    waybillLineId: line.id,
    truckNum: waybill.truckNum,
    receiveTime: typed.receiveTime || (waybill.dischargeTime ?? null),
    actualWeight: toNumber(line.dischargeWeight),
    statementStatus: LINE_UNBILLED,
  }
}

const NOTHING_PRICED = '请至少为一个产品填写网价'

/** Lines without a net price stay on offer. */
const isPriced = (line: TypedLine) => line.statementBasicprice !== null

function addSalesOrder(call: Call, selection: Selection, typed: TypedLine[]) {
  // A copy, because sell() removes what it takes and the caller's selection should stay whole.
  const left = [...selection.offers]
  const chosen = typed.filter(isPriced)
  // Looking through the lines already sold from these purchases lets the refusal name the goods.
  // Without this step sell() would still refuse, but with its general message.
  const sold = selection.purchases
    .flatMap(({ id }) => soldLinesOf(call, id))
    .find(({ waybillLineId }) => chosen.some(({ id }) => id === waybillLineId))
  if (sold) refuse(`${salesLineName(sold)}已被销售，请返回后重新选择`)
  const lines = chosen.map((line) => sell(left, line))
  if (!lines.length) refuse(NOTHING_PRICED)
  checkAmounts(lines)

  // A purchase of which no line was priced is left out, so the order's contracts, projects and
  // addresses come just from purchases that supply goods.
  const purchases = selection.purchases.filter(({ id }) =>
    lines.some((line) => line.purchaseOrderId === id),
  )
  const contracts = purchases.flatMap((order) => contractOf(call, order) ?? [])
  const projects = purchases.map((order) => order.project || contractOf(call, order)?.project)
  // The order has to exist before its lines can be saved under it, so it is created with zero
  // totals.
  const order = salesOrders.create(call, {
    ...readBuyer(call),
    status: SALES_ORDER.draft,
    statementStatus: BILLED.none,
    orderFrom: PURCHASE.open,
    purchaseOrderIds: purchases.map(({ id }) => id),
    contracts: contracts.map(({ id, contractCode }) => ({ id, contractCode })),
    project: joinedOnce(projects, '、'),
    receiveAddressList: receiversOf(purchases),
    totalWeight: 0,
    totalPrice: 0,
  })
  salesOrderLines.save(call, order, lines)
  return { id: order.id }
}

const pricedWaybills = z.object({
  buyerId: field.id,
  purchaseOrderIds: field.list(field.id),
  waybillAcceptAll: field.list(
    z.object({
      dischargeTime: field.day,
      itemList: field.list(typedLine.extend({ dischargeWeight: field.tonnes })),
    }),
  ),
})

export function sellWaybills(call: Call) {
  // The discharge day is typed once for a waybill and copied to each of its lines: waybills with
  // two lines and one line become three lines, the first two sharing a day.
  const { buyerId, purchaseOrderIds, waybillAcceptAll } = parse(pricedWaybills, call.body)
  const typed = waybillAcceptAll.flatMap(({ dischargeTime, itemList }) =>
    itemList.map((line) => ({
      ...line,
      statementWeight: line.dischargeWeight,
      receiveTime: dischargeTime,
    })),
  )
  // The page shows the weights and cannot change them.
  const weights = new Map(typed.filter(isPriced).map((line) => [line.id, line.dischargeWeight]))
  if (!weights.size) refuse(NOTHING_PRICED)
  // The ids that come back, not the ones typed, decide which purchases are selected, so this call
  // must come before selectionOf.
  const ids = pricedOrders(call, purchaseOrderIds, { buyerId, weights })
  return addSalesOrder(call, selectionOf(call, ids), typed)
}

// The older form sells one purchase order, as a flat list of lines and to any customer.

export function purchaseToSell(call: Call): PurchaseToSell {
  const { purchases, offers } = selectionOf(call, [call.path.id])
  return {
    ...receiversOf(purchases)[0],
    salesContractId: purchases[0].contractId,
    itemList: offers.map((offer) => {
      // The unloaded weight leaves the line under its own name and returns as both preWeight and
      // statementWeight, the form's starting values.
      const { dischargeWeight, ...line } = offeredLine(offer)
      const { truckNum, dischargeTime: receiveTime } = offer.waybill
      return {
        ...line,
        truckNum,
        receiveTime,
        preWeight: dischargeWeight,
        statementWeight: dischargeWeight,
      }
    }),
  }
}

const pricedLines = z.object({
  itemList: field.list(typedLine.extend({ statementPrice: field.number })),
})

export function sellPurchase(call: Call) {
  const { purchaseOrderId } = call.input
  const selection = selectionOf(call, purchaseOrderId ? [purchaseOrderId] : [])
  const { itemList } = parse(pricedLines, call.body)
  // What the form shows is either saved as shown or refused, never silently dropped or changed.
  for (const [at, line] of itemList.entries()) {
    const name = `第${at + 1}个产品`
    const isOnOffer = selection.offers.some((offer) => offer.line.id === line.id)
    if (!isOnOffer) refuse(`${name}不是该采购单已卸货的产品，或已被销售，请删除后再提交`)
    // A line with an empty or zero sales price skips the two price checks below. Whether it is
    // sold then depends on isPriced, which looks at the net price alone.
    if (!line.statementPrice) continue
    if (!line.statementBasicprice) refuse(`${name}：网价不能为空或者为0`)
    // The price is worked out again and must match exactly. With net price 3850, adjustment -15
    // and freight 85 the sum is 3920, so a typed 3900 is refused.
    if (line.statementPrice !== priced(line, name).statementPrice)
      refuse(`${name}的销售单价应为网价、调整幅度与运费之和`)
  }
  return addSalesOrder(call, selection, itemList)
}
