/*
 * Runs purchase orders through the service's own routes and checks what comes back: figures,
 * refusals, states, linked contracts and what the supplier may see. One service is started at the
 * top, before the tests are collected, because the tables of `test.each` already look up partners
 * and contracts in it. A typical test makes a demo order in a given state, moves it with `act` or
 * an approval, and reads it again with `read`, as the buying trader or as the supplier's trader.
 * Steps that have no route here, such as a completed delivery, are called directly with
 * `trader.call`. Refusals are matched by a part of their Chinese text, so rewording a message can
 * break a test.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { sum } from '@common/decimal'
import { documentTotals, type GoodsItem } from '@common/goods-line'
import { pick } from '@common/loose'
import { PURCHASE_ORDER, type PurchaseOrder, type PurchaseOrderForm } from '@common/purchase-order'
import { firms } from '../account/people'
import { approvalOf } from '../approvals/demo'
import { contractForm, demoContract } from '../contracts/demo'
import { CONTRACTS, PROJECTS } from '../contracts/seed'
import { demoPartner } from '../partners/demo'
import { partners } from '../partners/records'
import { PARTNERS } from '../partners/seed'
import { makePlan } from '../plans/demo'
import { SITES } from '../plans/seed'
import { testService } from '../testing'
import { DEMO_ADDRESS, demoOrder, demoOrderForm, demoOrderLine, demoPayee } from './demo'
import { prepareOrder } from './drafts'
import { completeDelivery } from './progress'
import { ORDER_PATH, purchaseOrders } from './records'

/**
 * The tests count on starting without each other's changes. One expects no message of a withdrawn
 * contract in `frames` although the test before it caused some, and one takes away the firm's
 * certification, which a later push needs.
 */
const { demo, trader, manager, supplierTrader, frames } = await testService()
const { draft, awaitsContract, awaitsDelivery, returned, reopened, inApproval } = PURCHASE_ORDER

const read = (id: number, reader = trader) => reader.get<PurchaseOrder>(`${ORDER_PATH}/${id}`)
const act = (name: string, body?: unknown) => trader.post(`${ORDER_PATH}/${name}`, body)
const found = (query: object) => trader.get<PurchaseOrder[]>(`${ORDER_PATH}/list`, query)
/**
 * This is a sum over the firm's orders, not one order's figure, so tests read it before and after
 * and compare the difference.
 */
const totalBought = async () =>
  (await trader.post('/steel/steel/getSysIndexInfo')).purchaseTotalMoney
/**
 * Tonnes and price per tonne; `more` adds the extras. `freight` counts per tonne, but
 * `sdjustPrice` is one amount for the whole line: 10 t at 4000 with -100 makes 39,900, not 39,000.
 */
const rebar = (tonnes: number, price: number, more = {}) =>
  demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', tonnes, price, more)

/** An order of two lines, of which 30.005 t and nothing arrived. */
async function deliveredOrder() {
  const itemList = [rebar(30, 4000, { freight: 50, sdjustPrice: -100 }), rebar(5, 3000)]
  const { id, itemList: lines } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  // A little more arrives than the 30 t ordered, so actual and ordered figures cannot be mixed up
  // unnoticed. The zero for the second line is a real answer; if both were zero,
  // `completeDelivery` would wait for more goods instead of moving the order on.
  completeDelivery(trader.call, { id }, (lineId) => (lineId === lines[0].id ? 30.005 : 0))
  return read(id)
}

