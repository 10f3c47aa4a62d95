import type { FastifyInstance } from 'fastify'

const ARRIVAL_MS = 60_000

/**
 * Ends calls that don't arrive, since an unfinished one would hold its memory for ever. An upload
 * may take longer, while it moves.
 */
export function limitArrival(app: FastifyInstance, uploadPath: string, limit = ARRIVAL_MS) {
  app.addHook('onRequest', async ({ raw, routeOptions }) => {
    const { socket } = raw
    let readBefore = 0
    const timer = setInterval(() => {
      const moves = routeOptions.url === uploadPath && socket.bytesRead > readBefore
      readBefore = socket.bytesRead
      if (!raw.complete && moves) return
      clearInterval(timer)
      if (!raw.complete) socket.destroy()
    }, limit).unref()
    raw.once('close', () => clearInterval(timer))
  })
}
