/*
 * Holds the calls on contracts: listing and storing them, pricing periods, pushing to the other
 * side, signing, agreements and the contract texts. Sales and purchase contracts share one base
 * path and one row type, and the list that is called tells them apart. A draft is posted to store
 * a contract and put to change it, while pushing, confirming and sending back need just the id.
 * Reads that bring nested rows name them to `withLists`. Electronic signing and the texts lie
 * under addresses of their own.
 */
import type { Sending } from '@common/company'
import type {
  Agreement,
  AgreementDraft,
  Contract,
  ContractDraft,
  ContractRow,
  Period,
} from '@common/contract'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'
import { withLists } from './with-lists'

const BASE = '/steel/steel/contract'
/**
 * Builds a list call from the last segment of its address: `listSalesContract` gives
 * `/steel/steel/contract/listSalesContract`. The names passed in are fixed text, so they do not go
 * through the `path` tag as ids do.
 */
const contractList = (name: string) => (query?: ListQuery) =>
  list<ContractRow>(`${BASE}/${name}`, query)

export const listSalesContract = contractList('listSalesContract')
export const listSalesContractAll = contractList('listSalesContractAll')
export const listPurchaseContract = contractList('listPurchaseContract')
/**
 * One letter apart from the export above, in name and address alike. Both have the same type, so
 * the compiler does not notice when one is used for the other.
 */
export const listPurchaseContracts = contractList('listPurchaseContracts')
/** Takes the supplier as `sellerId`. */
export const getPurchaseContractListBySupplier = contractList('getPurchaseContractListBySupplier')

/**
 * Names the same two lists as `getPurConAndPurList`, which asks another address, so a page can
 * treat `itemList` and `steelContractList` of either reply alike.
 */
export const getContract = (id: Id) =>
  withLists(get<Contract>(BASE + path`/${id}`), { itemList: [], steelContractList: [] })
export const getPurConAndPurList = (id: Id) =>
  withLists(get<Contract>(BASE + path`/getPurConAndPurList/${id}`), {
    itemList: [],
    steelContractList: [],
  })
/** The project names that were chosen for a sales contract. */
export const getConfigProjectById = (id: Id) =>
  withLists(get<string[]>(BASE + path`/getConfigProjectById/${id}`), [])

/**
 * Storing and changing share the address and the draft type, so it is up to the caller to choose
 * between this and `updateContract`.
 */
export const addContract = (form: ContractDraft) => post(BASE, form)
export const updateContract = (form: ContractDraft) => put(BASE, form)
export const delContract = (id: Id) => del(BASE + path`/${id}`)
/**
 * Narrower than `updateContract`: it sends the project alone instead of the whole draft, and its
 * `id` has to be a number.
 */
export const updateProjectContract = (body: { id: number; project: string }) =>
  put(`${BASE}/updateProjectContract`, body)

/**
 * `id` may be null but the key has to be there, and the periods travel together as one list in the
 * same body.
 */
type Periods = { id: Id | null; steelContractPricing: Period[] }

/** The first stores a contract's first periods, the second changes them. */
export const updateSteelContractPricing = (body: Periods) =>
  post(`${BASE}/updateSteelContractPricing`, body)
export const updateSteelContractPricingIn = (body: Periods) =>
  post(`${BASE}/updateSteelContractPricingIn`, body)

/**
 * A success may carry null instead of a `Sending`, so test the data before reading a field of it.
 * Confirming and sending back declare no such data.
 */
export const pushContractToSupplier = (id: Id) =>
  post<Sending | null>(BASE + path`/pushContractToSupplier/${id}`)
export const pushContractConfirm = (id: Id) => post(BASE + path`/pushContractConfirm/${id}`)
export const pushContractBack = (id: Id) => post(BASE + path`/pushContractBack/${id}`)

/** Alone among the calls, its success is `code` 0. */
export const signConrtactByType = (letsignCode: string) =>
  post<{ signUrl?: string; description?: string } | undefined>(
    path`/system/contract/letsigncontract/signConrtactByType/${letsignCode}`,
  )

