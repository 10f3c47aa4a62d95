import { delGoodsitem } from '@/api/goodsitem'
import { useFormRows, type RemovalOptions } from '@/composables/useFormRows'

export interface LineRemovalOptions<Line> extends Omit<RemovalOptions<Line>, 'deleteStored'> {
  /** A stored line is deleted on the service at once, and not with the next save. */
  deleteAtOnce?: boolean
}

/** `useFormRows` for goods lines. */
export const useLineRows = <Line extends object>(
  lines: () => Line[],
  { deleteAtOnce, ...options }: LineRemovalOptions<Line>,
) => useFormRows(lines, { ...options, deleteStored: deleteAtOnce ? delGoodsitem : undefined })
