/*
 * Builds what the contract forms need: a party from a picked partner, the checks on required
 * fields, and the body of a sales contract. The body's line amounts and totals are worked out anew
 * from the form's lines each time it is built, so the form does not have to keep them up to date.
 */
import type { Check } from '@common/check'
import type { PartnerPick } from '@common/company'
import { CONTRACT_TYPE, projectText, type ContractDraft, type Party } from '@common/contract'
import { documentTotals, withTotal, type GoodsItem } from '@common/goods-line'
import { money, weight } from '@/utils/format'

export type SalesDraft = ContractDraft & { itemList: GoodsItem[] }

/**
 * The keys name no side, so the same party can be put in as buyer or as seller.
 */
export const pickedParty = (pick: PartnerPick): Party => ({
  Id: pick.sellerId,
  FullName: pick.entName,
  Code: pick.sellerCode,
  Tel: pick.sellerTel,
  Province: pick.province,
  City: pick.city,
  District: pick.district,
  Address: pick.address,
  BankId: pick.sellerBankId,
  BankName: pick.bankName,
  BankDeposit: pick.bankDeposit,
  BankNum: pick.bankNum,
  ContactName: pick.contactsName,
  ContactTel: pick.contactsTel,
})

export const nameChecks = (form: ContractDraft): Check[] => [
  [form.contractName, '请输入合同名称'],
  [form.contractCode, '请输入合同编号'],
]

/** The contract's own text, which may have been reworded since its parts were chosen. */
export const projectOf = (form: ContractDraft) => form.project || projectText(form)

export const projectChecks = (form: ContractDraft): Check[] => [
  [form.configProjectIds, '请选择配置项目名称'],
  [form.configAddressId, '请选择配置项目地址'],
  [form.configTimeId, '请选择配置项目时间'],
]

/** The form with all that follows from it, as it is sent. */
export function salesBody(form: SalesDraft) {
  const { totalWeight, totalMoney } = documentTotals(form.itemList)
  // Without lines the totals go out as undefined rather than as a formatted zero.
  const hasLines = form.itemList.length > 0
  return {
    ...form,
    contractType: CONTRACT_TYPE.sales,
    project: projectOf(form),
    itemList: form.itemList.map(withTotal),
    totalWeight: hasLines ? weight(totalWeight) : undefined,
    totalMoney: hasLines ? money(totalMoney) : undefined,
  }
}
