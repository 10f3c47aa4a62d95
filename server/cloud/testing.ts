import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import { WebSocket } from 'ws'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { createApp } from '../app'
import { readSettings } from '../settings'
import { SOCKET_PATH } from './socket'

/** The whole server in this process, on a free port. Call it at the top of a test file. */
export async function testApp(env: NodeJS.ProcessEnv = {}) {
  const DATA_DIR = mkdtempSync(join(tmpdir(), 'kestrine-'))
  if (!env.SERVICE_URL) copyDemoDatabase(DATA_DIR)
  const { app } = await createApp(readSettings({ DATA_DIR, ...env }))
  const url = await app.listen({ port: 0, host: '127.0.0.1' })
  afterAll(async () => {
    await app.close()
    rmSync(DATA_DIR, { recursive: true })
  })

  /** The reply to a call record; a text is sent as it stands. */
  async function call(record: unknown) {
    const response = await fetch(`${url}/cloud/ksn-request`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: typeof record === 'string' ? record : JSON.stringify(record),
    })
    return response.json()
  }

  return { url, call }
}

/** An open message link whose address names `userId`, and the frames that it has received. */
export async function linkTo(url: string, userId: number, token?: string) {
  const socket = new WebSocket(`${url}${SOCKET_PATH}/CODE/${userId}`, token)
  const frames: string[] = []
  socket.on('message', (frame) => frames.push(String(frame)))
  const closed = new Promise((resolve) => socket.on('close', resolve))
  await once(socket, 'open')
  return { socket, frames, closed }
}
