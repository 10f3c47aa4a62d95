/*
 * Tests how the user store copes with replies that arrive late or fail. `startRead` holds back the
 * reply to a read, so that a test can let replies arrive in any order or after a logout.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getInfo, logout } from '@/api/login'
import { SESSION_EXPIRED } from '@/api/request'
import { getToken, setToken } from '@/kit/auth'
import { useUserStore } from './user'

vi.mock('@/api/login')

/** Starts a read of the user; the function that it answers lets the reply arrive. */
function startRead(tenantId: number) {
  // Set as soon as the promise is created, so it is ready before the returned function can be
  // called.
  let answer: (reply: never) => void
  vi.mocked(getInfo).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const read = useUserStore().GetInfo()
  return () => (answer({ user: { tenantId } } as never), read)
}

// The read counter lives outside the store and runs on between tests; that is harmless, since
// later reads get higher numbers.
beforeEach(() => {
  setActivePinia(createPinia())
  setToken('token')
})

test('a slow read does not bring back the company that the user has left', async () => {
  // Company 2 was asked for last but answers first, so the reply for company 1 must be dropped.
  const [before, after] = [startRead(1), startRead(2)]
  await after()
  await before()
  expect(useUserStore().tenantid).toBe(2)
})

test('logging out with an expired login succeeds, and a late read does not undo it', async () => {
  await startRead(1)()
  const late = startRead(1)
  vi.mocked(logout).mockRejectedValue(SESSION_EXPIRED)
  await useUserStore().LogOut()
  await late()
  expect(useUserStore().$state).toMatchObject({ isLogin: false, tenantid: null })
  expect(getToken()).toBe('')
})

test('a logout that does not reach the service leaves the user logged in', async () => {
  await startRead(1)()
  // Any reason other than an expired session is passed on, and the login stays.
  vi.mocked(logout).mockRejectedValue('网络连接失败')
  await expect(useUserStore().LogOut()).rejects.toBe('网络连接失败')
  expect([useUserStore().isLogin, getToken()]).toEqual([true, 'token'])
})
