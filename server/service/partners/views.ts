import type {
  BankAccount,
  Company,
  CompanyFields,
  Contact,
  OwnCompany,
  Partner,
} from '@/api/company'
import type { Member } from '@/api/tenant'
import { firms, membersOf, realNameOf, type Firm } from '../account/people'
import type { Context } from '../core/call'
import type { Kind } from '../core/kind'
import {
  accounts,
  contacts,
  contractDefaults,
  partners,
  type Entry,
  type PartnerRecord,
} from './records'

// Nothing here checks a right: these are for ids that come from stored records.

/** The firm on the service that a partner stands for. Only certification proves a tax number. */
export const firmBehind = (context: Context, partner: { qualificationNum: string }) =>
  firms.first(context, { key: partner.qualificationNum, equal: { isAuth: 1 } })

export const memberList = (context: Context, firmId: number): Member[] =>
  membersOf(context, firmId).map((user) => ({
    userId: user.id,
    nickName: user.nickName,
    realName: realNameOf(user),
    avatar: user.avatar,
  }))

/** Removed accounts too. */
export function accountById(context: Context, accountId: unknown): BankAccount {
  const { id, companyId, tenantBankName, tenantBankDeposit, tenantOpenNum, tenantBankNum } =
    accounts.get(context, accountId)
  const holder = partners.find(context, companyId) ?? firms.get(context, companyId)
  return {
    id,
    tenantName: holder.entName,
    tenantTel: holder.tel,
    tenantBankName,
    tenantBankDeposit,
    tenantOpenNum,
    tenantBankNum,
  }
}

/** Removed contacts too. */
export function contactById(context: Context, contactId: unknown): Contact {
  const { id, name, tel } = contacts.get(context, contactId)
  return { id, name, tel }
}

function companyView(context: Context, company: CompanyFields & { id: number }) {
  const { id, entName, qualificationNum, tel, province, city, district, address } = company
  const offered = <Fields extends Entry>(kind: Kind<Fields>) =>
    kind.all(context, { parent: id }).filter((entry) => !entry.removed)
  return {
    id,
    entName,
    qualificationNum,
    tel,
    province,
    city,
    district,
    address,
    bankList: offered(accounts).map((account) => accountById(context, account.id)),
    contactsList: offered(contacts).map((contact) => contactById(context, contact.id)),
  }
}

export function partnerView(context: Context, partner: PartnerRecord): Partner {
  const company = companyView(context, partner)
  const firm = firmBehind(context, partner)
  return {
    ...company,
    relationType: partner.relationType,
    isSettleIn: firm ? 1 : 0,
    // No form asks for the legal representative, so the first contact stands in.
    corporateName: firm?.corporateName || (company.contactsList[0]?.name ?? ''),
  }
}

export const firmView = (context: Context, firm: Firm): Company => ({
  ...companyView(context, firm),
  corporateName: firm.corporateName,
})

export const partnerById = (context: Context, id: unknown) =>
  partnerView(context, partners.get(context, id))

/** A firm as its own people see it. */
export function ownCompany(context: Context, firmId: number): OwnCompany {
  const defaults = contractDefaults.first(context, { firm: firmId })
  return {
    ...firmView(context, firms.get(context, firmId)),
    tenantId: firmId,
    contractContent: defaults?.contractContent ?? '',
    filesListContent: defaults?.filesListContent ?? '',
    userList: memberList(context, firmId).map((member) => ({ ...member, id: member.userId })),
  }
}
