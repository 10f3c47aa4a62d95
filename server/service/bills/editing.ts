/*
 * Bills approved sales orders and later reprices the bill. prepareBill stores the ids of the
 * orders as a draft under a uuid, preparedBill reads it back to fill the page, and addBill takes
 * it to store a bill of the ticked lines and mark the sold lines as billed. These three meet in
 * ordersToBill, which checks the orders afresh. editBill needs no draft: it starts from the lines
 * that the bill has stored.
 */
import { z } from 'zod'
import { OPEN_ANEW, OUTDATED } from '@common/protocol'
import { BILL, type BillDraft } from '@common/sales-bill'
import { isBilled } from '@common/sales-line'
import { BILLED } from '@common/sales-order'
import { firms } from '../account/people'
import type { Call } from '../core/call'
import { defineDrafts } from '../core/drafts'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { isOutdated } from '../core/saves'
import { partners } from '../partners/records'
import { markBilled } from '../sales-orders/billing'
import { checkAmounts, settledTerms, typedTerms } from '../sales-orders/forms'
import {
  billedName,
  salesOrderFlow,
  salesOrderLines,
  salesOrders,
  type SalesOrderRecord,
} from '../sales-orders/records'
import { billFlow, billLines, bills, type BillLine } from './records'
import { deliveredGoods } from './views'

/** A draft holds the ids of its sales orders. It reserves nothing, so each step checks them again. */
const drafts = defineDrafts<number[]>('salesBill')

/**
 * The reopened orders go into one message, such as 销售单12、15. When there are none, the joined text
 * is empty and nothing is refused.
 */
function checkApproved(orders: SalesOrderRecord[], advice: string, code?: number) {
  const reopened = orders.filter((order) => !salesOrderFlow.allows(order, 'bill'))
  const names = reopened.map(({ id }) => id).join('、')
  if (names) refuse(`销售单${names}正在修改，审批通过后才能结算，${advice}`, code)
}

function ordersToBill(call: Call, ids: unknown[]) {
  const orders = ids.map((id) => salesOrders.own(call, id))
  for (const { id } of orders) call.basis.add(id)
  checkApproved(orders, OPEN_ANEW, OUTDATED)
  // Comparing with the first buyer is enough to find a mix. For an empty list the callback doesn't
  // run, so orders[0] isn't read.
  const other = orders.find(({ buyerId }) => buyerId !== orders[0].buyerId)
  if (other) refuse(`销售单${orders[0].id}和${other.id}属于不同的客户，请分开结算`)
  return orders
}

const UNTICK = '请取消勾选其产品'

/**
 * Of a draft's sales orders, those of which a line is ticked. Only these are judged, so whatever has
 * become of another order, leaving out its lines is enough to go on with the rest.
 */
function tickedOrders(call: Call, ids: number[], ticked: { bissinessId: number | null }[]) {
  // From a draft of 7, 8 and 9 with lines of 7 and 9 ticked, this keeps 7 and 9. A ticked line of
  // an order outside the draft adds nothing here, so addBill doesn't find it among the sold lines
  // and refuses.
  const orders = ids
    .filter((id) => ticked.some(({ bissinessId }) => bissinessId === id))
    .map((id) => salesOrders.own(call, id))
  // Comes before the same check in ordersToBill, whose advice is OPEN_ANEW, while here it is
  // enough to untick the order's lines.
  checkApproved(orders, UNTICK)
  const changed = orders.map(({ id }) => id).filter((id) => isOutdated(call, id))
  if (changed.length) {
    refuse(`销售单${changed.join('、')}已被修改，${UNTICK}，或重新打开后再操作`, OUTDATED)
  }
  return ordersToBill(
    call,
    orders.map(({ id }) => id),
  )
}

function partiesOf(call: Call, customerId: unknown) {
  const { id, entName, qualificationNum } = partners.get(call, customerId)
  const supplierName = firms.get(call, call.firmId).entName
  return { customerId: id, customerName: entName, customerCode: qualificationNum, supplierName }
}

export function prepareBill(call: Call) {
  const orders = ordersToBill(call, call.path.ids.split(','))
  const billed = orders.find(({ statementStatus }) => statementStatus === BILLED.all)
  if (billed) refuse(`销售单${billed.id}已全部结算，${OPEN_ANEW}`, OUTDATED)
  // An id is kept once, since preparedBill would list the lines of a repeated order twice.
  return { uuid: drafts.prepare(call, [...new Set(orders.map(({ id }) => id))]) }
}

export function preparedBill(call: Call): BillDraft {
  const { uuid } = call.path
  const orders = ordersToBill(call, drafts.read(call, uuid))
  const { supplierName, customerName } = partiesOf(call, orders[0].buyerId)
  const lines = orders.flatMap((order) => salesOrderLines.of(call, order))
  const itemList = lines.map((line) => ({ ...line, statementInterest: 0 }))
  return { uuid, supplierName, customerName, remark: '', itemList }
}

const billForm = z.object({
  remark: field.text,
  itemList: field.list(typedTerms.extend({ checked: field.flag, bissinessId: field.id })),
})

/** Copies the checked lines with the figures that were typed; the orders keep their own. */
export function addBill(call: Call) {
  const ids = drafts.take(call, call.input.uuid)
  const { remark, itemList } = parse(billForm, call.body)
  const checked = itemList.filter((typed) => typed.checked)
  if (!checked.length) refuse('结算数据不能为空~-~')
  const orders = tickedOrders(call, ids, checked)
  const sold = orders.flatMap((order) => salesOrderLines.of(call, order))

  const sources = checked.map(
    (typed) =>
      sold.find(({ id }) => id === typed.id) ??
      refuse(`销售单${typed.bissinessId}的产品已有变动，${UNTICK}，或返回后重新发起`),
  )
  // sources follows the order of checked, so checked[at] holds the figures typed for this source.
  // The goods come from the stored sales line, not from the request.
  const lines = sources.map((source, at): BillLine => {
    if (isBilled(source)) {
      refuse(`销售单${source.bissinessId}中${billedName(source)}，请取消勾选`)
    }
    return {
      id: null,
      salesLineId: source.id,
      ...deliveredGoods(source),
      ...settledTerms(checked[at], source),
    }
  })
  checkAmounts(lines)

  // The zero totals and the empty project are starting values; the totals rule of billLines
  // derives them from the lines. The bill has to exist first, because markBilled needs its id.
  const bill = bills.create(call, {
    ...partiesOf(call, orders[0].buyerId),
    status: BILL.draft,
    project: '',
    remark,
    totalWeight: 0,
    totalPrice: 0,
  })
  billLines.save(call, bill, lines)
  markBilled(
    call,
    sources.map(({ id }) => id),
    bill.id,
  )
  return { id: bill.id }
}

/** Changes the prices and the remark; the weights stay. Lines are deleted one by one. */
export function editBill(call: Call) {
  const bill = bills.own(call, call.input.id)
  const { remark, itemList } = parse(billForm, call.body)
  billFlow.move(call, bill, 'edit', { remark })
  // Going through the stored lines means that typed lines with an unknown id are ignored, and a
  // stored line that the form leaves out keeps its own terms.
  const lines = billLines.of(call, bill).map((line) => {
    const typed = itemList.find(({ id }) => id === line.id) ?? line
    // The stored weight is spread last and wins: with 21.304 stored and 30 typed, 21.304 stays.
    return { ...line, ...settledTerms({ ...typed, statementWeight: line.statementWeight }, line) }
  })
  checkAmounts(lines)
  billLines.save(call, bill, lines)
}
