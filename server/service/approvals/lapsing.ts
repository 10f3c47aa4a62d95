import { REVIEW } from '@common/review'
import type { Context } from '../core/call'
import type { Dictionary } from '../core/dictionary'
import type { FirmKind } from '../core/kind'

// No page deletes a payment application, refund, return or offset. A draft that has nothing left
// to settle could not be submitted either, so the service sets it aside until it has again.

/** The pages do not know this state, and so offer nothing in it. */
export const LAPSED = 6

export const LAPSED_STATE: Dictionary = [[LAPSED, '无需办理', 'info']]

/** A payment application has these two under the same numbers. */
const UNSUBMITTED: number[] = [REVIEW.draft, REVIEW.reopened]

export function keepLapsed<Fields extends { status: number }>(
  context: Context,
  ownKind: FirmKind<Fields>,
  record: { id: number; status: number },
  isNeeded: () => boolean,
) {
  const kind = ownKind as unknown as FirmKind<{ status: number }>
  if (record.status === LAPSED) {
    if (isNeeded()) kind.update(context, record, { status: REVIEW.draft })
  } else if (UNSUBMITTED.includes(record.status) && !isNeeded()) {
    kind.update(context, record, { status: LAPSED })
  }
}
