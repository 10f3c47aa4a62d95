import { get, list, path, post, request, type Id, type ListQuery } from './request'
import type { Member } from './tenant'

/** 1 supplier, 2 customer, 3 carrier, 4 service provider. */
export type RelationType = 1 | 2 | 3 | 4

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
  /** The wording that new purchase orders start with. */
  contractContent: string
  /** The attachments that new sales contracts start with. */
  filesListContent: string
  userList: (Member & { id: number })[]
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

const partnerList = (url: string) => (query?: ListQuery) => list<Partner>(url, query)

export const listSupplier = partnerList('/system/tenant/company/supplierList')
export const listCustomer = partnerList('/system/tenant/company/customerList')
export const carrierList = partnerList('/system/tenant/company/carrierList')
export const providerList = partnerList('/system/tenant/company/providerList')

/** Reads a partner in one of its roles. */
export const getGoodsDetail = (id: Id, relationType: RelationType) =>
  get<Partner>(path`/system/tenant/company/getMallCompanyinfo/${id}/${relationType}`)
/** Reads a company of any role. */
export const getSupplier = (id: Id) => get<Company>(path`/system/tenant/company/${id}`)
export const getCustomer = getSupplier

type PartnerBody = PartnerDraft & { relationType: RelationType }

export const insertCompany = (partner: PartnerBody) =>
  post('/system/tenant/company/insertCompany', partner)
export const editMallCompany = (partner: PartnerBody) =>
  post('/system/tenant/company/editMallCompany', partner)
export const updateCustomer = (partner: PartnerDraft) =>
  post('/system/tenant/company/editCompany', partner)

export const initTenantInfo = () => get<OwnCompany>('/system/tenant/company/initTenantInfo')
export const getCurrentEntInfo = () => post<OwnCompany>('/system/tenant/company/getCurrentEntInfo')
/** The people of a partner that works on the service itself. */
export const selectCompanyUserList = (partnerId: Id) =>
  request<Member[]>({ url: path`/system/user/selectCompanyUserList/${partnerId}` })

export const getContacts = (id: Id) => get<Contact>(path`/system/company/contacts/${id}`)
export const delContacts = (id: Id) =>
  post(path`/system/tenant/company/removeCompanyContacts/${id}`)
/** The own company's contacts. */
export const getPurchaseContacts = () => list<Contact>('/system/company/contacts/steelContlist')

export const getBankinfo = (id: Id) => get<BankAccount>(path`/system/tenant/bank/${id}`)
export const getSupplierBankinfo = getBankinfo
export const getBank = getBankinfo
export const getCustomerBankinfo = (id: Id) => get<BankInfo>(path`/steel/sales/bankinfo/${id}`)
export const delBankinfo = (id: Id) => post(path`/system/tenant/company/removeCompanyBank/${id}`)
/** The own company's accounts. */
export const listBank = (query?: ListQuery) => list<BankAccount>('/system/tenant/bank/list', query)
export const ksnBankList = (data: { companyId: Id; tenantId: Id }) =>
  request<BankAccount[]>({ url: '/system/tenant/bank/ksnList', method: 'post', data })