test('figures agree to the cent from line to order to list to home page', async () => {
  // Weights run from 1.005 t in steps of 0.337 t and prices from 3999.99 in steps of 0.07, so most
  // products do not end on a whole cent. Over 200 lines, rounding at a different point in one of
  // the sums would show up. Each third line, from the first on, also gets a discount of 0.10.
  const itemList = Array.from({ length: 200 }, (_, at) =>
    rebar((1005 + at * 337) / 1000, (399_999 + at * 7) / 100, {
      freight: 33.33,
      sundryCharges: 0.07,
      sdjustPrice: at % 3 ? null : -0.1,
      totalPrice: 1,
    }),
  )
  const before = await totalBought()
  const order = await demoOrder(demo, PURCHASE_ORDER.draft, { itemList })

  // The form's own calculation is the yardstick for what the service saved. The weight is worked
  // out by hand: 200 × 1.005 + 0.337 × 19,900 = 6907.3 t.
  const onForm = documentTotals(itemList)
  const totals = { totalPrice: onForm.totalMoney, totalWeight: 6907.3 }
  expect(sum(order.itemList.map((line) => line.totalPrice))).toBe(onForm.totalMoney)
  expect(sum(order.itemList.map((line) => line.freightTotal))).toBe(onForm.carrierPrice)
  expect(order).toMatchObject({ ...totals, carrierPrice: onForm.carrierPrice })
  expect(await found({ searchName: order.id })).toMatchObject([totals])
  // The order is still a draft, so drafts count in the home page's total too.
  expect(await totalBought()).toBe(sum([before, onForm.totalMoney]))
})

/**
 * Not the supplier that demo orders have by default. Tests use it where a change of seller, or a
 * bank account of somebody else, is needed.
 */
const otherSupplier = demoPartner(trader, PARTNERS.supplier)

// Each row spoils one thing in a form that is otherwise complete. The edge cases are narrow:
// 0.0004 t is above zero but is refused as no weight, and 1 t at 4000 less 4000.01 falls short of
// zero by one cent. The partner of `supplierTrader` exists, but in the other firm, so it must be
// refused like an unknown one.
test.each<[string, Partial<PurchaseOrderForm>]>([
  ['请选择供应商', { sellerId: null }],
  ['该客商不是供应商', { sellerId: demoPartner(trader, PARTNERS.carrier).id }],
  ['客商不存在或无权查看', { sellerId: demoPartner(supplierTrader, PARTNERS.supplier).id }],
  ['的银行账户', { sellerBankId: otherSupplier.bankList[0].id }],
  ['请选择承运商单位银行信息', { carrierBankId: null }],
  ['请输入预付金额', { paymentStatus: 1, paymentPrice: '0.00' }],
  ['请添加产品', { itemList: [] }],
  ['采购重量不能为0', { itemList: [rebar(0.0004, 4000)] }],
  ['小计不能小于0', { itemList: [rebar(1, 4000, { sdjustPrice: -4000.01 })] }],
  ['请填写收货信息', { receiveAddressList: [] }],
  ['请重新选择销售经办人', { salesUserId: supplierTrader.call.user.id }],
  ['请选择销售合同', { contractId: demoContract(trader, CONTRACTS.confirmed).id }],
])('a new order is refused with "%s"', async (text, changes) => {
  await expect(act('purchaseorderAdd', demoOrderForm(trader, changes))).rejects.toThrow(text)
})

test('a prepared order keeps the addresses that its lines serve, and is saved once', async () => {
  // The line belongs to project 7, and nothing is ordered for project 8, so the saved order should
  // keep the first address alone.
  const uuid = prepareOrder(trader.call, {
    sellerId: otherSupplier.id,
    itemList: [rebar(10, 4000, { projectId: 7 })],
    projects: [
      { id: 7, projectName: '东区', ...DEMO_ADDRESS },
      { id: 8, projectName: '西区' },
    ],
  })
  const path = `${ORDER_PATH}/getPurchaseOrderByUuid/${uuid}`
  // The uuid is not enough by itself: a user of another firm is told that it has expired.
  await expect(supplierTrader.post(path)).rejects.toThrow('已失效')
  const form = { ...(await trader.post(path)).purchaseOrder, paymentStatus: 2 }

  // Project 9 is not among the prepared ones. This refusal must not use up the prepared order,
  // since the same form is saved right after it; after that save, a second one is refused.
  const stray = { ...form, itemList: [rebar(10, 4000, { projectId: 9 })] }
  await expect(act('purchaseorderAdd', stray)).rejects.toThrow('请选择产品项目')
  expect(await read((await act('purchaseorderAdd', form)).id)).toMatchObject({
    itemList: [{ projectName: '东区' }],
    receiveAddressList: [{ projectId: 7 }],
  })
  await expect(act('purchaseorderAdd', form)).rejects.toThrow('已提交')
})

