import type { OrderApplyBody, Payapply, PayapplyEdit } from '@common/payment-application'
import type { Id, ListQuery } from '@common/protocol'
import { get, list, path, post, put } from './request'

const PAYAPPLY = '/steel/capital/payapply'

export const listPayapply = (query: ListQuery) => list<Payapply>(`${PAYAPPLY}/list`, query)
export const listByPurchaseOrderId = (query: ListQuery) =>
  list<Payapply>(`${PAYAPPLY}/listByPurchaseOrderId`, query)
export const getPayapply = (id: Id) => get<Payapply>(PAYAPPLY + path`/${id}`)
export const updatePayapplyAmount = (body: PayapplyEdit) => put(`${PAYAPPLY}/updateAmount`, body)
export const addPurchaseOrderPayapply = (body: OrderApplyBody) =>
  post(`${PAYAPPLY}/addPurchaseOrderPayapply`, body)
