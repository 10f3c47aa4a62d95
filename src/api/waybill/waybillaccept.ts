import type { RequireItem } from '../express/require'

/** A goods line on one truck. Weights are in tonnes, and null until they are confirmed. */
export interface WaybillAccitem extends Omit<RequireItem, 'publishWeight' | 'remark'> {
  id: number
  /** What the requirement asks of all its trucks together. */
  preWeight: number
  actualWeight: number | null
  dischargeWeight: number | null
}

export interface WaybillFields {
  status: number
  requireId: number
  purchaseOrderId: number
  tenantId: number
  carrierTenantId: number
  transportCompany: string
  truckNum: string
  driverId: number
  driver: string
  phonenumber: string
  deliverAddress: string
  receiveAddress: string
  itemList: WaybillAccitem[]
  /** 0 until the waybill is rated. */
  evaluate: number
}

/** One truck's carriage of a transport requirement. */
export interface Waybill extends WaybillFields {
  id: number
  sysUserName: string
  createTime: string
  updateTime: string
}