test('an edit takes the new supplier, not the blocks and state that ride along', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.rejected)
  const [kept] = order.itemList
  // The whole order as it was read goes back, including a state that the edit must ignore. Numbers
  // come as text, as from input fields: '2' × '100' gives 200. The second line is left out and the
  // first has no freight any more, so the order is expected to name no carrier.
  await act('purchaseOrderEdit', {
    ...order,
    ...demoPayee(trader, 'seller', PARTNERS.supplier),
    status: PURCHASE_ORDER.awaitsSale,
    itemList: [{ ...kept, preWeight: '2', unitPrice: '100', freight: '' }],
  })
  const edited = await read(order.id)
  expect(edited).toMatchObject({
    status: PURCHASE_ORDER.rejected,
    sellerFullName: PARTNERS.supplier,
    sellerBankNum: otherSupplier.bankList[0].tenantBankNum,
    itemList: [{ id: kept.id }],
    totalPrice: 200,
    carrierId: null,
  })
})

test('an order is found by the project of the sales contract that it has now', async () => {
  const order = await demoOrder(demo, draft)
  // Searches once for each known project and answers those whose list has this order, in the order
  // of `PROJECTS`.
  const projects = async () => {
    const lists = Object.values(PROJECTS).map((searchName) => found({ searchName }))
    const isListed = (await Promise.all(lists)).map((rows) =>
      rows.some(({ id }) => id === order.id),
    )
    return Object.values(PROJECTS).filter((_, at) => isListed[at])
  }
  expect(await projects()).toEqual([PROJECTS.homes, PROJECTS.school])
  const { id: contractId, contractCode } = demoContract(trader, CONTRACTS.plate)
  // Each edit sends the order as first read, with other contract fields. The search must follow
  // the contract, so no project of an earlier one may linger.
  await act('purchaseOrderEdit', { ...order, contractId, contractCode })
  expect(await projects()).toEqual([PROJECTS.bridge])
  await act('purchaseOrderEdit', { ...order, contractId: null, contractCode: '' })
  expect(await projects()).toEqual([])
})

test('an order whose lines were all deleted cannot be submitted', async () => {
  const { id, itemList } = await demoOrder(demo, PURCHASE_ORDER.draft)
  // Deleting lines goes past the check of the order form, which refuses an empty list. That is why
  // the approval checks the total weight again on submission.
  for (const line of itemList) await trader.del(`/steel/steel/goodsitem/${line.id}`)
  expect(await read(id)).toMatchObject({ totalPrice: 0, receiveAddressList: [{ removed: 1 }] })
  await expect(approvalOf(demo, APPROVAL.purchaseOrder, id).submit(manager)).rejects.toThrow(
    '添加产品',
  )
})

// Three ways lead out of `awaitsContract`: an uploaded paper, an electronic contract and a link to
// an existing one. With payment status 1 the order waits for its prepayment first; with 2 it goes
// straight on to delivery.
test.each([
  ['contractUpload', { agreementContent: '/a.pdf' }, 1, PURCHASE_ORDER.awaitsPrepayment],
  ['gentLetsign', {}, 2, PURCHASE_ORDER.awaitsDelivery],
  [
    'purchaseorderLinkContract',
    { purchaseContractId: demoContract(trader, CONTRACTS.confirmed).id },
    2,
    PURCHASE_ORDER.awaitsDelivery,
  ],
])('%s concludes the contract, once', async (name, body, paymentStatus, status) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, {
    paymentStatus,
    paymentPrice: 10,
  })
  await act(name, { ...body, id })
  expect((await read(id)).status).toBe(status)
  // The order has left `awaitsContract`, the one state that the `contract` step starts from, so
  // repeating the action is refused.
  await expect(act(name, { ...body, id })).rejects.toThrow('请查看最新状态，或先点击“修改状态”')
})

