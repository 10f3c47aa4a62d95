import type { IndexInfo, TradeTotals, UnfinishedOrders } from '@common/home'
import { post } from './request'

export const getIndexInfo = () => post<Partial<IndexInfo>>('/steel/steel/getIndexInfo')
export const getSysIndexInfo = () =>
  post<Partial<TradeTotals & UnfinishedOrders>>('/steel/steel/getSysIndexInfo')

/** Lets in the computer whose login code was scanned. */
export const scanLogin = (body: { scanUuid: string }) => post('/auth/scanLogin', body)
