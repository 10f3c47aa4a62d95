import type { Call, Context } from '../core/call'
import { partners } from './records'
import { firmBehind } from './views'

/** A record that two firms send back and forth. */
export interface Exchanged {
  /** The latest step between them, and whose it was. The other firm gets a message of it. */
  exchange?: { id: number; firmId: number }
}

/** Stored with each such step. */
export const exchangedBy = ({ store, firmId }: Call, id = store.nextId()): Exchanged => ({
  exchange: { id, firmId },
})

/**
 * The tax number by which a record finds its partner's firm. That is the one that it has copied, since
 * an edited partner must lead no approved record to another firm. Only a number that no firm has
 * gives way to the partner's present one.
 */
export function addressOf(context: Context, copied: string, partnerId: unknown) {
  const copy = { qualificationNum: copied }
  return firmBehind(context, copy) ? copy : (partners.find(context, partnerId) ?? copy)
}
