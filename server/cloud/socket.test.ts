/*
 * Opens real message links to one test app and checks who receives which frames, what ends a link
 * and what must not. Sessions and notices are made directly on the service behind the app, while
 * the frames travel over WebSockets. The tests share that service and mostly the same trader, so
 * links left open by one are still there for the next.
 */
import { once } from 'node:events'
import { setTimeout } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import * as service from '../service'
import { PEOPLE } from '../service/account/seed'
import { endSession, startSession } from '../service/account/sessions'
import type { Actor } from '../service/core/demo'
import { chatFrame, demoChat } from '../service/messages/demo'
import { linkTo, testApp } from './testing'

/**
 * The spy must stand before `testApp` runs: it lets the real function work, and its first result
 * is the service that the app uses.
 */
const createService = vi.spyOn(service, 'createService')
const { url } = await testApp()
const { context, demo }: service.Service = await createService.mock.results[0].value
const [trader, manager] = [PEOPLE.trader, PEOPLE.manager].map(
  (phone) => demo.as(phone).call.user.id,
)

test('each link gets the frames of its own login, whoever its address names', async () => {
  const own = await linkTo(url, trader, startSession(context, trader))
  const prying = await linkTo(url, trader, startSession(context, manager))
  // Both waits begin before the notices go out, since `once` misses an event that has passed.
  const arrived = [once(own.socket, 'message'), once(prying.socket, 'message')]
  context.notify(trader, { to: 'trader' })
  context.notify(manager, { to: 'manager' })
  await Promise.all(arrived)
  expect([own.frames, prying.frames]).toEqual([['{"to":"trader"}'], ['{"to":"manager"}']])
})

test.each([undefined, 'dead'])('a link with the token %s is refused', async (token) => {
  await expect(linkTo(url, trader, token)).rejects.toThrow('401')
})

test('after a logout the link is dropped, at its next beat or in place of its next frame', async () => {
  const token = startSession(context, trader)
  const [beating, silent] = [await linkTo(url, trader, token), await linkTo(url, trader, token)]
  endSession(context, token)
  beating.socket.send('{"text":"ping"}')
  // Awaited before the notice below, so the ping alone must have ended this link.
  await beating.closed
  context.notify(trader, { secret: true })
  await silent.closed
  expect(silent.frames).toEqual([])
})

test("a person's twenty-first link ends their first", async () => {
  const token = startSession(context, trader)
  const first = await linkTo(url, trader, token)
  const others = []
  for (let left = 20; left > 0; left--) others.push(await linkTo(url, trader, token))
  await first.closed
  expect(others.map(({ socket }) => socket.readyState)).toEqual(others.map(() => WebSocket.OPEN))
  for (const { socket } of others) socket.terminate()
})

test('a link that reads nothing is ended before its messages fill the memory', async () => {
  const { socket, closed } = await linkTo(url, trader, startSession(context, trader))
  socket.pause()
  const text = 'x'.repeat(1024 * 1024)
  for (let left = 30; left > 0; left--) context.notify(trader, { text })
  await setTimeout(500)
  // While paused, the client does not read the end of the connection either, so it would never see
  // the link close.
  socket.resume()
  await closed
})

test('a frame over the limit ends its link', async () => {
  const { socket, closed } = await linkTo(url, trader, startSession(context, trader))
  socket.send('x'.repeat(1024 * 1024))
  await closed
  // A fresh link shows that the server has outlived the frame.
  await expect(linkTo(url, trader, startSession(context, trader))).resolves.toBeDefined()
})

test('a flood of tiny frames ends its link', async () => {
  const { socket, closed } = await linkTo(url, trader, startSession(context, trader))
  // One character each, so it is their number that counts here, not their size.
  for (let left = 1000; left > 0; left--) socket.send('x')
  await closed
})

test('no junk stops a link: the chat frame after it reaches every link of its receiver', async () => {
  const logged = vi.spyOn(console, 'error')
  const linkOf = ({ call: { user, firmId } }: Actor) =>
    linkTo(url, trader, startSession(context, user.id, firmId))
  const [sender, receiver] = [demo.as(PEOPLE.manager), demo.as(PEOPLE.director)]
  // The frame claims to come from the trader, but the link that sends it has the manager's login;
  // the receivers must see the manager.
  const good = chatFrame(await demoChat(sender, receiver), '到货了', { fromUid: trader })
  const [sending, ...receiving] = await Promise.all([sender, receiver, receiver].map(linkOf))
  const arrived = receiving.map(({ socket }) => once(socket, 'message'))

  // Two spoilt copies for each field but `fromUid`: one with null, one with an object that throws
  // when it is turned into text, as its `toString` is no function.
  const spoilt = Object.keys(good)
    .filter((name) => name !== 'fromUid')
    .flatMap((name) => [null, { toString: 1 }].map((value) => ({ ...good, [name]: value })))
  // Valid JSON, but 20,000 levels deep, where code that recurses may run out of stack.
  const deep = `{"conversationId":${'['.repeat(20_000)}${']'.repeat(20_000)}}`
  for (const junk of ['', 'null', '{', deep, Buffer.from([0xff, 0])]) sending.socket.send(junk)
  // The good frame goes last. A link keeps the order, so a spoilt one that got through would stand
  // before it in `frames` and fail the comparison.
  for (const frame of [...spoilt, good]) sending.socket.send(JSON.stringify(frame))
  await Promise.all(arrived)

  for (const { frames } of receiving) {
    expect(frames.map((frame) => JSON.parse(frame))).toMatchObject([
      { id: good.id, content: '到货了', type: 'text', fromUid: manager },
    ])
  }
  expect(sending.frames).toEqual([])
  expect(logged).not.toHaveBeenCalled()
})
