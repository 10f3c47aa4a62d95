import type { Call, Context } from './call'
import { refuse } from './reply'

interface Sent {
  id: number
  firmId?: number
  otherFirmId?: number | null
}

/** Remembers the firms that a record is taken from, by a change or by its deletion. */
export function noteTakenBack({ store }: Context, before: Sent, after?: Partial<Sent>) {
  const { id, firmId, otherFirmId } = before
  if (!after && firmId) store.sql('INSERT OR IGNORE INTO deleted VALUES (?, ?)').run(id, firmId)
  if (!otherFirmId || otherFirmId === after?.otherFirmId) return
  store.sql('INSERT OR IGNORE INTO taken_back VALUES (?, ?)').run(id, otherFirmId)
}

export const takenBack = (label: string, how = '收回') => `${label}已被对方${how}，详情请联系对方`

/**
 * Tells the firm whose record it was, or that had been sent it, what has become of it. To any other,
 * it never existed.
 */
export function refuseTakenBack({ store, firmId }: Call, id: unknown, label: string) {
  const ownDeleted = store.sql('SELECT 1 FROM deleted WHERE record = ? AND firm = ?')
  if (ownDeleted.get(Number(id), firmId)) refuse(`${label}已被删除`)
  const select = store.sql('SELECT 1 FROM taken_back WHERE record = ? AND firm = ?')
  if (!select.get(Number(id), firmId)) return
  const isThere = store.sql('SELECT 1 FROM records WHERE id = ?').get(Number(id))
  refuse(takenBack(label, isThere ? '收回' : '删除'))
}
