/*
 * Sets one person's phone against a record that changes underneath it, then checks what the phone
 * does with the older content it holds. In most tests a page, form or dialog is opened first,
 * `server.arrange` then writes a colleague's change straight into the same database, and the phone
 * carries on from where it was. The outcome is read from the phone: a refusal or notice, the newer
 * content, and what became of the words already typed. Where timing matters, `holdReadings` keeps
 * back the replies to reads, so that a step can be taken before fresh content arrives. The order
 * of opening, changing and going on is what each such test rests on.
 */
import { APPROVAL, OFFICE_APPROVAL, OFFICE_FORM } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { INVOICING } from '@common/invoicing'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { approvalOf } from '@server/service/approvals/demo'
import { demoContract } from '@server/service/contracts/demo'
import { CONTRACT_PATH } from '@server/service/contracts/records'
import { CONTRACTS } from '@server/service/contracts/seed'
import { demoInvoiceApplication } from '@server/service/invoicing/demo'
import { INVOICE_PATH } from '@server/service/invoicing/records'
import { chainOf, demoOfficeForm } from '@server/service/office/demo'
import { officeOf } from '@server/service/office/records'
import { SITES } from '@server/service/plans/seed'
import { demoOrder } from '@server/service/purchase/demo'
import { ORDER_PATH, RETURN_GOODS_PATH } from '@server/service/purchase/records'
import { demoDelivered } from '@server/service/sales-orders/demo'
import { demoCorrect, demoStatement } from '@server/service/statements/demo'
import { demoDispatch, demoPublish } from '@server/service/transport/demo'
import { tripOf } from '@server/service/waybills/demo'
import { WAYBILL_PAGE } from './support/deal/waybill'
import { DETAIL } from './support/deal/contract'
import { startInvoicing } from './support/deal/invoicing'
import { assignSites, linkSalesContract } from './support/deal/plan'
import { STATEMENT_PAGE } from './support/deal/statement'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { chooseAction, confirmAction, goodsLine, pick, submitForApproval } from './support/steps'

// At the top level this condition applies to every test here, whether `loose` comes from LOOSE=1
// or from `test.use`.
test.skip(({ loose }) => loose, 'only the embedded service tells who has saved a record')

// Two people work on one record. What a dialog has copied from its page must not undo what a
// colleague saves while the app is in the background.

/** What is read of the service now arrives only once the function that this answers is called. */
async function holdReadings({ page }: Phone) {
  // A promise runs its executor at once, so `arrive` is already the resolver when it is returned;
  // the empty function only gives it a value to begin with.
  let arrive = () => {}
  const held = new Promise<void>((resolve) => (arrive = resolve))
  // Service calls share one address and are all sent as POST, so the real method has to be read
  // from the body. Writes pass straight through. `fallback` leaves the request to routes
  // registered earlier, which `continue` would skip.
  await page.route('**/cloud/ksn-request', async (route) => {
    if (route.request().postDataJSON().method === 'get') await held
    await route.fallback()
  })
  // The route stays in place after the release, but later reads then await a settled promise and
  // pass at once. Reads sent before this helper was called are not held.
  return arrive
}

// `as const` keeps the two texts as literal types, so a misspelt comparison with `opens` below
// fails to compile.
for (const opens of ['before the app is left', 'while the page is read again'] as const)
  test(`a dialog that opens ${opens} undoes no colleague’s correction`, async ({
    server,
    phoneOf,
  }) => {
    const invoice = await server.arrange(async (demo) => {
      await demoInvoiceApplication(demo, INVOICING.underWay, [await demoStatement(demo)])
      return (await demo.as(PEOPLE.trader).get(`${INVOICE_PATH}/list`))[0]
    })
    const phone = await phoneOf(
      PEOPLE.trader,
      `/pages/capital/invoice/invoice-detail?id=${invoice.id}`,
    )
    const dialog = phone.page.getByRole('dialog', { name: '修改发票金额' })
    async function open() {
      await phone.screen.getByRole('button', { name: '修改' }).tap()
      await expect(dialog).toBeVisible()
    }
    // In this case the dialog has taken its values before the colleague's change exists.
    if (opens === 'before the app is left') await open()

    await phone.settle()
    await phone.setHidden(true)
    // Only the amount changes to 88.88 and the number stays empty, so the trader's number and the
    // manager's amount touch different fields of one record.
    await server.arrange((demo) =>
      demo
        .as(PEOPLE.manager)
        .put(INVOICE_PATH, { id: invoice.id, totalAmount: 88.88, invoiceNum: '' }),
    )
    // The hold must be in place before the app is shown again, or the read that follows its return
    // could slip past.
    const arrive = await holdReadings(phone)
    await phone.setHidden(false)
    // Here the dialog opens over the older page, because the reply with 88.88 is still held back.
    if (opens === 'while the page is read again') await open()
    arrive()
    await phone.type('请输入发票号码', '26319999')
    await phone.tap('确 定', dialog)
    await expect(phone.page.getByText('内容已被修改')).toBeVisible()
    await phone.tap('留在本页')
    // A refused save must not cost the user their typing.
    await expect(dialog.getByPlaceholder('请输入发票号码')).toHaveValue('26319999')

    // Once the dialog is closed, the page shows the colleague's amount.
    await phone.tap('取 消', dialog)
    await phone.sees('88.88')
    // The second attempt starts from the page that now shows 88.88, so the same number is
    // accepted.
    await phone.tap('修改')
    await phone.type('请输入发票号码', '26319999')
    await phone.tap('确 定')
    await phone.isTold('修改成功')
  })

