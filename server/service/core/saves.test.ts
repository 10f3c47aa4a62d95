/*
 * Plays the pages of several people against one service and checks when a save is refused as
 * `OUTDATED` because somebody else has changed the record since the page read it. Each page made
 * by `pageOf` has its own session and its own `seen`, which gathers the `saves` of every reply and
 * goes out again with the next call. Most tests let two pages read the same record, save from one
 * and then try the other. The rest show which changes must not get in anybody's way.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { OUTDATED, type ApiResult, type CallRecord } from '@common/protocol'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { startSession } from '../account/sessions'
import { approvalOf } from '../approvals/demo'
import { contracts } from '../contracts/records'
import { demoGroup, memberEntries } from '../messages/demo'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'

type Reply = ApiResult<{ id: number; itemList: object[] }> & { saves?: CallRecord['seen'] }

const { context, demo, dispatch, trader, manager, director, supplierTrader } = await testService()

/** A page on the phone of `person`, which sends back what the service has told it of saves. */
function pageOf(person: typeof trader) {
  const token = startSession(context, person.call.user.id, person.call.firmId)
  const header = { Authorization: `Bearer ${token}` }
  // One object for the life of the page: `send` adds to it and never replaces it, so each call
  // carries what all earlier replies told.
  const seen = {}
  async function send(method: string, url: string, data?: object, more?: Partial<CallRecord>) {
    // A random `callId` keeps two equal saves from being taken for a repeat. `more` comes last, so
    // a test can set the id itself or leave out `seen`.
    const record = { method, url, data, header, seen, callId: String(Math.random()), ...more }
    const reply = (await dispatch(record)) as Reply
    // A reply without `saves` changes nothing here, as `Object.assign` skips undefined.
    Object.assign(seen, reply.saves)
    return reply
  }
  return {
    send,
    read: async (id: number) => (await send('get', `${ORDER_PATH}/${id}`)).data,
    save: (order: object, more?: Partial<CallRecord>) =>
      send('post', `${ORDER_PATH}/purchaseOrderEdit`, order, more),
    // The call names only the line's id, not the order's, yet it is guarded by what the page has
    // seen of the order.
    removeLine: (line: object) =>
      send('delete', `/steel/steel/goodsitem/${(line as { id: number }).id}`),
  }
}

const [one, other] = [pageOf(trader), pageOf(manager)]

test('the later of two saves is refused until its page has read the record again', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const [mine, theirs] = [await one.read(id), await other.read(id)]
  expect((await one.save({ ...mine, project: '甲' })).code).toBe(200)
  // `mine` dates from before the first save, but a page's own saves do not make it outdated.
  expect((await one.save({ ...mine, project: '乙' })).code).toBe(200)
  // The timeline tells nothing of what the record holds.
  await other.send('post', '/steel/steel/common/getWorkTimeline', {
    id,
    type: APPROVAL.purchaseOrder,
  })
  expect((await other.save({ ...theirs, project: '丙' })).code).toBe(OUTDATED)
  expect((await other.removeLine(theirs.itemList[0])).code).toBe(OUTDATED)

  // Reading brings the page's `seen` up to date, which is what lets the next save through.
  const fresh = await other.read(id)
  expect(fresh).toMatchObject({ project: '乙' })
  expect((await other.save({ ...fresh, project: '丙' })).code).toBe(200)
})

test('a line that a colleague has deleted does not come back with a later save', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const [mine, theirs] = [await one.read(id), await other.read(id)]
  expect((await one.removeLine(mine.itemList[0])).code).toBe(200)
  // `theirs` still lists the deleted line, so storing it would bring the line back.
  expect((await other.save(theirs)).code).toBe(OUTDATED)
})

