import type { Check } from './check'
import type { BankAccount, Company } from './company'
import { toNumber, type Figure } from './decimal'
import type { Id } from './protocol'
import type { SalesLine } from './sales-line'

/** The states of an application for sales invoices. */
export const INVOICING = {
  draft: 1,
  inApproval: 2,
  rejected: 4,
  approved: 5,
  /** Something has been invoiced. */
  underWay: 6,
  closed: 8,
  inModificationApproval: 9,
  reopened: 10,
} as const

export const INVOICING_EDITABLE: number[] = [
  INVOICING.draft,
  INVOICING.rejected,
  INVOICING.reopened,
]
export const INVOICING_IN_APPROVAL: number[] = [
  INVOICING.inApproval,
  INVOICING.inModificationApproval,
]
/** The states that take invoices. */
export const INVOICING_OPEN: number[] = [INVOICING.approved, INVOICING.underWay]

/** In percent. */
export const USUAL_TAX_RATE = 13

/** The prefixes of the two parties' fields: the customer, and the own company as the seller. */
export const INVOICE_SIDES = ['buyer', 'tenant'] as const
export type InvoiceSide = (typeof INVOICE_SIDES)[number]

export const PARTY_NAMES = { buyer: '购买方', tenant: '销售方' }
export const TEL_FIELDS = { buyer: 'buyerContactTel', tenant: 'tenantTel' } as const

type PartyText =
  | 'Name'
  | 'Code'
  | 'BankName'
  | 'BankDeposit'
  | 'BankNum'
  | 'Province'
  | 'City'
  | 'District'
  | 'Address'

/** The tax and bank particulars that an invoice prints of its two parties. */
export type InvoiceParties = Record<`${InvoiceSide}${PartyText}`, string> &
  Record<`${InvoiceSide}BankId`, Id | null> & { buyerContactTel: string; tenantTel: string }

export interface InvoiceLine extends SalesLine {
  /** In percent. Prices include the tax, so the rate changes no amount. */
  taxRate?: Figure
}

/** The lines of a form as they are sent: an emptied tax rate is 0. One that never came stays usual. */
export const withRates = (lines?: InvoiceLine[] | null) =>
  lines?.map((line) => (line.taxRate == null ? line : { ...line, taxRate: toNumber(line.taxRate) }))

/** What an application holds from the moment that it is prepared. */
interface InvoicedGoods {
  id: number
  itemList?: InvoiceLine[] | null
  totalWeight: number
  invoiceTotalPrice: number
}

/** What the service prepares from statements; `id` is the number that it will be saved under. */
export interface PreparedApplication extends InvoicedGoods {
  buyer: Company
  seller: Company & { tenantId: number }
}

export interface InvoicingForm extends InvoicedGoods, InvoiceParties {
  buyerId?: number
  tenantId?: number
  /** The buyer's province, city and district once more. */
  areaInfo?: string[]
  /** Dictionary "invoice_type". */
  invoiceType?: Id | null
  remark?: string | null
  /** What was attached when the application was made. */
  images?: string | null
}

export interface InvoiceApplication extends InvoicingForm {
  /** Dictionary "invoice_apply_status". */
  status: number
  examineStatus?: number | null
  invoiceAlreadyAmount: number
  invoiceResidue: number
  /** The files of its invoices. */
  imgs?: string[] | null
  sysUserId?: number | null
  sysUserName: string
  createTime: string
}

/** An invoice that was issued against an application. */
export interface SalesInvoiceFields {
  applyId: number
  project: string
  purchaserName: string
  totalAmount: number
  invoiceNum: string
  /** Its file. */
  images: string
  remark?: string | null
}

export interface SalesInvoice extends SalesInvoiceFields {
  id: number
  sysUserName: string
  createTime: string
}

export const residueCheck = (residue: number): Check => [
  residue >= 0,
  '剩余金额小于0,请重新输入已开票金额！',
]

/** What must hold before an application is submitted: with nothing to invoice, it could never end. */
export const invoicingSubmitChecks = ({
  invoiceTotalPrice,
}: Pick<InvoicingForm, 'invoiceTotalPrice'>): Check[] => [
  [toNumber(invoiceTotalPrice) > 0, '开票金额为0，不能提交'],
]

/** What names a party on an invoice. It comes anew with each account that is chosen for the party. */
export const invoiceNameFields = (side: InvoiceSide, company: Company) => ({
  [`${side}Name`]: company.entName,
  [`${side}Code`]: company.qualificationNum,
})

/** The account fields of one party; empty where it has no account. */
export const invoiceAccountFields = (side: InvoiceSide, account?: BankAccount) => ({
  [`${side}BankId`]: account?.id ?? null,
  [`${side}BankName`]: account?.tenantBankName ?? '',
  [`${side}BankDeposit`]: account?.tenantBankDeposit ?? '',
  [`${side}BankNum`]: account?.tenantBankNum ?? '',
})

const partyFields = (side: InvoiceSide, company: Company) => ({
  ...invoiceNameFields(side, company),
  [`${side}Province`]: company.province,
  [`${side}City`]: company.city,
  [`${side}District`]: company.district,
  [`${side}Address`]: company.address,
  ...invoiceAccountFields(side, company.bankList?.[0]),
})

/** The parties as a new application starts with them, each with its first account. */
export const partiesOf = ({ buyer, seller }: Record<'buyer' | 'seller', Company>) =>
  ({
    ...partyFields('buyer', buyer),
    ...partyFields('tenant', seller),
    buyerContactTel: buyer.tel,
    tenantTel: seller.tel,
  }) as InvoiceParties
