/*
 * Reads credits and sends applications on them, singly or as a batch. Both applications are put to
 * fixed addresses, so what they concern has to stand in the body and not in the path.
 */
import type { Credit } from '@common/credit'
import type { BatchApplyBody, CreditApplyBody } from '@common/payment-application'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const CREDIT = '/steel/capital/credit'

export const listCredit = (query: ListQuery) => list<Credit>(`${CREDIT}/list`, query)
export const getCredit = (id: Id) => get<Credit>(CREDIT + path`/${id}`)
export const creditApply = (body: CreditApplyBody) => put(`${CREDIT}/creditApply`, body)
export const creditBatchApply = (body: BatchApplyBody) => put(`${CREDIT}/creditBatchApply`, body)

// Further calls, for services that offer them.
export const addCredit = (body: object) => post(CREDIT, body)
export const updateCredit = (body: object) => put(CREDIT, body)
export const creditTongbu = () => post(`${CREDIT}/creditTongbu`)
/**
 * Unlike `listCredit`, this works without a query and gives its rows no type.
 */
export const listRelationCredit = (query?: ListQuery) => get(`${CREDIT}/relationList`, query)
export const delCredit = (id: Id) => del(CREDIT + path`/${id}`)
