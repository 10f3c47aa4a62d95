/*
 * Answers GET and POST under the hosted prefix by handing method and full address to `dispatch`
 * and sending on the document that comes back.
 */
import type { FastifyInstance } from 'fastify'
import type { ApiResult } from '@common/protocol'
import type { Dispatch } from '../service/core/call'
import { HOSTED, type HostedDocument } from '../service/core/hosted'

/** Serves the pages and papers whose addresses the embedded service hands out. */
export function hostedDocuments(app: FastifyInstance, dispatch: Dispatch) {
  app.route({
    method: ['GET', 'POST'],
    url: `${HOSTED}/*`,
    async handler({ method, url }, reply) {
      const { code, data } = (await dispatch({ method, url })) as ApiResult<HostedDocument>
      // A refusal ends here, before `data` is read for a type and content.
      if (code !== 200) return reply.callNotFound()
      return reply.type(data.type).header('cache-control', 'no-store').send(data.content)
    },
  })
}
