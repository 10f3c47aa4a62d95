/*
 * Sends calls through a test service under chosen `callId`s and checks what the same call gets the
 * second time: the first reply, a fresh run or `ALREADY_DONE`. `send` posts with a person's token,
 * and `add` builds on it to save a purchase order. Between two tries, the tests change records
 * through the demo helpers or other calls, because the outcome depends on what has become of the
 * records that the first try left. Record counts and stored states then show whether the second
 * try wrote anything.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { APPROVAL } from '@common/approval'
import { today } from '@common/days'
import { ALREADY_DONE, type ApiResult, type CallRecord } from '@common/protocol'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { SMS_TYPE } from '@common/user'
import { startSession } from '../account/sessions'
import { approvalOf } from '../approvals/demo'
import { templatesOf } from '../approvals/templates'
import { demoApply, demoCredit, demoPay } from '../payments/demo'
import { PAYABLE_PATH, payableOf, PAYMENT_PATH } from '../payments/records'
import { demoOrder, demoOrderForm } from '../purchase/demo'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { testService } from '../testing'
import { HOUR } from './time'

const { context, demo, dispatch, trader, manager } = await testService()
const [traders, managers] = [trader, manager].map(({ call }) =>
  startSession(context, call.user.id, call.firmId),
)

type Reply = ApiResult<{ id: number; uuid: string }>

/**
 * An empty `token` makes a call without a login. `more` is spread last, so it can replace the
 * method or add `replaces`.
 */
function send(
  callId: string,
  url: string,
  data: object,
  token = traders,
  more?: Partial<CallRecord>,
) {
  const header = { Authorization: `Bearer ${token}` }
  return dispatch({ method: 'post', url, data, header, callId, ...more }) as Promise<Reply>
}

/**
 * The form is the trader's whatever the token, so a call with the manager's token differs in its
 * caller alone.
 */
const add = (callId: string, token?: string) =>
  send(callId, `${ORDER_PATH}/purchaseorderAdd`, demoOrderForm(trader), token)

// One test moves the clock two hours ahead, and those after it must not inherit that.
afterEach(() => void vi.useRealTimers())

test('a repeat gets the first reply and stores nothing, whatever was saved in between', async () => {
  const before = purchaseOrders.count(context)
  const first = await add('lost')
  await add('another')
  // Submitting changes the order's status, but a call that made a record is traced by the record's
  // id alone, so its reply still holds.
  await approvalOf(demo, APPROVAL.purchaseOrder, first.data.id).submit()
  expect(await add('lost')).toEqual(first)
  expect(purchaseOrders.count(context)).toBe(before + 2)
})

test("another person's call, or one of hours later, is no repeat", async () => {
  const first = await add('lost')
  expect((await add('lost', managers)).data.id).toBeGreaterThan(first.data.id)
  // A reply is kept for one hour. Two hours on, the lookup accepts only what was stored within the
  // last hour, so the first reply is passed over.
  vi.setSystemTime(Date.now() + 2 * HOUR)
  expect((await add('lost')).data.id).toBeGreaterThan(first.data.id)
})

test('a step that has been taken back since is taken again', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  const task = { examineType: APPROVAL.purchaseOrder, bissinessId: id }
  const ask = () => send('lost', '/oa/oa/task/submitTaskBack', task)
  // This moves the order's status, so the trace holds the status. The second `ask` finds it
  // unchanged and gets the kept reply; after the withdrawal it differs, and the step runs again.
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
  // The trace of an edit is the whole body, which 'another' has changed. Answering with the kept
  // reply would leave 乙 in the order while the user is told that 甲 was saved.
  await edit('lost', '甲')
  expect(purchaseOrders.get(context, order.id).project).toBe('甲')
})

test('a call that only reads is answered afresh', async () => {
  // This writes nothing, so no reply is kept under 'lost' and the second count includes the new
  // order.
  const count = () => send('lost', '/steel/steel/getIndexInfo', {})
  const first = await count()
  await add('another')
  expect(await count()).not.toEqual(first)
})

