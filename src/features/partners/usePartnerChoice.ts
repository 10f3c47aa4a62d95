/*
 * Walks a user from a partner to one of its bank accounts and one of its contacts, and hands the
 * joined result to `done`. A partner with exactly one of each is finished at once; otherwise
 * `partner` and then `account` hold what has been picked until `chooseContact` completes it. All
 * reads go through `read`, which drops a reply that a later move has overtaken.
 */
import { shallowRef } from 'vue'
import type { BankAccount, Company, Contact, PartnerPick, RelationType } from '@common/company'
import type { ApiResult } from '@common/protocol'
import { getBankinfo, getContacts, getGoodsDetail } from '@/api/company'
import { toast } from '@/kit/feedback'

/**
 * `firstChoice` in the payees passes empty objects for absent lists, which leaves the bank and
 * contact fields undefined.
 */
export const partnerPick = (
  partner: Company,
  account: BankAccount,
  contact: Contact,
): PartnerPick => ({
  sellerId: partner.id,
  entName: partner.entName,
  sellerCode: partner.qualificationNum,
  sellerTel: partner.tel,
  province: partner.province,
  city: partner.city,
  district: partner.district,
  address: partner.address,
  sellerBankId: account.id,
  bankName: account.tenantBankName,
  bankDeposit: account.tenantBankDeposit,
  bankNum: account.tenantBankNum,
  sellerContactId: contact.id,
  contactsName: contact.name,
  contactsTel: contact.tel,
})

/** The steps from a partner over one of its accounts to one of its contacts. */
export function usePartnerChoice(done: (pick: PartnerPick) => void) {
  const partner = shallowRef<Company>()
  const account = shallowRef<BankAccount>()
  let moves = 0

  /** Undefined once the user has moved on, or one company's account would join another's name. */
  async function read<Data>(call: Promise<ApiResult<Data>>) {
    const move = ++moves
    const { code, data } = await call
    // Two quick choices make `moves` 2, so the first reply, still holding 1, is dropped.
    return code === 200 && move === moves ? data : undefined
  }

  async function choosePartner(id: number, relationType: RelationType) {
    const company = await read(getGoodsDetail(id, relationType))
    if (!company) return
    const { bankList: accounts, contactsList: contacts } = company
    const gaps = [!accounts.length && '银行信息未完善', !contacts.length && '联系人信息未完善']

    if (gaps.some(Boolean)) toast(gaps.filter(Boolean).join('\n'))
    // Two accounts and no contact still open the choice, after the toast; one account and no
    // contact end here with nothing set.
    if (accounts.length > 1 || contacts.length > 1) partner.value = company
    else if (accounts[0] && contacts[0]) done(partnerPick(company, accounts[0], contacts[0]))
  }

  async function chooseAccount(id: number) {
    const chosen = await read(getBankinfo(id))
    if (chosen) account.value = chosen
  }

  async function chooseContact(id: number) {
    const contact = await read(getContacts(id))
    // Needs both earlier steps done, as nothing here checks that `partner` and `account` are set.
    if (contact) done(partnerPick(partner.value!, account.value!, contact))
  }

  function stepBack() {
    // Counting a move makes a read under way come back as undefined, so it cannot undo the step.
    moves++
    if (account.value) account.value = undefined
    else partner.value = undefined
  }

  function restart() {
    moves++
    partner.value = account.value = undefined
  }

  return { partner, account, choosePartner, chooseAccount, chooseContact, stepBack, restart }
}