test('an electronic contract holds the goods of its order, until the order is changed', async () => {
  const itemList = [rebar(10, 4000, { freight: 50, sdjustPrice: -100 })]
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, { itemList })
  await act('gentLetsign', { id })
  const order = await read(id)
  const contract = await trader.get(`/steel/steel/contract/${order.purchaseContractId}`)
  // 10 t × 4000 - 100 = 39,900. The freight of 50 per tonne is owed to the carrier, not to the
  // seller, so it must not reach a contract that the seller reads.
  expect(contract).toMatchObject({
    sellerFullName: order.sellerFullName,
    sellerBankNum: order.sellerBankNum,
    buyerFullName: order.receiveCompany,
    contractContent: order.contentContent,
    totalPrice: 39_900,
  })
  expect(contract.itemList[0]).toMatchObject({ sdjustPrice: -100, totalPrice: 39_900 })
  expect(contract.itemList[0]).not.toHaveProperty('freight')

  // Reopening and saving the same content keeps the contract. What drops it is a change that it no
  // longer matches, here another seller.
  await act('edit', { id, status: PURCHASE_ORDER.reopened })
  await act('purchaseOrderEdit', order)
  expect(await read(id)).toHaveProperty('purchaseContractId', contract.id)
  await act('purchaseOrderEdit', { ...order, ...demoPayee(trader, 'seller', PARTNERS.supplier) })
  expect(await read(id)).not.toHaveProperty('purchaseContractId')
})

