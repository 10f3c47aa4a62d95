import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import type { CallRecord } from '@common/protocol'
import type { OpenCall } from './call'
import { alreadyDone } from './reply'
import type { Store } from './store'
import { HOUR } from './time'

// The app sends a call whose reply was lost under the same `callId` again. Its first reply is
// stored with what it wrote, and answers the repeat.

/** The same save after a longer time is meant as a new one, like a truck's second trip. */
const KEPT_FOR = HOUR

/** What a call left in the records that it made or changed: their ids, and what one column held. */
interface Trace {
  ids: number[]
  column: 'id' | 'status' | 'body'
  digest: string
}

interface Kept {
  reply: unknown
  trace: Trace
  /** The reply is that to a later try from the same form, and this one never arrived. */
  isReplaced?: boolean
}

const MOVED_ON = '上次操作已经完成，之后又有他人处理过，这次没有再次提交。请查看最新内容。'

const hash = (...parts: unknown[]) => createHash('sha256').update(JSON.stringify(parts))

function traceOf(store: Store, ids: number[], column: Trace['column']): Trace {
  const select = store.sql(`SELECT ${column} FROM records WHERE id = ?`).pluck()
  return { ids, column, digest: hash(ids.map((id) => select.get(id))).digest('hex') }
}

/**
 * A step is known by the states that it led to, and a new record by its being there, whatever has
 * become of it. Of an edit all must be as it was left, though the edit may have made records too,
 * such as a partner's bank account.
 */
function leftBy({ store, changed }: OpenCall, named: number[], lastIdBefore: number) {
  const older = [...changed.keys()].filter((id) => id <= lastIdBefore)
  const moved = older.filter((id) => changed.get(id))
  if (moved.length) return traceOf(store, moved, 'status')
  const made = store.sql('SELECT min(id) FROM records WHERE id > ? AND firm IS NOT NULL')
  const first = made.pluck().get(lastIdBefore) as number | null
  const isEdit = named.some((id) => changed.has(id))
  return first && !isEdit ? traceOf(store, [first], 'id') : traceOf(store, older, 'body')
}

/** Remembers who has changed or deleted these records last. */
export function noteChanges({ store, changed, user }: OpenCall) {
  if (!user) return
  const note = store.sql('INSERT OR REPLACE INTO changes VALUES (?, ?)')
  for (const id of changed.keys()) note.run(id, user.id)
}

const stillHolds = (store: Store, { ids, column, digest }: Trace) =>
  traceOf(store, ids, column).digest === digest

/**
 * Whoever submits, withdraws and submits again means it, even if the first reply was lost. So does
 * whoever saves an edit again that has been overwritten; if a colleague did that, `saves.ts` refuses.
 */
function isUndoneBy({ store, user }: OpenCall, { ids, column }: Trace) {
  const changer = store.sql('SELECT person FROM changes WHERE record = ?').pluck()
  return column === 'body' || ids.some((id) => changer.get(id) === user?.id)
}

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

/**
 * Tells a call from the caller's others. Who registers or logs in has no token yet, and is known by
 * what they send: the password or code in it opens the reply, and is itself not stored.
 */
function keyOf({ token, firmId, user }: OpenCall, { method, url, data }: CallRecord, id: string) {
  const identity = [id, method, url]
  return hash(token, firmId, user ? identity : [...identity, data]).digest()
}

const nameOf = (key: Buffer) => hash(key).digest('hex')

function keptReply({ store }: OpenCall, key: Buffer) {
  const select = store.sql('SELECT sealed FROM replies WHERE name = ? AND time > ?').pluck()
  const sealed = select.get(nameOf(key), Date.now() - KEPT_FOR) as Buffer | undefined
  return sealed && unseal(key, sealed)
}

function keep({ store }: OpenCall, key: Buffer, kept: Kept) {
  // After a busy hour, deleting all that is too old would hold up everybody's calls.
  const old = 'SELECT name FROM replies WHERE time <= ? ORDER BY time LIMIT 500'
  store.sql(`DELETE FROM replies WHERE name IN (${old})`).run(Date.now() - KEPT_FOR)
  store
    .sql('INSERT OR REPLACE INTO replies VALUES (?, ?, ?)')
    .run(nameOf(key), Date.now(), seal(key, kept))
}

/**
 * The answer to a call that was carried out before: its first reply or, if that would mislead, what
 * has happened. An earlier try from the same form, which this call would replace, counts too.
 */
export function earlierAnswer(call: OpenCall, record: CallRecord) {
  const { callId = '', replaces = [] } = record
  for (const id of [callId, ...replaces]) {
    const kept = keptReply(call, keyOf(call, record, id))
    if (!kept) continue
    const holds = stillHolds(call.store, kept.trace)
    if (holds && id === callId && !kept.isReplaced && !replaces.includes(id)) return kept.reply
    if (holds) return alreadyDone(kept.reply)
    if (!isUndoneBy(call, kept.trace)) return alreadyDone(kept.reply, MOVED_ON)
  }
}

/** Runs a call, and keeps its reply for a repeat. Needs a transaction. */
export function answerAndKeep(call: OpenCall, record: CallRecord, answer: () => unknown) {
  const { store } = call
  const [writesBefore, lastIdBefore] = [store.writes(), store.lastId()]
  const named = [...call.subjects]
  const reply = answer()
  // A call that only reads is answered afresh.
  if (store.writes() === writesBefore) return reply

  const trace = leftBy(call, named, lastIdBefore)
  // What this one replaces may be on its way still, on a line that comes and goes.
  for (const id of record.replaces ?? []) {
    keep(call, keyOf(call, record, id), { reply, trace, isReplaced: true })
  }
  keep(call, keyOf(call, record, record.callId!), { reply, trace })
  return reply
}

/** The same for a handler that awaits, beside which other calls may write. */
export function keepAwaited(call: OpenCall, record: CallRecord, reply: unknown) {
  const trace = traceOf(call.store, [...call.changed.keys()], 'body')
  keep(call, keyOf(call, record, record.callId!), { reply, trace })
}
