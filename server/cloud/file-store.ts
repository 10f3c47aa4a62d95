import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, mkdirSync, rmSync } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { join, parse } from 'node:path'
import type { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { refuse } from '../service/core/reply'
import { HEAD_LENGTH, trueExtension } from './file-formats'

/** A file as it arrives. It is `truncated` once it has outgrown the limit. */
type Incoming = Readable & { truncated: boolean }

/** Uploaded files on disk. A file is there whole or not at all. */
export class FileStore {
  readonly root: string
  private readonly unfinished: string

  constructor(
    dataDir: string,
    private readonly maxMegabytes: number,
  ) {
    this.root = join(dataDir, 'files')
    this.unfinished = join(dataDir, 'unfinished-uploads')
    // What a crash left half written belongs to no record.
    rmSync(this.unfinished, { recursive: true, force: true })
    for (const folder of [this.root, this.unfinished]) mkdirSync(folder, { recursive: true })
  }

  /** Answers the stored file's name, whose random part is all that keeps strangers out. */
  async add(content: Incoming, givenName: string) {
    const secret = randomBytes(16).toString('hex')
    const draft = join(this.unfinished, secret)
    try {
      await pipeline(content, createWriteStream(draft, { flush: true }))
      if (content.truncated) refuse(`文件不能超过${this.maxMegabytes}MB`, 413)

      const { name, ext } = parse(givenName)
      const head = await buffer(createReadStream(draft, { end: HEAD_LENGTH - 1 }))
      const extension =
        trueExtension(head, ext.slice(1).toLowerCase()) ?? refuse('不支持该文件格式', 415)

      const stored = `${secret}-${name.replace(/\W/g, '').slice(0, 40)}.${extension}`
      await rename(draft, join(this.root, stored))
      return stored
    } finally {
      await rm(draft, { force: true })
    }
  }
}
