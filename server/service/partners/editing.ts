import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { plainTaxNumber, type RelationType } from '@common/company'
import type { Call } from '../core/call'
import { field, filled, parse } from '../core/fields'
import type { FirmKind, Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { accounts, contacts, partners, ROLE, ROLE_LABELS, type Entry } from './records'

const partnerBody = z.object({
  entName: filled('请输入公司名称'),
  qualificationNum: filled('请输入统一社会信用代码').transform(plainTaxNumber),
  tel: filled('请输入联系电话'),
  province: field.text,
  city: field.text,
  district: field.text,
  address: field.text,
  bankList: field.list(
    z.object({
      id: field.id,
      tenantBankName: filled('请输入银行名称'),
      tenantBankDeposit: filled('请输入开户行'),
      tenantOpenNum: field.text,
      tenantBankNum: filled('请输入银行账号'),
    }),
  ),
  contactsList: field.list(
    z.object({ id: field.id, name: filled('请输入联系人姓名'), tel: filled('请输入联系人手机号') }),
  ),
})

const role = field.id.pipe(z.enum(ROLE))

export const parseRole = (input: unknown) =>
  parse(z.object({ relationType: role }), input).relationType

/** The entry as it has been changed since. */
function latest(call: Call, kind: FirmKind<Entry>, entry: Owned<Entry>) {
  while (entry.successorId) entry = kind.get(call, entry.successorId)
  return entry
}

/**
 * Adds the new entries. One that has changed is removed and added anew, so that the records which
 * name it by its id keep it as it was approved. Removing alone is a call of its own.
 */
function saveEntries<Fields extends object>(
  call: Call,
  kind: FirmKind<Entry & Fields>,
  companyId: number,
  entries: (NoInfer<Fields> & { id: number | null })[],
) {
  const stored: FirmKind<Entry> = kind
  for (const { id, ...fields } of entries) {
    const entry = { ...fields, companyId, removed: false } as Entry & Fields
    // The form may have been open while somebody else changed the entry.
    const former = id === null ? undefined : latest(call, stored, stored.own(call, id))
    if (former && former.companyId !== companyId) refuse(`${kind.label}不属于该客商`)
    if (former && isDeepStrictEqual(former, { ...former, ...entry })) continue
    const successorId = kind.create(call, { ...entry, firstId: former?.firstId ?? former?.id }).id
    if (former) stored.update(call, former, { removed: true, successorId })
  }
}

function save(call: Call, relationType: RelationType, stored?: { id: number }) {
  const { bankList, contactsList, ...fields } = parse(partnerBody, call.input)
  const twin = partners.first(call, {
    firm: call.firmId,
    qualificationNum: fields.qualificationNum,
    relationType,
  })
  if (twin && twin.id !== stored?.id) {
    refuse(`该信用代码已用于${ROLE_LABELS[relationType]}“${twin.entName}”`)
  }

  const { id } = stored
    ? partners.update(call, stored, fields)
    : partners.create(call, { ...fields, relationType })
  saveEntries(call, accounts, id, bankList)
  saveEntries(call, contacts, id, contactsList)
  return { id }
}

export const addPartner = (call: Call) => save(call, parseRole(call.input))

export function editPartner(call: Call) {
  const partner = partners.own(call, call.input.id)
  return save(call, partner.relationType, partner)
}

/** Removes the account or contact that the path names; a firm's own are not removed this way. */
export const removeEntry = (kind: FirmKind<Entry>) => (call: Call) => {
  const entry = kind.own(call, call.path.id)
  call.subjects.add(partners.own(call, entry.companyId).id)
  kind.update(call, latest(call, kind, entry), { removed: true })
}
