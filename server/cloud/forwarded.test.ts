import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { afterAll, expect, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { SAMPLES } from '../../tests/support/samples'
import { linkTo, testApp } from './testing'

/** A firm's own service. It knows user 7, and repeats the calls and frames that it gets. */
const service = createServer(async (request, response) => {
  const { method, url, headers } = request
  const body = await json(request)
  if (url === '/api/slow') return
  if (url === '/api/moved') return response.writeHead(302, { location: '/api/a' }).end('<html>')
  const user = headers.authorization === 'Bearer good' ? { userId: 7 } : undefined
  response.end(JSON.stringify({ code: user ? 200 : 401, user, method, url, headers, body }))
})
new WebSocketServer({ server: service }).on('connection', (socket, { url }) =>
  socket.on('message', (frame) =>
    String(frame) === 'bye' ? socket.close() : socket.send(`${url} ${frame}`),
  ),
)
await once(service.listen(0, '127.0.0.1'), 'listening')
afterAll(() => void service.close())

const host = `127.0.0.1:${(service.address() as AddressInfo).port}`
const app = await testApp({ SERVICE_URL: `http://${host}/api/` })
const orphan = await testApp({ SERVICE_URL: 'http://127.0.0.1:1' })

test("a GET arrives with its query, its body and the app's own headers alone", async () => {
  const header = { Authorization: 'Bearer good', BaseSource: '3', Host: 'elsewhere' }
  expect(await app.call({ url: '/a?b=1', data: { name: '螺纹钢' }, header })).toMatchObject({
    code: 200,
    method: 'GET',
    url: '/api/a?b=1',
    headers: { host, basesource: '3' },
    body: { name: '螺纹钢' },
  })
})

test.each([
  ['is slow', app, { url: '/slow', timeout: 50 }, 504, '响应超时'],
  ['points elsewhere', app, { url: '/moved' }, 502, '无法识别'],
  ['is down', orphan, { url: '/a' }, 502, '无法连接'],
])('a service that %s is reported as such', async (_, { call }, record, code, text) => {
  expect(await call(record)).toEqual({ code, msg: expect.stringContaining(text) })
})

test('the one-tap login reaches it as a login by SMS code', async () => {
  const source = { loginFrom: 3, loginRole: 2, ksnAppCode: 'CODE' }
  const response = await fetch(`${app.url}/cloud/uniLogin`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...source, openid: '13800000001', access_token: 'sms-1:654321' }),
  })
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
  expect((await fetch((await upload('good')).fileID)).ok).toBe(true)
})

test("the socket is forwarded to the token's own user, and ends with the service's", async () => {
  await expect(linkTo(app.url, 7, 'dead')).rejects.toThrow('401')
  const { socket, frames, closed } = await linkTo(app.url, 8, 'good')
  socket.send('hello')
  await vi.waitUntil(() => frames.length, 10_000)
  expect(frames).toEqual(['/api/websocket/websocket/message/KESTRINEDEMO/7 hello'])
  socket.send('bye')
  await closed
})
