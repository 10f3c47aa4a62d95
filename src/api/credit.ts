import type { Credit } from '@common/credit'
import type { ListQuery } from '@common/protocol'
import { list } from './request'

export const listCredit = (query: ListQuery) => list<Credit>('/steel/capital/credit/list', query)
