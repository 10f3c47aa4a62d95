/*
 * Tests the approval engine from outside, mostly through the same routes as the app, with three
 * made-up kinds of record instead of real ones. Their approvals are added to the areas before
 * testService runs; after that, each test creates its own record, moves it through submission,
 * decisions, withdrawal or modification, and checks its status and what each person sees. The
 * actors come from two firms: trader, manager and director in one, supplierTrader and
 * supplierManager in the other.
 */
import { describe, expect, test } from 'vitest'
import {
  OFFICE_FORM,
  type ApprovalTemplate,
  type ExamineWait,
  type TimelineSubmission,
} from '@common/approval'
import { firms, removeMember, users, type User } from '../account/people'
import { areas } from '../areas'
import type { Actor } from '../core/demo'
import { FirmKind } from '../core/kind'
import { refuse } from '../core/reply'
import { testService } from '../testing'
import { approvalsArea } from '.'
import { approvalOf } from './demo'
import { submitWithChain } from './engine'
import { defineApproval, type Approvable } from './rule'

/**
 * `unpayable` is read only by the onApproved hook below, to make it refuse.
 */
const orders = new FirmKind<Approvable & { unpayable?: boolean }>('testOrder', { label: '订单' })
const checks = new FirmKind<Approvable>('testCheck', { label: '核价单' })
const forms = new FirmKind<Approvable>('testForm', { label: '申请' })
/**
 * Shared by all tests in the file, so whoever compares it must empty it first.
 */
const hooksRun: string[] = []
/**
 * Builds an object with a single hook, ready to be spread into a rule; a rejected order adds
 * "onRejected 4".
 */
const noting = (hook: string) => ({
  [hook]: (_: unknown, { status }: Approvable) => hooksRun.push(`${hook} ${status}`),
})
/**
 * The statuses that the tests compare: 1 new or withdrawn, 2 running, 4 rejected, 5 approved. 13
 * is an adopted modification, from which the record can be submitted again.
 */
const common = {
  submittedFrom: [1, 4, 13],
  running: 2,
  approved: 5,
  rejected: 4,
  withdrawn: 1,
  summary: () => ({ customer: '' }),
}
// Orders and forms both have type 2 and differ only by taskFrom. Checks are named by a two-part
// key, such as "7,12" for id 12, and belong to the firm rather than to a handler.
areas.push({
  name: 'approvable',
  routes: [],
  approvals: [
    defineApproval({
      ...common,
      type: 2,
      kind: orders,
      by: 'handler',
      modification: { from: [5, 7], running: 3, adopted: 13 },
      ...noting('onRejected'),
      ...noting('onWithdrawn'),
      ...noting('onModificationRequested'),
      ...noting('onModificationAdopted'),
      ...noting('onModificationDropped'),
      // Throws while the last approval is being carried out, so that adoption fails with it.
      onApproved: (_, order) => order.unpayable && refuse('无法付款'),
    }),
    defineApproval({ ...common, type: 16, kind: checks, by: 'firm', key: ({ id }) => `7,${id}` }),
    defineApproval({ ...common, taskFrom: OFFICE_FORM, type: 2, kind: forms, by: 'handler' }),
  ],
})

const { context, demo, frames, trader, manager, director, supplierTrader, supplierManager } =
  await testService()

/**
 * The creator becomes the handler, the one who may submit and withdraw. `fields` can override the
 * status, to start at 7 without going through an approval.
 */
function newOrder(fields = {}, by = trader) {
  const { id } = orders.create(by.call, { status: 1, ...fields })
  const task = { examineType: 2, bissinessId: id, taskFrom: 1 }
  return {
    ...approvalOf(demo, 2, id),
    id,
    task,
    // Reads the record afresh, as each step changes its status.
    now: () => orders.get(by.call, id),
    // Null for anybody whose turn it is not.
    waitIdOf: async (who: Actor) => (await who.post('/oa/oa/task/hasExamineWait', task)).waitId,
    timeline: (who = by) =>
      who.post<TimelineSubmission[]>('/steel/steel/common/getWorkTimeline', { id, type: 2 }),
  }
}

/**
 * An empty status lists steps in any state. The rows carry the record's id as text, hence String.
 */
async function todo(who: Actor, status: number | '', id: number) {
  const rows = await who.get<ExamineWait[]>(`/oa/oa/examinewait/list?status=${status}`)
  return rows.filter((row) => row.bissinessId === String(id))
}

/**
 * Uses `send`, which answers a refusal as a reply with code 500, where `post` throws it.
 */
