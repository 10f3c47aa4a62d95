/*
 * Tests work orders through the service's routes, with three people of one firm and a trader of
 * another. `raise` posts an order as the trader and returns further calls bound to its id, most of
 * which take the person who makes them. All tests share one service, so each raises its own
 * orders.
 */
import { expect, test } from 'vitest'
import { WORK_ORDER, WORK_ORDER_PROBLEM } from '@common/work-order'
import type { Actor } from '../core/demo'
import { testService } from '../testing'

const { trader, manager, director, supplierTrader } = await testService()

const PATH = '/steel/steel/workorder'

/**
 * Ids go as strings and the nickname is false, to show that the service goes by the id: the
 * history has 李敏, and 冒名 turns up only in a refusal.
 */
const naming = (...people: Actor[]) => ({
  userNameVos: people.map(({ call }) => ({ userId: String(call.user.id), nickName: '冒名' })),
})

/**
 * `changes` are spread last, so they can replace any field, the people named included.
 */
async function raise(changes: object = {}) {
  const order = { title: '磅差', orderLever: 1, accepStatus: WORK_ORDER_PROBLEM.named }
  const { id } = await trader.post(PATH, { ...order, ...naming(manager), ...changes })
  return {
    read: () => trader.get(`${PATH}/${id}`),
    history: () => trader.get('/steel/steel/workorderitem/list', { orderId: id, isAsc: 'asc' }),
    reply: (by: Actor, content = '收到') => by.post(`${PATH}/relayWorkorder`, { id, content }),
    assign: (by: Actor, ...to: Actor[]) =>
      by.post(`${PATH}/assignWorkorder`, { id, ...naming(...to) }),
    close: (by: Actor) => by.post(`${PATH}/closeWorkorder/${id}`),
  }
}

test('the history begins with the description, and ends when the order is closed', async () => {
  const order = await raise({ content: '<b>少0.36吨</b>' })
  await order.reply(director)
  await order.assign(manager, director)
  await order.close(director)
  // The trader raised the order and so is in charge of it, which leaves the closing as the only
  // ground for refusal.
  for (const step of [order.reply, order.close, (by: Actor) => order.assign(by, trader)]) {
    await expect(step(trader)).rejects.toThrow('工单已关闭')
  }

  expect(await order.history()).toMatchObject([
    { itemType: 2, eventType: 1, sysUserName: '陈立' },
    { itemType: 1, content: '<b>少0.36吨</b>', sysUserName: '陈立' },
    { itemType: 2, eventType: 2, accepUserName: '李敏' },
    { itemType: 1, content: '收到', sysUserName: '王建国' },
    { itemType: 2, eventType: 2, sysUserName: '李敏', accepUserName: '王建国' },
    { itemType: 2, eventType: 3, sysUserName: '王建国' },
  ])
})

test('a bystander can take an order that nobody has, and neither assign nor close any other', async () => {
  // Raised by the trader and assigned to the manager, so the director is neither.
  const taken = await raise()
  await expect(taken.assign(director, director)).rejects.toThrow('仅提交人或受理人')
  await expect(taken.close(director)).rejects.toThrow('仅提交人或受理人')

  // The form still sends those who were ticked before the problem type was changed.
  const free = await raise({ accepStatus: WORK_ORDER_PROBLEM.open })
  expect(await free.read()).toMatchObject({ status: WORK_ORDER.unassigned, userNameVos: [] })
  await free.assign(director, director)
  expect(await free.read()).toMatchObject({ status: WORK_ORDER.assigned })
})

// Rows hold functions, not promises, so that nothing is called, or rejected, before its own test
// runs.
test.each([
  ['标题不能为空', () => raise({ title: ' ' })],
  ['请选择紧急程度', () => raise({ orderLever: 9 })],
  ['冒名不是本企业的同事', () => raise(naming(manager, supplierTrader))],
  ['请选择受理人', async () => (await raise()).assign(trader)],
  ['请输入回复内容', async () => (await raise()).reply(trader, '')],
])('refused with "%s"', (text, attempt) => expect(attempt()).rejects.toThrow(text))
