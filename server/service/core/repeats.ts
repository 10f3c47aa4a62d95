import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import type { OpenCall } from './call'
import type { Store } from './store'
import { HOUR } from './time'

// The app sends a call whose reply was lost under the same `callId` again. Its first reply is
// stored with what it wrote, and answers the repeat.

/** The same save after a longer time is meant as a new one, like a truck's second trip. */
const KEPT_FOR = HOUR

/** What a call left in the records that it changed: their ids, and what one column held. */
interface Trace {
  ids: number[]
  column: 'status' | 'body'
  digest: string
}

interface Kept {
  reply: unknown
  trace: Trace
}

const hash = (...parts: unknown[]) => createHash('sha256').update(JSON.stringify(parts))

function traceOf(store: Store, ids: number[], column: Trace['column']): Trace {
  const select = store.sql(`SELECT ${column} FROM records WHERE id = ?`).pluck()
  return { ids, column, digest: hash(ids.map((id) => select.get(id))).digest('hex') }
}

/**
 * Whoever submits, withdraws and submits again means it, even if the first reply was lost. A call
 * that made records is undone only by a change of the states that it set; other saves may pass.
 */
function leftBy(store: Store, changed: Map<number, boolean>, lastIdBefore: number) {
  const madeRecords = store.lastId() > lastIdBefore
  const older = [...changed.keys()].filter((id) => id <= lastIdBefore)
  if (!madeRecords) return traceOf(store, older, 'body')
  const moved = older.filter((id) => changed.get(id))
  return traceOf(store, moved, 'status')
}

const stillHolds = (store: Store, { ids, column, digest }: Trace) =>
  traceOf(store, ids, column).digest === digest

// A reply may hold a keyed address, so only its caller's token can read it.
const CIPHER = 'aes-256-ctr'
const IV_BYTES = 16

function seal(key: Buffer, kept: Kept) {
  const iv = randomBytes(IV_BYTES)
  return Buffer.concat([iv, createCipheriv(CIPHER, key, iv).update(JSON.stringify(kept))])
}

function unseal(key: Buffer, sealed: Buffer): Kept {
  const cipher = createDecipheriv(CIPHER, key, sealed.subarray(0, IV_BYTES))
  return JSON.parse(cipher.update(sealed.subarray(IV_BYTES)).toString())
}

/** Answers a call, or its repeat. `identity` tells it from the caller's others. Needs a transaction. */
export function answerOnce(call: OpenCall, identity: unknown, answer: (call: OpenCall) => unknown) {
  const { store, token, firmId } = call
  const key = hash(token, firmId, identity).digest()
  const name = hash(key).digest('hex')
  const oldest = Date.now() - KEPT_FOR

  const select = store.sql('SELECT sealed FROM replies WHERE name = ? AND time > ?').pluck()
  const sealed = select.get(name, oldest) as Buffer | undefined
  const kept = sealed && unseal(key, sealed)
  if (kept && stillHolds(store, kept.trace)) return kept.reply

  const [writesBefore, lastIdBefore] = [store.writes(), store.lastId()]
  const changed = new Map<number, boolean>()
  const reply = answer({ ...call, changed })
  // A call that only reads is answered afresh.
  if (store.writes() === writesBefore) return reply

  const trace = leftBy(store, changed, lastIdBefore)
  // After a busy hour, deleting all that is too old would hold up everybody's calls.
  const old = 'SELECT name FROM replies WHERE time <= ? ORDER BY time LIMIT 500'
  store.sql(`DELETE FROM replies WHERE name IN (${old})`).run(oldest)
  store
    .sql('INSERT OR REPLACE INTO replies VALUES (?, ?, ?)')
    .run(name, Date.now(), seal(key, { reply, trace }))
  return reply
}
