/*
 * Turns the body of an order form into the fields and lines that an order stores, and refuses what
 * is incomplete. `readLines` has to run before `readForm`, because the lines decide which
 * addresses are kept and which payees the order has. For an edit the stored order is passed along,
 * so that copied names, accounts and contacts can be kept instead of being looked up again.
 * Nothing is written here.
 */
import { z } from 'zod'
import type { RelationType } from '@common/company'
import { roundMoney } from '@common/decimal'
import { pick } from '@common/loose'
import {
  addressChecks,
  isServed,
  orderLineChecks,
  ORDER_PAYMENT,
  sameProject,
  type Payee,
  type PlanProject,
} from '@common/purchase-order'
import { membersOf } from '../account/people'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, insist, parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { parseLines } from '../goods-lines/fields'
import { accountOf, contactOf, partnerOf } from '../partners/lookups'
import { ROLE, ROLE_LABELS } from '../partners/records'
import { salesContractFields } from './contract-links'
import { orderLine, orderTotals, type OrderLine } from './lines'
import type { PurchaseOrderRecord, SavedPayee } from './records'
import { payeeFields } from './views'

/**
 * Drafts are parsed with this too, when little of an address may be known. Whether one is complete
 * is left to `addressChecks` in `readAddresses`.
 */
export const receivingAddress = z.object({
  projectId: field.id,
  receiveCompany: field.text,
  receiveName: field.text,
  receiveTel: field.text,
  receiveProvince: field.text,
  receiveCity: field.text,
  receiveDistrict: field.text,
  receiveAddress: field.text,
})

/**
 * The payees' ids are not listed here: `readPayee` puts their names together and reads them from
 * `call.input`.
 */
const orderForm = z.object({
  salesUserId: field.id,
  contractId: field.id,
  project: field.longText,
  receiveName: field.text,
  receiveTel: field.text,
  receiveAddressList: field.list(receivingAddress),
  paymentStatus: field.id,
  paymentPrice: field.number,
})

type Form = z.output<typeof orderForm>

export function readLines(call: Call, projects: PlanProject[]): OrderLine[] {
  const lines = parseLines(orderLine, call.body)
  if (!lines.length) refuse('请添加产品')
  // A project that the order does not have becomes null before the checks run. With projects 4 and
  // 7, a line sent for 9 is checked as one without a project.
  return lines.map((sent) => {
    const line = {
      ...sent,
      projectId: projects.find(({ id }) => id === sent.projectId)?.id ?? null,
    }
    insist(orderLineChecks(line, projects.length > 0))
    return line
  })
}

/** Those that a line serves; every line has one. */
function readAddresses({ receiveAddressList }: Form, lines: OrderLine[]) {
  const served = receiveAddressList.filter((block) => isServed(block, lines))
  if (!lines.every((line) => served.some((block) => sameProject(block, line)))) {
    refuse('请填写收货信息')
  }
  // Only the served addresses are checked, so a half-filled one that no line needs does not stop
  // the save.
  insist(served.flatMap(addressChecks))
  return served
}

function readPayment({ paymentStatus, paymentPrice }: Form) {
  if (paymentStatus === ORDER_PAYMENT.afterDelivery) return { paymentStatus, paymentPrice: 0 }
  if (paymentStatus !== ORDER_PAYMENT.prepaid) return refuse('请选择支付方式')
  // Rounded before the comparison, so an amount that rounds to zero is refused as well.
  const amount = roundMoney(paymentPrice)
  return amount > 0 ? { paymentStatus, paymentPrice: amount } : refuse('请输入预付金额')
}

/** The partner that the body names as a payee, with the ids of its account and contact. */
function readPayee(call: Call, payee: Payee, role: RelationType, stored?: PurchaseOrderRecord) {
  // For `sundery` and `BankId` this reads `sunderyBankId` from the input.
  const idOf = (name: string) => parse(field.id, call.input[payee + name])
  const [bankId, contactId] = [idOf('BankId'), idOf('ContactId')]
  const held = stored?.payees[payee]
  const shown = held && {
    ...payeeFields(stored, payee),
    ...(payee === 'seller' && { sellerCode: held.qualificationNum }),
  }
  // The copy saved with the order stays, without a lookup of the partner, so later changes to the
  // partner's own record do not reach it. The ids still come from the input.
  if (held && keptCopy(shown, call.input)) return { id: idOf('Id'), bankId, contactId, saved: held }

  const partner = partnerOf(call, required(idOf('Id'), `请选择${ROLE_LABELS[role]}`), role)
  // Account and contact may be missing here. `readPayees` insists on an account for carrier and
  // provider, but not for the seller.
  const saved: SavedPayee = {
    name: partner.entName,
    qualificationNum: partner.qualificationNum,
    account: bankId === null ? undefined : accountOf(partner, bankId),
    contact: contactId === null ? undefined : contactOf(partner, contactId),
  }
  return { id: partner.id, bankId, contactId, saved }
}

/** Carrier and provider belong to an order only while it has charges to pay them. */
function readPayees(call: Call, lines: OrderLine[], stored?: PurchaseOrderRecord) {
  // The charges as ordered decide, not what the body names: with a `carrierPrice` of 0, a carrier
  // that was sent is ignored.
  const { carrierPrice, sunderyPrice } = orderTotals(lines)
  const seller = readPayee(call, 'seller', ROLE.supplier, stored)
  const carrier = carrierPrice > 0 ? readPayee(call, 'carrier', ROLE.carrier, stored) : undefined
  const provider = sunderyPrice > 0 ? readPayee(call, 'sundery', ROLE.provider, stored) : undefined
  if (carrier) required(carrier.bankId, '请选择承运商单位银行信息')
  if (provider) required(provider.bankId, '请选择服务商单位银行信息')
  // The ids of an absent carrier or provider are set to null, so an edit that drops the freight
  // also overwrites those of the former carrier.
  return {
    payees: { seller: seller.saved, carrier: carrier?.saved, sundery: provider?.saved },
    sellerId: seller.id!,
    sellerFullName: seller.saved.name,
    sellerBankId: seller.bankId,
    sellerContactId: seller.contactId,
    carrierId: carrier?.id ?? null,
    carrierBankId: carrier?.bankId ?? null,
    carrierContactId: carrier?.contactId ?? null,
    sunderyId: provider?.id ?? null,
    sunderyBankId: provider?.bankId ?? null,
    sunderyContactId: provider?.contactId ?? null,
  }
}

function readSalesUser(call: Call, { salesUserId }: Form, stored?: PurchaseOrderRecord) {
  // A kept user is not looked up among the firm's members. Anyone newly chosen must be one, or the
  // form is refused.
  const kept = keptCopy(stored && pick(stored, ['salesUserId', 'salesUserName']), call.input)
  if (kept) return kept
  if (salesUserId === null) return { salesUserId, salesUserName: '' }
  const user = membersOf(call, call.firmId).find(({ id }) => id === salesUserId)
  return { salesUserId, salesUserName: user?.nickName ?? refuse('请重新选择销售经办人') }
}

/** All that the user decides on an order. */
export function readForm(call: Call, lines: OrderLine[], stored?: PurchaseOrderRecord) {
  const form = parse(orderForm, call.body)
  return {
    ...readPayees(call, lines, stored),
    ...readPayment(form),
    ...readSalesUser(call, form, stored),
    ...salesContractFields(call, form.contractId, stored),
    project: form.project,
    receiveName: form.receiveName,
    receiveTel: form.receiveTel,
    receiveAddressList: readAddresses(form, lines),
  }
}
