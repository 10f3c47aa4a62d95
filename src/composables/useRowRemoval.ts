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
  onRemoved?(row: Row): unknown
  onCancelled?(): unknown
}

/** Answers the function that takes a row out of a form. `rows` answers its reactive list. */
export function useRowRemoval<Row extends { id?: number | null }>(
  rows: () => Row[],
  { question, deleteStored, onRemoved, onCancelled, ...notices }: RemovalOptions<Row>,
) {
  const unsaved = useUnsaved()

  function takeOut(row: Row) {
    const at = rows().indexOf(row)
    if (at >= 0) rows().splice(at, 1)
    onRemoved?.(row)
  }

  const { save: removeStored } = useSave({
    ...notices,
    aside: true,
    send: (row: Row) => deleteStored!(row.id!),
    failure: '删除失败',
    after: (_, row) => takeOut(row),
  })

  async function remove(row: Row) {
    if (question && !(await confirm(question))) return onCancelled?.()
    if (deleteStored && row.id) return removeStored(row)
    unsaved.toggle(row)
    takeOut(row)
  }
  // The rows below it move up, under whatever one would type meanwhile.
  return useBusy(remove, { holds: true }).run
}
