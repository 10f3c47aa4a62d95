import type { Requirement } from './requirement'
import type { WaybillAccitem } from './waybill'

/** The states of the receipt for one truck's goods. */
export const DELIVERY_RECEIPT = { unsigned: 0, signed: 1 } as const

export const DELIVERY_RECEIPT_STATES = [
  { status: DELIVERY_RECEIPT.unsigned, label: '未签收', tone: 'danger' },
  { status: DELIVERY_RECEIPT.signed, label: '已签收', tone: 'success' },
]

export interface DeliveryReceiptRow {
  id: number
  status: number
  /** The delivering company. */
  pushCompany: string
  truckNum: string
  createTime: string
}

export interface DeliveryReceipt extends DeliveryReceiptRow {
  expressWaybillAccept: {
    truckNum: string
    status: number
    expressDriver?: { tel: string }
    /** The last position report, from a service that tracks trucks; the speed is in km/h. */
    lastTrackTime?: string | null
    lastTrackSpd?: number | null
    expressOrder?: Requirement
    itemList: WaybillAccitem[]
  }
}
