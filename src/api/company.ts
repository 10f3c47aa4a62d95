/*
 * Gathers the calls about companies and what belongs to them: partners by role, the own company,
 * contacts and bank accounts. Reads of one company go through `withLists` with the names of the
 * list fields that pages rely on. Partners are stored by sending a whole draft, in some calls
 * together with the role. Several exports are second names of one function, so a change to it
 * reaches each of those names. The generic calls at the end take plain objects and give their
 * replies no type.
 */
import type {
  BankAccount,
  BankInfo,
  Company,
  Contact,
  OwnCompany,
  Partner,
  PartnerDraft,
  RelationType,
} from '@common/company'
import type { Id, ListQuery } from '@common/protocol'
import type { Member } from '@common/tenant'
import { del, get, list, path, post, put, readByPost, request } from './request'
import { withLists } from './with-lists'

/**
 * Returns a list call bound to one address, so the four role lists below differ in their URL alone
 * and share the `Partner` row type.
 */
const partnerList = (url: string) => (query?: ListQuery) => list<Partner>(url, query)

export const listSupplier = partnerList('/system/tenant/company/supplierList')
export const listCustomer = partnerList('/system/tenant/company/customerList')
export const carrierList = partnerList('/system/tenant/company/carrierList')
export const providerList = partnerList('/system/tenant/company/providerList')

/**
 * Pairs each list field of a company with an empty list. The same two arrays are handed over at
 * every call, so they must not be filled in place; `as const` lets the compiler refuse that here.
 */
const COMPANY_LISTS = { bankList: [], contactsList: [] } as const

/** Reads a partner in one of its roles. */
export const getGoodsDetail = (id: Id, relationType: RelationType) =>
  withLists(
    get<Partner>(path`/system/tenant/company/getMallCompanyinfo/${id}/${relationType}`),
    COMPANY_LISTS,
  )
/** Reads a company of any role. */
export const getSupplier = (id: Id) =>
  withLists(get<Company>(path`/system/tenant/company/${id}`), COMPANY_LISTS)
/**
 * The same function under a second name. The path holds no role, so whatever is changed for
 * suppliers changes for customers too.
 */
export const getCustomer = getSupplier

/**
 * A draft together with the role it is meant for. `insertCompany` and `editMallCompany` insist on
 * both, while `updateCustomer` takes a draft without a role and posts to an address of its own.
 */
type PartnerBody = PartnerDraft & { relationType: RelationType }

export const insertCompany = (partner: PartnerBody) =>
  post('/system/tenant/company/insertCompany', partner)
export const editMallCompany = (partner: PartnerBody) =>
  post('/system/tenant/company/editMallCompany', partner)
export const updateCustomer = (partner: PartnerDraft) =>
  post('/system/tenant/company/editCompany', partner)

/**
 * Neither this call nor `getCurrentEntInfo` takes an id, so a caller cannot choose the company.
 * Both add `userList` to the shared lists, since an own company is read together with its people.
 */
export const initTenantInfo = () =>
  withLists(get<OwnCompany>('/system/tenant/company/initTenantInfo'), {
    ...COMPANY_LISTS,
    userList: [],
  })
export const getCurrentEntInfo = () =>
  withLists(readByPost<OwnCompany>('/system/tenant/company/getCurrentEntInfo'), {
    ...COMPANY_LISTS,
    userList: [],
  })
/** The people of a partner that works on the service itself. */
export const selectCompanyUserList = (partnerId: Id) =>
  request<Member[]>({ url: path`/system/user/selectCompanyUserList/${partnerId}` })

export const getContacts = (id: Id) => get<Contact>(path`/system/company/contacts/${id}`)
/**
 * Removal goes through `post` here and in `delBankinfo`, with the id in the path, whereas
 * `delBank` and `delCompany` go through `del`.
 */
export const delContacts = (id: Id) =>
  post(path`/system/tenant/company/removeCompanyContacts/${id}`)
/** The own company's contacts. */
export const getPurchaseContacts = () => list<Contact>('/system/company/contacts/steelContlist')

