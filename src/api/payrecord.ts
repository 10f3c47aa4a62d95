import { list, type ListQuery } from './request'

/** A payment that was made. */
export interface Payrecord {
  id: number
  payPrice: number
  payTime: string
}

export const listPayrecordLink = (query: ListQuery) =>
  list<Payrecord>('/steel/capital/payrecord/listLink', query)
