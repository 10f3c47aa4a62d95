import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { refuse, rowsReply } from '../core/reply'
import { del, get } from '../core/route'
import { lineKind, lineOwners } from './lines'

const anyLines = lineKind()

const ownerOfType = (type: unknown) => lineOwners.get(Number(type)) ?? refuse('业务类型有误')

/** Deletes the line that the path's `id` names, if its owner allows it. */
export function removeLine(call: Call) {
  const line = anyLines.get(call, call.path.id)
  ownerOfType(line.bissinessType).remove(call, line)
}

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
