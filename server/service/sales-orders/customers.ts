import { z } from 'zod'
import type { BankAccount, Contact, Partner } from '@common/company'
import { pick } from '@common/loose'
import { buyerFields, NO_BUYER, type Buyer } from '@common/sales-order'
import { firms } from '../account/people'
import type { ContractRecord } from '../contracts/records'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, parse } from '../core/fields'
import { accountOf, contactOf, partnerOf } from '../partners/lookups'
import { partners, ROLE } from '../partners/records'
import { partnerView } from '../partners/views'

const customerNumbered = (call: Call, qualificationNum = '') =>
  partners.first(call, { qualificationNum, firm: call.firmId, relationType: ROLE.customer })

/**
 * A pushed contract was written by the customer, so only a tax number names our record of it: the one
 * that the customer has today or, failing that, the contract's.
 */
export function customerOf(call: Call, contract: ContractRecord): Partner | undefined {
  const record =
    contract.firmId === call.firmId
      ? partners.find(call, contract.buyerId)
      : (customerNumbered(call, firms.get(call, contract.firmId).qualificationNum) ??
        customerNumbered(call, contract.buyerCode))
  return record && partnerView(call, record)
}

/** The account and the contact that the contract names, or else the customer's first. */
export function buyerOnContract(customer: Partner, contract: ContractRecord): Buyer {
  const { bankList, contactsList } = customer
  const account: BankAccount | undefined =
    bankList.find(({ tenantBankNum }) => tenantBankNum === contract.buyerBankNum) ?? bankList[0]
  const contact: Contact | undefined =
    contactsList.find(({ name }) => name === contract.buyerContactName) ?? contactsList[0]
  return buyerFields(customer, account, contact)
}

const choice = z.object({ buyerId: field.id, buyerBankId: field.id, buyerContactId: field.id })

/** The customer that the body names. An order that keeps its choice keeps it as it was saved. */
export function readBuyer(call: Call, saved?: Buyer): Buyer {
  const { buyerId, buyerBankId, buyerContactId } = parse(choice, call.body)
  if (buyerId === null) return NO_BUYER
  const kept = keptCopy(saved && pick(saved, Object.keys(NO_BUYER) as (keyof Buyer)[]), call.input)
  if (kept) return kept
  const customer = partnerOf(call, buyerId, ROLE.customer)
  return buyerFields(
    customer,
    buyerBankId === null ? undefined : accountOf(customer, buyerBankId),
    buyerContactId === null ? undefined : contactOf(customer, buyerContactId),
  )
}
