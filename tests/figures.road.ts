/*
 * Types figures as people and their keyboards really produce them, and checks that what the form
 * shows is also what gets stored or listed. The server arranges records in the right state,
 * `enter` types into their forms, and `isStored` reads the record back through the service. The
 * odd inputs cover other marks for the decimal point, grouping commas, surplus decimals, halves to
 * be rounded, and text that an input method has not finished.
 */
import { APPROVAL } from '@common/approval'
import { today } from '@common/days'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { BILL } from '@common/sales-bill'
import { approvalOf } from '@server/service/approvals/demo'
import { demoBill } from '@server/service/bills/demo'
import { BILL_PATH } from '@server/service/bills/records'
import { demoApply, demoCredit, demoPay, demoPrepaidOrder } from '@server/service/payments/demo'
import { payableOf } from '@server/service/payments/records'
import { demoOrder } from '@server/service/purchase/demo'
import { ORDER_PATH } from '@server/service/purchase/records'
import { demoReceivable } from '@server/service/receivables/demo'
import { RECEIVABLE_PATH } from '@server/service/receivables/records'
import { demoInbound, demoWarehouse, inboundRow } from '@server/service/warehouse/demo'
import { WAREHOUSE_ORDER_PATH as STOCK_PATH } from '@server/service/warehouse/records'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { goodsLine, isRefused } from './support/steps'

/** As fingers would: the tap that enters the field selects what stands there. */
async function enter(phone: Phone, name: string, keys: string, within = phone.screen) {
  // The page must be still before the tap, since the keys go to whatever field that tap has
  // selected.
  await phone.settle()
  const field = within.getByPlaceholder(name).or(within.getByLabel(name)).first()
  await field.tap()
  // Key by key, so the form handles each character as it comes; filling the field in one go would
  // skip the states in between.
  await field.pressSequentially(keys)
  await field.blur()
  return field
}

/** Waits until the record under this address holds these fields. */
const isStored = (server: TestServer, path: string, fields: Record<string, unknown>) =>
  expect
    .poll(() => server.arrange((demo) => demo.as(PEOPLE.trader).get(path)))
    .toMatchObject(fields)

/**
 * One goods line has to hold these fields; it may hold more, and other lines may stand beside it.
 */
const goods = (fields: Record<string, unknown>) => ({
  itemList: expect.arrayContaining([expect.objectContaining(fields)]),
})

test('goods: what the forms of an order, a bill and a stock show is what is stored', async ({
  server,
  phoneOf,
}) => {
  test.slow()
  const { order, bill, stock } = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const rows = [inboundRow(trader, '螺纹钢 HRB400E Φ20 北辰钢铁', 1, 1)]
    return {
      order: await demoOrder(demo, PURCHASE_ORDER.draft),
      bill: await demoBill(demo, BILL.draft),
      stock: await demoInbound(trader, await demoWarehouse(trader, '罗泾新库'), rows),
    }
  })
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-edit/purchase-edit?orderId=${order.id}`,
  )
  await phone.tap('编辑', goodsLine(phone, 0))
  // The Chinese full stop serves as the decimal point. Surplus decimals are cut, not rounded:
  // 18.6319 becomes 18.631, not 18.632.
  const weight = await enter(phone, '请输入重量', '18。6319')
  await expect(weight).toHaveValue('18.631')
  await expect(await enter(phone, '请输入采购单价', '3,775.00')).toHaveValue('3775.00')
  // 18.631 × 3775 is exactly 70332.025, and the half goes up.
  await phone.sees('￥70332.03')
  await phone.tap('保存')
  await phone.sees('70332.03')
  await phone.tap('保存提交')
  // Waiting for the stored record also keeps the next page load from cutting off the save.
  await isStored(
    server,
    `${ORDER_PATH}/${order.id}`,
    goods({ preWeight: 18.631, unitPrice: 3775, totalPrice: 70332.03 }),
  )

  await phone.page.goto(`/pages/salesbill/selesbill-edit?id=${bill.id}`)
  // The enumeration comma counts as a decimal point too, and the fee is cut to 12.345, which
  // leaves 3801 for the rest of the price of 3813.345.
  await enter(phone, '贴息费', '12、3456', goodsLine(phone, 0))
  await phone.sees('3813.345')
  await phone.tap('保存提交')
  await isStored(
    server,
    `${BILL_PATH}/${bill.id}`,
    goods({ statementPrice: 3813.345, statementTotalPrice: 39067.72 }),
  )

  await phone.page.goto(`/pages/warehouseed/inindex/addInRecords?id=${stock.id}`)
  // At a price of 1 the total is 1.005, which must become 1.01. Binary floating point holds 1.005
  // as slightly less, so plain rounding would give 1.00.
  await enter(phone, '请填写重量', '1.005')
  await phone.sees('总价：1.01')
  await phone.tap('保存提交')
  await isStored(
    server,
    `${STOCK_PATH}/${stock.id}`,
    goods({ changeWeight: 1.005, totalPrice: 1.01 }),
  )
})

test("the keyboard's next key replaces a figure as a tap does, and an extension stays", async ({
  server,
  phoneOf,
}) => {
  const order = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.draft))
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-edit/purchase-edit?orderId=${order.id}`,
  )
  await phone.tap('编辑', goodsLine(phone, 0))
  // Both fields need a figure first, so that the later typing shows whether it replaces the old
  // one or is added to it.
  await enter(phone, '请输入重量', '30.123')
  await enter(phone, '请输入采购单价', '85')
  const [weight, price] = ['请输入重量', '请输入采购单价'].map((name) =>
    phone.screen.getByPlaceholder(name),
  )
  // Fingers that give a field no focus: one taps its unit, another scrolls.
  await phone.screen.getByText('吨', { exact: true }).first().tap()
  await price.tap()
  const finger = await phone.page.context().newCDPSession(phone.page)
  for (const [field, figure] of [
    [weight, '30.4'],
    [price, '12.5'],
  ] as const) {
    // Measured in each round, because the scroll before it has moved the fields.
    const { x, y } = (await field.boundingBox())!
    await finger.send('Input.synthesizeScrollGesture', {
      x: x + 5,
      y: y + 5,
      yDistance: -50,
      gestureSourceType: 'touch',
    })
    // That key gives no event of its own.
    await field.evaluate((input) => input.focus())
    await phone.page.keyboard.type(figure)
    // The exact value proves the replacement: typing 30.4 behind the old figure would leave
    // 30.12330.4.
    await expect(field).toHaveValue(figure)
  }

  await phone.page.goto('/pages/customer/customer-add/customer-add')
  // A hyphen after the full eleven digits starts an extension and stays. Hyphens and spaces within
  // the number, as in the second entry, are dropped.
  const number = await enter(phone, '请输入企业联系电话', '18412345678-1234')
  await expect(number).toHaveValue('18412345678-1234')
  await number.fill('')
  await expect(await enter(phone, '请输入企业联系电话', '184-1234 5678')).toHaveValue('18412345678')
})

