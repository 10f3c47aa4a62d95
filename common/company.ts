import type { Member } from './tenant'
import { withoutGaps } from './typed'

/** The roles in which a firm keeps a partner. */
export const ROLE = { supplier: 1, customer: 2, carrier: 3, provider: 4 } as const
export type RelationType = (typeof ROLE)[keyof typeof ROLE]

export interface BankAccountFields {
  tenantBankName: string
  /** The opening branch. */
  tenantBankDeposit: string
  /** The branch's number. */
  tenantOpenNum: string
  tenantBankNum: string
}

export interface BankAccount extends BankAccountFields {
  id: number
  /** The holder's name and telephone. */
  tenantName: string
  tenantTel: string
}

export interface Contact {
  id: number
  name: string
  tel: string
}

/** A tax number as it is stored and compared, however it was typed. */
export const plainTaxNumber = (typed: string) => withoutGaps(typed).toUpperCase()

export interface CompanyFields {
  entName: string
  /** The unified social credit code, which is also the tax number. */
  qualificationNum: string
  tel: string
  province: string
  city: string
  district: string
  address: string
}

/** The own company or a partner. */
export interface Company extends CompanyFields {
  id: number
  /** The legal representative; logistics take a carrier's as its contact person. */
  corporateName: string
  bankList: BankAccount[]
  contactsList: Contact[]
}

export interface Partner extends Company {
  relationType: RelationType
  /** 1 where the partner works on the service itself, so that records can be pushed to it. */
  isSettleIn: number
}

export interface OwnCompany extends Company {
  tenantId: number
  /** The wording that new purchase orders start with; "" where there is none. */
  contractContent: string
  /** The attachments that new sales contracts start with. */
  filesListContent: string
  userList: (Member & { id: number })[]
}

/** What follows from sending a record to a partner. */
export interface Sending {
  /** False where no firm on the service has got it. */
  isReached?: boolean
}

/** A partner as its form holds it: what has not been saved yet has no id. */
export interface PartnerDraft extends CompanyFields {
  id?: number
  /** Province, city and district once more. */
  areaInfo?: string[]
  bankList: (BankAccountFields & { id?: number })[]
  contactsList: (Omit<Contact, 'id'> & { id?: number })[]
}

/** A partner with one account and one contact, under the same names for every role. */
export interface PartnerPick {
  sellerId: number
  entName: string
  sellerCode: string
  sellerTel: string
  province: string
  city: string
  district: string
  address: string
  sellerBankId: number
  bankName: string
  bankDeposit: string
  bankNum: string
  sellerContactId: number
  contactsName: string
  contactsTel: string
}

export type BankInfo = Pick<PartnerPick, 'bankName' | 'bankDeposit' | 'bankNum'>

/** A customer with one account and one contact, as the older sales form takes it. */
export interface CustomerPickRecord {
  customerId: number
  qualificationNum: string
  customerName: string
  customerBankId: number
  bankName: string
  bankDeposit: string
  bankNum: string
  customerContactsId: number
  contactsTel: string
  contactsName: string
  address: string
  province: string
  city: string
  district: string
}
