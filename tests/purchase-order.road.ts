/*
 * Follows purchase orders through their detail page: the figures of a new order, linking a
 * contract and uploading invoices, and the choice of orders for sale. Orders are prepared by calls
 * to the server, and the pages are then worked as the trader. The title that newOrder answers is
 * the key that ties the two together: openOrder finds the order by it, and approve reads the id
 * out of it.
 */
import { APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { contracts } from '@server/service/contracts/records'
import { CONTRACTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { demoOrderLine } from '@server/service/purchase/demo'
import { ORDER_PATH } from '@server/service/purchase/records'
import { openOrder, ORDER_LIST, orderIs } from './support/deal/order'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { chooseAction, sheetCloses } from './support/steps'

/** A new order like a seeded one for the supplying firm, with awkward fractions; answers its title. */
async function newOrder(server: TestServer) {
  const token = await server.tokenOf(PEOPLE.trader)
  const call = (method: string, url: string, data = {}) =>
    server.call(method, ORDER_PATH + url, data, token)
  const { rows } = await call('get', '/list', { status: 5, searchName: PARTNERS.settledSupplier })
  // The last row serves as the model; its fields are sent again with other goods, and the server's
  // answer gives the id of the new order.
  const { data: model } = await call('get', `/${rows.at(-1).id}`)
  const itemList = [
    demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 33.335, 3680.55, { freight: 85.5 }),
    demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 0.1, 3895.05, { sdjustPrice: -20 }),
  ]
  const { data } = await call('post', '/purchaseorderAdd', { ...model, itemList })
  return `采购单号：${data.id}`
}

async function approve(server: TestServer, order: string) {
  // The first run of digits in the title is the order's id. A title without digits would throw
  // here.
  const task = { examineType: APPROVAL.purchaseOrder, bissinessId: /\d+/.exec(order)![0] }
  const post = async (person: string, url: string, data: object) =>
    (await server.call('post', `/oa/oa/${url}`, data, await server.tokenOf(person))).data
  const { temp } = await post(PEOPLE.trader, 'config/getApprovalByBis', {
    typeId: task.examineType,
  })
  await post(PEOPLE.trader, 'task/submitTask', { ...task, approvalTempId: temp[0].id })
  // The approvers act one after the other, manager first. What hasExamineWait answers for a person
  // is passed on unchanged as the body of that person's adoptTask.
  for (const person of [PEOPLE.manager, PEOPLE.director]) {
    await post(person, 'task/adoptTask', await post(person, 'task/hasExamineWait', task))
  }
}

/** Chips of several groups count together, and those of the last search still hold. */
async function filterBy(phone: Phone, ...chips: string[]) {
  await phone.tap('筛选')
  for (const chip of chips) await phone.tap(chip)
  await phone.tap('搜索')
  await sheetCloses(phone)
}

test('a new order shows its figures, and cannot be pushed before its approval', async ({
  embedded,
  phoneOf,
}) => {
  const order = await newOrder(embedded)
  const trader = await phoneOf(PEOPLE.trader, ORDER_LIST)
  await trader.sees(/123060\.64.*33\.435/)
  await openOrder(trader, order)
  // 33.335 × 3680.55 gives 122691.13, and 0.1 × 3895.05 - 20 = 369.505 rounds up to 369.51;
  // together 123060.64. The freight, 33.335 × 85.5 = 2850.14, is shown apart from that total.
  await trader.sees('122691.13', '369.51', '33.435吨', '123060.64', '2850.14元')
  await trader.tap('收起')
  await expect(trader.screen).not.toContainText('122691.13')

  await expect(trader.screen).not.toContainText('推送给供应商')
})

