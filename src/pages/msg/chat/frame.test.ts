/*
 * Checks that a sender's id becomes a number only where that is exact, and otherwise stays the
 * string it was.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import type { Conversation } from '@common/conversation'
import { useUserStore } from '@/store/modules/user'
import { createMsgInfo } from './frame'

// The 19 digits exceed 2^53 - 1 and the third id converts to NaN, so neither is a safe integer.
test.each([
  ['7', 7],
  ['1874365029384756201', '1874365029384756201'],
  ['0b9d6c1e-5a52-4a0e-9d0f-3f2f6c6a7b11', '0b9d6c1e-5a52-4a0e-9d0f-3f2f6c6a7b11'],
])('a message of the user %s is from %j', (userId, fromUid) => {
  setActivePinia(createPinia())
  useUserStore().$patch({ userid: userId as unknown as number })
  const chat = { id: 1, members: [] } as Partial<Conversation> as Conversation
  expect(createMsgInfo(chat, '你好', 'text').fromUid).toBe(fromUid)
})
