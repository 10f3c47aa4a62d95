import type { BankAccount, Company } from '@/api/company'
import { sumOf, type Figure } from './decimal'

export const CONTRACT_APPROVAL = 1
export const AGREEMENT_APPROVAL = 23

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

export const EDITABLE: number[] = [CONTRACT.draft, CONTRACT.rejected, CONTRACT.reopened]
export const DELETABLE: number[] = [CONTRACT.draft, CONTRACT.rejected]

/** The refusal by which the creation form knows that a contract's number is taken. */
export const DUPLICATE_NUMBER = '该合同号已存在！'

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

export type Side = 'seller' | 'buyer'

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

export type PartyFields<Of extends Side> = { [Name in keyof Party as `${Of}${Name}`]?: Party[Name] }

export const partyFields = <Of extends Side>(side: Of, party: Partial<Party>) =>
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
