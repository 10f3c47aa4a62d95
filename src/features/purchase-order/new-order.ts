/*
 * Builds the form that a new purchase order starts from. `newOrder` picks the source by the query:
 * a sales contract's lines, a prepared order joined with its supplier's current data, or nothing.
 * All three end in `formOf`, which completes the addresses and lines.
 */
import { pick } from '@common/loose'
import type { Company } from '@common/company'
import type { ApiResult } from '@common/protocol'
import type { PurchaseOrderForm } from '@common/purchase-order'
import { getGoodsDetail } from '@/api/company'
import { getContract } from '@/api/contract'
import { getPurchaseOrderByUuid } from '@/api/purchaseorder'
import { dataOf } from '@/api/request'
import { PARTNER_ROLES } from '@/features/partners/roles'
import { messageBar } from '@/kit/feedback'
import { formOf, linkContract } from './order-form'
import { firstChoice, supplierFields } from './payees'

/** Nothing else of a contract's line belongs in an order: above all not the ids of its owner. */
const FROM_CONTRACT_LINE = [
  'id',
  'goodsSkuId',
  'goodsCate',
  'goodsMaterial',
  'goodsSteelmill',
  'goodsSpec',
  'preWeight',
  'unitPrice',
  'totalPrice',
  'remark',
] as const
/**
 * Spread after the picked fields, so a line from a contract starts with zero freight and sundry
 * charges.
 */
const UNCHARGED = { freight: 0, sundryCharges: 0, brand: false, tabIndex: null }

async function fromContract(id: string) {
  const contract = dataOf(await getContract(id))
  const form = formOf({
    itemList: contract.itemList.map((line) => ({
      ...pick(line, FROM_CONTRACT_LINE),
      ...UNCHARGED,
    })),
  })
  // The form has neither an `id` nor a `salesContractId` yet, so this sets `contractId` and
  // `contractCode` alone.
  linkContract(form, contract)
  return form
}

type ReadSupplier = (id: number) => Promise<ApiResult<Company>>

const inSuppliersRole: ReadSupplier = (id) =>
  getGoodsDetail(id, PARTNER_ROLES.supplier.relationType)

async function supplierOf(sellerId: number, read: ReadSupplier) {
  const supplier = dataOf(await read(sellerId))
  // A gap is reported but does not stop the form: `firstChoice` copes with an empty list, and the
  // fields concerned stay undefined.
  if (!supplier.contactsList?.length) messageBar.error('请完善供应商联系人信息')
  else if (!supplier.bankList?.length) messageBar.error('请完善供应商银行信息')
  return supplierFields(firstChoice(supplier))
}

async function fromPrepared(uuid: string, read: ReadSupplier) {
  const { purchaseOrder } = dataOf(await getPurchaseOrderByUuid(uuid))
  const supplier = purchaseOrder.sellerId ? await supplierOf(purchaseOrder.sellerId, read) : {}
  // The order matters: the supplier's fields replace those stored in the order, even where they
  // are undefined, and the `uuid` of the query wins over both. Without a `sellerId` the order's
  // own seller fields stay.
  return formOf({ ...purchaseOrder, ...supplier, uuid })
}

/** The form of a new order: from a sales contract, from a prepared order, or empty. */
export async function newOrder(
  query: {
    salesContractId?: string
    uuid?: string
  },
  readSupplier = inSuppliersRole,
): Promise<PurchaseOrderForm> {
  // A contract takes precedence when the query names both.
  if (query.salesContractId) return fromContract(query.salesContractId)
  return query.uuid ? fromPrepared(query.uuid, readSupplier) : formOf({})
}
