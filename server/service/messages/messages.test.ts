import { expect, test } from 'vitest'
import type { Actor } from '../core/demo'
import { testService } from '../testing'

const { trader, manager, director, supplierTrader } = await testService()

const start = (actor: Actor, friend: Actor, forged = {}) =>
  actor.post('/system/conversation/startConversationV2', {
    friendUid: friend.call.user.id,
    ...forged,
  })

test('two colleagues have one conversation, whoever begins and whatever they claim', async () => {
  const begun = await start(trader, manager, { userId: director.call.user.id, userName: '王建国' })
  expect(begun).toMatchObject({ userId: trader.call.user.id, userName: '陈立', friendName: '李敏' })
  expect(await start(manager, trader)).toEqual(begun)
  expect((await start(trader, director)).id).not.toBe(begun.id)
})

test('there is none with oneself or with somebody of another firm', async () => {
  for (const friend of [trader, supplierTrader]) {
    await expect(start(trader, friend)).rejects.toThrow('本企业的同事')
  }
})
