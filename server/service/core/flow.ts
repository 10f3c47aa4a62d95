import type { Call, Context } from './call'
import type { FirmKind, Owned, Ownership } from './kind'
import { refuse } from './reply'

/** One row of a flow table. */
export interface Move<Row> {
  from: readonly number[]
  /**
   * Absent where the step leaves the state as it is, as editing does. A function sees the record
   * with the changes that the step brings.
   */
  to?: number | ((record: Row) => number)
  /**
   * Who may take it: anyone of the owning firm (the default), its handlers, the other firm, or the
   * service alone, when what it depends on has changed.
   */
  by?: 'firm' | 'handler' | 'otherFirm' | 'service'
  /** What the user is told when the record is in another state. */
  refusal?: string | ((record: Row) => string)
}

function checkActor(call: Call, record: Ownership, by: Move<never>['by']) {
  const firmId = by === 'otherFirm' ? record.otherFirmId : record.firmId
  if (by === 'service' || firmId !== call.firmId) refuse('无权执行此操作')
  const handlers = [record.sysUserId, record.modifyUserId]
  if (by === 'handler' && !handlers.includes(call.user.id)) refuse('仅经办人可执行此操作')
}

/** Somebody else has moved the record since it was read, or its page would not offer the step. */
export const stateMoved = ({ label }: { label: string }) =>
  `${label}的状态已变动，不能执行此操作，请查看最新状态`

/** The table of the steps that can be taken with a kind's records, and of the states they lead to. */
export function defineFlow<Fields extends { status: number }, Step extends string>(
  kind: FirmKind<Fields>,
  moves: Record<Step, Move<Owned<Fields>>>,
) {
  type Row = Owned<Fields>

  /** Refuses unless the caller may take the step now. */
  function check(call: Call, record: Row, step: Step) {
    const { from, by, refusal } = moves[step]
    checkActor(call, record, by)
    if (from.includes(record.status)) return
    refuse((typeof refusal === 'function' ? refusal(record) : refusal) ?? stateMoved(kind))
  }

  function store(context: Context, record: Row, step: Step, changes: Partial<Row> = {}): Row {
    const { to = record.status } = moves[step]
    const status = typeof to === 'function' ? to({ ...record, ...changes }) : to
    return kind.update(context, record, { ...changes, status })
  }

  /** Takes the step, and stores `changes` with it. */
  function move(call: Call, record: Row, step: Step, changes?: Partial<Row>) {
    check(call, record, step)
    const moved = store(call, record, step, changes)
    if (moved.status !== record.status) call.changed.set(record.id, true)
    return moved
  }

  const allows = (record: Row, step: Step) => moves[step].from.includes(record.status)

  /** Takes a step of the service's own, where the state that the record has by now allows it. */
  function advance(context: Context, { id }: { id: number }, step: Step, changes?: Partial<Row>) {
    const record = kind.get(context, id)
    if (allows(record, step)) store(context, record, step, changes)
  }

  return { check, move, allows, advance }
}
