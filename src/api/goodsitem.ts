/*
 * Lists, stores and deletes the goods lines that belong to a business record. The lines are
 * fetched by their owner but deleted by their own id.
 */
import type { GoodsItem } from '@common/goods-line'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

/**
 * Both keys are required by the type. They are sent as spelled, so renaming them here would change
 * the request.
 */
export const listGoodsitem = (query: { bissinessId: Id; bissinessType: number }) =>
  list<GoodsItem>('/steel/steel/goodsitem/list', query)
export const delGoodsitem = (id: Id) => del(path`/steel/steel/goodsitem/${id}`)

// Further calls, for services that offer them.
export const addGoodsitem = (body: object) => post('/steel/steel/goodsitem', body)
export const updateGoodsitem = (body: object) => put('/steel/steel/goodsitem', body)
export const listOther = (query?: ListQuery) => get('/steel/steel/goodsitem/listOther', query)
export const steelItemRelation = () => post('/steel/steel/goodsitem/steelItemRelation')
export const updateItems = (body: object) => put('/steel/steel/goodsitem/updateItems', body)
export const getGoodsitem = (id: Id) => get(path`/steel/steel/goodsitem/${id}`)
