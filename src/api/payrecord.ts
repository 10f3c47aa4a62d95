import type { Payrecord } from '@common/payment'
import type { ListQuery } from '@common/protocol'
import { list } from './request'

export const listPayrecordLink = (query: ListQuery) =>
  list<Payrecord>('/steel/capital/payrecord/listLink', query)