export const getBankinfo = (id: Id) => get<BankAccount>(path`/system/tenant/bank/${id}`)
/**
 * This and `getBank` are `getBankinfo` itself. `getCustomerBankinfo` is not one of them: it asks a
 * sales address and yields `BankInfo` instead of `BankAccount`, so it cannot stand in for the
 * others.
 */
export const getSupplierBankinfo = getBankinfo
export const getBank = getBankinfo
export const getCustomerBankinfo = (id: Id) => get<BankInfo>(path`/steel/sales/bankinfo/${id}`)
export const delBankinfo = (id: Id) => post(path`/system/tenant/company/removeCompanyBank/${id}`)
/** The own company's accounts. */
export const listBank = (query?: ListQuery) => list<BankAccount>('/system/tenant/bank/list', query)
/**
 * Written out with `request` because it posts two ids yet is marked as a read. The reply is typed
 * as a bare array of accounts.
 */
export const ksnBankList = (data: { companyId: Id; tenantId: Id }) =>
  request<BankAccount[]>({
    url: '/system/tenant/bank/ksnList',
    method: 'post',
    isReading: true,
    data,
  })

// Further calls, for services that offer them.
const COMPANY = '/system/tenant/company'
/**
 * A different address from the `/system/company/contacts` that `getContacts` reads, so the two
 * sets of contact calls do not share an endpoint.
 */
const CONTACTS = '/steel/steel/purchase/contacts'

export const addContacts = (body: object) => post(CONTACTS, body)
export const updateContacts = (body: object) => put(CONTACTS, body)
export const listContacts = (query?: ListQuery) => get(`${CONTACTS}/list`, query)
export const getSupplierContacts = (id: Id) => get(CONTACTS + path`/${id}`)
export const removeCompanyRelation = (first: Id, second: Id) =>
  del(path`/system/company/removeCompanyRelation/${first}/${second}`)
export const addBank = (body: object) => post('/system/tenant/bank', body)
export const updateBank = (body: object) => put('/system/tenant/bank', body)
export const delBank = (id: Id) => del(path`/system/tenant/bank/${id}`)
export const addCompany = (body: object) => post(COMPANY, body)
export const updateCompany = (body: object) => put(COMPANY, body)
/**
 * Posts to `addCompany` below the base, while the function called `addCompany` posts to the base
 * itself and `addSupplier` uses a path without `/system`. The three names are not interchangeable.
 */
export const addCustomer = (body: object) => post(`${COMPANY}/addCompany`, body)
export const companyCert = (id: Id) => post(COMPANY + path`/companyCert/${id}`)
export const companySettlein = (id: Id) => post(COMPANY + path`/companySettlein/${id}`)
export const companySignature = (id: Id) => post(COMPANY + path`/companySignature/${id}`)
export const companyTongbu = () => post(`${COMPANY}/companyTongbu`)
export const gentCompanyUUid = (id: Id) => post(COMPANY + path`/gentCompanyUUid/${id}`)
export const linkList = (query?: ListQuery) => get(`${COMPANY}/linkList`, query)
export const listCompany = (query?: ListQuery) => get(`${COMPANY}/list/steel`, query)
export const listBySystem = (id: Id) => get(COMPANY + path`/listBySystem/${id}`)
export const serchSupplierByName = (body: object) => post(`${COMPANY}/serchSupplierByName`, body)
export const companyTreeselectBySystem = (id: Id) => get(COMPANY + path`/systemtreeselect/${id}`)
export const companyTreeselect = () => get(`${COMPANY}/treeselect/steel`)
export const treeselect = companyTreeselect
export const delCompany = (id: Id) => del(COMPANY + path`/${id}`)
/**
 * Both aliases send the id and no role, so the service gets the same request whichever of the
 * three names is called. `removeCompanyRelation` is the call that takes two ids.
 */
export const delSupplier = delCompany
export const delCustomer = delCompany
export const addSupplier = (body: object) => post('/tenant/company/addCompany', body)
