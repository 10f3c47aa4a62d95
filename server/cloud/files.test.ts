/*
 * Uploads files over HTTP to a server with a temporary data folder and checks what is stored, how
 * it is served and what a failure leaves behind. The login is a session of the test service, which
 * fileStorage asks through dispatch about the token. The tests share one folder, so those that
 * look for leftovers compare it with a listing taken just before.
 */
import { once } from 'node:events'
import { mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Fastify from 'fastify'
import { afterAll, expect, test } from 'vitest'
import { SAMPLES } from '../../tests/support/samples'
import { PEOPLE } from '../service/account/seed'
import { startSession } from '../service/account/sessions'
import { HOUR, MINUTE } from '../service/core/time'
import { testService } from '../service/testing'
import { readSettings } from '../settings'
import { FileStore } from './file-store'
import { fileStorage } from './files'

const { context, dispatch, demo } = await testService()
const dataDir = mkdtempSync(join(tmpdir(), 'kestrine-files-'))
const app = Fastify({ forceCloseConnections: true })
const PUBLIC_URL = 'https://kestrine.example.com'
/**
 * PUBLIC_URL is set but no service URL, so fileStorage leaves the host out and the addresses below
 * start with /files/.
 */
const settings = readSettings({ DATA_DIR: dataDir, MAX_UPLOAD_MB: '1', PUBLIC_URL })
await fileStorage(app, dispatch, settings)
const origin = await app.listen({ host: '127.0.0.1', port: 0 })
afterAll(async () => {
  await app.close()
  rmSync(dataDir, { recursive: true })
})

// Neither certified nor in a company yet, as when an ID card is uploaded.
const login = `Bearer ${startSession(context, demo.as(PEOPLE.newcomer).call.user.id)}`
const png = SAMPLES.picture.buffer
const zip = Buffer.from('PK\x03\x04 and so on')
const onDisk = () => readdirSync(dataDir, { recursive: true })

/** As behind a proxy that asks for a password. */
async function upload(name: string, content: Buffer | string, ownLogin = login) {
  const body = new FormData()
  body.append('file', new Blob([Buffer.from(content)]), name)
  // holderOf prefers x-authorization. An empty one still counts as given, so the visitor's call
  // doesn't fall back to the Basic password.
  const headers = { authorization: 'Basic a2U6cHc=', 'x-authorization': ownLogin }
  const options = { method: 'POST', headers, body }
  return (await fetch(`${origin}/cloud/upload`, options)).json()
}

// The extension follows the bytes, and characters outside \w are dropped from the name:
// ../../a,b.pdf parses to the name "a,b" and ends as -ab.pdf. The zip bytes pass only because the
// name claims xlsx.
test.each([
  ['file_1.PNG', png, '-file_1.png', 'image/png'],
  ['page.html', png, '-page.png', 'image/png'],
  ['../../a,b.pdf', SAMPLES.pdf.buffer, '-ab.pdf', 'application/pdf'],
  ['file_1.mov', SAMPLES.video.buffer, '-file_1.mp4', 'video/mp4'],
  ['file_1.xlsx', zip, '-file_1.xlsx', 'spreadsheetml'],
])('%s is stored and served as what it really is', async (name, content, ending, type) => {
  const { fileID } = await upload(name, content)
  expect(fileID).toMatch(new RegExp(`^/files/[0-9a-f]{32}${ending}$`))

  const served = await fetch(origin + fileID)
  expect(served.headers.get('content-type')).toContain(type)
  expect(served.headers.get('x-content-type-options')).toBe('nosniff')
  expect(Buffer.from(await served.arrayBuffer())).toEqual(content)
})

test('two files of one name get an address each, and a video can be read in pieces', async () => {
  const [one, other] = await Promise.all([1, 2].map(() => upload('a.mp4', SAMPLES.video.buffer)))
  expect(one.fileID).not.toBe(other.fileID)

  // Both ends of a range are included, so 4-7 asks for four bytes, the place of the ftyp mark in
  // an MP4 file.
  const piece = await fetch(origin + one.fileID, { headers: { range: 'bytes=4-7' } })
  expect([piece.status, await piece.text()]).toEqual([206, 'ftyp'])
})

// The cases with 415 and 413 have already been written to a draft, since truncation and format are
// checked after the pipeline ends; the finally block in add removes it.
test.each([
  ['a web page named as a picture', 'a.png', '<script>alert(1)</script>', login, 415],
  ['a drawing that can hold script', 'a.svg', '<svg onload="alert(1)"/>', login, 415],
  ['an archive', 'a.zip', zip, login, 415],
  ['an empty file', 'a.pdf', '', login, 415],
  ['a file over the limit', 'a.png', Buffer.concat([png, Buffer.alloc(2 ** 20)]), login, 413],
  ['a visitor', 'a.png', png, '', 401],
  ['a dead token', 'a.png', png, 'Bearer gone', 401],
])('%s is refused and leaves nothing on disk', async (_, name, content, authorization, code) => {
  const before = onDisk()
  expect(await upload(name, content, authorization)).toEqual({ code, msg: expect.any(String) })
  expect(onDisk()).toEqual(before)
})

test('the owner of a HEIC photo is told what to do', async () => {
  expect((await upload('IMG_1.HEIC', '\0\0\0\x24ftypheic')).msg).toContain('请截图后上传')
})

test.each(['destroy', 'end'] as const)(
  'an upload that is cut off (%s) leaves nothing on disk',
  async (cut) => {
    const before = onDisk()
    // The login stands where an older app sends it.
    const headers = { authorization: login, 'content-type': 'multipart/form-data; boundary=x' }
    const call = request(`${origin}/cloud/upload`, { method: 'POST', headers })
    call.write('--x\r\ncontent-disposition: form-data; name="file"; filename="a.png"\r\n\r\n')
    call.write(png)
    // The draft has to exist before the cut, or there would be nothing to clean up and the test
    // would prove little.
    await expect.poll(onDisk, { timeout: 10_000 }).toHaveLength(before.length + 1)

    const outcome = once(call, 'response').then(
      ([response]) => response.statusCode,
      () => 'lost',
    )
    // Ending the body without its closing boundary leaves the connection open for the answer 400;
    // destroying the request leaves nobody to answer.
    call[cut]()
    expect(await outcome).toBe(cut === 'end' ? 400 : 'lost')
    // Polled, since the client can learn of the cut before the server has removed the draft.
    await expect.poll(onDisk, { timeout: 10_000 }).toEqual(before)
  },
)

test('a start clears away what a crash cut off, but not what another server is receiving', () => {
  const folder = join(dataDir, 'unfinished-uploads')
  for (const [name, age] of [
    ['cut-off', 2 * HOUR],
    ['arriving', MINUTE],
  ] as const) {
    const writtenAt = new Date(Date.now() - age)
    writeFileSync(join(folder, name), png)
    utimesSync(join(folder, name), writtenAt, writtenAt)
  }
  // The constructor does the clearing. It goes by the time of the last write and spares an hour,
  // so the draft aged two hours goes and the one aged a minute stays.
  new FileStore(dataDir, 1)
  expect(readdirSync(folder)).toEqual(['arriving'])
  rmSync(join(folder, 'arriving'))
})

test('without its exact address a file cannot be reached', async () => {
  const { fileID } = await upload('file_2.png', png)
  const guesses = ['/files/', '/files/file_2.png', `/files/%2e%2e%2ffiles%2f..%2f..${fileID}`]
  for (const url of guesses) expect((await app.inject(url)).statusCode, url).toBeOneOf([403, 404])
})