test('an order whose goods went back is not put on sale from an older page, which then shows that', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange((demo) => demoDelivered(demo))
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-detail/purchase-detail?id=${id}`,
  )
  // The older status has to be on the screen before the goods go back; otherwise the page might
  // load the new state and the test would prove nothing.
  await phone.sees('待销售')
  await server.arrange((demo) => demo.as(PEOPLE.manager).post(`${RETURN_GOODS_PATH}/${id}`))
  await chooseAction(phone, '操作', '修改状态')
  await phone.tap('已销售')
  await phone.isTold('内容已被修改，现在显示的是最新内容')
  await phone.sees('退款退货')
})

test('an order that a colleague has edited is submitted once it has been seen again', async ({
  server,
  phoneOf,
}) => {
  const order = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.draft))
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-detail/purchase-detail?id=${order.id}`,
  )
  await chooseAction(phone, '审批', '提交审核')
  await pick(phone, '请选择审批模板', ['经理审批'])
  await server.arrange((demo) => {
    // Each line gets the same unusual weight, which is then easy to recognise on the reopened
    // page.
    const itemList = order.itemList.map((line) => ({ ...line, preWeight: 12.345 }))
    return demo.as(PEOPLE.manager).post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, itemList })
  })
  await phone.tap('提交')
  await phone.tap('重新打开')
  await phone.sees('12.345')
  // Goes through the menu and the choice of template again, since reopening leaves the earlier
  // approval form behind.
  await submitForApproval(phone, '经理审批')
})

