import type { GoodsItem } from '@common/goods-line'
import type { Id } from '@common/protocol'
import { del, list, path } from './request'

export const listGoodsitem = (query: { bissinessId: Id; bissinessType: number }) =>
  list<GoodsItem>('/steel/steel/goodsitem/list', query)
export const delGoodsitem = (id: Id) => del(path`/steel/steel/goodsitem/${id}`)
