/*
 * Turns what a client sends into the fields a contract or an agreement stores, and refuses input
 * that breaks a rule. `readContract` joins the terms, the settings, the project and both parties:
 * the partner is found by the id sent, the own firm in its register or in the stored copy. Nothing
 * is written here, so callers store the result and add what a client may not decide, such as the
 * state.
 */
import { z } from 'zod'
import type { RelationType } from '@common/company'
import {
  companyParty,
  CONTRACT_TYPE,
  DUPLICATE_NUMBER,
  missingOwnFields,
  partyFields,
  sharesAreWhole,
  type ContractSide,
} from '@common/contract'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, filled, parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { accountOf, partnerOf } from '../partners/lookups'
import { ROLE, ROLE_LABELS } from '../partners/records'
import { ownCompany } from '../partners/views'
import { readProject } from './projects'
import { contracts, partyOn, type ContractRecord } from './records'

const terms = z.object({
  contractName: filled('请输入合同名称'),
  contractCode: filled('请输入合同编号'),
  contractLocation: filled('请输入签订地点'),
  contractTime: field.day,
  contractContent: field.longText,
  project: field.longText,
  filesListContent: field.longText,
})

/** What contracts and agreements have in common. */
export const readTerms = (call: Call) => parse(terms, call.body)

export function ownParty<Of extends ContractSide>(call: Call, side: Of) {
  const company = ownCompany(call, call.firmId)
  return partyFields(side, companyParty(company, company.bankList[0]))
}

/** The form names a partner and its account by their ids; their particulars are ours. */
function partnerParty(call: Call, side: ContractSide, role: RelationType, stored?: ContractRecord) {
  // A copy that can be kept is returned before the partner is looked up, so later changes to the
  // partner's entry do not slip into a contract that is merely edited.
  const kept = keptCopy(stored && partyOn(stored, side), call.input)
  if (kept) return kept
  // Fields are named by side, so `Id` on the buyer's side reads `buyerId`.
  const sent = (name: string) => call.input[side + name]
  const partner = partnerOf(call, required(sent('Id'), `请选择${ROLE_LABELS[role]}`), role)
  return partyFields(side, {
    ...companyParty(partner, accountOf(partner, parse(field.id, sent('BankId')))),
    ContactName: parse(field.text, sent('ContactName')),
    ContactTel: parse(field.text, sent('ContactTel')),
  })
}

const settings = z.object({
  contractType: z.literal([CONTRACT_TYPE.purchase, CONTRACT_TYPE.sales]),
  presellStatus: field.flag,
  periodSettlementFlag: field.flag,
})

/** A stored contract keeps its own side as it was, and gets what it lacks. */
const ownSide = (call: Call, side: ContractSide, stored?: ContractRecord) =>
  stored ? missingOwnFields(stored, side, ownCompany(call, call.firmId)) : ownParty(call, side)

/** The editable fields of a new contract, or of the `stored` one. */
export function readContract(call: Call, stored?: ContractRecord) {
  // The project is spread last, so its fields win over a text of the same name among the terms.
  const form = { ...readTerms(call), ...parse(settings, call.body), ...readProject(call, stored) }
  if (stored && stored.contractType !== form.contractType) refuse('合同类型不能修改')
  const namesake = contracts.first(call, { firm: call.firmId, contractCode: form.contractCode })
  // An edited contract finds itself under its own number, which is fine. A new one has no id to
  // match, so any namesake in the firm refuses it.
  if (namesake && namesake.id !== stored?.id) refuse(DUPLICATE_NUMBER)

  if (form.contractType === CONTRACT_TYPE.purchase) {
    // A contract that stems from a purchase order may do without the attachment.
    if (!stored?.purchaseOrderId) required(form.filesListContent, '请上传合同附件')
    const supplier = partnerParty(call, 'seller', ROLE.supplier, stored)
    return { ...form, ...supplier, ...ownSide(call, 'buyer', stored) }
  }
  required(form.contractTime, '请选择签订时间')
  const customer = partnerParty(call, 'buyer', ROLE.customer, stored)
  return { ...form, ...customer, ...ownSide(call, 'seller', stored) }
}

const period = z.object({ contractDays: field.days, contractProportion: field.number })

export function readPeriods(call: Call) {
  const periods = parse(field.list(period), call.input.steelContractPricing)
  const figures = periods.flatMap((row) => Object.values(row))
  // Must be checked apart from the sum, as a negative share can hide in a total of 100.
  if (figures.some((figure) => Number(figure) < 0)) refuse('账期天数和回款比例不能小于0')
  if (!sharesAreWhole(periods)) refuse('回款比例总和必须为100%')
  // Numbers follow the order sent, starting at 1.
  return periods.map((row, at) => ({ ...row, contractNumber: at + 1 }))
}
