/*
 * Checks what the route for the app's calls answers to bad records, to long forms with a live or a
 * dead login, and to a reader that is slow or idle. The first two tests share one app; the last
 * puts `ksnRequest` on a bare Fastify server, where it can choose the answer and shorten the stall
 * limit to a second.
 */
import { once } from 'node:events'
import { request, type IncomingMessage } from 'node:http'
import { setTimeout } from 'node:timers/promises'
import Fastify from 'fastify'
import { afterAll, expect, test } from 'vitest'
import { PEOPLE } from '../service/account/seed'
import { USUAL_DEMO_PASSWORD } from '../settings'
import { ksnRequest } from './ksn-request'
import { testApp } from './testing'

const DEMO_CODE = '1234'
const { call } = await testApp({ DEMO_CODE })

const MALFORMED = { code: 400, msg: '请求格式有误' }
const BAD_PATH = { code: 400, msg: '请求地址有误' }

// The `__proto__` row is written as text, because in an object literal that key would set the
// prototype and be gone from the JSON.
test.each([
  ['text that is no JSON', '{"url":', MALFORMED],
  ['no record', 'null', MALFORMED],
  ['a poisoned prototype', '{"url":"/code","data":{"__proto__":{"isAuth":1}}}', MALFORMED],
  ['an unknown method', { url: '/code', method: 'trace' }, MALFORMED],
  ['a header that is no text', { url: '/code', header: { Authorization: {} } }, MALFORMED],
  ['a header of two lines', { url: '/code', header: { Authorization: 'a\r\nHost: b' } }, MALFORMED],
  ['no path', {}, BAD_PATH],
  ['a climbing path', { url: '/system/../code' }, BAD_PATH],
  ['a climbing path in disguise', { url: '/system/%2E%2e/code' }, BAD_PATH],
  ['another host', { url: 'http://127.0.0.1:1/code' }, BAD_PATH],
  ['another host without a scheme', { url: '//127.0.0.1:1/code' }, BAD_PATH],
  ['another host behind a login', { url: '@127.0.0.1:1/code' }, BAD_PATH],
  ['a broken escape', { url: '/system/dict/data/type/%E0' }, BAD_PATH],
  ['an unknown path', { url: '/nowhere' }, { code: 404, msg: '接口不存在' }],
  [
    'a body over the limit',
    { url: '/code', data: { text: 'x'.repeat(1024 * 1024) } },
    { code: 413, msg: '提交的内容过大' },
  ],
])('%s gets a clear answer and stops nothing', async (_, record, answer) => {
  expect(await call(record)).toEqual(answer)
  expect(await call({ url: '/code' })).toMatchObject({ code: 200 })
})

test('a form of 1,000 lines is read with a login alone', async () => {
  const { uuid } = await call({ url: '/code' })
  const proof = { username: PEOPLE.trader, password: USUAL_DEMO_PASSWORD, code: DEMO_CODE, uuid }
  const login = await call({ method: 'post', url: '/auth/ksnlogin', data: proof })

  // Over 500,000 characters, past the 100,000 that need no login. The remark looks like a login
  // header, but JSON puts a backslash before its quotes, so the search in `limitLongCalls` passes
  // over it.
  const data = {
    lines: Array(1000).fill({ remark: '"Authorization":"Bearer', text: 'x'.repeat(500) }),
  }
  const send = (token: string) =>
    call({ url: '/code', data, header: { Authorization: `Bearer ${token}` } })
  expect(await send(login.data.access_token)).toMatchObject({ code: 200 })
  expect(await send('dead')).toMatchObject({ code: 401 })
})

const STALLED_MS = 1000
const MEGABYTES = 30

test.each([
  ['while it is taken, however slowly', STALLED_MS / 2, MEGABYTES],
  ['unless nobody takes it', 3 * STALLED_MS, expect.any(Error)],
])('a large answer is sent %s', async (_, pause, outcome) => {
  const app = Fastify({ forceCloseConnections: true })
  afterAll(() => app.close())
  // As JSON this takes 30,000,091 bytes with quotes, commas and brackets, which `read` rounds down
  // to 30.
  const dispatch = async () => Array(MEGABYTES).fill('x'.repeat(1_000_000))
  ksnRequest(app, { dispatch, atOnce: 1, personOf: String }, STALLED_MS)
  const url = `${await app.listen({ host: '127.0.0.1', port: 0 })}/cloud/ksn-request`

  const call = request(url, { method: 'POST', headers: { 'content-type': 'application/json' } })
  call.end('{"url":"/code"}')
  const [response] = (await once(call, 'response')) as [IncomingMessage]
  async function read() {
    let [bytes, pauses] = [0, 0]
    for await (const chunk of response) {
      bytes += chunk.length
      // Pauses at the first chunk and after 8, 16 and 24 million bytes. Four pauses of 500 ms
      // outlast the limit of 1,000 together, but none does alone; one of 3,000 ms does.
      if (bytes > pauses * 8_000_000) await setTimeout((pauses++, pause))
    }
    return Math.floor(bytes / 1_000_000)
  }
  expect(await read().catch((error) => error)).toEqual(outcome)
})
