import type { PartyFields } from '@common/contract'
import type { Figure } from '@common/decimal'
import type { ProjectChoice } from './contractconfig'
import type { GoodsItem } from './goodsitem'
import { del, get, list, path, post, put, type Id, type ListQuery } from './request'

/** What is typed on a contract and on a supplementary agreement alike. */
export interface ContractTerms {
  contractCode: string
  contractName: string
  contractLocation: string
  /** The day of signing. */
  contractTime: string
  contractContent: string
  project: string
  filesListContent: string
}

/** What the service keeps on both. */
export interface ContractState {
  id: number
  /** Of the dictionary "contract_status". */
  status: number
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  sysUserId: number
  sysUserName: string
  createTime: string
  totalWeight: number
  totalPrice: number
}

export type ContractParties = PartyFields<'seller'> & PartyFields<'buyer'>

export interface ContractFields extends ContractTerms, ContractParties, ProjectChoice {
  /** 1 purchase, 2 sales: as the firm that made the contract sees it. */
  contractType: number
  /** 1: collected in advance, by the payment-term periods. */
  presellStatus: number
  /** 1: settled period by period. */
  periodSettlementFlag: number
}

/** A share of the contract's money, due after a number of days. The shares total 100 percent. */
export interface Period {
  contractNumber: number | null
  contractDays: Figure
  contractProportion: Figure
}

export interface Signing {
  letsignType?: number | null
  letsignStatus?: number | null
  /** Names the document at the e-sign service. */
  letsignCode?: string | null
  /** Shown in place of the attachments. */
  letsignFile: string | null
}

export interface ContractRow extends ContractFields, ContractState, Signing {
  /** 1 where another firm has pushed the contract to this one. */
  source: number
  steelContractPricing: Period[] | null
}

/** A party, as the detail pages show it. */
export interface ContractCompany {
  entName?: string
  qualificationNum?: string
  entProvince?: string
  entCity?: string
  entDistrict?: string
  entAddress?: string
  entBankName?: string
  entBankDeposit?: string
  entBankNum?: string
  entTel?: string
}

export interface Contract extends ContractRow {
  seller?: ContractCompany
  buyer?: ContractCompany
  itemList: GoodsItem[]
  /** 1 where the contract has agreements. */
  parentId: number
  steelContractList: (ContractTerms & ContractState)[]
}

export interface Agreement extends ContractTerms, ContractState, ContractParties {
  /** Both name the contract that it supplements. */
  contractId: number
  parentId: number
  itemList: GoodsItem[]
}

/** A contract as its form holds it. */
export type ContractDraft = Partial<ContractFields> & {
  id?: number
  itemList: GoodsItem[] | null
  /** Always empty: the attachments travel in `filesListContent`. */
  filePickerList?: []
}

const BASE = '/steel/steel/contract'
const contractList = (name: string) => (query?: ListQuery) =>
  list<ContractRow>(`${BASE}/${name}`, query)

export const listSalesContract = contractList('listSalesContract')
export const listSalesContractAll = contractList('listSalesContractAll')
export const listPurchaseContract = contractList('listPurchaseContract')
export const listPurchaseContracts = contractList('listPurchaseContracts')
/** Takes the supplier as `sellerId`. */
export const getPurchaseContractListBySupplier = contractList('getPurchaseContractListBySupplier')

export const getContract = (id: Id) => get<Contract>(BASE + path`/${id}`)
export const getPurConAndPurList = (id: Id) =>
  get<Contract>(BASE + path`/getPurConAndPurList/${id}`)
/** The project names that were chosen for a sales contract. */
export const getConfigProjectById = (id: Id) =>
  get<string[]>(BASE + path`/getConfigProjectById/${id}`)

export const addContract = (form: ContractDraft) => post(BASE, form)
export const updateContract = (form: ContractDraft) => put(BASE, form)
export const delContract = (id: Id) => del(BASE + path`/${id}`)
export const updateProjectContract = (body: { id: number; project: string }) =>
  put(`${BASE}/updateProjectContract`, body)

type Periods = { id: Id | null; steelContractPricing: Period[] }

/** The first stores a contract's first periods, the second changes them. */
export const updateSteelContractPricing = (body: Periods) =>
  post(`${BASE}/updateSteelContractPricing`, body)
export const updateSteelContractPricingIn = (body: Periods) =>
  post(`${BASE}/updateSteelContractPricingIn`, body)

export const pushContractToSupplier = (id: Id) => post(BASE + path`/pushContractToSupplier/${id}`)
export const pushContractConfirm = (id: Id) => post(BASE + path`/pushContractConfirm/${id}`)
export const pushContractBack = (id: Id) => post(BASE + path`/pushContractBack/${id}`)

/** Alone among the calls, its success is `code` 0. */
export const signConrtactByType = (letsignCode: string) =>
  post<{ signUrl?: string; description?: string } | undefined>(
    path`/system/contract/letsigncontract/signConrtactByType/${letsignCode}`,
  )

export const getInfoAgreement = (id: Id) => get<Agreement>(BASE + path`/getInfoAgreement/${id}`)
export const addAgreement = (form: Partial<Agreement>) => post(`${BASE}/addAgreement`, form)
export const editAgreement = (form: Partial<Agreement>) => put(`${BASE}/editAgreement`, form)

export const getContractTextconfig = () =>
  get<{ salesContent: string; purchaseContent: string }>(
    '/steel/steel/textconfig/getContractTextconfig',
  )
