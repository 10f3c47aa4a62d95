import type { BankAccount, Company } from './company'
import { sumOf, type Figure } from './decimal'
import type { GoodsItem } from './goods-line'
import { findById, pick } from './loose'
import type { ProjectChoice } from './project-config'
import type { Id } from './protocol'
import type { Reviewed } from './review'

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

/** What the service keeps on both; their `status` is one of `CONTRACT`. */
interface ContractState extends Reviewed {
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
  /**
   * Of an electronic contract: the purchase order that it was drawn up for. Such a contract needs
   * neither a project nor an attachment.
   */
  purchaseOrderId?: number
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

/** In a list, `contractContent` and `filesListContent` are left out. */
export interface ContractRow extends ContractFields, ContractState, Signing {
  /** 1 where another firm has pushed the contract to this one. */
  source: number
  /** The supplier's firm, once the contract was pushed to it; none where that is not on the service. */
  otherFirmId?: number | null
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

/** An agreement as its form holds it. */
export type AgreementDraft = { [Name in keyof ContractTerms]: string | null } & {
  id: number | null
  contractId: Id | null
  parentId?: number
  itemList: GoodsItem[]
}

/** A contract as its form holds it. */
export type ContractDraft = Partial<ContractFields> & {
  id?: number
  itemList: GoodsItem[] | null
  /** Always empty: the attachments travel in `filesListContent`. */
  filePickerList?: []
}

export const CONTRACT_TYPE = { purchase: 1, sales: 2 } as const

/** The states of contracts and of their agreements: the dictionary "contract_status". */
export const CONTRACT = {
  draft: 1,
  inApproval: 2,
  rejected: 4,
  approved: 5,
  pushed: 6,
  confirmed: 7,
  returned: 8,
  reopened: 10,
} as const

export const CONTRACT_EDITABLE: number[] = [CONTRACT.draft, CONTRACT.rejected, CONTRACT.reopened]
export const CONTRACT_PUSHABLE: number[] = [CONTRACT.approved, CONTRACT.returned]
/** With its supplier: a purchase contract that can stand for an order's own. */
export const CONTRACT_WITH_SUPPLIER: number[] = [CONTRACT.pushed, CONTRACT.confirmed]
/** The project text and the periods can be changed without a new approval. */
export const CONTRACT_ANNOTATABLE: number[] = [
  ...CONTRACT_EDITABLE,
  CONTRACT.approved,
  CONTRACT.returned,
]
export const CONTRACT_DELETABLE: number[] = [CONTRACT.draft, CONTRACT.rejected]

/** The refusal by which the creation form knows that a contract's number is taken. */
export const DUPLICATE_NUMBER = '该合同号已存在！'

/** The query `type` of the page on which a contract's periods are typed. */
export const PERIODS_PAGE = { adding: 1, changing: 2 } as const

/** `letsignType` and `letsignStatus`, as the e-sign service numbers them. */
export const SIGNING = {
  awaitsSender: { letsignType: 5, letsignStatus: 1 },
  awaitsReceiver: { letsignType: 1, letsignStatus: 2 },
  signed: { letsignType: 1, letsignStatus: 3 },
}

export const signingIs = (
  contract: { letsignType?: number | null; letsignStatus?: number | null },
  { letsignType, letsignStatus }: (typeof SIGNING)[keyof typeof SIGNING],
) => contract.letsignType === letsignType && contract.letsignStatus === letsignStatus

/** The names as they were chosen, run together: "一期,二期新区2024". */
export const projectText = (names: {
  configProject?: string
  configAddress?: string
  configTime?: string
}) => [names.configProject, names.configAddress, names.configTime].join('')

export const sharesAreWhole = (periods: { contractProportion: Figure }[]) =>
  sumOf(periods, (period) => period.contractProportion) === 100

export type ContractSide = 'seller' | 'buyer'

/** One of a contract's two companies. The record holds it flat: `sellerFullName`, `buyerCode` … */
export interface Party {
  Id: number
  FullName: string
  /** The tax number. */
  Code: string
  Tel: string
  Province: string
  City: string
  District: string
  Address: string
  BankId: number
  BankName: string
  BankDeposit: string
  BankNum: string
  ContactName: string
  ContactTel: string
}

export type PartyFields<Of extends ContractSide> = {
  [Name in keyof Party as `${Of}${Name}`]?: Party[Name]
}

export const partyFields = <Of extends ContractSide>(side: Of, party: Partial<Party>) =>
  Object.fromEntries(
    Object.entries(party).map(([name, value]) => [side + name, value]),
  ) as PartyFields<Of>

export const companyParty = (company: Company, account?: BankAccount): Partial<Party> => ({
  Id: company.id,
  FullName: company.entName,
  Code: company.qualificationNum,
  Tel: company.tel,
  Province: company.province,
  City: company.city,
  District: company.district,
  Address: company.address,
  BankId: account?.id,
  BankName: account?.tenantBankName,
  BankDeposit: account?.tenantBankDeposit,
  BankNum: account?.tenantBankNum,
})

const ACCOUNT = ['BankId', 'BankName', 'BankDeposit', 'BankNum'] as const

/** These are missing together or not at all: no account takes its number from another. */
const PARTY_PARTS = [['Tel'], ['Province', 'City', 'District', 'Address'], ACCOUNT] as const

/**
 * What a stored contract lacks of the firm that wrote it, given the firm as it is now: what was
 * registered only later, a name or a tax number that has been put right, and an account in place of
 * one that the firm has no more.
 */
export function missingOwnFields<Of extends ContractSide>(
  contract: ContractParties,
  side: Of,
  company: Company,
): PartyFields<Of> {
  const held = (name: keyof Party) => contract[`${side}${name}`]
  const accounts = company.bankList ?? []
  // A real service may not tell which account it is; then nobody knows that it was closed.
  const isClosed = held('BankId') && !findById(accounts, held('BankId'))
  // One that was mistyped may have been entered anew.
  const renewed = accounts.find(({ tenantBankNum }) => tenantBankNum === held('BankNum'))
  const own = companyParty(company, renewed ?? accounts[0])
  const missing = PARTY_PARTS.filter(
    (names) =>
      (!names.some(held) || (names === ACCOUNT && isClosed)) && names.some((name) => own[name]),
  ).flat()
  const corrected = (['FullName', 'Code'] as const).filter(
    (name) => own[name] && own[name] !== held(name),
  )
  return partyFields(side, pick(own, [...missing, ...corrected]))
}
