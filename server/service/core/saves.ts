import { randomUUID } from 'node:crypto'
import { OPEN_ANEW, OUTDATED, type CallRecord } from '@common/protocol'
import type { Context, OpenCall } from './call'
import { refuse } from './reply'

// Of each record, its latest save is known by the id of the call that made it. A page is told it
// with the record, and sends it back with its own save. What the service changes by itself is no
// save, and so makes no page out of date.

/**
 * Stands for what hangs on a record without being part of it, as the price checks of a plan do. It
 * has saves of its own, so that a new one refuses nobody's form, but does refuse to delete the plan.
 */
export const besides = (id: number) => -id

export const latestSaveOf = ({ store }: OpenCall, record: number) =>
  String(store.sql('SELECT call FROM saves WHERE record = ?').pluck().get(record) ?? '')

/** Whether somebody has saved the record since the page read it; no, where it has not read it. */
export const isOutdated = (call: OpenCall, record: number) =>
  record in call.seen && ![call.seen[record], ...call.own].includes(latestSaveOf(call, record))

/** For a step that rests on more than its form. The refusal names what the page does not show yet. */
export function checkSeen(call: OpenCall, record: number, news = '内容已被修改') {
  if (isOutdated(call, record)) refuse(`${news}，${OPEN_ANEW}`, OUTDATED)
}

/** A body may also name another firm's record; that is saved only if the call has changed it. */
function noteSave({ store, firmId, changed }: OpenCall, record: number, callId: string) {
  const isChanged = record < 0 || changed.has(record)
  store
    .sql(
      'INSERT OR REPLACE INTO saves SELECT ?, ? FROM records WHERE id = abs(?) AND (? OR firm = ?)',
    )
    .run(record, callId, record, Number(isChanged), firmId ?? null)
}

/**
 * Runs an update of a record by what follows from a save of another. Where it changes what a form or
 * a submission of this record rests on, it counts as a save of this one too.
 */
export function savedAlong(context: Context, record: number, update: () => unknown) {
  if (context.store.isChangedBy(update)) context.touched?.add(record)
}

/** What a reply shows: a record, rows or nothing. */
function shownIn(reply: object) {
  const { data, rows } = reply as { data?: { id?: unknown }; rows?: { id?: unknown } }
  return data ?? rows
}

/**
 * Runs a call, and refuses it if it saves, or rests on, a record that somebody has saved since its
 * page read that. Only the handler can tell whether the call saves anything, so it is judged afterwards.
 */
export function answerUpToDate<Reply extends object>(
  call: OpenCall,
  { callId = randomUUID() }: CallRecord,
  answer: (call: OpenCall) => Reply,
): Reply {
  const { store, subjects, basis, touched, seen } = call
  const inAddress = new Set(basis)
  const writesBefore = store.writes()
  const reply = answer(call)
  const isSave = store.writes() > writesBefore
  const shown = shownIn(reply)

  // A page learns nothing from a call that changed nothing and shows nothing.
  let told: number[] = []
  if (isSave) {
    // A page that has not read a record does not come to know it by saving it.
    const judged = [...subjects, ...basis]
    for (const id of judged) checkSeen(call, id)
    told = [...judged, ...touched].filter((id) => id in seen && !isOutdated(call, id))
    for (const id of [...subjects, ...touched]) noteSave(call, id, callId)
  } else if (shown) {
    if (typeof shown.id === 'number') subjects.add(shown.id)
    // An address may name a record of which the reply shows only the rows that hang on it.
    const read = [...subjects, ...[...basis].filter((id) => !inAddress.has(id))]
    told = read.flatMap((id) => [id, besides(id)])
  }

  if (Array.isArray(reply) || !(told.length || isSave)) return reply
  const saves = Object.fromEntries(told.map((id) => [id, latestSaveOf(call, id)]))
  return { ...reply, ...(told.length && { saves }), ...(isSave && { isSave }) }
}
