import type { Credit } from '@common/credit'
import type { BatchApplyBody, CreditApplyBody } from '@common/payment-application'
import type { Id, ListQuery } from '@common/protocol'
import { get, list, path, put } from './request'

const CREDIT = '/steel/capital/credit'

export const listCredit = (query: ListQuery) => list<Credit>(`${CREDIT}/list`, query)
export const getCredit = (id: Id) => get<Credit>(CREDIT + path`/${id}`)
export const creditApply = (body: CreditApplyBody) => put(`${CREDIT}/creditApply`, body)
export const creditBatchApply = (body: BatchApplyBody) => put(`${CREDIT}/creditBatchApply`, body)
