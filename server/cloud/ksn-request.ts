import type { FastifyInstance } from 'fastify'
import { z } from 'zod'
import { bearerOf } from '../service/core/dispatch'
import type { Backend } from './backend'
import { isNewEntry, isSave } from './sent-saves'
import { isServicePath } from './service-paths'
import { createTurns } from './turns'

const callIds = z.array(z.string().max(100)).max(50).optional().catch(undefined)

const callRecord = z.object({
  method: z
    .string()
    .regex(/^(get|post|put|delete)$/i)
    .optional(),
  url: z.string().max(8000).refine(isServicePath),
  // Taken as it is: to copy a long form field by field would keep everybody waiting.
  data: z.custom<object | null>((data) => typeof data === 'object').optional(),
  header: z.record(z.string(), z.string().regex(/^[ -~]*$/)).optional(),
  callId: z.string().max(100).optional(),
  // No call fails for these, and none is passed on to a firm's own service.
  seen: z.record(z.string(), z.string().max(100)).optional().catch(undefined),
  lost: callIds,
  own: callIds,
  replaces: callIds,
  shown: z.record(z.string().max(100), z.number()).optional().catch(undefined),
  timeout: z.number().positive().optional(),
})

/** For how long a phone may take nothing of its answer. */
const STALLED_MS = 60_000

/** Carries every call of the app to the business service. */
export function ksnRequest(
  app: FastifyInstance,
  { dispatch, atOnce, personOf }: Pick<Backend, 'dispatch' | 'atOnce' | 'personOf'>,
  stalledMs = STALLED_MS,
) {
  const inTurn = createTurns(atOnce)

  app.post('/cloud/ksn-request', async (request, reply) => {
    const { data: record, error } = callRecord.safeParse(request.body)
    // An edit has its record already, so a correction of it makes no second one.
    if (record && !isNewEntry(record)) delete record.replaces
    if (record) {
      const answer = await inTurn(personOf(bearerOf(record.header)), reply.raw, async () => {
        // A phone that has gone meanwhile needs no answer, but what it saves is stored.
        if (request.socket.destroyed && !isSave(record)) return Buffer.of()
        // A text would stay in the heap until its reader has taken it all.
        return Buffer.from(JSON.stringify(await dispatch(record, request.ip)))
      })
      reply.raw.setTimeout(stalledMs)
      return reply.type('application/json; charset=utf-8').send(answer)
    }
    const msg = error.issues[0].path[0] === 'url' ? '请求地址有误' : '请求格式有误'
    return reply.code(400).send({ code: 400, msg })
  })
}
