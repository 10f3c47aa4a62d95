import { delGoodsitem } from '@/api/goodsitem'
import { useBusy } from '@/composables/useBusy'
import { useSave } from '@/composables/useSave'
import { useUnsaved } from '@/composables/useUnsaved'
import { confirm } from '@/kit/feedback'

export interface RemovalOptions<Line> {
  /** Asked before a line is removed. */
  question: Parameters<typeof confirm>[0]
  /**
   * A stored line is deleted on the service at once, and not with the next save. Never for a new
   * record: lines that were copied into it still carry the ids of their source.
   */
  deleteAtOnce?: boolean
  onRemoved?(line: Line): unknown
  onCancelled?(): unknown
}

/** Answers the function that takes a line out of a form. `lines` answers its reactive list. */
export function useLineRemoval<Line extends { id?: number | null }>(
  lines: () => Line[],
  { question, deleteAtOnce, onRemoved, onCancelled }: RemovalOptions<Line>,
) {
  const unsaved = useUnsaved()

  function takeOut(line: Line) {
    const at = lines().indexOf(line)
    if (at >= 0) lines().splice(at, 1)
    onRemoved?.(line)
  }

  const { save: removeStored } = useSave({
    aside: true,
    send: (line: Line) => delGoodsitem(line.id!),
    failure: '删除失败',
    after: (_, line) => takeOut(line),
  })

  const { run: remove } = useBusy(async (line: Line) => {
    if (!(await confirm(question))) return onCancelled?.()
    if (deleteAtOnce && line.id) return removeStored(line)
    unsaved.toggle(line)
    takeOut(line)
  })
  return remove
}
