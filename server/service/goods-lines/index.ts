import type { Area } from '../core/area'
import { refuse, rowsReply } from '../core/reply'
import { del, get } from '../core/route'
import { lineKind, lineOwners } from './lines'

const anyLines = lineKind()

const ownerOfType = (type: unknown) => lineOwners.get(Number(type)) ?? refuse('业务类型有误')

export const goodsLines: Area = {
  name: 'goods-lines',
  routes: [
    get('/steel/steel/goodsitem/list', (call) => {
      const { bissinessType, bissinessId } = call.input
      return rowsReply(ownerOfType(bissinessType).list(call, bissinessId))
    }),
    del('/steel/steel/goodsitem/:id', (call) => {
      const line = anyLines.get(call, call.path.id)
      ownerOfType(line.bissinessType).remove(call, line)
    }),
  ],
}