const CONTRACT_PATH = '/steel/steel/contract'
const pushContract = (contractId: unknown) =>
  trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${contractId}`)

/** An order with two lines that can be edited, and whose electronic contract the supplier has. */
async function orderWithPushed() {
  // The order must be reopened last: the contract is made while the order awaits it, but
  // `purchaseOrderEdit` needs an editable state. The returned order is the one read before
  // reopening, so its `status` is out of date.
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await act('gentLetsign', { id })
  const order = await read(id)
  await pushContract(order.purchaseContractId)
  await act('edit', { id, status: PURCHASE_ORDER.reopened })
  return order
}

/**
 * A new price on each line makes the order's sum differ from the one its contract promises.
 */
const repriced = (itemList: GoodsItem[]) => itemList.map((line) => ({ ...line, unitPrice: 4200 }))
const reprice = (order: PurchaseOrder) =>
  act('purchaseOrderEdit', { ...order, itemList: repriced(order.itemList) })

test('a changed order takes its electronic contract back, unless somebody relies on that', async () => {
  const contractOf = ({ purchaseContractId }: PurchaseOrder) =>
    supplierTrader.get(`${CONTRACT_PATH}/${purchaseContractId}`)

  const [edited, cut, agreedAnew, confirmed, shared] = [
    await orderWithPushed(),
    await orderWithPushed(),
    await orderWithPushed(),
    await orderWithPushed(),
    await orderWithPushed(),
  ]
  // Saving without a change comes first, so the message below is owed to the new price.
  await act('purchaseOrderEdit', edited)
  await reprice(edited)
  expect(JSON.stringify(frames)).toContain(`收回了合同${edited.purchaseContractId}“`)
  await trader.del(`/steel/steel/goodsitem/${cut.itemList[0].id}`)
  // This order is not edited at all. It is approved again and then concluded with an uploaded
  // paper, which replaces the electronic contract.
  await approvalOf(demo, APPROVAL.purchaseOrder, agreedAnew.id).approve()
  await act('contractUpload', { id: agreedAnew.id, agreementContent: '/a.pdf' })
  for (const order of [edited, cut, agreedAnew]) {
    await expect(contractOf(order)).rejects.toThrow('已被对方删除')
    expect(await read(order.id)).not.toHaveProperty('purchaseContractId')
  }

  // Two reasons for a contract to stay although its order is repriced: the supplier has confirmed
  // it, or a second order is linked to it. In the loop below, `contractOf` would throw if it were
  // gone.
  await supplierTrader.post(`${CONTRACT_PATH}/pushContractConfirm/${confirmed.purchaseContractId}`)
  const { purchaseContractId } = shared
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await act('purchaseorderLinkContract', { id, purchaseContractId })
  for (const order of [confirmed, shared]) {
    await reprice(order)
    await contractOf(order)
  }
})

test('an order that is called off takes its electronic contract back until it is set back', async () => {
  const { id, purchaseContractId } = await orderWithPushed()
  const confirm = () =>
    supplierTrader.post(`${CONTRACT_PATH}/pushContractConfirm/${purchaseContractId}`)
  // Approval brings the reopened order back to `awaitsContract`. It is needed later too: without
  // an approval that still counts, the order could not be set back to that state by hand.
  await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
  const other = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await act('purchaseorderLinkContract', { id: other.id, purchaseContractId })

  // Another order stands by it still.
  await act('edit', { id, status: returned })
  expect(JSON.stringify(frames)).not.toContain('收回了合同')
  await act('edit', { id: other.id, status: returned })
  expect(JSON.stringify(frames)).toContain('收回了合同')
  // Once both orders are called off, the supplier can no longer confirm, and the firm cannot push
  // the contract again while the order is returned.
  await expect(confirm()).rejects.toThrow('状态已变动')
  await expect(pushContract(purchaseContractId)).rejects.toThrow(`采购单${id}已退款退货`)

  await act('edit', { id, status: awaitsContract })
  await pushContract(purchaseContractId)
  await confirm()
})

test("with agreements on it, a contract outlasts its order's change, but promises no other sum", async () => {
  const [edited, cut, agreedAnew] = [
    await orderWithPushed(),
    await orderWithPushed(),
    await orderWithPushed(),
  ]
  const terms = pick(demoContract(trader, CONTRACTS.confirmed), ['contractName', 'contractCode'])
  // The supplier adds an agreement to each contract. That keeps the contract from being deleted,
  // so the same three changes as in the test above end differently here.
  for (const { purchaseContractId: contractId } of [edited, cut, agreedAnew]) {
    const body = { ...terms, contractLocation: '杭州', contractId }
    await supplierTrader.post(`${CONTRACT_PATH}/addAgreement`, body)
  }
  await reprice(edited)
  await trader.del(`/steel/steel/goodsitem/${cut.itemList[0].id}`)
  await approvalOf(demo, APPROVAL.purchaseOrder, agreedAnew.id).approve()
  await act('contractUpload', { id: agreedAnew.id, agreementContent: '/a.pdf' })

  for (const [order, refusal] of [
    [edited, '须与采购单'],
    [cut, '须与采购单'],
    [agreedAnew, '已有其他合同'],
  ] as const) {
    // The supplier can still open the contract, but it is marked as returned. Pushing it again
    // fails for the first two because the goods differ from the order's, and for the third because
    // the order has another contract by now.
    const contract = await supplierTrader.get(`${CONTRACT_PATH}/${order.purchaseContractId}`)
    expect(contract).toMatchObject({ status: CONTRACT.returned, parentId: 1 })
    await expect(pushContract(contract.id)).rejects.toThrow(refusal)
  }

  // Put right, it is the order's again.
  const { id, purchaseContractId } = edited
  const contract = await trader.get(`${CONTRACT_PATH}/${purchaseContractId}`)
  // The contract gets the same 4200 per line as the order. Both then need a new approval before
  // they can be linked again.
  const itemList = repriced(contract.itemList)
  await trader.put(CONTRACT_PATH, { ...contract, itemList })
  await approvalOf(demo, APPROVAL.contract, contract.id).approve()
  await pushContract(contract.id)
  await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
  await act('purchaseorderLinkContract', { id, purchaseContractId })
})

test('an electronic contract can be reworded, but promises what its order owes', async () => {
  // Chosen so that cents matter: 10.245 × 3801.55 = 38,946.87975, and 100.50 comes off. Contract
  // and order have to round alike, or the unchanged contract would be refused at the end.
  const line = demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 10.245, 3801.55, { freight: 85.5 })
  const itemList = [{ ...line, sdjustPrice: -100.5 }, demoOrderForm(trader).itemList[1]]
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, { itemList })
  await act('gentLetsign', { id })
  const { purchaseContractId } = await read(id)
  const approval = approvalOf(demo, APPROVAL.contract, purchaseContractId!)
  await approval.requestModification()
  await approval.approve()

  const contract = await trader.get(`${CONTRACT_PATH}/${purchaseContractId}`)
  await trader.put(CONTRACT_PATH, { ...contract, contractContent: '<p>逾期付款须付违约金</p>' })
  const [first, second] = contract.itemList
  const cheaper = { ...contract, itemList: [{ ...first, unitPrice: 3700 }, second] }
  // A contract with other figures can be saved; the comparison with the order comes on submission.
  // At 3700 the first line makes 37,806 instead of 38,846.38.
  await trader.put(CONTRACT_PATH, cheaper)
  await expect(approval.submit(manager)).rejects.toThrow(`须与采购单${id}一致`)
  await trader.put(CONTRACT_PATH, contract)
  await approval.submit(manager)
})

test("another supplier's contract is not linked", async () => {
  const seller = demoPayee(trader, 'seller', PARTNERS.supplier)
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, seller)
  // The same contract is linked without trouble in the table above, where the order has the
  // default seller. Here the order's seller is another.
  const purchaseContractId = demoContract(trader, CONTRACTS.confirmed).id
  await expect(act('purchaseorderLinkContract', { id, purchaseContractId })).rejects.toThrow('供方')
})

test('the supplier sees its side of an order once it is pushed, and cannot move it', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await act('gentLetsign', { id })
  const push = (pushUserId: number) => act('pushOrderToSupplier', { pushOrderId: id, pushUserId })
  await expect(read(id, supplierTrader)).rejects.toThrow('无权查看')
  // The receiver must belong to the supplier's firm; a colleague of the sender is refused.
  await expect(push(manager.call.user.id)).rejects.toThrow('不是该供应商的成员')

  await push(supplierTrader.call.user.id)
  const theirs = await read(id, supplierTrader)
  expect(theirs).toMatchObject({ source: 1, pushStatus: 1, contractCode: '', carrierPrice: 0 })
  expect(theirs.salesContractId).toBeNull()
  const { receiveCompany, receiveName, receiveTel, ...address } = DEMO_ADDRESS
  expect(theirs.receiveAddressList).toMatchObject([address])
  const customer = [receiveCompany, receiveName, receiveTel]
  // `toMatchObject` overlooks additional fields, so the whole answer is searched as text for the
  // carrier, the customer's project and the receiver's details.
  for (const secret of [PARTNERS.carrier, PROJECTS.school, ...customer]) {
    expect(JSON.stringify(theirs)).not.toContain(secret)
  }
  const search = (searchName: unknown) => supplierTrader.get(`${ORDER_PATH}/list`, { searchName })
  expect(await search(id)).toHaveLength(1)
  // A search must not give away what the answer hides. If the supplier could find the order by the
  // sales contract or project, the hit itself would tell; the buying firm does find it by both.
  for (const searchName of [CONTRACTS.rebar, PROJECTS.school]) {
    expect(await search(searchName)).toEqual([])
    expect(await found({ searchName })).toContainEqual(expect.objectContaining({ id }))
  }
  const byHand = supplierTrader.post(`${ORDER_PATH}/edit`, { id, status: PURCHASE_ORDER.sold })
  await expect(byHand).rejects.toThrow('无权查看')
})

test('a state is set by hand only to a known one, and not under a running approval', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.inApproval)
  await expect(act('edit', { id, status: PURCHASE_ORDER.sold })).rejects.toThrow('请先撤回审批')
  // A running approval blocks changes by hand, so it is withdrawn before the next two refusals can
  // be tested for their own reasons.
  await approvalOf(demo, APPROVAL.purchaseOrder, id).withdraw()
  await expect(act('edit', { id, status: 10 })).rejects.toThrow('订单状态有误')
  await expect(act('edit', { id, status: inApproval })).rejects.toThrow('请提交审核')
  await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
  await act('edit', { id, status: PURCHASE_ORDER.sold })
  expect(await found({ status: PURCHASE_ORDER.sold, searchName: id })).toHaveLength(1)
})

// Each row gives the starting state, the states set by hand on the way, and the one that must be
// refused. Passing through `draft` or `reopened` ends an earlier approval, and a detour by
// `returned` does not bring it back.
test.each([
  [draft, [], awaitsDelivery],
  [draft, [returned], awaitsContract],
  [reopened, [], awaitsContract],
  [awaitsDelivery, [draft], awaitsDelivery],
  [awaitsDelivery, [reopened, returned], awaitsDelivery],
])(
  'an order at %i, set to %j, does not get past its approvers to %i',
  async (start, way, status) => {
    const { id } = await demoOrder(demo, start)
    for (const status of way) await act('edit', { id, status })
    await expect(act('edit', { id, status })).rejects.toThrow('尚未审批通过')
  },
)

test('an order keeps its payee as it was saved, whatever is edited in the partner', async () => {
  const order = await demoOrder(demo, awaitsContract)
  const partner = demoPartner(trader, PARTNERS.settledSupplier)
  const bankList = [{ ...partner.bankList[0], tenantBankNum: '666' }]
  // The edit runs twice with the same old account id and a new number. The list must still hold
  // one account afterwards, as `toMatchObject` also compares the length of arrays.
  const edit = () =>
    trader.post('/system/tenant/company/editCompany', { ...partner, entName: '别家', bankList })
  await edit()
  await edit()
  expect(demoPartner(trader, '别家').bankList).toMatchObject([{ tenantBankNum: '666' }])

  const { sellerName, sellerBankNum, sysTenantBank } = order
  expect(await read(order.id)).toMatchObject({ sellerName, sellerBankNum, sysTenantBank })
  // The id saved in the order must still lead to the old number, so the partner's edit may not
  // overwrite that account.
  const account = await trader.get(`/system/tenant/bank/${order.sellerBankId}`)
  expect(account.tenantBankNum).toBe(sellerBankNum)
})

test('a supplier that is chosen anew brings its corrected tax number', async () => {
  const order = await demoOrder(demo, draft)
  const sellerCode = '91130208MA0KS0002X'
  // The partner is corrected behind the order's back. An edit that still sends the old number
  // keeps it; one that sends the new number shows that the supplier was chosen again, and takes it
  // over.
  partners.update(trader.call, { id: order.sellerId! }, { qualificationNum: sellerCode })
  await act('purchaseOrderEdit', order)
  expect((await read(order.id)).sellerCode).toBe(order.sellerCode)
  await act('purchaseOrderEdit', { ...order, sellerCode })
  expect((await read(order.id)).sellerCode).toBe(sellerCode)
})

test('a discount takes no more than what arrived is worth', async () => {
  const itemList = [rebar(100, 3000, { sdjustPrice: -20_000 }), rebar(1, 3000)]
  const { id, itemList: lines } = await demoOrder(demo, awaitsDelivery, { itemList })
  // 5 t × 3000 = 15,000, less a discount of 20,000, would be -5,000, so the sum stops at 0. That 0
  // is a known result: `goodsValue` must not fall back to the ordered 283,000.
  completeDelivery(trader.call, { id }, (lineId) => (lineId === lines[0].id ? 5 : 0))
  expect(await read(id)).toMatchObject({ actualTotalPrice: 0 })
  expect(purchaseOrders.get(trader.call, id).goodsValue).toBe(0)
})

test('a company that is not certified neither sees the staff of another nor pushes to it', async () => {
  const { id, sellerId } = await demoOrder(demo, awaitsContract)
  firms.update(trader.call, { id: trader.call.firmId }, { isAuth: 0 })
  const staff = trader.get(`/system/user/selectCompanyUserList/${sellerId}`)
  await expect(staff).rejects.toThrow('请先选择企业')
  const push = { pushOrderId: id, pushUserId: supplierTrader.call.user.id }
  await expect(act('pushOrderToSupplier', push)).rejects.toThrow('请先选择企业')
})

test('in every state, the counters of both firms are what their lists show', async () => {
  // Each counter on the home page is paired with the list filter that should show the same number
  // of orders.
  const FILTERS = {
    purchaseTotalCount: {},
    purchaseDTJCount: { status: PURCHASE_ORDER.draft },
    purchaseDSCHTCount: { status: PURCHASE_ORDER.awaitsContract },
    purchaseDFHCount: { status: PURCHASE_ORDER.awaitsDelivery },
    purchaseDXSCount: { status: PURCHASE_ORDER.awaitsSale },
    purchaseFPWSHCount: { invoiceStatus: 1 },
  }
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsPrepayment)
  // The push puts the order into the supplier's list as well, so both firms' counters have
  // something to count.
  await act('pushOrderToSupplier', { pushOrderId: id, pushUserId: supplierTrader.call.user.id })

  for (const status of Object.values(PURCHASE_ORDER)) {
    // The state is written directly, past the flow, because no single chain of allowed steps would
    // visit each one.
    purchaseOrders.update(trader.call, { id }, { status })
    for (const reader of [trader, supplierTrader]) {
      const counters = await reader.post('/steel/steel/getIndexInfo')
      for (const [name, filter] of Object.entries(FILTERS)) {
        expect(await reader.get(`${ORDER_PATH}/list`, filter), name).toHaveLength(counters[name])
      }
    }
  }
})

test('a delivery sets the actual figures', async () => {
  const before = await totalBought()
  const order = await deliveredOrder()
  // 30.005 × 4000 - 100 = 119,920 for the goods and 30.005 × 50 = 1500.25 for the carrier. The
  // line that did not arrive adds nothing.
  expect(order).toMatchObject({
    status: PURCHASE_ORDER.awaitsSale,
    actualWeight: 30.005,
    actualTotalPrice: 119_920,
    carrierActualPrice: 1500.25,
  })
  // The home page counts the delivered value, not the 134,900 that was ordered.
  expect(await totalBought()).toBe(sum([before, 119_920]))
})

test('a delivered order that is reopened keeps its delivery, at the new price', async () => {
  const order = await deliveredOrder()
  const [arrived, absent] = order.itemList
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification()
  await approval.approve()

  await expect(trader.del(`/steel/steel/goodsitem/${arrived.id}`)).rejects.toThrow(/ Φ\d+已有到货/)
  // Sends just the lines given, so a line left out counts as removed. That is refused for the line
  // that arrived, but allowed for the absent one.
  const edit = (...itemList: object[]) => act('purchaseOrderEdit', { ...order, itemList })
  await expect(edit(absent)).rejects.toThrow(/ Φ\d+已有到货/)
  // The 99 t must be ignored, since weights come from the delivery. The new price applies to what
  // arrived: 30.005 × 2000 - 100 = 59,910.
  await edit({ ...arrived, unitPrice: 2000, actualWeight: 99 })
  await approval.approve()
  // Because goods have already arrived, concluding the contract leads straight to `awaitsSale` and
  // not to a second delivery.
  await act('gentLetsign', { id: order.id })
  expect(await read(order.id)).toMatchObject({
    status: PURCHASE_ORDER.awaitsSale,
    actualTotalPrice: 59_910,
  })
})

test('a dozen projects with long names go from a contract to its plans and orders', async () => {
  // The leading number keeps the names apart, and padding makes each 50 characters long. Twelve of
  // them are 600 characters, and the separators take the joined text beyond that.
  const projects = Array.from({ length: 12 }, (_, at) => `${at}`.padEnd(50, '临港新片区人才公寓'))
  for (const projectName of projects)
    await trader.post(`${CONTRACT_PATH}projectconfig`, { projectName })
  const form = await contractForm(trader, {
    contractCode: 'XS-LONG',
    contractName: '框架合同',
    partner: PARTNERS.customer,
    projects,
    lines: [['螺纹钢 HRB400E Φ20 北辰钢铁', 30, 4000]],
  })
  const { id } = await trader.post(CONTRACT_PATH, form)
  await approvalOf(demo, APPROVAL.contract, id).approve()
  const { project } = await trader.get(`${CONTRACT_PATH}/${id}`)
  expect(project.length).toBeGreaterThan(600)

  // The same long text has to pass through the contract's update, a plan and an order without
  // being cut or refused.
  await trader.put(`${CONTRACT_PATH}/updateProjectContract`, { id, project })
  const sketch = { name: '框架计划', contractCode: 'XS-LONG', sites: [SITES.homes] }
  expect(await makePlan(trader, sketch)).toMatchObject({ project })
  expect(await demoOrder(demo, draft, { project })).toMatchObject({ project })
})
