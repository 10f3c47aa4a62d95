/*
 * Runs sales orders through the service's routes, from the form on delivered goods to approval,
 * billing and deletion. The tests share one service and build their records with the demo helpers,
 * then check how a sale moves its purchase order's state, what it forbids on waybills and returns,
 * and which posted values are ignored or refused. Many amounts come from one line of 10.245 tonnes
 * at 3801, so a changed demo weight or price shows up in several tests.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { BILL } from '@common/sales-bill'
import { REVIEW } from '@common/review'
import { BILLED, SALES_ORDER, type NewSalesOrder, type SalesOrder } from '@common/sales-order'
import { WAYBILL } from '@common/waybill'
import { BUYING_FIRM } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { demoBill } from '../bills/demo'
import { demoContract } from '../contracts/demo'
import { CONTRACTS } from '../contracts/seed'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderForm } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { demoReturn } from '../returns/demo'
import { demoStatement } from '../statements/demo'
import { testService } from '../testing'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf } from '../waybills/demo'
import { waybills } from '../waybills/records'
import { demoDelivered, demoSaleForm, demoSalesOrder, type Prices } from './demo'
import { SALES_ORDER_PATH as PATH } from './records'

/**
 * One service stands for the whole file, so what a test stores is still there for the next one.
 * Sales are therefore built on purchase orders made for the test at hand.
 */
const { demo, trader, supplierTrader } = await testService()

/**
 * Prices go by the position of a line in the form: net price, adjustment and freight, here 3736 -
 * 20 + 85 = 3801 a tonne. Lines without an entry stay unpriced and are not sold.
 */
const FIRST_ONLY: Prices = [[3736, -20, 85]]

const read = (id: number) => trader.get<SalesOrder>(`${PATH}/${id}`)
const save = (form: object) => trader.post(`${PATH}/multiplePurchaseOrder2Sale`, form)
const edit = (order: object) => trader.post(`${PATH}/salesorderEdit`, order)
/**
 * The same route deletes the lines of sales orders and of statements, so the tests use this for
 * both.
 */
const deleteLine = (id: number) => trader.del(`/steel/steel/goodsitem/${id}`)
const stateOf = async ({ id }: { id: number }) => (await trader.get(`${ORDER_PATH}/${id}`)).status
/**
 * Sets a purchase order's state by hand. The followers run after it, so the state that is read
 * back may differ from the one posted.
 */
const setState = ({ id }: { id: number }, status: number) =>
  trader.post(`${ORDER_PATH}/edit`, { id, status })
/**
 * Returns the form's own line objects and not copies, so a change made to one of them changes the
 * form that is posted.
 */
const linesOf = (form: NewSalesOrder) => form.waybillAcceptAll.flatMap(({ itemList }) => itemList)
const boughtFor = (contractCode: string) =>
  demoDelivered(demo, { contractId: demoContract(trader, contractCode).id })
/**
 * The bank and the contact are cleared too, since those on an order belong to its former customer.
 */
const customerNamed = (name: string) => ({
  buyerId: demoPartner(trader, name).id,
  buyerBankId: null,
  buyerContactId: null,
})

test('a purchase order follows how much of it is sold, in both directions', async () => {
  const purchases = [await demoDelivered(demo)]
  const [purchase] = purchases
  const first = await demoSalesOrder(demo, SALES_ORDER.draft, { purchases, prices: FIRST_ONLY })
  // 10.245 t × 3801 = 38941.245, which is rounded to 38941.25.
  expect(first).toMatchObject({
    totalPrice: 38941.25,
    purchaseOrderId: purchase.id,
    buyerFullName: PARTNERS.customer,
  })
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.partlySold)

  // Put back to await the rest of its delivery, it returns as what it is.
  await setState(purchase, PURCHASE_ORDER.awaitsDelivery)
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.awaitsDelivery)
  // The posted state only says that the goods are delivered. One line is sold and two are left, so
  // the follower turns it into partly sold.
  await setState(purchase, PURCHASE_ORDER.awaitsSale)
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.partlySold)

  // Closed by hand, it offers its rest no more, until its state is set anew.
  await setState(purchase, PURCHASE_ORDER.sold)
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.sold)
  await expect(demoSaleForm(trader, [purchase.id])).rejects.toThrow('已售完')
  await setState(purchase, PURCHASE_ORDER.awaitsSale)
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.partlySold)

  // No prices are given here, yet the first line is missing: it is sold already, so the form
  // offers only the other two.
  const rest = await demoSalesOrder(demo, SALES_ORDER.draft, { purchases })
  expect(rest.itemList.map((line) => line.actualWeight)).toEqual([18.263, 31.815])
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.sold)

  // Both orders have to lose their lines before the purchase order counts as unsold again. The
  // orders themselves remain, and the empty one is then refused at submission.
  for (const line of [...first.itemList, ...rest.itemList]) await deleteLine(line.id)
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.awaitsSale)
  expect(linesOf(await demoSaleForm(trader, [purchase.id]))).toHaveLength(3)
  await expect(approvalOf(demo, APPROVAL.salesOrder, first.id).submit()).rejects.toThrow('没有产品')
})

