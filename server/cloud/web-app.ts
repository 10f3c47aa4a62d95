import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import fastifyStatic from '@fastify/static'
import type { FastifyInstance, RouteHandlerMethod } from 'fastify'
import type { Deployment } from '@common/deployment'
import type { Settings } from '../settings'

const root = fileURLToPath(new URL('../../dist', import.meta.url))
/** Code of former builds, for apps that were opened before a deployment. */
const former = fileURLToPath(new URL('../../.cache/former-builds', import.meta.url))
const characterMaps = fileURLToPath(new URL('../../node_modules/pdfjs-dist/cmaps', import.meta.url))

/** This deployment's settings, as the page that loads the app carries them. */
export function deploymentTag({ agreement, appCode, maxUploadMb, webHost }: Settings) {
  const deployment: Deployment = { agreement, appCode, maxUploadMb, webHost }
  const json = JSON.stringify(deployment).replaceAll('<', '\\u003c')
  return `<script id="deployment" type="application/json">${json}</script>`
}

const entryPage = (settings: Settings) =>
  readFileSync(`${root}/index.html`, 'utf8').replace(
    '</head>',
    () => `${deploymentTag(settings)}</head>`,
  )

const SNIFFING = ['x-content-type-options', 'nosniff'] as const

/** Says nothing of pictures, frames and calls: those also go to a firm's own hosts. */
const CONTENT_POLICY = "script-src 'self'; object-src 'none'; frame-ancestors 'self'"

/** Serves the built app. */
export async function webApp(app: FastifyInstance, settings: Settings) {
  let html: string | undefined
  const sendEntry: RouteHandlerMethod = (_, reply) =>
    reply
      .type('text/html; charset=utf-8')
      .header('cache-control', 'no-cache')
      .header('content-security-policy', CONTENT_POLICY)
      .header(...SNIFFING)
      .send((html ??= entryPage(settings)))
  for (const path of ['/', '/index.html', '/pages/*']) app.get(path, sendEntry)

  // The PDF viewer needs them for Chinese documents that do not carry their fonts.
  await app.register(fastifyStatic, {
    root: characterMaps,
    prefix: '/pdf-cmaps/',
    decorateReply: false,
  })
  await app.register(fastifyStatic, {
    root: [root, former],
    index: false,
    preCompressed: true,
    cacheControl: false,
    setHeaders(reply, path) {
      reply.header(...SNIFFING)
      // Built assets carry their content's hash in their names.
      const lasting = path.startsWith(join(root, 'assets/'))
      reply.header('cache-control', lasting ? 'max-age=31536000, immutable' : 'max-age=3600')
    },
  })
}
