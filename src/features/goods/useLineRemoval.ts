import { delGoodsitem } from '@/api/goodsitem'
import { useRowRemoval, type RemovalOptions } from '@/composables/useRowRemoval'

export interface LineRemovalOptions<Line> extends Omit<RemovalOptions<Line>, 'deleteStored'> {
  /** A stored line is deleted on the service at once, and not with the next save. */
  deleteAtOnce?: boolean
}

/** Answers the function that takes a goods line out of a form. `lines` answers its reactive list. */
export const useLineRemoval = <Line extends { id?: number | null }>(
  lines: () => Line[],
  { deleteAtOnce, ...options }: LineRemovalOptions<Line>,
) => useRowRemoval(lines, { ...options, deleteStored: deleteAtOnce ? delGoodsitem : undefined })
