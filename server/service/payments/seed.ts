/*
 * Fills the demo with payment applications on two prepaid orders, one of plates and one of beams.
 * Each application is raised on one or more of an order's credits, then taken further through the
 * approval steps that `apply` returns beside its id, and some are paid. The calls are awaited one
 * by one, because later ones build on the state that earlier ones leave.
 */
import { APPROVAL } from '@common/approval'
import type { Credit } from '@common/credit'
import { ORDER_PAYMENT, PURCHASE_ORDER } from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import type { Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { demoApply, demoCredit, demoEditApplication, demoPay } from './demo'
import { PAYABLE_PATH, payableOf } from './records'

const PLATES = [demoOrderLine('中厚板 Q345R 20×2200 苍梧岭钢铁', 74.386, 4365.5, { freight: 96 })]
const BEAMS = [
  demoOrderLine('H型钢 Q355B 300×300 皖澜钢铁', 212.47, 3925, { freight: 96, sundryCharges: 15 }),
]

/** Two prepaid orders, on which applications and payables stand in every state. */
export async function seedPayments(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  // Both orders name the same carrier beside their own supplier, so there is freight to apply for
  // as well as goods.
  const buy = (supplier: string, itemList: typeof BEAMS, paymentPrice: number) =>
    demoOrder(demo, PURCHASE_ORDER.awaitsPrepayment, {
      ...demoPayee(trader, 'seller', supplier),
      ...demoPayee(trader, 'carrier', PARTNERS.carrierWithChoices),
      itemList,
      paymentStatus: ORDER_PAYMENT.prepaid,
      paymentPrice,
    })
  async function apply(on: Credit | Credit[], amount?: number, more?: object) {
    const id = await demoApply(trader, on, amount, more)
    return { id, ...approvalOf(demo, APPROVAL.paymentApplication, id) }
  }

  const plates = await buy(PARTNERS.supplierWithChoices, PLATES, 100_000)
  const beams = await buy(PARTNERS.longNamedSupplier, BEAMS, 250_000)

  // The draft for the prepayment lapses, since a second application is raised to the whole amount.
  await apply(demoCredit(trader, plates), 100_000)
  const whole = await apply(demoCredit(trader, plates))
  await demoEditApplication(trader, whole.id, {
    totalPrice: demoCredit(trader, plates).actualPrice,
  })
  await whole.approve()
  await demoPay(trader, whole.id)
  // The payable is looked up only after approval and payment; the `!` relies on its being there by
  // then.
  await trader.post(`${PAYABLE_PATH}/payOver/${payableOf(trader.call, whole)!.id}`)

  // One application over two credits: the carrier's freight on both orders.
  const freight = await apply([plates, beams].map((order) => demoCredit(trader, order, 'carrier')))
  await freight.approve()

  const goods = demoCredit(trader, beams)
  const prepayment = await apply(goods, 300_000, {
    payReason: '按合同支付预付款',
    remark: '供应商要求本周内到账',
    invoiceAgreementContent: DEMO_FILES.contract,
  })
  await prepayment.approve()
  // The two payments make 250,000 of the 300,000 applied for, so 50,000 stays open.
  await demoPay(trader, prepayment.id, 180_000, { remark: '第一笔' })
  await demoPay(trader, prepayment.id, 70_000, { remark: '第二笔' })

  const reopened = await apply(goods, 120_000)
  await reopened.approve()
  // Sent back after its approval and then approved a second time; nothing is paid on it.
  await reopened.requestModification('改为分两次支付')
  await reopened.approve()

  const rejected = await apply(goods, 200_000)
  await rejected.submit()
  await rejected.reject('货未到，暂不支付尾款')

  await (await apply(goods, 86_500)).submit()
  // Not submitted, so it stays as it was raised.
  await apply(demoCredit(trader, beams, 'sundery'), 1500)
}
