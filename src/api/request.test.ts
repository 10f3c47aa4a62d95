/*
 * Checks `request` from the outside: `fetch` is replaced by a spy, so the tests read the record
 * that leaves and choose the reply that comes. They cover the token and encoding of a call, the
 * handling of replies and failures, the second try, and a change of login midway. `request`
 * remembers between calls whether the service was last in reach, and that outlives a test, so
 * tests that depend on it make an answered call first.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { adoptLogin, getToken, removeToken, setToken } from '@/kit/auth'
import { toastUnlessSaid } from '@/kit/feedback'
import { HOLDER_CHANGED } from './holder'
import { path, readUser, request, SESSION_EXPIRED, type RequestOptions } from './request'

// Replaces the module's functions by mocks, so `toastUnlessSaid` shows nothing and its calls can
// be compared.
vi.mock('@/kit/feedback')
vi.mock('@/kit/deployment', () => ({ deployment: { appCode: 'CODE' } }))

const cloud = vi.spyOn(globalThis, 'fetch')
/**
 * Builds a new Response for each call, as a body can be read just once and a second try needs its
 * own.
 */
const answerWith = (reply: object) => cloud.mockImplementation(async () => Response.json(reply))

/** The call record that leaves the app. */
async function recordOf(options: RequestOptions) {
  // A reply queued before with `mockImplementationOnce` still comes first; this 200 then answers
  // the calls after it.
  answerWith({ code: 200 })
  await request(options)
  return JSON.parse(cloud.mock.lastCall![1]!.body as string)
}

beforeEach(() => {
  // Forgets the calls counted so far, so that `lastCall` and the toasts belong to the running
  // test.
  vi.clearAllMocks()
  setToken('stored')
})

describe('the call record', () => {
  test("of a visitor's bare call holds the defaults and the access code", async () => {
    removeToken()
    expect(await recordOf({ url: '/a', params: { empty: '' } })).toEqual({
      method: 'get',
      timeout: 30_000,
      url: '/a',
      data: { ksnAppCode: 'CODE' },
      header: { BaseSource: '3' },
      dataType: 'json',
      callId: expect.any(String),
    })
  })

  // An empty own token adds no Authorization, so a header from the caller survives in the third
  // row. In the last, the path is looked at before `isToken`, so the token in the data is sent.
  const noToken = { isToken: false }
  test.each<[RequestOptions, string | undefined]>([
    [{ url: '/a' }, 'Bearer stored'],
    [{ url: '/a', headers: noToken }, undefined],
    [{ url: '/a', headers: noToken, header: { Authorization: 'Bearer own' } }, 'Bearer own'],
    [{ url: '/a/loginToCompany', headers: noToken, data: { token: 'fresh' } }, 'Bearer fresh'],
  ])('of %j carries %s', async (options, bearer) => {
    expect((await recordOf(options)).header.Authorization).toBe(bearer)
  })

  test('encodes outside text, and leaves the form that it sends as it was', async () => {
    const data = { name: '甲' }
    // 0 is a value and stays, while null is dropped. The nested record becomes
    // `params[beginTime]`, with its brackets encoded. In the path, '../b?' turns into '..%2Fb%3F',
    // so outside text cannot add a segment or start a query, and [1, 2] keeps its comma.
    const params = { q: 'a&b=c', status: 0, none: null, params: { beginTime: '2024-01-02' } }
    const record = await recordOf({ url: path`/a/${'../b?'}/${[1, 2]}`, params, data })
    expect(record.url).toBe(
      '/a/..%2Fb%3F/1,2?q=a%26b%3Dc&status=0&params%5BbeginTime%5D=2024-01-02',
    )
    expect(record.data).toEqual({ name: '甲', ksnAppCode: 'CODE' })
    // The app code goes into a copy; otherwise the user's form would gain a field by being sent.
    expect(data).toEqual({ name: '甲' })
  })
})

test('only the repeat of a call that got no reply has the same id', async () => {
  const save = { url: '/a', method: 'post', data: { truck: 1 } }
  cloud.mockRejectedValue(new TypeError())
  await expect(request(save)).rejects.toBeDefined()
  const lost = JSON.parse(cloud.mock.lastCall![1]!.body as string).callId

  // A different save in between gets an id of its own and does not use up the lost one.
  expect((await recordOf({ ...save, data: { truck: 2 } })).callId).not.toBe(lost)
  expect((await recordOf(save)).callId).toBe(lost)
  // The repeat was answered, so the same form sent again is a new save.
  expect((await recordOf(save)).callId).not.toBe(lost)
})

