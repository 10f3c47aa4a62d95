import type { Payapply } from '@common/payment-application'
import type { ListQuery } from '@common/protocol'
import { list } from './request'

export const listByPurchaseOrderId = (query: ListQuery) =>
  list<Payapply>('/steel/capital/payapply/listByPurchaseOrderId', query)
