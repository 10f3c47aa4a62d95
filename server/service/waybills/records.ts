import type { WaybillFields } from '@/api/waybill/waybillaccept'
import { FirmKind } from '../core/kind'

export const AWAITING_LOADING = 1

export const waybills = new FirmKind<WaybillFields>('waybill', {
  label: '运单',
  parent: (waybill) => waybill.purchaseOrderId,
})
