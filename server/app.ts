import { mkdirSync } from 'node:fs'
import Fastify, { type FastifyError } from 'fastify'
import { embeddedBackend } from './cloud/embedded'
import { limitArrival } from './cloud/arrival'
import { fileStorage, UPLOAD_PATH } from './cloud/files'
import { forwardedBackend } from './cloud/forwarded'
import { hostedDocuments } from './cloud/hosted-documents'
import { ksnRequest } from './cloud/ksn-request'
import { limitLongCalls } from './cloud/long-calls'
import { mapService } from './cloud/map-service'
import { regions } from './cloud/regions'
import { messageSocket } from './cloud/socket'
import { uniLogin } from './cloud/uni-login'
import { webApp } from './cloud/web-app'
import { reportFault } from './service/core/faults'
import type { Settings } from './settings'

const BODY_LIMIT = 1024 * 1024

function failureText(status: number) {
  if (status === 401) return '登录状态已过期，请重新登录'
  if (status === 413) return '提交的内容过大'
  return status < 500 ? '请求格式有误' : '服务出错，请稍后重试'
}

/** The whole server, ready to listen: the app, its cloud space and the business service. */
export async function createApp(settings: Settings) {
  // It holds identity cards. One that exists keeps its mode: a backup program may need to read it.
  mkdirSync(settings.dataDir, { recursive: true, mode: 0o700 })
  const app = Fastify({
    bodyLimit: BODY_LIMIT,
    forceCloseConnections: true,
    // Whose word on a caller's address is taken: a proxy on this machine, or one that is named.
    trustProxy: ['loopback', ...settings.trustedProxies],
  })
  limitArrival(app, UPLOAD_PATH)

  app.setErrorHandler<FastifyError>((error, request, reply) => {
    const code = error.statusCode ?? 500
    if (code >= 500) reportFault(request, error)
    return reply.code(code).send({ code, msg: failureText(code) })
  })
  app.setNotFoundHandler((_, reply) => reply.code(404).send({ code: 404, msg: '地址不存在' }))

  const service = settings.serviceUrl ? forwardedBackend(settings) : await embeddedBackend(settings)
  app.addHook('onClose', service.close)

  limitLongCalls(app, service.dispatch, settings)
  await messageSocket(app, service, settings)
  ksnRequest(app, service)
  uniLogin(app, service.dispatch)
  if (!settings.serviceUrl) hostedDocuments(app, service.dispatch)
  await fileStorage(app, service.dispatch, settings)
  regions(app)
  mapService(app, settings)
  await webApp(app, settings)
  return { app, service }
}
