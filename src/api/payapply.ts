import { list, type ListQuery } from './request'

/** An application for payment against credits. */
export interface Payapply {
  id: number
  totalPrice: number
  createTime: string
}

export const listByPurchaseOrderId = (query: ListQuery) =>
  list<Payapply>('/steel/capital/payapply/listByPurchaseOrderId', query)
