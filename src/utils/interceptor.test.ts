/*
 * Runs the route guard against the real user store and token, with the login API and navigation
 * mocked. It covers users who are already known, one whose stored state is out of date, and one
 * not read yet.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getInfo } from '@/api/login'
import { removeToken, setToken } from '@/kit/auth'
import { navigateTo } from '@/kit/navigation'
import { useUserStore } from '@/store/modules/user'
import { mayOpen } from './interceptor'

vi.mock('@/api/login')
vi.mock('@/kit/navigation')

const LOGIN = '/pages/login/login'
const PERSON = '/pages/person/person'
const COMPANIES = '/pages/my/company/company-list/company-list'
const WORKBENCH = '/pages/works/works'

const USERS = {
  visitor: undefined,
  uncertified: { isAuth: 0, tenantId: 7 },
  'without a company': { isAuth: 1, tenantId: null },
  'at work': { isAuth: 1, tenantId: 7 },
}

/**
 * Stores a token and sets what the service will answer, but reads nothing: the store learns of the
 * user only through `GetInfo`.
 */
function logIn(user: object) {
  setToken('token')
  vi.mocked(getInfo).mockResolvedValue({ user } as Awaited<ReturnType<typeof getInfo>>)
}

// Without a new store and an empty token, the user of one case would still be known in the next.
beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  removeToken()
})

test.each<[keyof typeof USERS, string, string?]>([
  ['visitor', '/pages/my/my'],
  ['visitor', '/pages/login/register'],
  ['visitor', WORKBENCH, LOGIN],
  ['visitor', PERSON, LOGIN],
  ['uncertified', '/pages/my/settings/settings/settings'],
  ['uncertified', COMPANIES],
  ['uncertified', WORKBENCH, PERSON],
  ['uncertified', '/pages/enterprise/enterprise', PERSON],
  ['without a company', '/pages/enterprise/enterprise'],
  ['without a company', WORKBENCH, COMPANIES],
  ['at work', WORKBENCH],
])('%s, opening %s, is led to %s', async (who, route, detour) => {
  // A visitor gets neither token or reading. The others are read first, so that the guard decides
  // by a known user.
  if (USERS[who]) {
    logIn(USERS[who])
    await useUserStore().GetInfo()
  }
  // `await` serves both results of the guard: a plain boolean, and the promise it gives when it
  // reads the user again.
  expect(await mayOpen(route)).toBe(!detour)
  expect(vi.mocked(navigateTo).mock.calls).toEqual(detour ? [[detour]] : [])
})

test('who has been certified on another phone since is not turned away', async () => {
  logIn(USERS.uncertified)
  await useUserStore().GetInfo()
  // From here the service knows more than the store, which still holds the uncertified user.
  logIn(USERS['at work'])
  expect(await Promise.all([mayOpen(WORKBENCH), mayOpen(WORKBENCH)])).toEqual([true, true])
  expect(navigateTo).not.toHaveBeenCalled()
})

test('before the user is known the page opens, and what they lack is asked for over it', async () => {
  logIn(USERS.uncertified)
  // Not awaited on purpose: the guard has to answer true at once, and the detour follows when the
  // reply is in.
  expect(mayOpen(WORKBENCH)).toBe(true)
  await vi.waitFor(() => expect(navigateTo).toHaveBeenCalledWith(PERSON))
})
