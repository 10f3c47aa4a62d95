/*
 * Checks the list of a firm's people as the trader receives it: who is in it, which names it shows
 * and how it is paged.
 */
import { expect, test } from 'vitest'
import type { Member } from '@common/tenant'
import { testService } from '../testing'

const { trader } = await testService()
const LIST = '/system/user/listCompanyUserWithoutUpper/steel'

test("lists the firm's own people, and nothing private of them", async () => {
  const members = await trader.post<Member[]>(LIST)
  const names = members.map((member) => member.nickName)
  expect(names).toContain('李敏')
  expect(names).not.toContain('赵强')
  expect(members[0]).not.toHaveProperty('passwordHash')
})

test('a colleague who takes another nickname keeps their real name', async () => {
  // Only the nickname is sent, so the real name must survive the update.
  await trader.put('/system/user/profile', { nickName: '小陈' })
  expect(await trader.post(LIST)).toContainEqual(
    expect.objectContaining({ nickName: '小陈', realName: '陈立' }),
  )
})

test('answers a page of them, newest first, with the total', async () => {
  const all = await trader.post<Member[]>(LIST)
  // `send` keeps the whole reply, whose total `post` leaves out. Page 2 of size 2 skips two
  // members, hence `slice(2, 4)` of the reversed list.
  const page = await trader.send('post', LIST, { pageNum: 2, pageSize: 2, isAsc: 'desc' })
  expect(page).toMatchObject({ data: [...all].reverse().slice(2, 4), total: all.length })
})
