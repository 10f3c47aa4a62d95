/*
 * Keeps shipping notices by firm, findable by their id or contract code, and lets one be removed
 * only while its status is in SHIPPING_NOTICE_OPEN.
 */
import { SHIPPING_NOTICE_OPEN, type ShippingNotice } from '@common/shipping-notice'
import { defineFlow } from '../core/flow'
import { FirmKind } from '../core/kind'

export const NOTICE_PATH = '/steel/purchase/shippingnotice'

export const shippingNotices = new FirmKind<Omit<ShippingNotice, 'id'>>('shippingnotice', {
  label: '发货通知单',
  indexes: ['viewUrl'],
  search: (notice) => [notice.id, notice.contractCode],
})

export const noticeFlow = defineFlow(shippingNotices, {
  remove: { from: SHIPPING_NOTICE_OPEN, refusal: '通知单正在审批或已审批通过，不能删除' },
})
