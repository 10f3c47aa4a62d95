/*
 * Reads a stored purchase order and shapes it into the values of its edit form. The order's own
 * fields are spread first, then the seller's, then those of the two payees, so that a later value
 * replaces an earlier one of the same name.
 */
import type { PayeeFields, PurchaseOrder } from '@common/purchase-order'
import { getGoodsDetail } from '@/api/company'
import { getPurchaseorder } from '@/api/purchaseorder'
import { dataOf } from '@/api/request'
import { PARTNER_ROLES } from '@/features/partners/roles'
import { formOf } from '@/features/purchase-order/order-form'
import {
  CHARGES,
  firstChoice,
  payeeFields,
  type ChargesPayee,
} from '@/features/purchase-order/payees'

/**
 * Which source wins differs by field: the linked records for the bank's id and name and the
 * contact's id and phone, but the order itself for the deposit bank, account number and spare
 * name.
 */
const supplierOf = ({ supplier, sysTenantBank, supplierContacts, ...order }: PurchaseOrder) => ({
  sellerName: order.sellerFullName || supplier?.entName,
  province: supplier?.province,
  city: supplier?.city,
  district: supplier?.district,
  sellerAddress: supplier?.address,
  sellerBankId: sysTenantBank?.id ?? order.sellerBankId,
  sellerBankName: sysTenantBank?.tenantBankName ?? order.sellerBankName,
  sellerBankDeposit: order.sellerBankDeposit ?? sysTenantBank?.tenantBankDeposit,
  sellerBankNum: order.sellerBankNum ?? sysTenantBank?.tenantBankNum,
  sellerContactId: supplierContacts?.id ?? order.sellerContactId,
  sellerContactName: supplierContacts?.name,
  sellerSpareName: order.sellerSpareName ?? supplierContacts?.name,
  sellerContactTel: supplierContacts?.tel ?? order.sellerContactTel,
})

/** Where the order records no account, which it cannot be saved without, it is the payee's first. */
async function completed(order: PurchaseOrder, payee: ChargesPayee): Promise<PayeeFields> {
  // For "carrier" this is carrierId. Without a payee, or with carrierBankId recorded, the name
  // alone is returned and no partner is read.
  const id = order[`${payee}Id`]
  const name = { [`${payee}Name`]: order[payee]?.entName }
  if (!id || order[`${payee}BankId`]) return name

  const partner = dataOf(await getGoodsDetail(id, PARTNER_ROLES[CHARGES[payee].role].relationType))
  const first = Object.entries(payeeFields(payee, firstChoice(partner)))
  // Only the account is taken over, so the partner's other fields cannot replace what the order
  // holds.
  const account = first.filter(([field]) => field.startsWith(`${payee}Bank`))
  return { ...name, ...Object.fromEntries(account) }
}

/** The form over a stored order. */
export async function storedOrder(id: string) {
  const order = dataOf(await getPurchaseorder(id))
  return formOf({
    ...order,
    ...supplierOf(order),
    ...(await completed(order, 'carrier')),
    ...(await completed(order, 'sundery')),
  })
}
