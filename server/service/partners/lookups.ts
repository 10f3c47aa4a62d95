import type { Company, Partner, RelationType } from '@common/company'
import type { Member } from '@common/tenant'
import { firms, memberList } from '../account/people'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { accounts, partners, ROLE_LABELS } from './records'
import { accountById, firmBehind, firmView, partnerView } from './views'

// For ids that come from outside: each of these refuses what the caller has no right to.

/** A partner of the caller's firm, in the given role where one is named. */
export function partnerOf(call: Call, id: unknown, role?: RelationType): Partner {
  const partner = partners.own(call, id)
  if (role && partner.relationType !== role) refuse(`该客商不是${ROLE_LABELS[role]}`)
  return partnerView(call, partner)
}

export const accountOf = (company: Company, id: unknown) =>
  company.bankList.find((account) => account.id === Number(id)) ??
  refuse(`请重新选择${company.entName}的银行账户`)

export const contactOf = (company: Company, id: unknown) =>
  company.contactsList.find((contact) => contact.id === Number(id)) ??
  refuse(`请重新选择${company.entName}的联系人`)

type TaxNumbered = { qualificationNum: string }

/** The other firm behind a partner, where the caller's firm can reach it. */
export function reachableFirm(call: Call, partner: TaxNumbered) {
  const firm = firmBehind(call, partner)
  return firm?.id === call.firmId ? undefined : firm
}

/** The firm that a record for this partner is sent to; `fault` is said where there is none. */
export function receiverOf(call: Call, partner: TaxNumbered, fault: string) {
  return reachableFirm(call, partner) ?? refuse(fault)
}

/** Those to whom a record can be pushed; nobody where the partner is not on the service. */
export function usersBehind(call: Call, partner: TaxNumbered): Member[] {
  const firm = reachableFirm(call, partner)
  return firm ? memberList(call, firm.id) : []
}

/** A firm shows its own particulars to the firms that it keeps as partners: its papers name them. */
function showsItself(call: Call, firmId: number) {
  if (firmId === call.firmId) return true
  const { qualificationNum } = firms.get(call, call.firmId)
  return partners.count(call, { firm: firmId, qualificationNum }) > 0
}

/** A partner of the caller's firm, or a firm that shows itself to it. */
export function visibleCompany(call: Call, id: unknown): Company {
  const firm = firms.find(call, id)
  return firm && showsItself(call, firm.id) ? firmView(call, firm) : partnerOf(call, id)
}

/** An account of a company that `visibleCompany` gives. */
export function visibleAccount(call: Call, id: unknown) {
  const { companyId, firmId } = accounts.get(call, id)
  const shown = companyId === firmId && showsItself(call, firmId)
  return accountById(call, shown ? id : accounts.own(call, id).id)
}