describe('the reply', () => {
  test.each([
    [{ code: 500, msg: '库存不足' }, [['库存不足']]],
    [{ code: 500, msg: '' }, []],
    [{ code: 403, msg: '请先选择企业' }, []],
  ])('%j reaches the caller, with the toasts %j', async (reply, toasts) => {
    answerWith(reply)
    expect(await request({ url: '/a' })).toEqual(reply)
    expect(vi.mocked(toastUnlessSaid).mock.calls).toEqual(toasts)
  })

  test('is made even, whatever the spelling of the service', async () => {
    // These must stay as they are: '0012' as a number would lose its zeros, though the reply's own
    // `code` '200' does become a number.
    const kept = { id: '7', code: '0012', fileUrlList: null, remark: null, payType: '1' }
    const loose = { ...kept, status: '5', seller: { contractType: '1', bankList: null } }
    answerWith({ code: '200', total: '1', rows: [loose] })
    expect(await request({ url: '/a' })).toEqual({
      code: 200,
      total: 1,
      rows: [{ ...kept, status: 5, seller: { contractType: 1, bankList: [] } }],
    })
  })

  test('401 to a call without a login is a refusal', async () => {
    const refusal = { code: 401, msg: '密码错误' }
    answerWith(refusal)
    expect(await request({ url: '/auth/ksnlogin', headers: { isToken: false } })).toEqual(refusal)
    expect(getToken()).toBe('stored')
  })

  // The stored token is still the one sent, so the login itself has ended.
  test('401 fails the call and removes the token', async () => {
    answerWith({ code: 401 })
    await expect(request({ url: '/a' })).rejects.toBe(SESSION_EXPIRED)
    expect(getToken()).toBe('')
  })

  test('a late 401 ends no newer login, and the call goes out again under that', async () => {
    // The token changes while the call is on its way, so the 401 concerns 'stored' and must not
    // remove 'newer'. `recordOf` then reads the second call, the last to leave.
    cloud.mockImplementationOnce(async () => {
      setToken('newer')
      return Response.json({ code: 401 })
    })
    expect((await recordOf({ url: '/a' })).header.Authorization).toBe('Bearer newer')
    expect(getToken()).toBe('newer')
  })

  // Stays open until the caller aborts it, so the test ends only if `request` sets a time limit;
  // with a timeout of 50 that is about 58 ms.
  const cutOff = (_: unknown, init?: RequestInit) =>
    new Promise<never>((_, reject) => init!.signal!.addEventListener('abort', reject))

  test.each([
    ['fails', () => Promise.reject(new TypeError()), '网络连接失败'],
    ['hangs', cutOff, '请求超时'],
    ['ends at a proxy', async () => new Response('<html>'), '服务暂时不可用'],
    [
      'ends at a gateway',
      async () => Response.json({ status: 504 }, { status: 504 }),
      '服务暂时不可用',
    ],
  ])(
    'that never comes, as the line %s, fails the call and keeps the token',
    async (_, line, text) => {
      cloud.mockImplementation(line)
      await expect(request({ url: '/a', timeout: 50 })).rejects.toMatch(text)
      expect(getToken()).toBe('stored')
    },
  )
})

describe('a call that is cut off', () => {
  // An answered call marks the service as in reach, without which `read` makes no second try. The
  // one failure queued next is followed by the 200 that `recordOf` has left in place.
  beforeEach(async () => {
    // Until now the service was there.
    await recordOf({ url: '/a' })
    cloud.mockClear().mockRejectedValueOnce(new TypeError())
  })

  test.each<RequestOptions>([{ url: '/a' }, { url: '/a', method: 'post', isReading: true }])(
    'goes out once more where it only reads: %j',
    async (options) => {
      expect(await request(options)).toEqual({ code: 200 })
      const [first, second] = cloud.mock.calls.map(([, init]) => init!.body)
      // The whole text is equal, `callId` included, so both tries count as one call.
      expect(second).toBe(first)
    },
  )

  test.each([
    ['no more where the user has waited for a minute', false, 1],
    ['once more where that took a minute in the background', true, 2],
  ])('goes out %s', async (_, isAway, times) => {
    // Fakes the date alone: the pause before the second try needs a real `setTimeout`.
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    // The reset drops the failure queued by `beforeEach`; this one moves the clock 60 s on, past
    // the usual 30 s timeout. With a change of visibility the time does not count as waiting.
    cloud.mockReset().mockImplementationOnce(async () => {
      vi.setSystemTime(Date.now() + 60_000)
      if (isAway) document.dispatchEvent(new Event('visibilitychange'))
      throw new TypeError()
    })
    answerWith({ code: 200 })
    await request({ url: '/a' }).catch(() => {})
    expect(cloud).toHaveBeenCalledTimes(times)
  })

  test('does not where it saves', async () => {
    await expect(request({ url: '/a', method: 'post' })).rejects.toBeDefined()
    expect(cloud).toHaveBeenCalledOnce()
  })

  // The first request goes out twice, as the service was in reach until then. Its 502 marks it as
  // out of reach, so the second request adds one call, making three.
  test('does not without a network, and what a gateway says of it is no reply', async () => {
    answerWith({ code: 502, msg: '无法连接' })
    await expect(request({ url: '/a' })).rejects.toBe('无法连接')
    expect(cloud).toHaveBeenCalledTimes(2)
    await expect(request({ url: '/a' })).rejects.toBe('无法连接')
    expect(cloud).toHaveBeenCalledTimes(3)
  })
})

// Both codes lead to a check of the holder before the call is repeated: after a 401 in `request`,
// after a 503 in `read`. User 7 with a new token may go on; for user 8 the call must fail.
test.each([
  [7, 401, { code: 200 }],
  [8, 401, HOLDER_CHANGED],
  [7, 503, { code: 200 }],
  [8, 503, HOLDER_CHANGED],
])('once %i has logged in, what 7 had begun is after a %i %j', async (next, code, outcome) => {
  const logIn = (token: string, userId: number) => {
    adoptLogin(token)
    cloud.mockImplementation(async (_, init) => {
      const isQuestion = String(init!.body).includes('getUserInfo')
      return Response.json({ code: 200, ...(isQuestion && { user: { userId } }) })
    })
  }
  logIn('former', 7)
  // Settles that the pages belong to user 7, against whom the later login is compared.
  await readUser()
  cloud.mockImplementationOnce(async () => {
    logIn('newer', next)
    return Response.json({ code })
  })
  expect(await request({ url: '/a' }).catch((reason) => reason)).toEqual(outcome)
})
