/*
 * Takes pictures of pages filled with overlong names, many projects and a remark of several lines,
 * so that their layout can be looked at. The records are first made on the server, and their ids
 * then go into the addresses of the detail pages. Pictures are written to the out folder and
 * compared with nothing, so a broken layout does not fail the test. The waybill is the exception
 * to the order of work: its reply is altered just before its picture is taken.
 */
import { expect, PEOPLE, test } from './support/road'
import { APPROVAL, OFFICE_APPROVAL } from '@common/approval'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { approvalOf } from '@server/service/approvals/demo'
import { users } from '@server/service/account/people'
import { contractForm } from '@server/service/contracts/demo'
import { PARTNERS } from '@server/service/partners/seed'
import { makePlan } from '@server/service/plans/demo'
import { SITES } from '@server/service/plans/seed'
import { demoOrder } from '@server/service/purchase/demo'
import { noticeForm } from '@server/service/shipping-notices/demo'
import { demoOfficeForm } from '@server/service/office/demo'
import { answer } from './support/steps'

test('looks', async ({ server, phoneOf }) => {
  // Triples the time limit, since many records are made and each picture has fixed waits.
  test.slow()
  const made = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const P = '/steel/steel/contract'
    // Each name starts with its index and is filled up to 50 characters by repeating the text, so
    // the twelve names are long yet distinct.
    const projects = Array.from({ length: 12 }, (_, at) => `${at}`.padEnd(50, '临港新片区人才公寓二期工程'))
    for (const projectName of projects) await trader.post(`${P}projectconfig`, { projectName })
    const form = await contractForm(trader, { contractCode: 'XS-LONG', contractName: '框架合同', partner: PARTNERS.customer, projects, lines: [['螺纹钢 HRB400E Φ20 北辰钢铁', 30, 4000]] })
    const { id } = await trader.post(P, form)
    // The contract is approved before it is read back, and the project in that reply is what the
    // order is made for.
    await approvalOf(demo, APPROVAL.contract, id).approve()
    const { project } = await trader.get(`${P}/${id}`)
    const plan = await makePlan(trader, { name: '框架计划', contractCode: 'XS-LONG', sites: [SITES.homes] })
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { project })
    for (const [person, nickName] of [[PEOPLE.manager, '阿依古丽·买买提江'], [PEOPLE.director, '欧阳修远建国']] as const)
      users.update(demo.context, { id: demo.as(person).call.user.id }, { nickName, realName: nickName } as any)
    // If the notice is refused, the error is printed and id 0 stands in, so the remaining pictures
    // are still taken.
    const notice = await trader.post('/steel/purchase/shippingnotice', noticeForm(demo, plan, { goodsSteelmills: ['江阴澄岳特种钢铁股份有限公司长江南岸第二炼钢厂分公司一号车间', '北辰钢铁', '澜江钢铁', '唐山市丰南区北方特殊钢材制造集团有限公司'] })).catch((e) => (console.log(String(e)), { id: 0 }))
    const office = await demoOfficeForm(demo, OFFICE_APPROVAL.expense)
    return { id, plan: plan.id, order: order.id, notice: notice.id, office }
  })
  console.log(made)
  const phone = await phoneOf(PEOPLE.trader)
  // Leaves the window at 390 by 844 again, so a tall page does not affect the next picture. Lists
  // pass false and show just the first screen.
  const shot = async (name: string, address: string, full = true) => {
    await phone.page.goto(address)
    await phone.settle()
    await phone.page.waitForTimeout(400)
    if (full) {
      // The window grows to the content plus 120 pixels, between 844 and 3000: a height of 1500
      // gives 1620, and one of 3500 is cut to 3000. If no main element can be measured, 844 is
      // used.
      const height = await phone.screen.locator('main').last().evaluate((main) => main.scrollHeight + 120).catch(() => 844)
      await phone.page.setViewportSize({ width: 390, height: Math.min(Math.max(height, 844), 3000) })
      await phone.page.waitForTimeout(200)
    }
    await phone.page.screenshot({ path: `out/look-${name}.png` })
    await phone.page.setViewportSize({ width: 390, height: 844 })
  }
  await shot('contract', `/pages/contract/contract-detail/sales-detail?id=${made.id}`)
  await shot('contracts', `/pages/contract/contract-list/contract-sales-list`, false)
  await shot('plan', `/pages/purchaseplan/purchaseplan-detail?id=${made.plan}`)
  await shot('plans', `/pages/purchaseplan/purchaseplan-list`, false)
  await shot('order', `/pages/purchase/purchase-detail/purchase-detail?id=${made.order}`)
  await shot('orders', `/pages/purchase/purchase-list/purchase-list`, false)
  await shot('notice', `/pages/purchase/shippingnotice/detail?id=${made.notice}`)
  await shot('expense', `/pages/expense/index`)
  await shot('expense-detail', `/pages/expense/detail?id=${made.office}`)
  const { rows } = await server.call('get', '/express/express/jxcWaybill/selectWaybillList', {}, await server.tokenOf(PEOPLE.trader))
  const path = `/express/express/waybill/waybillaccept/${rows[0].id}`
  const detail = await server.call('get', path, {}, await server.tokenOf(PEOPLE.trader))
  // The line breaks and the length are the point here: the remark has to wrap on the page.
  detail.data.model.remark = '1、请随车附质保书，到场前两小时联系收货人。\n2、卸货时请拍照。\n3、车辆进场须戴安全帽，穿反光背心，听从现场人员指挥'
  // Has to be set before the page is opened, or the page would read the unaltered reply.
  await answer(phone, /waybill\/waybillaccept\/\d+$/, detail)
  await shot('waybill', `/pages/express/express-detail/express-detail?orderId=${rows[0].id}`)
})
