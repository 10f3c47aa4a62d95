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
export const addAgreement = (form: AgreementDraft) => post(`${BASE}/addAgreement`, form)
export const editAgreement = (form: AgreementDraft) => put(`${BASE}/editAgreement`, form)

export const getContractTextconfig = () =>
  get<{ salesContent: string; purchaseContent: string }>(
    '/steel/steel/textconfig/getContractTextconfig',
  )