const decide = (who: Actor, how: 'adopt' | 'reject', waitId: number) =>
  who.send('post', `/oa/oa/task/${how}Task`, { waitId, text: '', taskFrom: 1 })

const templatesFor = async (who: Actor, typeId: number): Promise<ApprovalTemplate[]> =>
  (await who.post('/oa/oa/config/getApprovalByBis', { taskFrom: 1, typeId })).temp

const approversOf = ({ blockList }: ApprovalTemplate) =>
  blockList.map((level) => level.appprovalUserList.map(({ sysUserName }) => sysUserName))

const showTypes = ({ list }: TimelineSubmission) => list.flat().map((entry) => entry.showType)

test('the levels decide one after another, each told when its turn comes', async () => {
  const order = newOrder()
  // Compared with its value before the submission, since the manager may have other steps waiting.
  const waiting = () => approvalsArea.counters!(manager.call).DSPCount!
  const before = waiting()
  await order.submit()
  expect(order.now().status).toBe(2)
  expect(waiting()).toBe(before + 1)
  expect(await todo(manager, 1, order.id)).toMatchObject([{ bissinessUserName: '陈立' }])
  expect(await todo(director, '', order.id)).toEqual([])
  expect(await order.waitIdOf(director)).toBeNull()

  await order.adopt('价格合适')
  expect(order.now().status).toBe(2)
  expect(waiting()).toBe(before)
  await order.adopt()
  expect(order.now().status).toBe(5)
  const told = (who: Actor, content: string) => ({
    userId: who.call.user.id,
    frame: { msgType: 1, content: expect.stringContaining(content) },
  })
  // toMatchObject wants arrays of equal length, so this also proves that no sixth message went out
  // and that the director heard nothing before the manager had agreed.
  expect(frames).toMatchObject([
    told(manager, '等待您处理'),
    told(manager, '您已同意'),
    told(director, '等待您处理'),
    told(director, '您已同意'),
    told(trader, '已通过'),
  ])
  // The outer list has one entry for each level, the inner one for each approver of that level.
  expect(await order.timeline()).toMatchObject([
    { status: 2, list: [[{ showType: 4, bissinessContent: '价格合适' }], [{ showType: 4 }]] },
  ])
})

test('each submission keeps its own history', async () => {
  const order = newOrder()
  await order.submit()
  await order.reject()
  expect(order.now().status).toBe(4)
  // The director's turn never came, yet the rejection closes that step too and lists it under
  // status 4.
  expect(await todo(director, 4, order.id)).toHaveLength(1)

  await order.submit()
  await order.adopt()
  await order.withdraw()
  expect(order.now().status).toBe(1)
  expect(await order.waitIdOf(director)).toBeNull()
  await expect(order.withdraw()).rejects.toThrow('审批已结束，不能撤回')
  // Oldest first: 5 and 7 are the rejected submission; 4, 9 and 8 are the one that was adopted
  // once and then withdrawn.
  expect((await order.timeline()).map(showTypes)).toEqual([
    [5, 7],
    [4, 9, 8],
  ])
})

// A modification that is rejected or withdrawn returns the record to the 7 it came from, not to
// the 4 or 1 of an ordinary submission.
test.each([
  ['approve', 13],
  ['reject', 7],
  ['withdraw', 7],
] as const)('a modification request ended by "%s" leaves state %i', async (end, status) => {
  const order = newOrder({ status: 7 })
  await order.requestModification('单价有误', manager)
  expect(order.now()).toMatchObject({ status: 3, examineStatus: 0 })
  await order[end]()
  expect(order.now().status).toBe(status)
  // The key itself must be gone; one that holds undefined would fail here.
  expect(order.now()).not.toHaveProperty('examineStatus')
  expect((await order.timeline())[0].newlist).toMatchObject([
    { content: expect.stringContaining('审批撤回中'), bissinessContent: '单价有误' },
  ])
})

test('whoever asked for a modification acts for the handler until the record is approved again', async () => {
  const order = newOrder({ status: 7 })
  await order.requestModification('单价有误', manager)
  await order.withdraw(manager)
  await order.requestModification('单价有误', manager)
  await order.approve()
  // The record is at 13, open for submission, but the director neither handles it nor asked for
  // the change.
  await expect(order.submit(director)).rejects.toThrow('仅经办人')
  await order.submit(manager)
  await order.withdraw(manager)
  // The handler keeps the right as well. Only the approval that follows ends the manager's part,
  // as the next lines show.
  await order.submit()
  await order.approve()
  await expect(order.withdraw(manager)).rejects.toThrow()
  expect(order.now()).not.toHaveProperty('modifyUserId')
})

