import type { Id, ListQuery } from '@common/protocol'
import type { PurchaseRetrieve, ReturnPart } from '@common/purchase-return'
import { get, list, path, post } from './request'

const RETRIEVE = '/steel/purchase/purchaseretrieve'
const RETURN = '/steel/purchase/purchasereturn'

export const listPurchaseretrieve = (query: ListQuery) =>
  list<PurchaseRetrieve>(`${RETRIEVE}/list`, query)
export const getPurchaseretrieve = (id: Id) => get<PurchaseRetrieve>(RETRIEVE + path`/${id}`)

export const listPurchasereturn = (query: { retrieveId: Id }) =>
  list<ReturnPart>(`${RETURN}/list`, query)
export const listPurchasereplenish = (query: { retrieveId: Id }) =>
  list<ReturnPart>('/steel/purchase/purchasereplenish/list', query)

/** Saves the adjustments of the returned lines, whatever its name says. */
export const updatePurchaseOrder = (parts: ReturnPart[]) =>
  post(`${RETURN}/updatePurchaseOrder`, parts)
export const updatePurchasesteelPurchaseReplenishes = (parts: ReturnPart[]) =>
  post(`${RETURN}/updatePurchasesteelPurchaseReplenishes`, parts)