export const getInfoAgreement = (id: Id) =>
  withLists(get<Agreement>(BASE + path`/getInfoAgreement/${id}`), { itemList: [] })
/**
 * Unlike contracts, agreements have one address for adding and another for editing, each used with
 * a different helper.
 */
export const addAgreement = (form: AgreementDraft) => post(`${BASE}/addAgreement`, form)
export const editAgreement = (form: AgreementDraft) => put(`${BASE}/editAgreement`, form)

/**
 * One reply holds both the sales and the purchase text, so the caller picks the one that suits the
 * contract.
 */
export const getContractTextconfig = () =>
  get<{ salesContent: string; purchaseContent: string }>(
    '/steel/steel/textconfig/getContractTextconfig',
  )

// Further calls, for services that offer them.
const E_SIGNING = '/system/contract/letsigncontract'
/**
 * Base for the upkeep of single text records. `getContractTextconfig` lies under the same address
 * but spells it out.
 */
const TEXTS = '/steel/steel/textconfig'

/**
 * The id goes to a statement address under `/steel/capital`, not to the contract base that most
 * calls here are built on.
 */
export const listSalesContractSettlement = (id: Id) =>
  get(path`/steel/capital/statement/getConList/${id}`)
export const contactsTotal = (id: Id) => post(BASE + path`/contactsTotal/${id}`)
export const getPurListAndWaybill = (id: Id) => get(BASE + path`/getPurListAndWaybill/${id}`)
export const getSailAndPurList = (id: Id) => get(BASE + path`/getSailAndPurList/${id}`)
export const getSteelTimeLine = (id: Id) => get(BASE + path`/getSteelTimeLine/${id}`)
export const listContract = (query?: ListQuery) => get(`${BASE}/list`, query)
export const listPurchaseContractBySupplier = (query?: ListQuery) =>
  get(`${BASE}/listPurchaseContractBySupplier`, query)
export const listSalesContractxx = (id: Id) => get(BASE + path`/orders/${id}`)
export const pushContractToCustomer = (id: Id) => post(BASE + path`/pushContractToCustomer/${id}`)
export const signConrtactToPdf = (id: Id) => get(BASE + path`/signConrtactToPdf/${id}`)
export const signSalesConrtactToPdf = (id: Id) => get(BASE + path`/signSalesConrtactToPdf/${id}`)
/**
 * Purchase contracts can also be kept under this separate address. `addContract` posts to the
 * contract base instead, so the two reach different endpoints.
 */
export const addPurchasecontract = (body: object) => post('/steel/steel/purchasecontract', body)
export const updatePurchasecontract = (body: object) => put('/steel/steel/purchasecontract', body)
export const delPurchasecontract = (id: Id) => del(path`/steel/steel/purchasecontract/${id}`)
export const addTextconfig = (body: object) => post(TEXTS, body)
export const updateTextconfig = (body: object) => put(TEXTS, body)
export const listTextconfig = (query?: ListQuery) => get(`${TEXTS}/list`, query)
export const delTextconfig = (id: Id) => del(TEXTS + path`/${id}`)
export const getTextconfig = (id: Id) => get(TEXTS + path`/${id}`)
export const addLetsigncontract = (body: object) => post(E_SIGNING, body)
export const updateLetsigncontract = (body: object) => post(E_SIGNING, body)
export const listLetsigncontract = (query?: ListQuery) => get(`${E_SIGNING}/list`, query)
export const lookLetsigncontract = (id: Id) => post(E_SIGNING + path`/lookLetsigncontract/${id}`)
/**
 * Both ids have the same type and their order decides the path: 3 and 8 give `/signConrtact/3/8`.
 * The compiler does not notice a swap.
 */
export const signConrtact = (first: Id, second: Id) =>
  get(E_SIGNING + path`/signConrtact/${first}/${second}`)
export const signConrtactState = (id: Id) => get(E_SIGNING + path`/signConrtactState/${id}`)
export const delLetsigncontract = (id: Id) => del(E_SIGNING + path`/${id}`)
export const getLetsigncontract = (id: Id) => get(E_SIGNING + path`/${id}`)
