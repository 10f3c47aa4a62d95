import type { Id, ListQuery } from '@common/protocol'
import type { PurchaseRetrieve, ReturnPart } from '@common/purchase-return'
import { del, get, list, path, post, put } from './request'

const RETRIEVE = '/steel/purchase/purchaseretrieve'
const RETURN = '/steel/purchase/purchasereturn'
const REPLENISH = '/steel/purchase/purchasereplenish'
const ORDER = '/steel/purchase/purchaseorder'

export const listPurchaseretrieve = (query: ListQuery) =>
  list<PurchaseRetrieve>(`${RETRIEVE}/list`, query)
export const getPurchaseretrieve = (id: Id) => get<PurchaseRetrieve>(RETRIEVE + path`/${id}`)

export const listPurchasereturn = (query: { retrieveId: Id }) =>
  list<ReturnPart>(`${RETURN}/list`, query)
export const listPurchasereplenish = (query: { retrieveId: Id }) =>
  list<ReturnPart>(`${REPLENISH}/list`, query)

/** Saves the adjustments of the returned lines, whatever its name says. */
export const updatePurchaseOrder = (parts: ReturnPart[]) =>
  post(`${RETURN}/updatePurchaseOrder`, parts)
export const updatePurchasesteelPurchaseReplenishes = (parts: ReturnPart[]) =>
  post(`${RETURN}/updatePurchasesteelPurchaseReplenishes`, parts)

// Further calls, for services that offer them.
export const addPurchaseretrieve = (data: PurchaseRetrieve) => post(RETRIEVE, data)
export const updatePurchaseretrieve = (data: PurchaseRetrieve) => put(RETRIEVE, data)
export const delPurchaseretrieve = (id: Id) => del(RETRIEVE + path`/${id}`)
export const handletrieveSync = (id: Id) => post(RETRIEVE + path`/handletrieveSync/${id}`)
export const tongbuRetrieve = () => post(`${RETRIEVE}/tongbuRetrieve`)
export const getPurchaseTuiBu = (id: Id) => get(ORDER + path`/getPurchaseTuiBu/${id}`)
export const updatePurchaseTuiBu = (data: object) => post(`${ORDER}/updatePurchaseTuiBu`, data)
export const getPurchasereturn = (id: Id) => get<ReturnPart>(RETURN + path`/${id}`)
export const addPurchasereturn = (data: ReturnPart) => post(RETURN, data)
export const updatePurchasereturn = (data: ReturnPart) => put(RETURN, data)
export const delPurchasereturn = (id: Id) => del(RETURN + path`/${id}`)
export const getPurchasereplenish = (id: Id) => get<ReturnPart>(REPLENISH + path`/${id}`)
export const addPurchasereplenish = (data: ReturnPart) => post(REPLENISH, data)
export const updatePurchasereplenish = (data: ReturnPart) => put(REPLENISH, data)
export const delPurchasereplenish = (id: Id) => del(REPLENISH + path`/${id}`)
