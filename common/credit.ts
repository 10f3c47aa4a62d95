import { ROLE, type RelationType } from './company'
import { sum, type Figure } from './decimal'
import { withFigures, type LineTerms } from './goods-line'
import type { Payee } from './purchase-order'

/** Whose charge a credit is. */
export const CREDIT_TYPE = { seller: 1, carrier: 2, sundery: 3 } as const

export const CREDIT = { onAccount: 1, settled: 2, awaitsRefund: 3, inProgress: 4 } as const

/** The payee of an order that a credit of this type is owed to. */
export const payeeOfType = (type: Figure) =>
  (Object.keys(CREDIT_TYPE) as Payee[]).find((payee) => CREDIT_TYPE[payee] === Number(type))

/** The role in which the firm keeps a credit's payee as a partner. */
export const roleOfType = (type: Figure): RelationType =>
  ({ seller: ROLE.supplier, carrier: ROLE.carrier, sundery: ROLE.provider })[
    payeeOfType(type) ?? 'seller'
  ]

/** Who is paid, and into which account. */
export const PAYEE_ACCOUNT_FIELDS = [
  'supplierName',
  'supplierBankName',
  'supplierBankDeposit',
  'supplierBankNum',
] as const

export type PayeeAccount = Record<(typeof PAYEE_ACCOUNT_FIELDS)[number], string>

/** What one purchase order owes one of its payees. Amounts are in yuan. */
export interface CreditFields extends PayeeAccount {
  /** Dictionary "capital_credit_type". */
  type: number
  /** Dictionary "capital_credit_status". */
  status: number
  purchaseOrderId: number
  project: string
  supplierId: number
  supplierBankId: number | null
  /** As ordered. */
  totalPrice: number
  returnPrice: number
  replenishPrice: number
  /** As ordered, less what was returned, plus what was replenished. */
  actualPrice: number
  applyPrice: number
  payedPrice: number
  /** What has been asked back, whether or not it has come. */
  refundPrice: number
  /** Above 0 still to be applied for, below 0 to be asked back. */
  balancePrice: number
  /** These three are those of its newest payment application. */
  payEndTime?: string | null
  payReason?: string
  invoiceAgreementContent?: string
}

export interface Credit extends CreditFields {
  id: number
  sysUserName: string
  createTime: string
}

/** What a line is worth on these terms. A discount never makes it worth less than nothing. */
export const lineValue = (terms: LineTerms) => Math.max(withFigures(terms).totalPrice, 0)

/**
 * What a line takes off its credit, or adds to it, when `weight` tonnes count in place of the
 * ordered ones. It is a difference of rounded values, so that the credit ends at exactly the value
 * of what counts. The `adjustment` of a return adds to either, as far as the line is worth anything.
 */
export function lineDifference(terms: LineTerms, weight: number, adjustment = 0) {
  const ordered = lineValue(terms)
  const gain = sum([lineValue({ ...terms, preWeight: weight }), -ordered])
  return weight > Number(terms.preWeight)
    ? { returnPrice: 0, replenishPrice: Math.max(sum([gain, adjustment]), 0 - ordered) }
    : { returnPrice: Math.min(sum([adjustment, -gain]), ordered), replenishPrice: 0 }
}
