import { APPROVAL } from '@common/approval'
import { CREDIT_TYPE, type Credit } from '@common/credit'
import { addDate, today } from '@common/days'
import { sumOf, type Figure } from '@common/decimal'
import { PAY_TYPE, type Payapply, type PayapplyEdit } from '@common/payment-application'
import { PURCHASE_ORDER, type Payee } from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { CREDIT_PATH, creditOf, creditView } from '../credits/records'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { purchaseOrders } from '../purchase/records'
import { PAYMENT_APPLICATION_PATH, payableOf, PAYMENT_PATH } from './records'

// The way from a credit to its payment for seeds and tests, through the service's own operations.

const DAYS_TO_PAY = 7

/** Goods for 190908.61 and carriage for 4344.23, in figures that round badly; 150000 is prepaid. */
export const demoPrepaidOrder = (demo: Demo) =>
  demoOrder(demo, PURCHASE_ORDER.awaitsPrepayment, {
    paymentPrice: 150_000,
    itemList: [
      demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 32.517, 3683.35, { freight: 85.55 }),
      demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 18.263, 3895.15, { freight: 85.55 }),
    ],
  })

/** As it stands now. */
export const demoCredit = ({ call }: Actor, order: { id: number }, payee: Payee = 'seller') =>
  creditView(creditOf(call, purchaseOrders.get(call, order.id), payee)!)

/** Applies on one credit or on a batch, for all that is on account unless `amount` is less. */
export async function demoApply(actor: Actor, on: Credit | Credit[], amount?: Figure, more = {}) {
  const chosen = [on].flat()
  const [{ id, type, supplierBankId }] = chosen
  const body = {
    applyPrice: amount ?? sumOf(chosen, (credit) => credit.balancePrice),
    supplierBankId,
    payEndTime: addDate(today(), DAYS_TO_PAY),
    payType: PAY_TYPE.wire,
    payReason: type === CREDIT_TYPE.seller ? '按合同支付货款' : '结算运杂费',
    ...more,
  }
  const ids = chosen.map((credit) => `${credit.id},`).join('')
  const made = Array.isArray(on)
    ? actor.put<{ id: number }>(`${CREDIT_PATH}/creditBatchApply`, { ...body, ids })
    : actor.put<{ id: number }>(`${CREDIT_PATH}/creditApply`, { ...body, id })
  return (await made).id
}

export async function demoEditApplication(
  actor: Actor,
  id: number,
  changes: Partial<PayapplyEdit>,
) {
  const stored = await actor.get<Payapply>(`${PAYMENT_APPLICATION_PATH}/${id}`)
  await actor.put(`${PAYMENT_APPLICATION_PATH}/updateAmount`, { ...stored, ...changes })
}

/** Pays on an approved application, all that is open unless `amount` is less; answers the id. */
export async function demoPay(actor: Actor, applicationId: number, amount?: Figure, more = {}) {
  const payable = payableOf(actor.call, { id: applicationId })
  const { id } = await actor.post<{ id: number }>(PAYMENT_PATH, {
    payableId: payable?.id,
    payPrice: amount ?? payable?.balancePrice,
    payTime: today(),
    agreementContent: DEMO_FILES.voucher,
    ...more,
  })
  return id
}

/** The buying firm's trader applies, it is approved, and the trader pays it whole. */
export async function demoPaid(demo: Demo, on: Credit | Credit[], amount?: Figure) {
  const trader = demo.as(PEOPLE.trader)
  const applicationId = await demoApply(trader, on, amount)
  await approvalOf(demo, APPROVAL.paymentApplication, applicationId).approve()
  return { applicationId, paymentId: await demoPay(trader, applicationId) }
}