test('money: an amount is paid, received and asked for as it was read', async ({
  server,
  phoneOf,
}) => {
  test.slow()
  const { application, payable, receivable } = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    // The application must be approved before there is a payable to open.
    const id = await demoApply(trader, demoCredit(trader, await demoPrepaidOrder(demo)), 150_100.1)
    await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
    return {
      application: id,
      payable: payableOf(trader.call, { id })!,
      receivable: await demoReceivable(demo),
    }
  })

  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/collect-pay/pay-able/pay-able?id=${payable.id}`,
  )
  const amount = phone.screen.getByPlaceholder('请输入付款金额')
  await expect(amount).toHaveValue('150100.1')
  // An amount that nobody typed follows what a colleague has paid meanwhile.
  await server.arrange((demo) => demoPay(demo.as(PEOPLE.trader), application, 60.05))
  // Hiding the app and coming back makes the form take up the new remainder, 150100.1 - 60.05 =
  // 150040.05.
  await phone.setHidden(true)
  await phone.setHidden(false)
  await expect(amount).toHaveValue('150040.05')

  await phone.type('付款时间：', today())
  // A comma with three digits behind it groups thousands, even in its full-width form. The third
  // decimal is cut, so 100000.509 is paid as 100000.50, not 100000.51.
  await enter(phone, '请输入付款金额', '100，000.509')
  await phone.attach()
  await phone.tap('确定付款')
  await phone.isAt('/pages/collect-pay/pay-record/pay-record')
  await phone.sees('100000.50')

  await phone.page.goto(`/pages/collect-pay/collect-add/collect-add?id=${receivable.id}`)
  await phone.type('收款日期：', today())
  await enter(phone, '请输入收款金额', '84400。109')
  await phone.attach()
  await phone.tap('确定收款')
  // 84400.109 is cut to 84400.10, which the record holds as the number 84400.1.
  await isStored(server, `${RECEIVABLE_PATH}/${receivable.id}`, { receivedPrice: 84400.1 })

  await phone.page.goto('/pages/payapproval/index')
  await phone.type('付款事由', '吊装费')
  // As by speech or handwriting: the input method has not finished when the button is tapped.
  await phone.screen.getByLabel('付款金额').tap()
  const input = await phone.page.context().newCDPSession(phone.page)
  // The 0 is still being composed and no key has confirmed it, yet the form must judge it as the
  // amount entered.
  await input.send('Input.imeSetComposition', { text: '0', selectionStart: 1, selectionEnd: 1 })
  await isRefused(phone, '付款金额不能小于0.01元', '提交')
  // A comma with a single digit behind it is a decimal point, so this is 12.30 and not 123.
  await enter(phone, '付款金额', '12,3')
  await phone.tap('提交')
  await phone.sees('12.30元')
})
