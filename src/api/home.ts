import type { IndexInfo, TradeTotals, UnfinishedOrders } from '@common/home'
import { post, readByPost } from './request'

export const getIndexInfo = () => readByPost<Partial<IndexInfo>>('/steel/steel/getIndexInfo')
export const getSysIndexInfo = () =>
  readByPost<Partial<TradeTotals & UnfinishedOrders>>('/steel/steel/getSysIndexInfo')

/** Lets in the computer whose login code was scanned. */
export const scanLogin = (body: { scanUuid: string }) => post('/auth/scanLogin', body)
