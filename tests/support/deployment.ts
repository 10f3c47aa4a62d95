import { once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import type { TestServer } from './server'

const ASSET_NAME = /(-[\w-]{8})\.(m?js|css)\b/g

/**
 * Stands before a server and plays its deployments: each gives all code new file names and drops
 * the old files. It forbids the browser's own cache, which could hide that they are gone.
 */
export async function deployments(server: TestServer) {
  let version = 1
  let hasItsCode = true

  async function pass(request: IncomingMessage, response: ServerResponse) {
    const { method, url = '/' } = request
    if (url.startsWith('/assets/') && !url.includes(`.v${version}.`))
      return response.writeHead(404).end()
    // As a proxy does that answers with a page for whatever is missing, and has the browser keep that.
    if (url.startsWith('/assets/') && !hasItsCode) {
      const page = { 'content-type': 'text/html', 'cache-control': 'max-age=31536000' }
      return response.writeHead(200, page).end('<!doctype html>')
    }

    const reply = await fetch(server.url + url.replace(`.v${version}.`, '.'), {
      method,
      headers: { 'content-type': request.headers['content-type'] ?? '' },
      body: method === 'POST' ? new Uint8Array(await buffer(request)) : undefined,
    })
    const type = reply.headers.get('content-type') ?? ''
    const body = /html|javascript/.test(type)
      ? (await reply.text()).replace(ASSET_NAME, `$1.v${version}.$2`)
      : Buffer.from(await reply.arrayBuffer())
    // As some gateways do to all that they pass on.
    const headers = { 'content-type': type, 'cache-control': 'no-store', vary: 'Origin' }
    response.writeHead(reply.status, headers).end(body)
  }

  // A request may still be under way when the road ends and the server is stopped.
  const front = createServer((request, response) =>
    pass(request, response).catch(() => response.destroy()),
  )
  await once(front.listen(0, '127.0.0.1'), 'listening')

  return {
    url: `http://127.0.0.1:${(front.address() as AddressInfo).port}`,
    tokenOf: (person: string) => server.tokenOf(person),
    deployNext({ withCode = true } = {}) {
      version++
      hasItsCode = withCode
    },
    addCode: () => void (hasItsCode = true),
    close: () => front.close().closeAllConnections(),
  }
}