test('one form makes one record, though a reply was lost and the form corrected', async () => {
  const before = purchaseOrders.count(context)
  // A corrected form goes out with other content under a new `callId`, and names in `replaces` the
  // earlier tries that it stands for.
  const correct = (callId: string, ...replaces: string[]) => {
    const form = { ...demoOrderForm(trader), project: '更正' }
    return send(callId, `${ORDER_PATH}/purchaseorderAdd`, form, traders, { replaces })
  }
  const first = await add('lost')
  expect(await correct('second', 'lost')).toMatchObject({ code: ALREADY_DONE, first })

  // Another form with the same content may mean a second record, so nobody takes this for its success.
  expect(await correct('lost', 'lost')).toMatchObject({ code: ALREADY_DONE, first })

  // On a bad line, the first try may arrive after its correction.
  const stored = await correct('third', 'late')
  // Storing 'third' also kept its reply under 'late', marked as replaced. The late try finds it
  // there and makes no second order.
  expect(await add('late')).toMatchObject({ code: ALREADY_DONE, first: stored })
  const again = await correct('fourth', 'late', 'third')
  expect(again).toMatchObject({ code: ALREADY_DONE, first: stored })
  // The two are those of 'lost' and 'third'; the other four calls stored nothing.
  expect(purchaseOrders.count(context)).toBe(before + 2)
})

// Each case changes the status that the first submission led to, so its trace no longer holds.
// What decides is who changed the order last: after the manager the repeat is answered
// `ALREADY_DONE` and the status stays, after the submitter it is a new submission.
test.each([
  ['rejected by the manager', 'reject', PURCHASE_ORDER.rejected, ALREADY_DONE],
  ['approved by the manager', 'approve', PURCHASE_ORDER.awaitsContract, ALREADY_DONE],
  ['withdrawn by the same person', 'withdraw', PURCHASE_ORDER.inApproval, 200],
] as const)('a submission that was %s meanwhile', async (_, happens, status, code) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  const task = { examineType: APPROVAL.purchaseOrder, bissinessId: String(id), taskFrom: 1 }
  const approvalTempId = templatesOf(trader.call, task)[0].id
  const submit = () => send('lost', '/oa/oa/task/submitTask', { ...task, approvalTempId })
  expect((await submit()).code).toBe(200)
  await approval[happens]()
  expect((await submit()).code).toBe(code)
  expect(purchaseOrders.get(context, id).status).toBe(status)
})

test('a payment is made once, though a colleague has paid the rest and closed the matter', async () => {
  const credit = demoCredit(trader, await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery))
  const applied = await demoApply(trader, credit, 1000)
  await approvalOf(demo, APPROVAL.paymentApplication, applied).approve()
  const form = { payableId: payableOf(context, { id: applied })!.id, payTime: today() }
  const pay = () => send('lost', PAYMENT_PATH, { ...form, payPrice: 400, agreementContent: 'a' })
  const first = await pay()
  expect(first.code).toBe(200)
  await demoPay(manager, applied)
  await manager.post(`${PAYABLE_PATH}/payOver/${form.payableId}`)
  // The trace is the payment's own id, so neither the colleague's payment nor the closing of the
  // payable touches it.
  expect(await pay()).toEqual(first)

  await manager.del(`${PAYMENT_PATH}/dell/${first.data.id}`)
  // With the payment deleted the trace fails, and as the manager was the last to change it, the
  // repeat must not pay again.
  expect((await pay()).code).toBe(ALREADY_DONE)
})

test('a new password and a registration are repeated too, and only to who knows them', async () => {
  const oldPassword = context.settings.demoPassword
  const form = { oldPassword, newPassword: 'new-secret' }
  const change = (callId: string) =>
    send(callId, '/system/user/profile/updatePwd', form, traders, { method: 'put' })
  expect((await change('lost')).code).toBe(200)
  expect((await change('lost')).code).toBe(200)
  // Under a new `callId` the change really runs, and the old password no longer fits. The repeat
  // above would have met the same message without its kept reply.
  expect((await change('another')).msg).toBe('旧密码错误')

  const phone = { tel: '13600000009', sendType: SMS_TYPE.register }
  const { data } = await send('code', '/system/sms/getSmsCode', phone, '')
  const registration = { username: phone.tel, smscode: '1234', smsuuid: data.uuid }
  const register = (password: string) =>
    send('registers', '/auth/register', { ...registration, password }, '')
  const first = await register('my-secret')
  expect(first).toMatchObject({ code: 200, data: { access_token: expect.any(String) } })
  expect(await register('my-secret')).toEqual(first)
  // Without a login, the data sent is part of the key. Another password therefore finds no kept
  // reply, and the access token in it is not handed out.
  expect((await register('guessed')).code).not.toBe(200)
})
