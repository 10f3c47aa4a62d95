/*
 * Lists and reads delivery receipts, and starts the signing of one, which then goes on in a web
 * page.
 */
import type { DeliveryReceipt, DeliveryReceiptRow } from '@common/delivery-receipt'
import type { Id, ListQuery } from '@common/protocol'
import { get, list, path, post } from '../request'

const BASE = '/express/express/remainReceive'

export const getRemainReceiveList = (query: ListQuery) =>
  list<DeliveryReceiptRow>(`${BASE}/list`, query)
export const getRemainReceiveId = ({ id }: { id: Id }) => get<DeliveryReceipt>(BASE + path`/${id}`)
/** Answers the web page on which the signing goes on. */
export const remainReceiveSignIn = (body: { id: Id }) =>
  post<{ webviewUrl: string }>(`${BASE}/signIn`, body)
