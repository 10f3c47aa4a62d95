import { APPROVAL } from '@common/approval'
import { BILL, type Bill, type BillDraft } from '@common/sales-bill'
import { isBilled, type SalesTerms } from '@common/sales-line'
import { SALES_ORDER } from '@common/sales-order'
import { membersOf } from '../account/people'
import { PEOPLE } from '../account/seed'
import { approvalOf, approvalWays, type ApprovalStage } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { demoSalesOrder } from '../sales-orders/demo'
import { SALES_ORDER_PATH } from '../sales-orders/records'
import { BILL_PATH, bills, PURCHASE_BILL_PATH } from './records'

// Bills for seeds and tests, made through the service's own operations.

/** What is typed on the unbilled lines in their order; null and missing entries stay unchecked. */
type BillTerms = (SalesTerms | null)[]

/** What the page would send for these sales orders; without `terms`, all lines as they are. */
export async function demoBillForm(actor: Actor, orderIds: number[], terms?: BillTerms) {
  const { uuid } = await actor.post(`${SALES_ORDER_PATH}/statementSalesorder/${orderIds}`)
  const { salesBill } = await actor.post<{ salesBill: BillDraft }>(
    `${SALES_ORDER_PATH}/getSalesBillInfo/${uuid}`,
  )
  for (const [at, line] of salesBill.itemList.filter((line) => !isBilled(line)).entries()) {
    Object.assign(line, terms?.[at], { checked: !terms || !!terms[at] })
  }
  return salesBill
}

/** Answers a sent bill as its customer; as its handler where the customer is not on the service. */
export function answerBill(
  demo: Demo,
  handler: Actor,
  id: number,
  call: 'confirmSalesbill' | 'backSalesbill',
) {
  const { otherFirmId } = bills.get(demo.context, id)
  if (!otherFirmId) return handler.post(`${BILL_PATH}/${call}/${id}`)
  const [member] = membersOf(demo.context, otherFirmId)
  return demo.as(member.phonenumber, otherFirmId).post(`${PURCHASE_BILL_PATH}/${call}/${id}`)
}

type Stage = ApprovalStage | 'send' | 'confirm' | 'sendBack'

const WAYS = {
  ...approvalWays(BILL),
  [BILL.sent]: ['approve', 'send'],
  [BILL.confirmed]: ['approve', 'send', 'confirm'],
  [BILL.returned]: ['approve', 'send', 'sendBack'],
} satisfies Record<number, Stage[]>

export type DemoBillStatus = keyof typeof WAYS

export interface BillSketch {
  /** A new approved `demoSalesOrder` where absent. */
  orders?: { id: number }[]
  terms?: BillTerms
  remark?: string
  handler?: Actor
}

/** Makes a bill and takes it to `status`; answers it as its page reads it. */
export async function demoBill(demo: Demo, status: DemoBillStatus, sketch: BillSketch = {}) {
  const { terms, remark, handler = demo.as(PEOPLE.trader) } = sketch
  const orders = sketch.orders ?? [await demoSalesOrder(demo, SALES_ORDER.approved)]
  const form = await demoBillForm(
    handler,
    orders.map(({ id }) => id),
    terms,
  )
  const { id } = await handler.post(`${BILL_PATH}/salesOrderStatement`, { ...form, remark })
  const stages: Record<Stage, () => Promise<unknown>> = {
    ...approvalOf(demo, APPROVAL.salesBill, id),
    send: () => handler.post(`${BILL_PATH}/pushSalesbill/${id}`),
    confirm: () => answerBill(demo, handler, id, 'confirmSalesbill'),
    sendBack: () => answerBill(demo, handler, id, 'backSalesbill'),
  }
  for (const stage of WAYS[status]) await stages[stage]()
  return handler.get<Bill>(`${BILL_PATH}/${id}`)
}
