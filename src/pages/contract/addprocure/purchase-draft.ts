import type { OwnCompany } from '@common/company'
import { companyParty, CONTRACT_TYPE, partyFields } from '@common/contract'
import type { ContractDraft } from '@common/contract'
import { projectOf } from '../draft'

// prettier-ignore
const EMPTY_FIELDS = [
  'contractName', 'contractCode', 'contractLocation', 'contractTime', 'filesList',
  'filesListContent', 'configProjectIds', 'configAddressId', 'configTimeId', 'sellerName',
  'sellerContactId', 'sellerSpareTel', 'sellerAreaInfo', 'sellerBankList', 'buyerName',
]

/** A new purchase contract has no goods lines. */
export const newPurchaseDraft = (): ContractDraft => ({
  ...Object.fromEntries(EMPTY_FIELDS.map((name) => [name, null])),
  contractContent: '',
  itemList: null,
})

/** The buyer is the own company as it is now, with its first bank account. */
export const buyerFields = (company: OwnCompany) => ({
  ...partyFields('buyer', companyParty(company, company.bankList?.[0])),
  buyerBankList: company.bankList,
  buyerAreaInfo: [company.province, company.city, company.district],
})

/** A stored contract goes back whole; a new one names its project's parts by their ids alone. */
export function purchaseBody(form: ContractDraft): ContractDraft {
  const { configProject, configAddress, configTime, ...withoutNames } = form
  return {
    ...(form.id ? form : withoutNames),
    contractType: CONTRACT_TYPE.purchase,
    project: projectOf(form),
  }
}
