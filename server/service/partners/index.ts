import type { BankInfo, RelationType } from '@common/company'
import { findById } from '@common/loose'
import type { MailList } from '@common/tenant'
import { memberList } from '../account/people'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { bareList, rowsReply } from '../core/reply'
import { filterText, listPage } from '../core/resource'
import { get, post } from '../core/route'
import { addPartner, editPartner, parseRole, removeEntry } from './editing'
import { partnerOf, usersBehind, visibleAccount, visibleCompany } from './lookups'
import { accounts, contacts, partners, ROLE } from './records'
import { seedPartners } from './seed'
import { contactById, ownCompany, ownContacts, partnerView } from './views'

const COMPANY = '/system/tenant/company'

const inRole = ({ firmId }: Call, relationType: RelationType) => ({
  firm: firmId,
  relationType,
})

const directory = (role: RelationType) => (call: Call) =>
  listPage(
    call,
    partners,
    { ...inRole(call, role), search: filterText(call.input.entName) },
    { row: (partner) => partnerView(call, partner) },
  )

const callersCompany = (call: Call) => ownCompany(call, call.firmId)

const mailList = (call: Call): MailList => ({
  userList: memberList(call, call.firmId),
  supplierAmount: partners.count(call, inRole(call, ROLE.supplier)),
  customerAmount: partners.count(call, inRole(call, ROLE.customer)),
  steelCompanyAmount: 0,
  steelContactsAmount: 0,
  steelDriverAmount: 0,
  ...Object.assign({}, ...call.areas.map((area) => area.directorySizes?.(call))),
})

function bankInfo(call: Call): BankInfo {
  const account = visibleAccount(call, call.path.id)
  return {
    bankName: account.tenantBankName,
    bankDeposit: account.tenantBankDeposit,
    bankNum: account.tenantBankNum,
  }
}

/** A member of the caller's firm, or a contact of one of its partners. */
const contact = (call: Call) =>
  findById(ownContacts(call, call.firmId), call.path.id) ??
  contactById(call, contacts.own(call, call.path.id).id)

/**
 * A partner is one firm's record of a company in one role. It stands for the certified firm on the
 * service that has the same tax number, and `reachableFirm` finds that firm to send it something. A
 * record that was saved earlier has copied that number, and is sent by its `addressOf`.
 *
 * Other areas check ids from outside with `partnerOf`, `accountOf` and `contactOf`. They read the
 * ids in stored records with `partnerById`, `accountById` and `contactById`, which also find an
 * account or contact that was removed. Editing one of those removes it and adds a new one, so an id
 * always means what was approved. A firm's own contacts are its members.
 */
export const partnersArea: Area = {
  name: 'partners',
  routes: [
    get(`${COMPANY}/supplierList`, directory(ROLE.supplier)),
    get(`${COMPANY}/customerList`, directory(ROLE.customer)),
    get(`${COMPANY}/providerList`, directory(ROLE.provider)),
    // Orders, dispatch and the fleet must name the same carriers.
    get(`${COMPANY}/carrierList`, directory(ROLE.carrier)),
    get(`${COMPANY}/wuliuCarrierList`, directory(ROLE.carrier)),
    get('/system/syscarrier/list', directory(ROLE.carrier)),

    get(`${COMPANY}/:id`, (call) => visibleCompany(call, call.path.id)),
    get(`${COMPANY}/getMallCompanyinfo/:id/:relationType`, (call) =>
      partnerOf(call, call.path.id, parseRole(call.path)),
    ),
    get('/system/user/selectCompanyUserList/:id', (call) =>
      bareList(usersBehind(call, partnerOf(call, call.path.id))),
    ),
    post(`${COMPANY}/insertCompany`, addPartner),
    post(`${COMPANY}/editMallCompany`, editPartner),
    post(`${COMPANY}/editCompany`, editPartner),

    get(`${COMPANY}/initTenantInfo`, callersCompany),
    post(`${COMPANY}/getCurrentEntInfo`, callersCompany),
    post(`${COMPANY}/steelAppMailList`, mailList),

    get('/system/tenant/bank/list', (call) => rowsReply(callersCompany(call).bankList)),
    get('/system/tenant/bank/:id', (call) => visibleAccount(call, call.path.id)),
    get('/steel/sales/bankinfo/:id', bankInfo),
    post('/system/tenant/bank/ksnList', (call) =>
      bareList(partnerOf(call, call.input.companyId).bankList),
    ),
    post(`${COMPANY}/removeCompanyBank/:id`, removeEntry(accounts)),

    get('/system/company/contacts/steelContlist', (call) =>
      rowsReply(ownContacts(call, call.firmId)),
    ),
    get('/system/company/contacts/:id', contact),
    post(`${COMPANY}/removeCompanyContacts/:id`, removeEntry(contacts)),
  ],
  seed: seedPartners,
}