test('a chosen template brings its copies, and serves the modification too', async () => {
  const order = newOrder()
  const [, short] = await templatesFor(trader, 2)
  await trader.post('/oa/oa/task/submitTask', { ...order.task, approvalTempId: short.id })
  // The copy arrives with the submission, before anybody has decided.
  expect(await todo(director, 5, order.id)).toHaveLength(1)
  await order.adopt()
  await order.requestModification()
  // One adoption is enough again, so the modification ran through the short template and not
  // through a longer one.
  await order.adopt()
  expect(order.now().status).toBe(13)
})

test('a firm without templates gets one, decided by its legal representative and no namesake', async () => {
  // Gives the trader the nickname that equals the firm's corporateName; the step must still go to
  // the manager, who is the representative.
  await supplierTrader.put('/system/user/profile', { nickName: '刘海峰' })
  const order = newOrder({}, supplierTrader)
  await order.submit()
  await decide(supplierManager, 'adopt', await order.waitIdOf(supplierManager))
  expect(order.now().status).toBe(5)
  expect(await templatesFor(supplierTrader, 7)).toEqual([])
})

test('only members are offered as approvers, and what waits for an earlier leaver is withdrawn at the start', async () => {
  const order = newOrder({ status: 7 })
  await order.requestModification()
  const { firmId, user } = director.call
  removeMember(context, firmId, user as User)
  // Called by hand in place of a restart. The request waited at 3 for somebody who has left, so
  // the order goes back to 7.
  approvalsArea.reference!(context)
  expect(order.now()).toMatchObject({ status: 7 })
  expect(order.now()).not.toHaveProperty('examineStatus')

  // The director drops out of all three templates, which leaves the manager as the sole approver
  // in each.
  expect((await templatesFor(trader, 2)).map(approversOf)).toEqual([
    [['李敏']],
    [['李敏']],
    [['李敏']],
  ])
  await order.requestModification()
  await order.adopt()
  expect(order.now().status).toBe(13)

  // With the manager gone too, no template has an approver left, and the trader is offered
  // instead.
  removeMember(context, firmId, manager.call.user as User)
  expect((await templatesFor(trader, 2)).map(approversOf)).toEqual([[['陈立']]])
})

test('where the legal representative has no account, the first certified member decides', async () => {
  firms.update(context, { id: supplierTrader.call.firmId }, { corporateName: '周全' })
  expect((await templatesFor(supplierManager, 2)).map(approversOf)).toEqual([[['赵强']]])
  // The approver is worked out anew for each request, so losing the certificate moves the choice
  // to the next member.
  users.update(context, supplierTrader.call.user, { isAuth: 0 })
  expect((await templatesFor(supplierManager, 2)).map(approversOf)).toEqual([[['刘海峰']]])
})

test('a record is named by its whole key', async () => {
  const { id } = checks.create(trader.call, { status: 1 })
  // The manager may cancel what the trader created, because this approval is by 'firm'.
  const cancel = (bissId: string) =>
    manager.post('/steel/steel/approvalconfig/approvalCancel', { bissType: 16, bissId })
  await approvalOf(demo, 16, `7,${id}`).submit()
  // The id is right and only the first part differs, so matching on the id alone would fail here.
  await expect(cancel(`8,${id}`)).rejects.toThrow('不存在')
  await cancel(`7,${id}`)
  expect(checks.get(trader.call, id).status).toBe(1)
})

describe('two approvers of one level', () => {
  async function submitted() {
    const order = newOrder()
    const { id } = (await templatesFor(trader, 2)).find(({ name }) => name === '会签审批')!
    await trader.post('/oa/oa/task/submitTask', { ...order.task, approvalTempId: id })
    return { order, first: await order.waitIdOf(manager), second: await order.waitIdOf(director) }
  }

  test('must both adopt', async () => {
    const { order, first, second } = await submitted()
    // Within a level the order is free: the second approver goes first, and the order stays at 2
    // until both have adopted.
    await decide(director, 'adopt', second)
    expect(order.now().status).toBe(2)
    await decide(manager, 'adopt', first)
    expect(order.now().status).toBe(5)
  })

  test('who disagree at the same moment leave one outcome and one message', async () => {
    const { order, first, second } = await submitted()
    // Both requests are under way before either is awaited. Promise.all keeps their order, so the
    // first reply is the manager's.
    const replies = [decide(manager, 'reject', first), decide(director, 'adopt', second)]
    expect(await Promise.all(replies)).toMatchObject([
      { code: 200 },
      { code: 500, msg: '该审批已被他人驳回' },
    ])
    expect(order.now().status).toBe(4)
  })
})