test('only delivered goods of one customer can be sold together', async () => {
  const [delivered, ofAnother] = [await demoDelivered(demo), await boughtFor(CONTRACTS.plate)]
  const waiting = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const formWith = ({ id }: { id: number }) => demoSaleForm(trader, [delivered.id, id])

  await expect(formWith(ofAnother)).rejects.toThrow('不同的客户')
  await expect(formWith(waiting)).rejects.toThrow('正在修改或发货，')
  // With nothing sold and nothing on offer, the follower leaves the state that was set by hand.
  // The sale now gets past the check of the state and fails on the missing unloaded goods.
  await setState(waiting, PURCHASE_ORDER.awaitsSale)
  await expect(formWith(waiting)).rejects.toThrow('没有已卸货的产品')

  const ofSame = await boughtFor(CONTRACTS.sections)
  // Six entries cover the lines of both purchase orders. Only the first and the last are priced,
  // so the sale takes one line from each order and touches two waybills.
  const prices: Prices = [...FIRST_ONLY, null, null, null, null, ...FIRST_ONLY]
  const order = await demoSalesOrder(demo, SALES_ORDER.draft, {
    purchases: [delivered, ofSame],
    prices,
  })
  expect(order.purchaseOrderIdMultiple).toBe(`${delivered.id},${ofSame.id}`)
  // Both purchase orders deliver to the same receiver, which is listed once.
  expect(order.receiveAddressList).toHaveLength(1)
  const trips = await trader.get<object[]>(`${PATH}/selectWaybillBySaleOrder/${order.id}`)
  expect(trips.map((trip) => 'parties' in trip)).toEqual([false, false])
  expect(await trader.get(`${PATH}/list`, { searchName: ofSame.id })).toMatchObject([
    { id: order.id },
  ])
})

test('an order whose trucks have all unloaded is told to finish its dispatch, and can be sold before', async () => {
  const purchase = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const [requireId] = await demoPublish(trader, purchase)
  // Gives the message itself, so that one call can be checked both for the hint about dispatch and
  // for its absence.
  const refusal = () => demoSaleForm(trader, [purchase.id]).catch(({ message }) => message)
  const trips = [await demoDispatch(trader, requireId), await demoDispatch(trader, requireId)]
  // The hint must be absent before each unloading, also when one truck has unloaded and the other
  // is still on its way. It appears only after the second.
  for (const id of trips) {
    expect(await refusal()).not.toContain('完成派单')
    await tripOf(trader, id).load([10])
    await tripOf(trader, id).unload([10])
  }
  expect(await refusal()).toContain('请先在“运输需求”中点击“完成派单”')

  // The state set by hand opens the sale although the dispatch is still unfinished.
  await setState(purchase, PURCHASE_ORDER.awaitsSale)
  expect(linesOf(await demoSaleForm(trader, [purchase.id]))).toHaveLength(2)

  // Finished, and set back by hand.
  await demoFinish(trader, requireId)
  // The order awaits delivery again with all its trucks unloaded, but its dispatch is finished
  // now, so the hint would send the user to a step already done.
  await setState(purchase, PURCHASE_ORDER.awaitsDelivery)
  expect(await refusal()).not.toContain('完成派单')
})

test('the customer of a pushed contract is our own record of that firm', async () => {
  const [order] = await supplierTrader.get(`${PATH}/list`)
  expect(order.buyerId).toBe(demoPartner(supplierTrader, BUYING_FIRM.entName).id)
})

