import { z } from 'zod'
import { BILL, type BillDraft } from '@common/sales-bill'
import { isBilled } from '@common/sales-line'
import { BILLED } from '@common/sales-order'
import { firms } from '../account/people'
import type { Call } from '../core/call'
import { defineDrafts } from '../core/drafts'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { partners } from '../partners/records'
import { markBilled } from '../sales-orders/billing'
import { checkAmounts, settledTerms, typedTerms } from '../sales-orders/forms'
import { billedName, salesOrderFlow, salesOrderLines, salesOrders } from '../sales-orders/records'
import { billFlow, billLines, bills, type BillLine } from './records'
import { deliveredGoods } from './views'

/** A draft holds the ids of its sales orders. It reserves nothing, so each step checks them again. */
const drafts = defineDrafts<number[]>('salesBill')

function ordersToBill(call: Call, ids: unknown[]) {
  const orders = ids.map((id) => salesOrders.own(call, id))
  for (const { id } of orders) call.basis.add(id)
  for (const order of orders) salesOrderFlow.check(call, order, 'bill')
  if (orders.some(({ buyerId }) => buyerId !== orders[0].buyerId)) {
    refuse('所选销售单属于不同的客户，请分开结算')
  }
  return orders
}

function partiesOf(call: Call, customerId: unknown) {
  const { id, entName, qualificationNum } = partners.get(call, customerId)
  const supplierName = firms.get(call, call.firmId).entName
  return { customerId: id, customerName: entName, customerCode: qualificationNum, supplierName }
}

export function prepareBill(call: Call) {
  const orders = ordersToBill(call, call.path.ids.split(','))
  const billed = orders.find(({ statementStatus }) => statementStatus === BILLED.all)
  if (billed) refuse(`销售单${billed.id}已全部结算`)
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
  itemList: field.list(typedTerms.extend({ checked: field.flag })),
})

/** Copies the checked lines with the figures that were typed; the orders keep their own. */
export function addBill(call: Call) {
  const orders = ordersToBill(call, drafts.take(call, call.input.uuid))
  const { remark, itemList } = parse(billForm, call.body)
  const sold = orders.flatMap((order) => salesOrderLines.of(call, order))
  const checked = itemList.filter((typed) => typed.checked)
  if (!checked.length) refuse('结算数据不能为空~-~')

  const sources = checked.map(
    (typed) =>
      sold.find(({ id }) => id === typed.id) ?? refuse('销售单的产品已有变动，请返回后重新发起'),
  )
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
  const lines = billLines.of(call, bill).map((line) => {
    const typed = itemList.find(({ id }) => id === line.id) ?? line
    return { ...line, ...settledTerms({ ...typed, statementWeight: line.statementWeight }, line) }
  })
  checkAmounts(lines)
  billLines.save(call, bill, lines)
}
