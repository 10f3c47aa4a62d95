import { afterEach, expect, test, vi } from 'vitest'
import { APPROVAL } from '@common/approval'
import type { ApiResult } from '@common/protocol'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { startSession } from '../account/sessions'
import { approvalOf } from '../approvals/demo'
import { demoOrder, demoOrderForm } from '../purchase/demo'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { testService } from '../testing'
import { HOUR } from './time'

const { context, demo, dispatch, trader, manager } = await testService()
const [traders, managers] = [trader, manager].map(({ call }) =>
  startSession(context, call.user.id, call.firmId),
)

function send(callId: string, url: string, data: object, token = traders) {
  const header = { Authorization: `Bearer ${token}` }
  return dispatch({ method: 'post', url, data, header, callId }) as Promise<
    ApiResult<{ id: number }>
  >
}

const add = (callId: string, token?: string) =>
  send(callId, `${ORDER_PATH}/purchaseorderAdd`, demoOrderForm(trader), token)

afterEach(() => void vi.useRealTimers())

test('a repeat gets the first reply and stores nothing, whatever was saved in between', async () => {
  const before = purchaseOrders.count(context)
  const first = await add('lost')
  await add('another')
  await approvalOf(demo, APPROVAL.purchaseOrder, first.data.id).submit()
  expect(await add('lost')).toEqual(first)
  expect(purchaseOrders.count(context)).toBe(before + 2)
})

test("another person's call, or one of hours later, is no repeat", async () => {
  const first = await add('lost')
  expect((await add('lost', managers)).data.id).toBeGreaterThan(first.data.id)
  vi.setSystemTime(Date.now() + 2 * HOUR)
  expect((await add('lost')).data.id).toBeGreaterThan(first.data.id)
})

test('a step that has been taken back since is taken again', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  const task = { examineType: APPROVAL.purchaseOrder, bissinessId: id }
  const ask = () => send('lost', '/oa/oa/task/submitTaskBack', task)
  await ask()
  expect((await ask()).code).toBe(200)
  await approvalOf(demo, APPROVAL.purchaseOrder, id).withdraw()
  await ask()
  expect(purchaseOrders.get(context, id).status).toBe(PURCHASE_ORDER.inModificationApproval)
})

test('an edit that has been overwritten since is stored again', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.draft)
  const edit = (callId: string, project: string) =>
    send(callId, `${ORDER_PATH}/purchaseOrderEdit`, { ...order, project })
  await edit('lost', '甲')
  await edit('another', '乙')
  await edit('lost', '甲')
  expect(purchaseOrders.get(context, order.id).project).toBe('甲')
})

test('a call that only reads is answered afresh', async () => {
  const count = () => send('lost', '/steel/steel/getIndexInfo', {})
  const first = await count()
  await add('another')
  expect(await count()).not.toEqual(first)
})
