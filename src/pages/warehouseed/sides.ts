/*
 * Describes the two directions of a warehouse order, inbound from a supplier and outbound to a
 * customer, as two objects with the same keys. The shared form and pages take one of them and need
 * not ask which it is. Each side maps a chosen company onto the order's fields, reads the party
 * back out of an order and names the calls that list, read and update.
 */
import type { Company } from '@common/company'
import type { ListQuery } from '@common/protocol'
import { MOVEMENT, type WarehouseOrderDraft, type WarehouseOrderParty } from '@common/warehouse'
import { getCustomer, getSupplier, listCustomer, listSupplier } from '@/api/company'
import { updateEditInWarehouse, updateWarehouseOrder } from '@/api/warehouse'
import { messageBar, toast } from '@/kit/feedback'

// All that the pages of inbound and outbound orders differ in, apart from their rows.

const regionOf = ({ province, city, district }: Company) => [province, city, district]

/**
 * The first contact is taken; without contacts the fields become null, which also clears those of
 * a supplier chosen earlier.
 */
function supplierFields(supplier: Company): WarehouseOrderParty {
  const [contact] = supplier.contactsList ?? []
  return {
    supplierId: supplier.id,
    sellerId: supplier.id,
    supplierName: supplier.entName,
    supplierAddress: supplier.address,
    areaInfo: regionOf(supplier),
    supplierContactId: contact?.id ?? null,
    supplierContact: contact?.name ?? null,
    sellerContactTel: contact?.tel ?? null,
    sellerSpareTel: null,
  }
}

/**
 * Unlike a supplier, a customer without a contact's number still gets one: the company's own.
 */
function receiverFields(customer: Company): WarehouseOrderParty {
  const [contact] = customer.contactsList ?? []
  return {
    buyerContactId: contact?.id ?? null,
    receiveName: contact?.name ?? null,
    receiveTel: contact?.tel ?? customer.tel,
  }
}

export const INBOUND = {
  type: MOVEMENT.inbound as number,
  word: '入库',
  form: '/pages/warehouseed/inindex/addInRecords',
  role: '供应商',
  partyLabel: '供应商：',
  // `type` comes after the query, so a caller cannot override it.
  listParties: (query: ListQuery) => listSupplier({ ...query, type: 0 }),
  readParty: getSupplier,
  partyOf: (order: WarehouseOrderParty) => ({
    id: order.supplierId,
    name: order.supplierName,
    contact: order.supplierContact,
    tel: order.sellerContactTel,
    address: order.supplierAddress,
  }),
  // An inbound order stores its region as one list, so it is used as it is.
  storedRegion: (order: WarehouseOrderParty) => order.areaInfo,
  /** What a chosen partner fills in. */
  chosen: supplierFields,
  say: messageBar.error as (text: string) => unknown,
  /** Ends what a failed check says. */
  mark: '！',
  update: updateWarehouseOrder,
} as const

export const OUTBOUND = {
  type: MOVEMENT.outbound as number,
  word: '出库',
  form: '/pages/warehouseed/outindex/addOutRecords',
  role: '客户',
  partyLabel: '客户名称：',
  listParties: listCustomer,
  readParty: getCustomer,
  partyOf: (order: WarehouseOrderParty) => ({
    id: order.customerId,
    name: order.customerName,
    contact: order.receiveName,
    tel: order.receiveTel,
    address: order.receiveAddress,
  }),
  // An outbound order has the region in three fields, yet the form wants one list.
  storedRegion({
    receiveProvince = null,
    receiveCity = null,
    receiveDistrict = null,
    areaInfo,
  }: WarehouseOrderParty) {
    // One filled part is enough to use the three fields. If all are empty, `areaInfo` is taken,
    // and without that a list of three nulls.
    const region = [receiveProvince, receiveCity, receiveDistrict]
    // Some services answer it as they got it.
    return region.some(Boolean) ? region : (areaInfo ?? region)
  },
  chosen: (customer: Company): WarehouseOrderParty => ({
    customerId: customer.id,
    customerName: customer.entName,
    receiveAddress: customer.address,
    areaInfo: regionOf(customer),
    ...receiverFields(customer),
  }),
  say: toast as (text: string) => unknown,
  mark: '',
  // `startStockWeight` is taken out of each row before the update is sent; the form's own rows
  // keep it.
  update: (order: WarehouseOrderDraft) =>
    updateEditInWarehouse({
      ...order,
      itemList: order.itemList.map(({ startStockWeight, ...row }) => row),
    }),
} as const

/**
 * Code that takes a `StockSide` may rely just on what both objects have, so a new key belongs in
 * both.
 */
export type StockSide = typeof INBOUND | typeof OUTBOUND