test('nobody acts out of turn, and another firm sees nothing', async () => {
  // The order names the supplier's firm, and its trader is still told that no such record exists.
  const order = newOrder({ otherFirmId: supplierTrader.call.firmId })
  const [foreign] = await templatesFor(supplierTrader, 2)
  await expect(order.submit(manager)).rejects.toThrow('仅经办人')
  await expect(order.submit(supplierTrader)).rejects.toThrow('不存在')
  // The order is at 1, and a modification can start only from 5 or 7.
  await expect(order.requestModification()).rejects.toThrow('状态已变动')
  await expect(
    trader.post('/oa/oa/task/submitTask', { ...order.task, approvalTempId: foreign.id }),
  ).rejects.toThrow('请选择审批模板')

  await order.submit()
  await expect(order.submit()).rejects.toThrow('状态已变动')
  await expect(order.withdraw(manager)).rejects.toThrow('仅经办人')
  const waitId = await order.waitIdOf(manager)
  // The handler, the approver of the next level and somebody from another firm.
  for (const other of [trader, director, supplierManager]) {
    expect((await decide(other, 'adopt', waitId)).code).toBe(500)
  }
  // The next id is the director's own step, so the refusal is about the turn and not about the
  // person.
  expect((await decide(director, 'adopt', waitId + 1)).msg).toBe('尚未轮到您审批')
  expect(await order.timeline(supplierTrader)).toEqual([])
  expect(await order.waitIdOf(manager)).toBe(waitId)
})

test('a refusal of what follows the approval leaves the step waiting', async () => {
  const order = newOrder({ unpayable: true })
  await expect(order.approve()).rejects.toThrow('无法付款')
  // The manager's adoption stands, but the director's is undone along with the refused hook, so
  // that step can be decided again.
  expect(order.now().status).toBe(2)
  expect(await order.waitIdOf(director)).not.toBeNull()
})

test('a record that is deleted leaves no step pending', async () => {
  const order = newOrder()
  await order.submit()
  orders.remove(trader.call, order)
  expect(await todo(manager, '', order.id)).toEqual([])
})

test('each turn of an approval reaches its hook, with the record in its new state', async () => {
  const order = newOrder()
  // Emptied in place, because the hooks push to this very array and earlier tests have filled it.
  hooksRun.length = 0
  const { submit, reject, withdraw, approve, requestModification: reopen } = order
  // Nine turns give six entries: the two submissions and the first approval have no noted hook.
  // From status 1, `approve` also submits. The dropped modification shows 5, the state before it
  // was requested.
  for (const turn of [submit, reject, submit, withdraw, approve, reopen, reject, reopen, approve])
    await turn()
  expect(hooksRun).toEqual([
    'onRejected 4',
    'onWithdrawn 1',
    'onModificationRequested 3',
    'onModificationDropped 5',
    'onModificationRequested 3',
    'onModificationAdopted 13',
  ])
})

test('an office form goes to the colleagues it names, and is no business record of its number', async () => {
  const { id } = forms.create(trader.call, { status: 1 })
  const task = { taskFrom: OFFICE_FORM, examineType: 2, bissinessId: String(id) }
  // Each person named makes a level of their own, and no template is involved.
  const submitTo = (...people: Actor[]) =>
    submitWithChain(trader.call, task, {
      levels: people.map(({ call }) => [call.user.id]),
      copies: [],
    })
  // submitWithChain throws at once instead of returning a promise, hence the arrow functions.
  // Neither refusal may change the form, as the next call submits it from status 1.
  expect(() => submitTo()).toThrow('请选择审批人')
  expect(() => submitTo(director, supplierManager)).toThrow('请选择本企业的同事')
  submitTo(director)

  expect(await todo(director, 1, id)).toMatchObject([{ taskFrom: 2, typeStr: '办公付款审批' }])
  // Without taskFrom, type 2 means the orders, among which this number names nothing.
  await expect(trader.post('/oa/oa/task/cancelTask', { bissType: 2, bissId: id })).rejects.toThrow(
    '不存在',
  )
  await approvalOf(demo, 2, id, OFFICE_FORM).approve()
  expect(forms.get(trader.call, id).status).toBe(5)
  expect(await trader.post('/oa/oa/task/getWorkTimeline', { id, type: 2 })).toHaveLength(1)
})