test('goods without a sales contract need a customer before approval', async () => {
  // Without a contract there is no customer to take over, so the draft is saved with none and only
  // its submission is refused.
  const purchases = [await demoDelivered(demo, { contractId: null })]
  const order = await demoSalesOrder(demo, SALES_ORDER.draft, { purchases })
  const approval = approvalOf(demo, APPROVAL.salesOrder, order.id)
  await expect(approval.submit()).rejects.toThrow('选择客户')
  // A partner that is not a customer is refused before anything is written, so the next edit
  // starts from the same draft.
  await expect(edit({ ...order, ...customerNamed(PARTNERS.supplier) })).rejects.toThrow('不是客户')
  await edit({ ...order, ...customerNamed(PARTNERS.customer) })
  await approval.submit()
})

// Each case spoils a valid form in one way and names a part of the refusal it must meet.
test.each<[string, (form: NewSalesOrder) => unknown, string]>([
  ['no net price', (form) => linesOf(form).map((line) => (line.statementBasicprice = '')), '至少'],
  ['a net price of 0', (form) => (linesOf(form)[0].statementBasicprice = '0'), 'Φ20：网价不能'],
  ['a negative price', (form) => (linesOf(form)[0].statementTrimprice = -4000), '不能小于0'],
  ['another weight', (form) => (linesOf(form)[0].dischargeWeight = 11), '重量已有变动'],
  ['a truck twice', (form) => form.waybillAcceptAll.push(form.waybillAcceptAll[0]), '已被销售'],
  [
    'another customer',
    (form) => Object.assign(form, customerNamed(PARTNERS.customerWithChoices)),
    '客户已有变动',
  ],
])('a sale with %s is refused, and sells nothing', async (_, spoil, reason) => {
  const purchase = await demoDelivered(demo)
  const form = await demoSaleForm(trader, [purchase.id])
  spoil(form)
  await expect(save(form)).rejects.toThrow(reason)
  // The purchase order still awaits its sale, which shows that no line was stored before the
  // refusal.
  expect(await stateOf(purchase)).toBe(PURCHASE_ORDER.awaitsSale)
})

test('two forms that were opened on the same goods sell them once, at our amounts', async () => {
  const { id } = await demoDelivered(demo)
  // Both forms are opened before either is saved, so the first line is on offer in both. The first
  // form prices that line alone, the second one all three.
  const [one, other] = [
    await demoSaleForm(trader, [id], FIRST_ONLY),
    await demoSaleForm(trader, [id]),
  ]
  // The amounts and the state that the form claims are ignored: the order is saved as a draft, at
  // 38941.25 and not at 1. Only a later edit may set an amount by hand.
  linesOf(one)[0].statementTotalPrice = 1
  const saved = await save({ ...one, status: SALES_ORDER.approved, totalPrice: 1 })
  expect(await read(saved.id)).toMatchObject({ status: SALES_ORDER.draft, totalPrice: 38941.25 })
  await expect(save(other)).rejects.toThrow(
    /^采购单\d+的冀B6K218的螺纹钢 Φ\d+已被销售，请清空其网价/,
  )
})

