import multipart from '@fastify/multipart'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Dispatch } from '../service/core/call'
import { bearerOf } from '../service/core/dispatch'
import { refuse, Refusal } from '../service/core/reply'
import type { Settings } from '../settings'
import { askCaller } from './backend'
import { FileStore } from './file-store'

export const UPLOAD_PATH = '/cloud/upload'

/** The business service knows who is logged in, be it the embedded one or a firm's own. */
async function holderOf({ headers }: FastifyRequest, dispatch: Dispatch, { appCode }: Settings) {
  // Apps that were opened before an update send the login where a proxy's password goes.
  const authorization = String(headers['x-authorization'] ?? headers.authorization ?? '')
  const { code, user } = await askCaller(dispatch, bearerOf({ authorization }), appCode)
  if (code === 401) refuse('登录状态已过期，请重新登录', 401)
  return code === 200 && user ? user.userId : refuse('服务暂时不可用，请稍后重试', 503)
}

/** Errors of the disk name their system call; all others come from what the sender sent. */
function asRefusal(error: NodeJS.ErrnoException) {
  if (error.syscall) throw error
  return error instanceof Refusal ? error : new Refusal('文件未传完整，请重新上传', 400)
}

/**
 * File storage. Uploading takes a login; reading takes the file's address, which cannot be guessed,
 * so that pictures and videos show wherever a record that names them may be seen.
 */
export async function fileStorage(app: FastifyInstance, dispatch: Dispatch, settings: Settings) {
  const store = new FileStore(settings.dataDir, settings.maxUploadMb)
  // Only a service elsewhere needs the host: with it, an address is dead once the server has moved.
  const host = settings.serviceUrl && settings.publicUrl

  async function receive(request: FastifyRequest) {
    const userId = await holderOf(request, dispatch, settings)
    const { file, filename } = (await request.file()) ?? refuse('请选择文件', 400)
    const name = await store.add(file, filename, userId)
    return { code: 200, fileID: `${host}/files/${name}` }
  }

  await app.register(async (scope) => {
    const fileSize = Math.floor(settings.maxUploadMb * 1024 * 1024)
    await scope.register(multipart, { limits: { fileSize, files: 1, fields: 0 } })
    scope.post(UPLOAD_PATH, (request, reply) =>
      receive(request).catch((error) => {
        const { code, message } = asRefusal(error)
        return reply.code(code).send({ code, msg: message })
      }),
    )

    await scope.register(fastifyStatic, {
      root: store.root,
      prefix: '/files/',
      index: false,
      decorateReply: false,
      cacheControl: false,
      setHeaders(reply) {
        reply.header('cache-control', 'private, max-age=31536000, immutable')
        reply.header('x-content-type-options', 'nosniff')
      },
    })
  })
}
