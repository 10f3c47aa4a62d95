import type { Call, Context } from '../core/call'
import { Kind, type FirmKind, type Owned, type Stored } from '../core/kind'
import { refuse } from '../core/reply'
import { noteTakenBack, refuseTakenBack } from '../core/taken-back'

/** The record that a line belongs to, and the number of that record's kind. */
interface LineOwnership {
  bissinessId: number
  bissinessType: number
}

/** Lines are records of their own, so that lists of their owners need not carry them. */
const allLines = new Kind<LineOwnership & { purchaseOrderId?: number }>('goodsitem', {
  label: '产品',
  // A sold line is also found by the order that bought its goods.
  indexes: ['bissinessId', 'purchaseOrderId'],
})

/** All lines are one kind; each owner sees them with its own fields. */
export const lineKind = <Line extends object>() => allLines as unknown as Kind<Line & LineOwnership>

export type StoredLine<Line> = Stored<Line & LineOwnership>

interface OwnerOptions<Fields, Line> {
  /** The `bissinessType` of the lines: the owner's approval type, where it has one. */
  type: number
  /** Refuses unless the caller may delete this line of the record now. */
  checkEditable(call: Call, owner: Owned<Fields>, line: Line): void
  /** After the user has deleted a line. */
  onRemoved?(call: Call, line: StoredLine<Line>): void
  /** The fields of the owner that follow from its lines. */
  totals(lines: Line[], context: Context): Partial<Owned<Fields>>
}

/** What the goods-line routes ask of a kind that owns lines. */
interface LineOwner {
  list(call: Call, ownerId: unknown): object[]
  remove(call: Call, line: StoredLine<object>): void
}

const lineOwners = new Map<number, LineOwner>()

export const ownerOfType = (type: unknown) => lineOwners.get(Number(type)) ?? refuse('业务类型有误')

/** Deletes the line that the path's `id` names, if its owner allows it. */
export function removeLine(call: Call) {
  const { id } = call.path
  if (!lineKind().find(call, id)) refuseTakenBack(call, id, allLines)
  const line = lineKind().get(call, id)
  ownerOfType(line.bissinessType).remove(call, line)
}

/** Gives a kind goods lines: it stores them through the answer, and the routes reach them. */
export function defineLines<Fields extends object, Line extends { id: number | null }>(
  owners: FirmKind<Fields>,
  { type, checkEditable, onRemoved, totals }: OwnerOptions<Fields, Line>,
) {
  const kind = lineKind<Line>()

  /** In the order in which they were added. */
  const of = (context: Context, owner: { id: number }) =>
    allLines.all(context, { bissinessId: owner.id }) as StoredLine<Line>[]

  /** After a change of its lines. */
  const refreshTotals = (context: Context, owner: { id: number }) =>
    owners.update(context, owner, totals(of(context, owner), context), true)

  /** A line belongs to no firm itself, but that of its owner reads what has become of it. */
  function drop(context: Context, owner: { id: number }, ids: Iterable<number>) {
    const { firmId } = owners.get(context, owner.id)
    for (const id of ids) {
      kind.remove(context, { id })
      noteTakenBack(context, { id, firmId })
    }
  }

  /**
   * Makes `lines` the owner's lines, and answers the owner with its new totals. Only its own lines
   * keep their ids: one that was copied from another record becomes a new line.
   */
  function save(context: Context, owner: { id: number }, lines: Line[]) {
    const haveChanged = context.store.isChangedBy(() => {
      const unclaimed = new Set(of(context, owner).map(({ id }) => id))
      for (const line of lines) {
        const fields = { ...line, bissinessId: owner.id, bissinessType: type }
        if (line.id && unclaimed.delete(line.id)) {
          kind.update(context, { id: line.id }, fields)
          context.touched?.add(line.id)
        } else kind.insert(context, fields)
      }
      drop(context, owner, unclaimed)
    })
    return haveChanged ? refreshTotals(context, owner) : owners.get(context, owner.id)
  }

  /** For an owner that is deleted. */
  const clear = (context: Context, owner: { id: number }) =>
    drop(
      context,
      owner,
      of(context, owner).map(({ id }) => id),
    )

  if (lineOwners.has(type)) throw new Error(`Two kinds own the goods lines of type ${type}`)
  lineOwners.set(type, {
    list: (call, ownerId) => of(call, owners.own(call, ownerId)),
    remove(call, line) {
      const owner = owners.own(call, line.bissinessId)
      call.subjects.add(owner.id)
      const stored = kind.get(call, line.id)
      checkEditable(call, owner, stored)
      drop(call, owner, [line.id])
      onRemoved?.(call, stored)
      // The form that deleted the line may never be saved.
      refreshTotals(call, owner)
    },
  })

  return { of, save, clear }
}
