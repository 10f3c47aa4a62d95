import type {
  BankAccount,
  BankAccountFields,
  Company,
  CompanyFields,
  Contact,
  OwnCompany,
  Partner,
} from '@common/company'
import { firms, memberList, membersOf, type Firm } from '../account/people'
import type { Context } from '../core/call'
import type { Stored } from '../core/kind'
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
  firms.first(context, { qualificationNum: partner.qualificationNum, isAuth: 1 })

function accountView(account: Stored<BankAccountFields>, holder: CompanyFields): BankAccount {
  const { id, tenantBankName, tenantBankDeposit, tenantOpenNum, tenantBankNum } = account
  const numbers = { tenantBankName, tenantBankDeposit, tenantOpenNum, tenantBankNum }
  return { id, tenantName: holder.entName, tenantTel: holder.tel, ...numbers }
}

const contactView = ({ id, name, tel }: Contact): Contact => ({ id, name, tel })

/** Removed accounts too. */
export function accountById(context: Context, id: unknown) {
  const account = accounts.get(context, id)
  const { companyId } = account
  return accountView(account, partners.find(context, companyId) ?? firms.get(context, companyId))
}

/** Removed contacts too. */
export const contactById = (context: Context, id: unknown) => contactView(contacts.get(context, id))

const offered = <Row extends Stored<Entry>>(entries: Row[]) =>
  entries
    .filter((entry) => !entry.removed)
    .sort((one, other) => (one.firstId ?? one.id) - (other.firstId ?? other.id))

/** The accounts of a partner or of a firm itself, in their order. */
export const accountsOf = (context: Context, companyId: number) =>
  offered(accounts.all(context, { companyId }))

function companyView(context: Context, company: CompanyFields & { id: number }) {
  const { id, entName, qualificationNum, tel, province, city, district, address } = company
  return {
    id,
    entName,
    qualificationNum,
    tel,
    province,
    city,
    district,
    address,
    bankList: accountsOf(context, id).map((account) => accountView(account, company)),
    contactsList: offered(contacts.all(context, { companyId: id })).map(contactView),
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

/** A firm's own contact persons are its members, under their user ids. */
export const ownContacts = (context: Context, firmId: number): Contact[] =>
  membersOf(context, firmId).map(({ id, nickName, phonenumber }) => ({
    id,
    name: nickName,
    tel: phonenumber,
  }))

/** A firm as its own people see it. */
export function ownCompany(context: Context, firmId: number): OwnCompany {
  const defaults = contractDefaults.first(context, { firm: firmId })
  return {
    ...firmView(context, firms.get(context, firmId)),
    tenantId: firmId,
    contactsList: ownContacts(context, firmId),
    contractContent: defaults?.contractContent ?? '',
    filesListContent: defaults?.filesListContent ?? '',
    userList: memberList(context, firmId).map((member) => ({ ...member, id: member.userId })),
  }
}
