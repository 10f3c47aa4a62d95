import type { Area } from '../core/area'
import { rowsReply } from '../core/reply'
import { del, get } from '../core/route'
import { ownerOfType, removeLine } from './lines'

/**
 * The goods lines of any kind that declares them with `defineLines`. They are saved with their
 * record, but deleted one by one, through the route below.
 */
export const goodsLinesArea: Area = {
  name: 'goods-lines',
  routes: [
    get('/steel/steel/goodsitem/list', (call) => {
      const { bissinessType, bissinessId } = call.input
      return rowsReply(ownerOfType(bissinessType).list(call, bissinessId))
    }),
    del('/steel/steel/goodsitem/:id', removeLine),
  ],
}