test('a linked contract, then invoices that outlive a refusal and a lost network', async ({
  embedded,
  phoneOf,
}) => {
  // A year of electronic contracts, none of which has reached the supplier yet.
  await embedded.arrange(async ({ context }) => {
    const signed = contracts.first(context, { contractCode: CONTRACTS.confirmed })!
    const newer = { ...signed, status: CONTRACT.draft, contractCode: '', otherFirmId: null }
    // A hundred drafts are added after the signed contract, so a picker that looked at just the
    // newest rows would miss the one the test links.
    for (let count = 0; count < 100; count++) contracts.insert(context, newer)
  })
  const phone = await phoneOf(PEOPLE.trader, ORDER_LIST)
  await filterBy(phone, '待上传合同')
  await openOrder(phone, PARTNERS.settledSupplier)
  // The order was opened by its supplier's name, so its id has to be read from the address for the
  // search at the end.
  const id = new URL(phone.page.url()).searchParams.get('id')
  await chooseAction(phone, '操作', '上传合同')
  await phone.tap('关联合同')
  await phone.sees(CONTRACTS.confirmed)
  await expect(phone.front).not.toContainText(CONTRACTS.purchaseApproved)
  await phone.tap(`合同编号：${CONTRACTS.confirmed}`)
  await phone.isTold('采购合同关联成功')
  // Linking the contract is what moves the order on from 待上传合同 to 待发货.
  await orderIs(phone, '待发货')

  const upload = async (answer: string | RegExp) => {
    await phone.tap('确认上传')
    await phone.isTold(answer)
  }
  // Each attempt lacks one thing fewer: first the file, then the amount, then the number. What was
  // entered before a refusal is not entered again, and that includes the attempt made offline.
  await chooseAction(phone, '操作', '上传发票')
  await upload('请先上传发票')
  await phone.attach()
  await upload('请输入发票金额')
  await phone.type('请输入发票金额', '100000')
  await upload('请输入发票号码')
  await phone.type('请输入发票号码', '00412876')
  await phone.whileOffline(() => upload(/网络/))
  await upload('上传成功')
  await sheetCloses(phone)

  await chooseAction(phone, '操作', '上传发票')
  await phone.attach()
  await phone.type('请输入发票金额', '500')
  await phone.type('请输入发票号码', '00412876')
  // The number was used by the first invoice, so it is refused by name. Changing the number alone
  // is enough; the file and the amount stay.
  await upload('发票号码00412876重复')
  await phone.type('请输入发票号码', '00412877')
  await upload('上传成功')
  await sheetCloses(phone)
  await phone.back()
  await filterBy(phone, '待发货', '部分收回')
  await phone.sees(`采购单号：${id}`)
})

test('only an order that waits for sale can be chosen; it can still be returned', async ({
  embedded,
  phoneOf,
}) => {
  const order = await newOrder(embedded)
  await approve(embedded, order)
  const phone = await phoneOf(PEOPLE.trader, ORDER_LIST)
  // A locator is looked up afresh at each use, so this one still works after the order has been
  // opened and left again.
  const circle = phone.screen.locator('.tick-row', { hasText: order }).getByRole('checkbox')
  await phone.tap('选择采购单')
  await circle.tap()
  // Approval alone does not make an order ready for sale. The refused tap also leaves nothing
  // chosen, which the next message confirms.
  await phone.isTold('请选择待销售或者部分销售的订单')
  await phone.tap('立即销售')
  await phone.isTold('请选择需要销售的采购单')

  await openOrder(phone, order)
  await chooseAction(phone, '操作', '修改状态')
  await phone.tap('待销售')
  await orderIs(phone, '待销售')
  await phone.back()
  // The list must show the new state before the circle is tapped, or the tap could meet the old
  // row.
  await expect(phone.screen.locator('.tick-row', { hasText: order })).toContainText('待销售')
  await circle.tap()
  await phone.tap('立即销售')
  // Its state was set by hand, and no truck has brought anything.
  await phone.isTold('没有已卸货的产品可以销售')

  await openOrder(phone, order)
  await chooseAction(phone, '操作', '退款退货')
  await phone.tap('确定')
  await orderIs(phone, '退款退货')
  // Nothing was paid for this order, and returning it leaves its goods credit settled.
  await phone.sees(/货款\s*已结清/)
})
