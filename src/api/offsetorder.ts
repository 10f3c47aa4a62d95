import type { Offset, OffsetLine, OffsetRow } from '@common/offset'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const OFFSET = '/steel/purchase/offsetorder'
const ORDER = '/steel/purchase/purchaseorder'

export const listOffsetorder = (query: ListQuery) => list<OffsetRow>(`${OFFSET}/list`, query)
export const getOffsetorder = (id: Id) => get<Offset>(OFFSET + path`/${id}`)
/** Rejects nothing: it answers the lines to edit. */
export const rejectOffset = (id: Id) => get<OffsetLine[]>(ORDER + path`/rejectOffset/${id}`)
export const updateOffset = (lines: OffsetLine[]) => post(`${ORDER}/updateOffset`, lines)

// Further calls, for services that offer them.
export const addOffsetorder = (data: Offset) => post(OFFSET, data)
export const updateOffsetorder = (data: Offset) => put(OFFSET, data)
export const delOffsetorder = (id: Id) => del(OFFSET + path`/${id}`)
