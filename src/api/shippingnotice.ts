/*
 * Lists, reads, adds, changes and deletes shipping notices with one call each under a shared
 * address, where an update sends the whole notice to the bare `BASE` rather than naming its id in
 * the path.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { NoticeFields, ShippingNotice } from '@common/shipping-notice'
import { del, get, list, path, post, put } from './request'

const BASE = '/steel/purchase/shippingnotice'

export const listShippingnotice = (query: ListQuery) => list<ShippingNotice>(`${BASE}/list`, query)
export const getShippingnotice = (id: Id) => get<ShippingNotice>(BASE + path`/${id}`)
export const addShippingnotice = (notice: Partial<NoticeFields>) => post(BASE, notice)
export const updateShippingnotice = (notice: ShippingNotice) => put(BASE, notice)
export const delShippingnotice = (id: Id) => del(BASE + path`/${id}`)
export const sureShippingnotice = (id: Id) => post(BASE + path`/sureShippingnotice/${id}`)
