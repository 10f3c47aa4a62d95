import { unescape } from 'node:querystring'
import fastifyWebsocket from '@fastify/websocket'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { WebSocket } from 'ws'
import type { Settings } from '../settings'
import { askCaller, type Backend } from './backend'

export const SOCKET_PATH = '/websocket/websocket/message'

const FRAME_LIMIT = 64 * 1024
/** The app sends a heartbeat every 15 seconds, but only once a minute from the background. */
const SILENCE_LIMIT_MS = 150_000
/** Each frame costs a check of the login. The app sends a few a minute; more is a flood. */
const MOST_FRAMES = 100
const COUNTING_MS = 10_000
/** A link that reads nothing would fill the memory with its messages. */
const MOST_BYTES_WAITING = 1024 * 1024
/** Of one person; a new one ends the oldest. */
const MOST_LINKS = 20

const tokenOf = (request: FastifyRequest) =>
  unescape(request.headers['sec-websocket-protocol'] ?? '')

/** The message socket. The token decides whose messages a link gets, whoever its address names. */
export async function messageSocket(app: FastifyInstance, backend: Backend, { appCode }: Settings) {
  /** How to end each person's links, from the oldest on. */
  const linksOf = new Map<number, Set<() => void>>()

  function addLink(userId: number, hangUp: () => void) {
    const links = linksOf.get(userId) ?? new Set()
    linksOf.set(userId, links.add(hangUp))
    const [oldest] = links
    if (links.size > MOST_LINKS) oldest()
  }

  function dropLink(userId: number, hangUp: () => void) {
    const links = linksOf.get(userId)
    links?.delete(hangUp)
    if (!links?.size) linksOf.delete(userId)
  }

  function serve(socket: WebSocket, userId: number, token: string) {
    function hangUp() {
      dropLink(userId, hangUp)
      socket.terminate()
    }
    addLink(userId, hangUp)
    const silence = setTimeout(hangUp, SILENCE_LIMIT_MS)

    // A login can end while its link is open, so each frame waits for a check, and for its turn. A
    // service that is out of reach has ended none.
    let checkedAt = Date.now()
    async function isEnded() {
      if (Date.now() - checkedAt < backend.loginCheckMs) return false
      const { code, user } = await askCaller(backend.dispatch, token, appCode)
      if (user) checkedAt = Date.now()
      return user ? user.userId !== userId : code === 401
    }
    let turn = Promise.resolve()
    function whileLoggedIn(pass: () => void) {
      turn = turn.then(async () => ((await isEnded()) ? hangUp() : pass()))
    }

    const deliver = (frame: string) =>
      whileLoggedIn(() =>
        socket.bufferedAmount > MOST_BYTES_WAITING ? hangUp() : socket.send(frame),
      )
    const service = backend.link({ userId, token, deliver, hangUp })
    let frames = 0
    const counting = setInterval(() => (frames = 0), COUNTING_MS)
    const countFrame = () => ++frames > MOST_FRAMES && hangUp()
    socket.on('ping', countFrame).on('pong', countFrame).on('message', countFrame)

    socket.on('message', (frame) => {
      if (frames > MOST_FRAMES) return
      silence.refresh()
      whileLoggedIn(() => service.send(String(frame)))
    })
    socket.on('close', () => {
      dropLink(userId, hangUp)
      clearTimeout(silence)
      clearInterval(counting)
      turn.then(service.close)
    })
  }

  await app.register(fastifyWebsocket, { options: { maxPayload: FRAME_LIMIT } })
  app.decorateRequest('userId', 0)
  app.get(
    `${SOCKET_PATH}/:appCode/:userId`,
    {
      websocket: true,
      async preValidation(request, reply) {
        const { user } = await askCaller(backend.dispatch, tokenOf(request), appCode)
        if (!user) return reply.code(401).send({ code: 401, msg: '请先登录' })
        request.setDecorator('userId', user.userId)
      },
    },
    (socket, request) => serve(socket, request.getDecorator('userId'), tokenOf(request)),
  )
}
