/*
 * Drives the purchase order form as a trader would, then reads the saved record back from the
 * server, so that the figures on screen and the stored ones are both checked. One test raises an
 * order from a sales contract, one gives an existing order another contract and other goods, and
 * one reloads the page while a line is being edited. Refusals come one after another: filling in
 * what one message asks for uncovers the next, so the order of the steps matters.
 */
import { CONTRACTS, PROJECTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { ORDER_PATH } from '@server/service/purchase/records'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { fillIn, goodsLine, isRefused, pick } from './support/steps'

const ADD = '/pages/purchase/purchase-add/purchase-add'
const EDIT = '/pages/purchase/purchase-edit/purchase-edit'

/** The trader's newest record that a list finds, read whole. */
async function newest(server: TestServer, base: string, list: string, query: object) {
  const token = await server.tokenOf(PEOPLE.trader)
  // The first row is taken as the newest, so this leans on the order in which the list answers. If
  // nothing matches, rows[0] is undefined and the next line throws.
  const { rows } = await server.call('get', `${base}/${list}`, query, token)
  return (await server.call('get', `${base}/${rows[0].id}`, {}, token)).data
}

async function deleteLine(phone: Phone, at: number) {
  await phone.tap('删除', goodsLine(phone, at))
  await phone.tap('确定', phone.page.locator('.van-dialog'))
  // Waiting for the dialog to go keeps it from covering whatever the caller taps next.
  await expect(phone.page.locator('.van-dialog')).toBeHidden()
}

test('an order is raised from a sales contract; no refusal loses what was typed', async ({
  phoneOf,
  embedded,
}) => {
  const contract = await newest(embedded, '/steel/steel/contract', 'listSalesContract', {
    searchName: CONTRACTS.sections,
  })
  const phone = await phoneOf(PEOPLE.trader, `${ADD}?salesContractId=${contract.id}`)
  await phone.sees(CONTRACTS.sections, '产品列表(1)', '850500.00', PEOPLE.trader)

  await isRefused(phone, '请选择供应商')
  await pick(phone, '请选择供应商', [PARTNERS.supplier])
  await pick(phone, '请选择销售经办人', ['李敏'])
  await fillIn(phone, { 收货单位: '物流园项目部', 收货经办人: '周海', 收货人手机号: '13600000000' })
  await isRefused(phone, '请选择省市区')
  await phone.chooseRegion('收货省市区', '江苏省', '苏州市', '相城区')
  await phone.type('详细地址', '春申湖路8号')

  await phone.tap('编辑')
  await phone.sees('H型钢 - Q355B - 300×300')
  await fillIn(phone, {
    重量: '10.005',
    采购单价: '400',
    运费: '30',
    调整金额: '-100',
    备注: '含税13% & 过磅',
  })
  // Freight is charged by weight, the adjustment once for the line: 400 + 30 = 430.00 a tonne,
  // 10.005 × 30 = 300.15 freight, and 10.005 × 400 - 100 = 3902.00 for the goods. The saved line
  // then shows 3902.00 + 300.15 = 4202.15.
  await phone.sees('￥430.00', '￥300.15', '￥3902.00')
  await phone.tap('保存')
  await phone.sees('备注：含税13% & 过磅', '4202.15', '运费合计：300.15')

  await phone.tap('预付款')
  await isRefused(phone, '请输入预付金额')
  await phone.type('预付金额', '1000')
  await isRefused(phone, '请选择承运商单位')
  await pick(phone, '请选择承运商', [PARTNERS.carrier])

  // The failed submission must leave the form filled, because the next tap submits it again with
  // nothing retyped.
  await phone.whileOffline(() => isRefused(phone, /网络/))
  await phone.tap('保存提交')
  await phone.isAt('/pages/purchase/purchase-list/purchase-list')

  // The stored record keeps goods (3902) and freight (300.15) apart. Fields not named here are
  // ignored, but the address list must hold exactly one entry.
  expect(await newest(embedded, ORDER_PATH, 'list', {})).toMatchObject({
    status: 1,
    sellerFullName: PARTNERS.supplier,
    salesUserName: '李敏',
    salesContractId: contract.id,
    totalPrice: 3902,
    carrierPrice: 300.15,
    paymentPrice: 1000,
    receiveTel: PEOPLE.trader,
    receiveAddressList: [{ receiveDistrict: '相城区', receiveAddress: '春申湖路8号' }],
  })
})

test('an order gets another contract and new goods, and keeps its address', async ({
  phoneOf,
  embedded,
}) => {
  const order = await newest(embedded, ORDER_PATH, 'list', { status: 4 })
  const phone = await phoneOf(PEOPLE.trader, `${EDIT}?orderId=${order.id}`)
  await phone.sees(order.sellerFullName, order.sellerBankNum, '产品列表(1)')

  await phone.tap('关联合同')
  await phone.tap(new RegExp(CONTRACTS.plate))
  await pick(phone, '请选择项目名称', [PROJECTS.bridge])

  await deleteLine(phone, 0)
  // With its sole product line gone, the form also hides the delivery details. The address must
  // survive this, as the last check compares it with the one read at the start.
  await expect(phone.screen).not.toContainText('收货信息')
  await isRefused(phone, '请添加产品')
  await pick(phone, '添加产品', [/螺纹钢-HRB400E-Φ12/])
  await isRefused(phone, '请选择产地')

  await phone.tap('编辑')
  await pick(phone, '请选择产地', ['澜江钢铁'])
  await phone.tap('保存')
  await phone.isTold('请输入产品重量')
  await fillIn(phone, { 重量: '2', 采购单价: '3999.99' })
  await phone.tap('保存')
  await phone.sees('HRB400E-Φ12-澜江钢铁', '7999.98')
  await phone.tap('保存提交')
  await phone.isTold('采购单修改成功')

  // The goods come to 2 × 3999.99 = 7999.98. The same status filter finds the order again, so
  // saving must leave it in that status.
  expect(await newest(embedded, ORDER_PATH, 'list', { status: 4 })).toMatchObject({
    contractCode: CONTRACTS.plate,
    project: PROJECTS.bridge,
    totalPrice: 7999.98,
    receiveAddressList: order.receiveAddressList,
  })
})

test('a line editor whose form a reload has lost does not pretend to save', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, ADD)
  await pick(phone, '添加产品', [/螺纹钢-HRB400E-Φ12/])
  await phone.tap('编辑')
  await phone.isAt('/pages/purchase/edit-product/edit-product')
  // The reload wipes the form that opened the editor, while the editor itself can still be filled
  // in. Saving has nowhere to put the line and must say so.
  await phone.page.reload()
  await pick(phone, '请选择产地', ['澜江钢铁'])
  await fillIn(phone, { 重量: '2', 采购单价: '3999.99' })
  await phone.tap('保存')
  await phone.isTold('原单据已关闭')
})
