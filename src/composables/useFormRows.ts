import { toRaw } from 'vue'
import { YES } from '@common/flag'
import type { ApiResult } from '@common/protocol'
import { confirm } from '@/kit/feedback'
import { useBusy } from './useBusy'
import { useSave } from './useSave'
import { useUnsaved } from './useUnsaved'

export interface RemovalOptions<Row> {
  /** Asked before a row is removed. */
  question?: Parameters<typeof confirm>[0]
  /**
   * Deletes a stored row at once, and not with the next save. Never for a new record: rows that were
   * copied into it still carry the ids of their source.
   */
  deleteStored?(id: number): Promise<ApiResult>
  /** What is said of that. */
  success?: string
  saySuccess?(text: string): void
  say?(text: string): void
  /** Whether the next save has to tell the service of it: such a row stays, marked as `removed`. */
  staysMarked?(row: Row): boolean
  onRemoved?(row: Row): unknown
  onCancelled?(): unknown
}

const keys = new WeakMap<object, symbol>()

/**
 * The key of a row with fields of its own. By its place alone, what is being typed or uploaded there would
 * go on in another row as soon as one above it is gone.
 */
export function rowKey(row: object) {
  const stored = toRaw(row)
  if (!keys.has(stored)) keys.set(stored, Symbol())
  return keys.get(stored)
}

const idOf = (row: object) => (row as { id?: number | null }).id

/** The rows that one adds to a form and takes out of it. `rows` answers its reactive list. */
export function useFormRows<Row extends object>(
  rows: () => Row[],
  {
    question,
    deleteStored,
    staysMarked,
    onRemoved,
    onCancelled,
    ...notices
  }: RemovalOptions<Row> = {},
) {
  const unsaved = useUnsaved()

  function add(row: Row) {
    rows().push(row)
    unsaved.toggle(row)
  }

  function takeOut(row: Row) {
    const at = rows().indexOf(row)
    if (staysMarked?.(row)) Object.assign(row, { removed: YES })
    else if (at >= 0) rows().splice(at, 1)
    onRemoved?.(row)
  }

  const { save: removeStored } = useSave({
    ...notices,
    aside: true,
    send: (row: Row) => deleteStored!(idOf(row)!),
    failure: '删除失败',
    after: (_, row) => takeOut(row),
  })

  async function takeOutIfAgreed(row: Row) {
    if (question && !(await confirm(question))) return onCancelled?.()
    if (deleteStored && idOf(row)) return removeStored(row)
    unsaved.toggle(row)
    takeOut(row)
  }
  // The rows below it move up, under whatever one would type meanwhile.
  const { run: remove } = useBusy(takeOutIfAgreed, { holds: true, aside: true })

  return { add, remove }
}