test('a plan is not made of more than its contract has by now, and goes on without those goods', async ({
  server,
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/purchaseplan/purchaseplan-add')
  await phone.type('请输入采购计划名称', '补货计划')
  await linkSalesContract(phone, CONTRACTS.rebar)
  await assignSites(phone, [SITES.homes, SITES.homes])
  await phone.attach()
  // The change takes two approvals: one for the request to modify, and one for the contract as the
  // manager has saved it.
  await server.arrange(async (demo) => {
    const contract = demoContract(demo.as(PEOPLE.trader), CONTRACTS.rebar)
    const approval = approvalOf(demo, APPROVAL.contract, contract.id)
    await approval.requestModification()
    await approval.approve()
    const [first, ...rest] = contract.itemList
    // Only the first line changes, so the plan's other goods still agree with the contract and can
    // be saved once that line is deleted.
    const itemList = [{ ...first, preWeight: 21 }, ...rest]
    await demo.as(PEOPLE.manager).put(CONTRACT_PATH, { ...contract, itemList })
    await approval.approve()
  })
  await phone.tap('保存提交')
  await expect(phone.page.getByText('合同中的螺纹钢 Φ20已有变动')).toBeVisible()
  await phone.tap('留在本页')
  await phone.tap('删除', goodsLine(phone, 0))
  await phone.tap('保存提交')
  await phone.isTold('采购计划新增成功')
})

test('a corrected statement is not invoiced unseen, also after a look at the accounts', async ({
  server,
  phoneOf,
}) => {
  const statement = await server.arrange((demo) => demoStatement(demo))
  const phone = await phoneOf(PEOPLE.trader, `${STATEMENT_PAGE}?id=${statement.id}`)
  await startInvoicing(phone)
  await phone.settle()
  await server.arrange((demo) =>
    demoCorrect(demo.as(PEOPLE.manager), statement, { statementBasicprice: 4000 }),
  )
  // Both parties' cards have a row with this label, so each choice is confined to its own card.
  // The accounts are picked after the correction, and that must not count as having seen the new
  // price.
  for (const side of ['购买方', '销售方']) {
    const party = phone.screen.locator('.info-card', { hasText: side })
    await pick(phone, '银行名称：', [/支行/], party)
  }
  await pick(phone, '请选择发票种类', ['增值税专用发票'])
  await phone.tap('保存提交')
  await expect(phone.page.getByText('内容已被修改')).toBeVisible()
})

test('what the yard has not typed follows the office’s correction, and what it has typed stays', async ({
  server,
  phoneOf,
}) => {
  const id = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
    const [requireId] = await demoPublish(trader, order)
    // The trip is loaded with 32.46 and 10, the weights that the unloading form offers at first.
    const trip = tripOf(trader, await demoDispatch(trader, requireId))
    await trip.load([32.46, 10])
    return trip.id
  })
  const phone = await phoneOf(PEOPLE.trader, `${WAYBILL_PAGE}?orderId=${id}`)
  await phone.tap('上传卸车凭证')
  const weights = phone.screen.getByPlaceholder('请输入卸车重量')
  await expect(weights.nth(0)).toHaveValue('32.46')
  // The scales may show just what was loaded.
  await weights.nth(1).fill('')
  // The typed 10 equals the offered 10, so comparing values could not tell that the yard has
  // entered it.
  await weights.nth(1).fill('10')
  await phone.type('卸货时间：', '2027-03-02T23:30', phone.screen)
  await phone.attach()

  await server.arrange(async (demo) => {
    const trip = tripOf(demo.as(PEOPLE.manager), id)
    const { itemList } = await trip.read()
    // Both lines are corrected, but only the first was left untouched in the form: 32.46 should
    // become 23.46, while the typed 10 should not become 9.5.
    const corrected = [23.46, 9.5]
    await trip.edit({
      itemList: itemList.map((line, at) => ({ ...line, actualWeight: corrected[at] })),
    })
  })
  await phone.tap('确认卸车')
  await phone.isTold(/^螺纹钢 Φ20的装车重量已更正为23\.460吨，请核对/)
  await expect(weights.nth(0)).toHaveValue('23.46')
  await expect(weights.nth(1)).toHaveValue('10')
  // The first tap only brought the notice; the second saves, now that the new weight has been
  // shown.
  await phone.tap('确认卸车')
  await phone.isAt(WAYBILL_PAGE)
  // The total is 23.46 + 10 = 33.460. Had the typed weight followed the correction too, it would
  // be 32.96. The time and the attachment must also have outlasted the first attempt.
  await phone.sees('卸车总量：33.460吨', '2027-03-02 23:30', '卸货凭证')
})

test('a form that is opened again at once shows what the user has just saved', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(async (demo) =>
    demoContract(demo.as(PEOPLE.trader), CONTRACTS.rebar),
  )
  const phone = await phoneOf(PEOPLE.trader, `${DETAIL}?id=${id}`)
  await chooseAction(phone, '操作', '修改账期')
  const shares = phone.screen.getByPlaceholder('请填写回款比例')
  for (const share of [0, 1]) await shares.nth(share).fill('50')
  // The save itself is a write and goes through, while the detail page's next read waits. That
  // leaves a moment in which the page could still offer the old terms.
  const arrive = await holdReadings(phone)
  await phone.screen.getByRole('button', { name: '修改', exact: true }).tap()
  await phone.isAt(DETAIL)
  await phone.screen.getByRole('button', { name: '操作' }).tap()
  // Until the read arrives, the menu answers with a request to wait instead of opening a form on
  // old values.
  await phone.isTold('正在处理，请稍候')
  arrive()
  await chooseAction(phone, '操作', '修改账期')
  await expect(shares.first()).toHaveValue('50')

  await phone.page.goto('/pages/my/settings/settings/settings')
  await phone.tap('昵称')
  const name = phone.screen.getByPlaceholder('请修改姓名')
  await name.fill('陈小立')
  // A new hold is needed, as the first has been released. Playwright asks the latest route first,
  // which then falls back to the earlier one.
  const readUser = await holdReadings(phone)
  await phone.screen.getByText('确认修改').tap()
  // Opens the name again while the reads are still held, so the new name cannot have come from a
  // fresh reply.
  await phone.screen.getByText('昵称').tap()
  readUser()
  await expect(name).toHaveValue('陈小立')
})

