import type { OrderApplyBody, Payapply, PayapplyEdit } from '@common/payment-application'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const PAYAPPLY = '/steel/capital/payapply'

export const listPayapply = (query: ListQuery) => list<Payapply>(`${PAYAPPLY}/list`, query)
export const listByPurchaseOrderId = (query: ListQuery) =>
  list<Payapply>(`${PAYAPPLY}/listByPurchaseOrderId`, query)
export const getPayapply = (id: Id) => get<Payapply>(PAYAPPLY + path`/${id}`)
export const updatePayapplyAmount = (body: PayapplyEdit) => put(`${PAYAPPLY}/updateAmount`, body)
export const addPurchaseOrderPayapply = (body: OrderApplyBody) =>
  post(`${PAYAPPLY}/addPurchaseOrderPayapply`, body)

// Further calls, for services that offer them.
export const addPayapply = (body: object) => post(PAYAPPLY, body)
export const updatePayapply = (body: object) => put(PAYAPPLY, body)
export const delPayapplyAmount = (id: Id) => del(PAYAPPLY + path`/dell/${id}`)
export const finalAdoptOrder = (id: Id) => post(PAYAPPLY + path`/finalAdoptOrder/${id}`)
export const finalRejectOrder = (id: Id) => post(PAYAPPLY + path`/finalRejectOrder/${id}`)
export const preAdoptOrder = (id: Id) => post(PAYAPPLY + path`/preAdoptOrder/${id}`)
export const preRejectOrder = (id: Id) => post(PAYAPPLY + path`/preRejectOrder/${id}`)
export const listRelationPayapply = (query?: ListQuery) => get(`${PAYAPPLY}/relationList`, query)
export const submitOrder = (id: Id) => post(PAYAPPLY + path`/submitOrder/${id}`)
export const tongbuApplyList = () => post(`${PAYAPPLY}/tongbuApplyList`)
export const delPayapply = (id: Id) => del(PAYAPPLY + path`/${id}`)