test('a sold line holds its waybill and its purchase order, and an unsold one does not', async () => {
  const purchase = await demoDelivered(demo)
  const order = await demoSalesOrder(demo, SALES_ORDER.draft, {
    purchases: [purchase],
    prices: FIRST_ONLY,
  })
  const [waybill] = waybills.all(demo.context, { purchaseOrderId: purchase.id })
  // Weights go by the position of the line on the waybill, so the first number is for the sold
  // line and the second for the unsold one.
  const reweigh = (...tonnes: number[]) =>
    tripOf(trader, waybill.id).edit({
      status: WAYBILL.unloaded,
      itemList: waybill.itemList.map((line, at) => ({ ...line, dischargeWeight: tonnes[at] })),
    })
  const returnGoods = () =>
    trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${purchase.id}`)

  // Only the first weight differs from what was sold, 10.2 against 10.245, and that is enough to
  // refuse the whole change.
  await expect(reweigh(10.2, 18.263)).rejects.toThrow(`已在销售单${order.id}中销售`)
  await expect(returnGoods()).rejects.toThrow('不能退款退货')
  // The sold line keeps its 10.245, so the unsold one beside it may go from 18.263 to 18.2.
  await reweigh(10.245, 18.2)

  // This was the only line sold, so its deletion frees both the weight and the return of the
  // goods.
  await deleteLine(order.itemList[0].id)
  await reweigh(10.2, 18.2)
  await returnGoods()
})

test('of all that holds a sold truck the hardest is named first, and each refusal leads on', async () => {
  const purchase = await demoDelivered(demo)
  const returned = await demoReturn(demo, purchase, REVIEW.approved)
  // The truck's goods are now held by a return, a sales order and a statement. The test frees them
  // one by one and expects the next holder to be named each time.
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase] })
  const statement = await demoStatement(demo, { orders: [order] })
  const [{ id, itemList }] = waybills.all(demo.context, { purchaseOrderId: purchase.id })
  // Gives both lines of the truck a new weight, hence the two products counted in the first
  // refusal.
  const reweigh = () =>
    tripOf(trader, id).edit({
      status: WAYBILL.unloaded,
      itemList: itemList.map((line) => ({ ...line, dischargeWeight: 10.2 })),
    })

  await expect(reweigh()).rejects.toThrow(
    /等2个产品已在对账单\d+中结算，须先从该对账单或其结算单中删除/,
  )
  // Once the statement lets go of its lines they are no longer billed, and the refusal passes on
  // to the sales order.
  for (const line of statement.itemList) await deleteLine(line.id)

  const selling = approvalOf(demo, APPROVAL.salesOrder, order.id)
  await expect(reweigh()).rejects.toThrow(`销售单${order.id}中销售，不能修改卸车重量`)
  await expect(reweigh()).rejects.toThrow('提交修改审核，通过后删除上述产品')
  // The advice follows the order's state: request a modification, then wait for its approval, then
  // just delete the lines.
  await selling.requestModification()
  await expect(reweigh()).rejects.toThrow('等待修改审批通过，再删除上述产品')
  await selling.approve()
  await expect(reweigh()).rejects.toThrow('请先在该单中删除上述产品')
  for (const line of order.itemList) await deleteLine(line.id)

  // With the sale gone the approved return still holds the weights, and it has to be reopened in
  // the same way before the truck can be weighed anew.
  await expect(reweigh()).rejects.toThrow('请先在“采购退补货”中对该单提交修改审核')
  await returned.requestModification()
  await expect(reweigh()).rejects.toThrow('等该单的修改审批通过')
  await returned.approve()
  await reweigh()
})

test('an offset changes what is sold of a line, not what was delivered', async () => {
  const purchase = await demoDelivered(demo)
  const [waybill] = waybills.all(demo.context, { purchaseOrderId: purchase.id })
  // The offset leaves `dischargeWeight` alone. The sold line therefore keeps 10.245 as its actual
  // weight while 10 t are charged: 10 × 3801 = 38010.
  const itemList = waybill.itemList.map((line) => ({ ...line, salesWeightNew: 10 }))
  waybills.update(demo.context, waybill, { itemList })
  const order = await demoSalesOrder(demo, SALES_ORDER.draft, {
    purchases: [purchase],
    prices: FIRST_ONLY,
  })
  expect(order.itemList).toMatchObject([
    { actualWeight: 10.245, statementWeight: 10, statementTotalPrice: 38010 },
  ])
})

test('an edit takes weights, prices and a typed amount, and only while the order is open', async () => {
  const order = await demoSalesOrder(demo, SALES_ORDER.rejected)
  // The form will post the first two lines only. The third has to survive the edit with its weight
  // and amount.
  const [first, second, third] = order.itemList
  const itemList = [
    { ...first, statementWeight: '10', statementTotalPrice: '', receiveTime: '2024-05-20' },
    { ...second, statementTotalPrice: '74000', actualWeight: 1 },
  ]
  // A weight typed without its decimal point, 31815 for 31.815, is caught by the limit for one
  // line.
  const slip = { ...third, statementWeight: '31815' }
  await expect(edit({ ...order, itemList: [slip] })).rejects.toThrow('不能超过200吨')
  // The first amount is left empty and worked out, 10 × 3801 = 38010; the second is typed as
  // 74000; the third stays at 120928.82. Together they make 232938.82, and the weights 10 + 18.263
  // + 31.815 = 60.078. The posted state, total and actual weight change nothing.
  await edit({ ...order, itemList, status: SALES_ORDER.approved, totalPrice: 1 })
  expect(await read(order.id)).toMatchObject({
    status: SALES_ORDER.rejected,
    totalWeight: 60.078,
    totalPrice: 232938.82,
    itemList: [
      { statementTotalPrice: 38010, receiveTime: '2024-05-20' },
      { actualWeight: 18.263 },
      { id: third.id },
    ],
  })

  // An order in approval is closed to edits, and deleting a line goes through the same check of
  // its state.
  await approvalOf(demo, APPROVAL.salesOrder, order.id).submit()
  await expect(edit(order)).rejects.toThrow('不能修改')
  await expect(deleteLine(first.id)).rejects.toThrow('不能修改')
})

test('a reopened order keeps its billed lines and their customer', async () => {
  const { id } = await demoSalesOrder(demo, SALES_ORDER.approved)
  // One entry in `terms` bills the first line only, so the order has one billed line and two free
  // ones.
  const bill = await demoBill(demo, BILL.draft, { orders: [{ id }], terms: [{}] })
  const approval = approvalOf(demo, APPROVAL.salesOrder, id)
  await approval.requestModification()
  await approval.approve()

  const order = await read(id)
  const [billed, free, last] = order.itemList
  // Clearing the amount has it worked out again from the new freight. Otherwise the old amount
  // would stand as a typed one.
  const repriced = (line: object) => ({ ...line, statementFreight: 90, statementTotalPrice: null })
  await expect(edit({ ...order, itemList: [repriced(billed)] })).rejects.toThrow(
    `已在对账单${bill.id}中结算`,
  )
  await expect(deleteLine(billed.id)).rejects.toThrow('结算，不能删除')
  await expect(edit({ ...order, ...customerNamed(PARTNERS.customerWithChoices) })).rejects.toThrow(
    '不能更换客户',
  )

  // The billed line is posted unchanged and passes, while the free one beside it takes its new
  // price.
  await edit({ ...order, itemList: [billed, repriced(free)] })
  expect((await read(id)).statementStatus).toBe(BILLED.some)
  // With the two free lines gone, the one that is left is billed, so the order counts as billed in
  // full.
  for (const line of [free, last]) await deleteLine(line.id)
  expect((await read(id)).statementStatus).toBe(BILLED.all)
})

test('a sales order is bought for once', async () => {
  const { id, contractId } = await demoSalesOrder(demo, SALES_ORDER.approved)
  const prepared = await trader.post(`${PATH}/getSalesOrderInfoToBuy/${id}`)
  expect(prepared).toMatchObject({
    contractId,
    itemList: [{ preWeight: 10.245, statementPrice: 3801 }, {}, {}],
  })
  const buy = (changes = {}) =>
    trader.post(`${ORDER_PATH}/salesOrderToBuy`, {
      ...demoOrderForm(trader, changes),
      salesOrderId: id,
    })

  // A refused purchase does not use up the order's one chance: the next call still succeeds, and
  // only the one after it is a repeat.
  await expect(buy({ itemList: [] })).rejects.toThrow('请添加产品')
  expect(await stateOf(await buy())).toBe(PURCHASE_ORDER.draft)
  await expect(buy()).rejects.toThrow('请勿重复采购')
})

test('the older form sells delivered lines, and nothing that was never delivered', async () => {
  const { id } = await demoDelivered(demo)
  const { itemList } = await trader.get(`${ORDER_PATH}/getPurchaseorderTosale/${id}`)
  const sell = (line: object) =>
    trader.post(`${PATH}/purchaseOrder2Sale`, {
      purchaseOrderId: id,
      ...customerNamed(PARTNERS.customer),
      itemList: [line],
    })

  // The line has a weight and a price, so nothing but its origin can be refused: 5 is not the id
  // of a delivered line of this order.
  await expect(sell({ id: 5, statementWeight: 1, statementBasicprice: 10 })).rejects.toThrow(
    '已卸货的产品',
  )
  await expect(sell({ ...itemList[0], statementPrice: 3801 })).rejects.toThrow('第1个产品：网价')
  // Even without a net price the line is refused for its origin, so that check goes before the one
  // on prices.
  await expect(sell({ id: 5, statementWeight: 1 })).rejects.toThrow('第1个产品不是')
  // The posted price has to equal the sum of its parts, and 3736 alone does not make 3801.
  await expect(
    sell({ ...itemList[0], statementBasicprice: 3736, statementPrice: 3801 }),
  ).rejects.toThrow('之和')
  // The net price alone makes up the 3801 here, so the total is again 38941.25.
  const saved = await sell({ ...itemList[0], statementBasicprice: '3801' })
  expect((await read(saved.id)).totalPrice).toBe(38941.25)
})