test('a contract that was changed under the question is not confirmed, and follows what its buyer does', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(async (demo) =>
    demoContract(demo.as(PEOPLE.trader), CONTRACTS.pushed),
  )
  const supplier = await phoneOf(PEOPLE.supplierTrader, `${DETAIL}?id=${id}`)
  // Leaves the question open without agreeing to it, unlike `confirmAction`.
  await chooseAction(supplier, '待确认合同', '确认')
  await supplier.setHidden(true)
  // Asks the service and not the phone, so it shows whether the confirmation took effect.
  const status = () =>
    server.arrange(
      async (demo) => (await demo.as(PEOPLE.trader).get(`${CONTRACT_PATH}/${id}`)).status,
    )
  // The contract is taken back, renamed, approved and pushed again. It ends in the status it began
  // with, so the status alone would not reveal the change.
  await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    await trader.post(`${CONTRACT_PATH}/pushContractBack/${id}`)
    await trader.put(CONTRACT_PATH, {
      ...(await trader.get(`${CONTRACT_PATH}/${id}`)),
      contractName: '新条款',
    })
    await approvalOf(demo, APPROVAL.contract, id).approve()
    await trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${id}`)
  })
  await supplier.setHidden(false)
  // Agrees to a question that was asked about the older terms.
  await supplier.tap('确定', supplier.page.getByRole('dialog'))
  await supplier.isTold('内容已被修改，现在显示的是最新内容')
  await supplier.sees('新条款')
  expect(await status()).toBe(CONTRACT.pushed)

  // The buyer's page is open before the supplier confirms, and nothing here reloads it: it has to
  // take up the new status by itself.
  const buyer = await phoneOf(PEOPLE.trader, `${DETAIL}?id=${id}`)
  await buyer.sees('待确认')
  await confirmAction(supplier, '待确认合同', '确认')
  await buyer.sees('已确认')
})

test('an approver is told when a form was submitted anew, and writes another opinion', async ({
  server,
  phoneOf,
}) => {
  const id = await server.arrange((demo) => demoOfficeForm(demo, OFFICE_APPROVAL.payment))
  const manager = await phoneOf(PEOPLE.manager, `/pages/payapproval/detail?id=${id}`)
  const opinion = manager.screen.getByPlaceholder('填写审批意见(选填)')
  await opinion.fill('同意付这笔租金')

  await manager.setHidden(true)
  await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const { path } = officeOf(OFFICE_APPROVAL.payment)
    await approvalOf(demo, OFFICE_APPROVAL.payment, id, OFFICE_FORM).withdraw()
    // The form is read after the withdrawal, so what is saved builds on its current state and
    // differs in the amount.
    const form = { ...(await trader.get(`${path}/${id}`)), paymentMoney: 99_999 }
    await trader.put(path, { ...form, ...chainOf([demo.as(PEOPLE.manager)]) })
  })
  await manager.setHidden(false)
  await manager.isTold('内容已被修改，现在显示的是最新内容')
  await manager.sees('99999')
  // The opinion was about the earlier amount, so it must not be carried over to 99999.
  await expect(opinion).toHaveValue('')
  // An opinion is optional, so the approval goes through with the emptied field.
  await manager.tap('同意')
  await manager.isTold('操作成功')
})

test('an electronic contract that was changed and pushed again is signed once it has been seen', async ({
  server,
  phoneOf,
}) => {
  const id = await server.arrange(
    async (demo) => demoContract(demo.as(PEOPLE.trader), CONTRACTS.pushedToSign).id,
  )
  const phone = await phoneOf(
    PEOPLE.supplierTrader,
    `/pages/contract/contract-detail/sales-detail?id=${id}`,
  )
  // Waits for the old name, so that the page certainly holds the version from before the change.
  await phone.sees('热轧卷板采购合同')
  await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    await trader.post(`${CONTRACT_PATH}/pushContractBack/${id}`)
    const contract = await trader.get(`${CONTRACT_PATH}/${id}`)
    await trader.put(CONTRACT_PATH, { ...contract, contractName: '冷轧卷板采购合同' })
    await approvalOf(demo, APPROVAL.contract, id).approve()
    await trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${id}`)
  })
  // The first attempt leads to the new content instead of the signing; the same choice, made once
  // that has been shown, goes on to it.
  await chooseAction(phone, '待确认合同', '确认')
  await phone.isTold('内容已被修改，现在显示的是最新内容')
  await phone.sees('冷轧卷板采购合同')
  await chooseAction(phone, '待确认合同', '确认')
  await phone.sees('去签署')
})
