/*
 * Runs limitArrival on a listening server, since the limit works by destroying sockets, and sends
 * bodies in timed pieces to see which calls survive. The timings are multiples of LIMIT_MS.
 */
import { once } from 'node:events'
import { request } from 'node:http'
import { setTimeout } from 'node:timers/promises'
import Fastify from 'fastify'
import { afterAll, expect, test } from 'vitest'
import { limitArrival } from './arrival'

const LIMIT_MS = 200

const app = Fastify({ forceCloseConnections: true })
limitArrival(app, '/upload', LIMIT_MS)
app.addContentTypeParser('*', async (_: unknown, body: AsyncIterable<Buffer>) => {
  for await (const chunk of body) void chunk
})
app.post('/call', () => 'arrived')
app.post('/upload', () => 'arrived')
app.get('/slow', () => setTimeout(3 * LIMIT_MS, 'answered'))
const origin = await app.listen({ host: '127.0.0.1', port: 0 })
afterAll(() => app.close())

/** Sends a body in pieces, with these pauses before each; answers the status, or "cut off". */
async function send(path: string, pauses: number[]) {
  const headers = { 'content-type': 'text/x-pieces' }
  const call = request(origin + path, { method: 'POST', headers })
  // The outcome is listened for before the first write, because the server may destroy the socket
  // during a pause and the error needs a handler by then.
  const outcome = once(call, 'response').then(
    ([{ statusCode }]) => statusCode,
    () => 'cut off',
  )
  for (const pause of pauses) {
    call.write('piece')
    await setTimeout(pause)
  }
  call.end()
  return outcome
}

// The first two cases take 6 × 100 = 600 ms to send. The third's single piece passes the check at
// 200 ms and fails the one at 400 ms.
test.each([
  ['a call that dawdles', '/call', Array(6).fill(LIMIT_MS / 2), 'cut off'],
  ['an upload that moves', '/upload', Array(6).fill(LIMIT_MS / 2), 200],
  ['an upload that stops', '/upload', [3 * LIMIT_MS], 'cut off'],
])('%s: %s', async (_, path, pauses, outcome) => {
  expect(await send(path, pauses)).toBe(outcome)
})

test('a call that has arrived may wait for its answer', async () => {
  expect(await (await fetch(`${origin}/slow`)).text()).toBe('answered')
})
