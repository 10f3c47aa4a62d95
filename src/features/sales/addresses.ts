import { fullAddress } from '@common/address'
import type { Buyer, ReceivingUnit } from '@common/sales-order'

export const receivingAddress = (unit: ReceivingUnit) =>
  fullAddress(unit.receiveProvince, unit.receiveCity, unit.receiveDistrict, unit.receiveAddress)

/** Undefined or empty where the street is not known. */
export const buyerAddress = (buyer: Buyer) =>
  buyer.buyerAddress &&
  fullAddress(buyer.buyerProvince, buyer.buyerCity, buyer.buyerDistrict, buyer.buyerAddress)
