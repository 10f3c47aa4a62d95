/*
 * Drives the trader's phone through the sales side of the demo data: a rejected sales order is
 * corrected and then bought for, a rejected bill gets new prices, and a purchase order is sold
 * through the older form. Each test first has the server arrange its own record and opens a page
 * by that record's id. The amounts expected on screen follow from the demo lines, so a change to
 * those changes them too.
 */
import { BILL } from '@common/sales-bill'
import { SALES_ORDER } from '@common/sales-order'
import { demoBill } from '@server/service/bills/demo'
import { PARTNERS } from '@server/service/partners/seed'
import { demoDelivered, demoSalesOrder } from '@server/service/sales-orders/demo'
import { billIs } from './support/deal/bill'
import { ORDER_LIST } from './support/deal/order'
import { SALES_ORDER_LIST, SALES_ORDER_PAGE } from './support/deal/sale'
import { expect, PEOPLE, test } from './support/road'
import {
  chooseAction,
  fillIn,
  goodsLine,
  isRefused,
  pickPartner,
  tapAndConfirm,
} from './support/steps'

test.use({ loose: true })

test('a sales order is corrected line by line, and bought for once', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange((demo) => demoSalesOrder(demo, SALES_ORDER.rejected))
  const phone = await phoneOf(PEOPLE.trader, `${SALES_ORDER_PAGE}?id=${id}`)
  const line = (at: number) => goodsLine(phone, at)

  await chooseAction(phone, '操作', '修改')
  // The page below shows the customer's name too.
  await phone.isAt('/pages/sales/sales-edit/sales-edit')
  await pickPartner(
    phone,
    PARTNERS.customer,
    PARTNERS.customerWithChoices,
    /城东支行/,
    /手机号.*1$/,
  )
  await phone.tap('编辑', line(0))
  await phone.type('请输入网价', '0.00')
  await isRefused(phone, '网价不能为空或者为0', '保存')
  await fillIn(phone, { 请输入总价: '900', 请输入网价: '3700', 请输入销售重量: '10' })
  // Price and weight recompute the total and replace the 900: 10 tonnes come to 37650.00, which is
  // 3765 a tonne, 65 above the net price typed.
  await expect(phone.screen.getByPlaceholder('请输入总价')).toHaveValue('37650.00')
  // Typed last, so that the total given by hand stands, 50 below the computed one.
  await fillIn(phone, { 请输入总价: '37600', 请输入备注: '抹零 & 100%' })
  await phone.tap('保存')

  // The deletion is stored at once, and leaves the other changes on the form.
  await tapAndConfirm(phone, '删除', line(1))
  // The corrected line still counts with 37600 for its 10 tonnes, which leaves 120928.82 for the
  // other 31.815.
  await phone.sees('总重量：41.815吨总金额：158528.82元')
  await phone.tap('保存提交')
  await phone.isAt(SALES_ORDER_PAGE)
  await phone.sees(PARTNERS.customerWithChoices, '城东支行', '抹零 & 100%', '158528.82')

  await chooseAction(phone, '操作', '采购')
  await phone.sees('产品列表(2)', 'XS-2401')
  await pickPartner(phone, '请选择供应商', PARTNERS.supplier)
  await phone.tap('发货后结算')
  await phone.tap('保存提交')
  await phone.isAt(ORDER_LIST)
  // The saved form is gone, so it cannot be sent again.
  await phone.back()
  await phone.isAt(SALES_ORDER_PAGE)
  // Menu and message are retried together, as waiting longer does not bring a message that the
  // last tap did not cause.
  await expect(async () => {
    await chooseAction(phone, '操作', '采购')
    await phone.isTold('该订单已经采购，请勿重复采购!')
  }).toPass()
})

test("a bill's prices are corrected until it goes into approval", async ({ server, phoneOf }) => {
  const { id } = await server.arrange((demo) => demoBill(demo, BILL.rejected))
  const phone = await phoneOf(PEOPLE.trader, `/pages/salesbill/salesbill-detail?id=${id}`)

  await chooseAction(phone, '操作', '修改')
  await phone.type('基准价', '', goodsLine(phone, 1))
  await phone.type('调整幅度', '-100', goodsLine(phone, 1))
  await isRefused(phone, '结算价不能小于0')
  await phone.type('基准价', '4075.5', goodsLine(phone, 1))
  // Three decimals survive the saving: 3801 and 12.345 make the 3813.345 seen at the end.
  await phone.type('贴息费', '12.345', goodsLine(phone, 0))
  await phone.type('请输入备注信息', '含贴息')
  await phone.sees('总金额：234153.45元')
  await phone.tap('保存提交')
  await billIs(phone, '已驳回')
  await phone.sees('3813.345', '总金额：234153.45元', '含贴息')
})

test('the older form sells a purchase order too', async ({ server, phoneOf }) => {
  const { id } = await server.arrange((demo) => demoDelivered(demo))
  const phone = await phoneOf(PEOPLE.trader, `/pages/sales/sales-add/sales-add?id=${id}`)

  // 3736 - 20 + 85 = 3801 a tonne, and 10.245 tonnes make 38941.245, which has to round up to
  // 38941.25.
  await fillIn(phone, { 网价: '3736', 调整幅度: '-20', 运费: '85' })
  await phone.sees(PARTNERS.customer, '总量：10.245吨总价：38941.25')
  await phone.tap('确认提交')
  await phone.tap('查看订单')
  await phone.isAt(SALES_ORDER_LIST)
  await expect(phone.card('38941.25')).toContainText(PARTNERS.customer)
})
