import { randomBytes } from 'node:crypto'
import {
  createReadStream,
  createWriteStream,
  mkdirSync,
  readdirSync,
  rmSync,
  statSync,
} from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { join, parse } from 'node:path'
import type { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { Allowance } from '../service/core/allowance'
import { refuse } from '../service/core/reply'
import { HOUR } from '../service/core/time'
import { uploadFolder } from '../settings'
import { HEAD_LENGTH, refusalOf, trueExtension } from './file-formats'

/** A file as it arrives. It is `truncated` once it has outgrown the limit. */
type Incoming = Readable & { truncated: boolean }

/** What each upload counts for besides its size: even the smallest takes a whole block of the disk. */
const BYTES_BESIDES = 100_000

/** Uploaded files on disk. A file is there whole or not at all. */
export class FileStore {
  readonly root: string
  private readonly unfinished: string
  private readonly allowance = new Allowance(1024, '每人每天最多上传1GB文件')

  constructor(
    dataDir: string,
    private readonly maxMegabytes: number,
  ) {
    this.root = uploadFolder({ dataDir })
    this.unfinished = join(dataDir, 'unfinished-uploads')
    for (const folder of [this.root, this.unfinished]) mkdirSync(folder, { recursive: true })
    this.clearUnfinished()
  }

  /** What a crash left half written; not what a server that is still running is receiving. */
  private clearUnfinished() {
    for (const name of readdirSync(this.unfinished)) {
      const draft = join(this.unfinished, name)
      const writtenAt = statSync(draft, { throwIfNoEntry: false })?.mtimeMs ?? 0
      if (writtenAt < Date.now() - HOUR) rmSync(draft, { force: true })
    }
  }

  /** Answers the stored file's name, whose random part is all that keeps strangers out. */
  async add(content: Incoming, givenName: string, userId: number) {
    const secret = randomBytes(16).toString('hex')
    const draft = join(this.unfinished, secret)
    const { allowance } = this
    let spent = 0
    function spend(bytes: number) {
      allowance.spend(userId, bytes)
      spent += bytes
    }
    async function* counted(chunks: AsyncIterable<Buffer>) {
      spend(BYTES_BESIDES)
      for await (const chunk of chunks) {
        spend(chunk.length)
        yield chunk
      }
    }
    try {
      await pipeline(content, counted, createWriteStream(draft, { flush: true }))
      if (content.truncated) refuse(`文件不能超过${this.maxMegabytes}MB`, 413)

      const { name, ext } = parse(givenName)
      const head = await buffer(createReadStream(draft, { end: HEAD_LENGTH - 1 }))
      const extension =
        trueExtension(head, ext.slice(1).toLowerCase()) ?? refuse(refusalOf(head), 415)

      const stored = `${secret}-${name.replace(/\W/g, '').slice(0, 40)}.${extension}`
      await rename(draft, join(this.root, stored))
      return stored
    } catch (error) {
      allowance.spend(userId, -spent)
      throw error
    } finally {
      await rm(draft, { force: true })
    }
  }
}
