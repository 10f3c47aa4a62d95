import { once } from 'node:events'
import { readdirSync, readFileSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { setTimeout } from 'node:timers/promises'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { ALREADY_DONE, UNANSWERED, UNREADABLE } from '@common/protocol'
import { SAMPLES } from '../../tests/support/samples'
import { isAppCall, isServicePath } from './service-paths'
import { linkTo, testApp } from './testing'

/** What the firm's gateway answers in place of its service, by the end of the path. */
const GATEWAY: Record<string, (response: ServerResponse) => unknown> = {
  // The redirect leads to a path that the stub answers with proper JSON, so a client that followed
  // it would not get the unreadable answer that the test expects.
  moved: (response) => response.writeHead(302, { location: '/api/app/app/a' }).end('<html>'),
  closed: (response) => response.writeHead(401).end('<html>'),
  broken: (response) => response.writeHead(500).end('{"code":200}'),
  // A complete and valid JSON string of just over 11 MiB, so its size is the only thing wrong with
  // it.
  endless: (response) => response.end(`"${'x'.repeat(11 * 1024 * 1024)}"`),
  died: (response) => response.writeHead(502).end('<html>'),
  cut: (response) => response.destroy(),
  'msg?cut': (response) => response.destroy(),
  'a?missing': (response) => response.writeHead(404).end('{"error":"Not Found"}'),
  'a?shared': (response) => response.writeHead(405).end('{"error":"Method Not Allowed"}'),
  forbidden: (response) => response.writeHead(403).end('{"msg":"没有权限"}'),
  sampleOcr: (response) => response.writeHead(403).end('{"msg":"没有权限"}'),
  'a?exists': (response) => response.writeHead(409).end('{"msg":"税号已存在"}'),
  'a?refused': (response) => response.end('{"code":601,"msg":"税号已存在"}'),
  'a?outdated': (response) => response.end('{"code":412,"msg":"税号已存在"}'),
}

/** A firm's own service. It knows user 7, and repeats the calls and frames that it gets. */
let calls = 0
const service = createServer(async (request, response) => {
  const { method, url, headers } = request
  const body = await json(request)
  // Counted once the body is in and before any delay or failure, so calls that time out or are cut
  // off count as having reached the service.
  calls++
  if (url === '/api/app/app/slow') await setTimeout(300)
  // The key is the last segment together with its query: "a?missing" has an entry of its own,
  // while "a" and "a?b=1" find none and are echoed.
  const gateway = GATEWAY[url!.split('/').at(-1)!]
  if (gateway) return gateway(response)
  // An unknown token is refused in the body alone; the HTTP status stays 200 and the request is
  // still echoed.
  const user = headers.authorization === 'Bearer good' ? { userId: 7 } : undefined
  response.end(JSON.stringify({ code: user ? 200 : 401, user, method, url, headers, body, calls }))
})
// The path is sent back with the frame, because it shows for which user the app opened the link.
// "bye" makes the service the side that closes.
new WebSocketServer({ server: service }).on('connection', (socket, { url }) =>
  socket.on('message', (frame) =>
    String(frame) === 'bye' ? socket.close() : socket.send(`${url} ${frame}`),
  ),
)
await once(service.listen(0, '127.0.0.1'), 'listening')
afterAll(() => void service.close())

const host = `127.0.0.1:${(service.address() as AddressInfo).port}`
const PUBLIC_URL = 'https://kestrine.example.com'
const app = await testApp({ SERVICE_URL: `http://${host}/api/`, PUBLIC_URL })
const orphan = await testApp({ SERVICE_URL: 'http://127.0.0.1:1', PUBLIC_URL })
const complaints = vi.spyOn(console, 'error').mockReturnValue()

test("a GET arrives with its query, its body and the app's own headers alone", async () => {
  // The Host given here must not get through: the stub has to see its own address instead.
  const header = { Authorization: 'Bearer good', BaseSource: '3', Host: 'elsewhere' }
  expect(await app.call({ url: '/app/app/a?b=1', data: { name: '螺纹钢' }, header })).toMatchObject(
    {
      code: 200,
      method: 'GET',
      url: '/api/app/app/a?b=1',
      headers: { host, basesource: '3' },
      body: { name: '螺纹钢' },
    },
  )
})

// Before the slow service below, whose late answer would count as an end of the fault.
test('the operator is told of each kind of fault once a minute, and of its end', async () => {
  // Eight calls give three messages. The first three faults are reported once and the first good
  // answer ends them; the next fault falls within the same minute and stays silent, and the one
  // after the clock has moved 61 seconds is reported again.
  onTestFinished(() => void vi.useRealTimers())
  complaints.mockClear()
  for (let left = 3; left > 0; left--) await app.call({ url: '/app/app/moved' })
  for (let left = 3; left > 0; left--) await app.call({ url: '/app/app/a' })
  await app.call({ url: '/app/app/moved' })
  vi.setSystemTime(Date.now() + 61_000)
  await app.call({ url: '/app/app/moved' })
  expect(complaints.mock.calls.flat()).toEqual(
    ['answers 302', 'answers again', 'answers 302'].map((text) => expect.stringContaining(text)),
  )
})

test.each([
  ['is slow', app, 'slow', 503, '响应超时'],
  ['points elsewhere', app, 'moved', UNREADABLE, '无法识别'],
  ['is closed by its gateway', app, 'closed', 401, '暂时不可用'],
  ['fails under a good code', app, 'broken', 500, '暂时不可用'],
  ['never ends its answer', app, 'endless', 503, '无法连接'],
  ['is down', orphan, 'a', 502, '无法连接'],
])('a service that %s is reported as such', async (_, { call }, end, code, text) => {
  // The slow path takes 300 ms, so 50 ms is sure to run out; the others have time to fail in their
  // own way.
  const record = { url: `/app/app/${end}`, timeout: end === 'slow' ? 50 : 5_000 }
  expect(await call(record)).toEqual({ code, msg: expect.stringContaining(text) })
})

// Besides paths outside the app's own, these try to climb out of /system with slashes, dots and
// backslashes that are escaped once or twice, with "..;" and with a broken escape. The unchanged
// count shows that none of them reached the service.
test.each([
  '/admin',
  '/actuator/env',
  '/system/actuator',
  '/cloud/ksn-request',
  '/systems/user',
  '/system/..%2fadmin',
  '/system/user/%2e%2e%2f%2e%2e/admin',
  '/system/user/%252e%252e%252fadmin',
  '/system/user/..;/admin',
  '/system/user/..%5cadmin',
  '/system/user/%',
])('%s is kept from strangers', async (url) => {
  const before = calls
  expect([400, 404]).toContain((await app.call({ url })).code)
  expect(calls).toBe(before)
})

test('every call of the app is passed on, also with a "/" in a value', async () => {
  const files = readdirSync('src/api', { recursive: true, encoding: 'utf8' })
  const text = files
    .filter((name) => /(?<!test)\.ts$/.test(name))
    .map((name) => readFileSync(join('src/api', name), 'utf8'))
    .join('')
  // Takes each quoted path in the client's sources up to its closing quote or first "$", so a
  // template such as `/system/user/${id}` is checked as "/system/user/".
  const beginnings = text.match(/(?<=['`])\/(app|auth|code|express|oa|steel|system|tms)\b[^'`$]*/g)!
  // Without this, a moved folder or a pattern that no longer matches would leave an empty list,
  // and the next check would pass on nothing.
  expect(beginnings.length).toBeGreaterThan(100)
  expect(beginnings.filter((url) => !isAppCall(url))).toEqual([])
  expect(isServicePath('/system/dict/data/type/a%2Fb')).toBe(true)
})

test('a save that is sent again has one effect, until its own window saves anew', async () => {
  const header = { Authorization: 'Bearer good' }
  const save = (callId: string, { end = 'a', timeout = 5_000, lost = [] as string[] } = {}) =>
    app.call({ method: 'post', url: `/app/app/${end}`, header, callId, timeout, lost })
  // If the kept reply carries count n, the other window's save is n + 1 and "second" is n + 2.
  // Repeating "first" in between still answers n; once "second" has listed it as lost, the same id
  // is sent anew and gets at least n + 3.
  await save('first', { end: 'slow', timeout: 50 })
  const { calls: first } = await save('first', { end: 'slow' })
  await save('another window')
  expect(await save('first', { end: 'slow' })).toMatchObject({ calls: first })
  await save('second', { lost: ['first'] })
  expect((await save('first')).calls).toBeGreaterThan(first + 2)
})

test('what strangers send is not kept', async () => {
  const header = { Authorization: 'Bearer unknown' }
  const save = () => app.call({ method: 'post', url: '/app/app/a', header, callId: 'any' })
  const { code, calls: first } = await save()
  // The count rises by one although the call id is the same, so the second save was sent too and
  // not answered from the first.
  expect([code, (await save()).calls]).toEqual([401, first + 1])
})

test('a corrected form is not sent once its first try is known to be stored', async () => {
  const header = { Authorization: 'Bearer good' }
  const pay = (callId: string, price: number, end: string, more = {}) => {
    const data = { payableId: 7, price }
    return app.call({ method: 'post', url: `/app/app/${end}`, header, callId, data, ...more })
  }
  const inPlaceOf = (id: string) => ({ lost: [id], replaces: [id] })
  expect((await pay('late', 1234, 'slow', { timeout: 50 })).code).toBe(UNANSWERED)
  // Meanwhile the window saves something else.
  const url = '/app/app/a'
  // This save lists "late" as lost, yet what is known of "late" must outlive it: the replies below
  // still have to carry the stored price of 1234.
  await app.call({ method: 'post', url, header, callId: 'other', data: { id: 8 }, lost: ['late'] })
  const before = calls
  const stored = { code: ALREADY_DONE, first: { body: { price: 1234 } } }
  // The first is from another form, which names the call by which it sends the same.
  expect(await pay('late', 1234, 'slow', inPlaceOf('late'))).toMatchObject(stored)
  // The corrected price of 12340 is not sent. The reply holds the first try's body, so the user
  // can see what was stored.
  expect(await pay('corrected', 12_340, 'slow', inPlaceOf('late'))).toMatchObject(stored)
  // That answer may be lost too, and the correction taken back.
  expect(await pay('late', 1234, 'slow', inPlaceOf('corrected'))).toMatchObject(stored)
  expect(calls).toBe(before)

  // Nobody knows what has become of this one, and the user insists.
  await pay('cut', 1234, 'cut')
  // The first try was cut off without an answer, so there is no stored result to show, and the
  // second goes out as well: two more calls.
  await pay('insists', 1234, 'cut', inPlaceOf('cut'))
  expect(calls).toBe(before + 2)
})

test.each(['slow', 'died', 'cut'])('a save that is %s may have been carried out', async (end) => {
  const header = { Authorization: 'Bearer good' }
  const call = { url: `/app/app/${end}`, header, timeout: 200 }
  const maybeDone = { code: UNANSWERED, msg: expect.stringContaining('可能已经完成') }
  // For a post, a timeout, a 502 and a broken connection all leave open whether the service acted,
  // so the user is warned. A read changes nothing and gets another reply.
  expect(await app.call({ ...call, method: 'post' })).toEqual(maybeDone)
  expect(await app.call(call)).not.toEqual(maybeDone)
})

// The code depends on the method as well as on the answer: a 601 in the body stays 601 for a get
// but becomes 500 for a post, while 412 reaches a post unchanged.
test.each([
  ['post', 'exists', 500],
  ['get', 'exists', 500],
  ['post', 'refused', 500],
  ['get', 'refused', 601],
  ['post', 'outdated', 412],
])('what it refuses to a %s as "%s" has the code %i', async (method, how, code) => {
  const reply = await app.call({ method, url: `/app/app/a?${how}` })
  expect(reply).toEqual({ code, msg: '税号已存在' })
})

test.each([
  ['post', 'forbidden', { code: 500, turnedAway: true }],
  ['get', 'forbidden', { code: 403 }],
  // An invoice that can't be read is typed in.
  ['post', 'sampleOcr', { code: 403 }],
])(
  'the reason of a forbidden save is always told, that of another call only by its page (%s %s)',
  async (method, end, reply) => {
    // The stub gives the same 403 for both paths, so the different replies to the two posts come
    // from the path alone.
    const received = await app.call({ method, url: `/app/app/${end}` })
    expect(received).toEqual({ ...reply, msg: '没有权限' })
  },
)

test.each(['missing', 'shared'])(
  'nobody is told of a call that it does not have (%s)',
  async (how) => {
    const reply = await app.call({ method: 'post', url: `/app/app/a?${how}` })
    expect(reply).toEqual({ code: 404, msg: '' })
  },
)

test('a message whose call got no answer is sent again', async () => {
  const header = { Authorization: 'Bearer good' }
  const call = { method: 'post', url: '/system/msg?cut', header, callId: 'message' }
  const before = calls
  await app.call(call)
  await app.call(call)
  // Both tries share a call id, yet both reach the service: a lost answer must not keep the
  // message from being sent again.
  expect(calls).toBe(before + 2)
})

test('the one-tap login reaches it as a login by SMS code', async () => {
  const source = { loginFrom: 3, loginRole: 2, ksnAppCode: 'CODE' }
  const response = await fetch(`${app.url}/cloud/uniLogin`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...source, openid: '13800000001', access_token: 'sms-1:654321' }),
  })
  // The stub echoes the login it was sent. The access token is split at its colon, "sms-1"
  // becoming smsuuid and "654321" smscode, and openid is passed on as the username.
  expect((await response.json()).result).toMatchObject({
    url: '/api/auth/ksnlogin',
    body: { ...source, loginType: 2, username: '13800000001', smsuuid: 'sms-1', smscode: '654321' },
  })
})

test('its logins may upload, and get an address that it can fetch', async () => {
  async function upload(token: string) {
    const body = new FormData()
    body.append('file', new Blob([Buffer.from(SAMPLES.picture.buffer)]), 'licence.png')
    const headers = { authorization: `Bearer ${token}`, origin: app.url }
    return (await fetch(`${app.url}/cloud/upload`, { method: 'POST', headers, body })).json()
  }
  expect((await upload('dead')).code).toBe(401)
  const { fileID } = await upload('good')
  // With a service URL set, the address carries the public host, since the service has to fetch
  // the file from outside. That host doesn't lead to this test server, so the next line swaps in
  // the local one.
  expect(fileID).toContain(`${PUBLIC_URL}/files/`)
  expect((await fetch(fileID.replace(PUBLIC_URL, app.url))).ok).toBe(true)
})

test("the socket is forwarded to the token's own user, and ends with the service's", async () => {
  await expect(linkTo(app.url, 7, 'dead')).rejects.toThrow('401')
  // The link claims user 8, but the token belongs to user 7, and the path that the stub sends back
  // must end in 7: the claimed number is not what counts.
  const { socket, frames, closed } = await linkTo(app.url, 8, 'good')
  socket.send('hello')
  await vi.waitUntil(() => frames.length, 10_000)
  expect(frames).toEqual(['/api/websocket/websocket/message/KESTRINEDEMO/7 hello'])
  socket.send('bye')
  // Resolves only if the app closes its own end after the service has closed the other; otherwise
  // the test times out.
  await closed
})