// Each case gives a label, the list to read and a function that builds the renaming call as
// method, path and body.
test.each<[string, string, (id: number, name: string) => [string, string, object]]>([
  [
    'project in its list',
    '/steel/steel/contractprojectconfig/list',
    (id, projectName) => ['put', '/steel/steel/contractprojectconfig', { id, projectName }],
  ],
  [
    'contract in its list',
    '/steel/steel/contract/listPurchaseContract?status=1',
    (id, project) => ['put', '/steel/steel/contract/updateProjectContract', { id, project }],
  ],
])('the name of a %s is guarded too', async (_, list, rename) => {
  // No detail is opened, so the list's own reply must tell the page of the latest saves. Its rows
  // stand beside `code` rather than in `data`, hence the cast.
  const read = async (page: typeof one) =>
    ((await page.send('get', list)) as unknown as { rows: { id: number }[] }).rows[0]
  const { id } = await read(one)
  await read(other)
  expect((await one.send(...rename(id, '甲'))).code).toBe(200)
  expect((await other.send(...rename(id, '乙'))).code).toBe(OUTDATED)
  await read(other)
  expect((await other.send(...rename(id, '乙'))).code).toBe(200)
})

test('the name of a chat group is guarded, and whoever joins is in nobody’s way', async () => {
  const _Id = await demoGroup(trader, manager)
  const act = (page: typeof one, action: string, body: object) =>
    page.send('post', `/system/group/${action}`, { _Id, ...body })
  // Both pages read the group before anything changes. The new member then does not stop `one`
  // from renaming it, while that renaming does stop `other`.
  for (const page of [one, other]) await page.send('get', `/system/group/${_Id}`)
  const userList = memberEntries([trader, manager, director])
  expect((await act(other, 'addUserJoin', { userList })).code).toBe(200)
  expect((await act(one, 'modifyGroupName', { updateName: '甲' })).code).toBe(200)
  expect((await act(other, 'modifyGroupName', { updateName: '乙' })).code).toBe(OUTDATED)
})

test("what the service changes by itself is in nobody's way", async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const mine = await one.read(id)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  // Submitting and withdrawing move the order's status after the page has read it, but nobody has
  // edited its content, so the save passes.
  await approval.submit()
  await approval.withdraw()
  expect((await one.save({ ...mine, project: '甲' })).code).toBe(200)
})

test('an approver decides on what was submitted anew only once it has been read', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const mine = await one.read(id)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  await approval.submit()
  // The manager sees the order as first submitted; the trader then withdraws it, edits it and
  // submits it again.
  await other.read(id)
  await approval.withdraw()
  expect((await one.save({ ...mine, project: '甲' })).code).toBe(200)
  await approval.submit()

  // Fetches the waiting task and approves it. Fetching the task does not count as reading the
  // order, so the first decision is refused.
  async function decide() {
    const task = { examineType: APPROVAL.purchaseOrder, bissinessId: id }
    const { data } = await other.send('post', '/oa/oa/task/hasExamineWait', task)
    return (await other.send('post', '/oa/oa/task/adoptTask', data)).code
  }
  expect(await decide()).toBe(OUTDATED)
  await other.read(id)
  expect(await decide()).toBe(200)
})

test("a partner that names our record in a save of its own is in nobody's way", async () => {
  const firms = { firm: trader.call.firmId, otherFirm: supplierTrader.call.firmId }
  const { id } = contracts.first(context, firms)!
  const read = () => one.send('get', `/steel/steel/contract/${id}`)
  const { saves } = await read()
  // `id` is that of our contract, sent by the supplier's page in a save of its own. It must not
  // count as a save of the contract, so `saves` reads the same before and after.
  const address = { id, address: '唐山市路北区' }
  const theirs = pageOf(supplierTrader)
  expect((await theirs.send('post', '/steel/steel/contractaddressconfig', address)).code).toBe(200)
  expect((await read()).saves).toEqual(saves)
})

test("a save that got no reply is the page's own", async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const mine = await one.read(id)
  // Stands for a save whose reply never reached `one`: it goes out under the known id 'lost', and
  // `one` learns nothing of it.
  await other.save({ ...mine, project: '甲' }, { callId: 'lost', seen: undefined })
  // Naming the id in `lost` makes that save count as this page's own. Otherwise the order would
  // have changed since `mine` was read, and the save would be outdated.
  expect((await one.save({ ...mine, project: '乙' }, { lost: ['lost'] })).code).toBe(200)
})
