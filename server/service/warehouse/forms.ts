/*
 * Turns the bodies of warehouse requests into checked values for storing. A warehouse is read in
 * one go; an order is read in two parts, its header by `readHeader` and its rows by `readRows`,
 * and `totalOf` prices each row when it is stored. Names of warehouses and partners are looked up
 * from the ids sent, or kept from the stored order, and not taken from the form's schema.
 */
import { z } from 'zod'
import { NO, YES } from '@common/flag'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import { findById, pick } from '@common/loose'
import {
  ENTERED_BY_HAND,
  MOVEMENT,
  rowTotal,
  WAREHOUSE,
  type WarehouseOrderParty,
} from '@common/warehouse'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { warehouses, type WarehouseOrderRecord } from './records'

const MOST_STARS = 5

/**
 * Lets null through, so a field may be left blank; other values must be in the list.
 */
const oneOf = (values: number[]) => field.id.refine((id) => id === null || values.includes(id))

/**
 * A blank status is saved as open, whereas a blank `isDefault` stays null.
 */
const warehouseForm = z.object({
  name: field.text,
  warehouseProvince: field.text,
  warehouseCity: field.text,
  warehouseDistrict: field.text,
  warehouseAddress: field.text,
  warehouseContactName: field.text,
  warehouseContactTel: field.text,
  warehouseSpareTel: field.text,
  influenceCause: field.text,
  resumeCause: field.text,
  specialExplain: field.text,
  suspendCause: field.text,
  warehouseExchange: field.text,
  warehouseLabel: field.text,
  warehouseGrade: field.amount.refine((stars) => stars <= MOST_STARS, '评分有误'),
  isDefault: oneOf([NO, YES]),
  status: oneOf(Object.values(WAREHOUSE)).transform((status) => status ?? WAREHOUSE.open),
})

export const readWarehouse = (call: Call) => ({
  ...parse(warehouseForm, call.body),
  source: ENTERED_BY_HAND,
})

const header = z.object({
  warehouseId: field.id,
  supplierId: field.id,
  supplierContactId: field.id,
  customerId: field.id,
  buyerContactId: field.id,
  areaInfo: field.list(field.text),
})

type Header = z.output<typeof header>

const SUPPLIER = [
  'supplierId',
  'supplierName',
  'supplierAddress',
  'supplierContactId',
  'supplierContact',
  'sellerContactTel',
] as const

function supplierOf(call: Call, form: Header, stored?: WarehouseOrderRecord): WarehouseOrderParty {
  // On an edit, `keptCopy` may answer the party as the order already holds it. The partner is then
  // not looked up again, and only the area comes from the form.
  const kept = keptCopy(stored && pick(stored, SUPPLIER), call.input)
  if (kept) return { ...kept, areaInfo: form.areaInfo }
  const supplier = form.supplierId ? partnerOf(call, form.supplierId, ROLE.supplier) : undefined
  // Searched among this supplier's own contacts, so the id of another partner's contact leaves the
  // contact fields undefined.
  const contact = findById(supplier?.contactsList, form.supplierContactId)
  return {
    supplierId: supplier?.id,
    supplierName: supplier?.entName,
    supplierAddress: supplier?.address,
    supplierContactId: contact?.id,
    supplierContact: contact?.name,
    sellerContactTel: contact?.tel,
    areaInfo: form.areaInfo,
  }
}

const CUSTOMER = [
  'customerId',
  'customerName',
  'receiveAddress',
  'buyerContactId',
  'receiveName',
  'receiveTel',
] as const

function customerOf(call: Call, form: Header, stored?: WarehouseOrderRecord): WarehouseOrderParty {
  // The area arrives as a list in the order province, city, district. A shorter list leaves the
  // rest undefined.
  const [receiveProvince, receiveCity, receiveDistrict] = form.areaInfo
  const region = { receiveProvince, receiveCity, receiveDistrict }
  const kept = keptCopy(stored && pick(stored, CUSTOMER), call.input)
  if (kept) return { ...kept, ...region }
  const customer = form.customerId ? partnerOf(call, form.customerId, ROLE.customer) : undefined
  // If the contact has no phone number, the customer's own is used below. `??` falls back only on
  // null or undefined, so an empty string would be kept.
  const contact = findById(customer?.contactsList, form.buyerContactId)
  return {
    customerId: customer?.id,
    customerName: customer?.entName,
    receiveAddress: customer?.address,
    buyerContactId: contact?.id,
    receiveName: contact?.name,
    receiveTel: contact?.tel ?? customer?.tel,
    ...region,
  }
}

/** An order without its rows. Names come from the records that the ids name. */
export function readHeader(call: Call, type: number, stored?: WarehouseOrderRecord) {
  // Any type but inbound is read as having a customer, so callers in `orders.ts` check the type
  // first.
  const form = parse(header, call.body)
  const warehouse = warehouses.own(call, required(form.warehouseId, '请选择仓库名称'))
  const party =
    type === MOVEMENT.inbound ? supplierOf(call, form, stored) : customerOf(call, form, stored)
  return { ...party, warehouseId: warehouse.id, warehouseName: warehouse.name }
}

/**
 * One schema for both directions. `orderNoId`, the inbound row drawn from, and `endStockWeight`
 * are stored for outbound rows only; `storeInbound` drops them.
 */
const typedRow = z.object({
  id: field.id,
  goodsSkuId: field.id,
  orderNoId: field.id,
  goodsSteelmill: field.text,
  changeWeight: field.tonnes,
  totalUnit: field.text,
  unitPrice: field.amount,
  endStockWeight: field.amount,
  remark: field.text,
})

export function readRows(call: Call) {
  const { itemList } = parse(z.object({ itemList: field.list(typedRow) }), call.body)
  // An order can't be saved without rows. Deleting one doesn't come through here: `dropRows` hands
  // an empty list straight to the store function.
  if (!itemList.length) refuse('请选择产品')
  return itemList
}

export function totalOf(row: Parameters<typeof rowTotal>[0]) {
  const total = Number(rowTotal(row))
  // Written so that NaN is refused too, as it fails any comparison.
  return total <= LARGEST_FIGURE ? total : refuse(TOO_MUCH)
}

export const scansForm = z.object({ warehouseUrl: field.longText, remark: field.text })
