/*
 * Makes payment applications and edits them. A new one can ask for one or several credits or for
 * the goods credit of an order, and both ways end in `apply`, which holds the amount against what
 * is free and spreads it into shares. An edit works out new shares for the stored record, by
 * `batchShares` or `typedShare`, and takes the total from them. The view fits a batch with the
 * same `fittingShares` as its edit does, so the amount on the page is the one that the edit
 * expects back.
 */
import { z } from 'zod'
import { CREDIT_TYPE } from '@common/credit'
import { myFixed, sumOf } from '@common/decimal'
import { YES } from '@common/flag'
import { joinedOnce, pick } from '@common/loose'
import {
  isBatch,
  PAY_TYPE_LABELS,
  PAYMENT_APPLICATION,
  PAYMENT_APPLICATION_EDITABLE,
  splitIds,
} from '@common/payment-application'
import { OUTDATED } from '@common/protocol'
import { lockedByApproval } from '../approvals/review'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, insist, parse } from '../core/fields'
import { defineFlow } from '../core/flow'
import { refuse } from '../core/reply'
import { freeOf } from '../credits/balance'
import { goodsCreditOf } from '../credits/keeping'
import { credits, type CreditRecord } from '../credits/records'
import { accountOf, partnerOf } from '../partners/lookups'
import { INVOICE_STATUS, purchaseOrders } from '../purchase/records'
import { paymentApplications, paidOn, type PaymentApplicationRecord, type Share } from './records'
import { fittingShares, roomOn, spread } from './shares'

/**
 * Enforced by `editPaymentApplication`, and consulted by the view to decide whether a batch shows
 * its fitted amount.
 */
const paymentApplicationFlow = defineFlow(paymentApplications, {
  edit: {
    from: PAYMENT_APPLICATION_EDITABLE,
    by: 'handler',
    refusal: lockedByApproval(paymentApplications.label),
  },
})

/** A day, as the pages read it back: with a time. */
export const dayAsTime = field.day.transform((day) => (day ? `${day} 00:00:00` : null))

/**
 * An empty payType passes, so that a draft can be saved without it. Submission is what demands it.
 */
const terms = z.object({
  payEndTime: dayAsTime,
  payType: field.id.refine((way) => way === null || way in PAY_TYPE_LABELS, '请选择付款方式'),
  payReason: field.longText,
  remark: field.longText,
  invoiceAgreementContent: field.longText,
})

/**
 * Read when an application is made. An edit does not take these two from the body, so it leaves
 * them as stored.
 */
const invoice = z.object({ hasInvoice: field.flag.transform(String), invoiceTime: field.time })

const NOT_POSITIVE = '金额有误,申请金额不能小于或者等于0'

/**
 * These fields move as one set: an edit takes them all from the stored record or all from the
 * partner, so a name and an account from different times are not mixed.
 */
const PAYEE = [
  'supplierName',
  'supplierBankId',
  'supplierBankName',
  'supplierBankDeposit',
  'supplierBankNum',
  'tenantOpenNum',
] as const

/** The payee's name and account are copied: a later edit of the partner must not redirect money. */
function readForm(
  call: Call,
  supplierId: number,
  bankId: unknown,
  stored?: PaymentApplicationRecord,
) {
  const form = parse(terms, call.body)
  // An account whose numbers change gets a new id.
  const isKept = keptCopy(stored && pick(stored, ['supplierBankId', 'supplierName']), call.input)
  // Returns before the partner is looked up, so changes to its bank list since then do not touch
  // this application.
  if (stored && isKept) return { ...form, ...pick(stored, PAYEE) }
  const payee = partnerOf(call, supplierId)
  const chosenId = parse(field.id, bankId)
  // Without a chosen account the fields below become empty strings. That is accepted for a draft,
  // and submission refuses a missing supplierBankId.
  const account = chosenId === null ? undefined : accountOf(payee, chosenId)
  return {
    ...form,
    supplierName: payee.entName,
    supplierBankId: chosenId,
    supplierBankName: account?.tenantBankName ?? '',
    supplierBankDeposit: account?.tenantBankDeposit ?? '',
    supplierBankNum: account?.tenantBankNum ?? '',
    tenantOpenNum: account?.tenantOpenNum ?? '',
  }
}

function apply(call: Call, chosen: CreditRecord[], totalPrice: number, bankId: unknown) {
  // Spreading follows this order, so the credit with the lowest id is filled first, whatever order
  // the request named them in.
  const owed = [...chosen].sort((one, other) => one.id - other.id)
  // An empty choice is refused here. The first credit's supplier and type are what the others are
  // compared with below.
  const { supplierId, type } = owed[0] ?? refuse('请选择挂帐中的订单')
  // A credit with a negative free amount counts as 0 instead of lowering the others: 100 and -20
  // make 100, not 80.
  const limits = owed.map((credit) => ({
    creditId: credit.id,
    amount: Math.max(freeOf(credit), 0),
  }))
  const free = sumOf(limits, (limit) => limit.amount)
  const used = owed.filter((credit) => freeOf(credit) <= 0)
  const usedOrders = used.map((credit) => credit.purchaseOrderId).join('、')
  // The form leaves them out by itself, and then shows what is left.
  const advice = used.length < owed.length ? '，请核对其余金额后再提交' : ''
  insist([
    [owed.every((credit) => credit.supplierId === supplierId), '请选择同一个供应商'],
    [owed.every((credit) => credit.type === type), '请选择同一种挂账类型'],
    [totalPrice > 0, NOT_POSITIVE],
    [!used.length, `采购单${usedOrders}已没有可申请的挂账金额${advice}`],
    [totalPrice <= free, `申请金额不能大于挂账金额（现为${myFixed(free, 2)}元）`],
  ])
  // The shares decide what is claimed of each credit, and they add up to totalPrice: 180 on two
  // credits with 100 free each is stored as 100 and 80.
  const { id } = paymentApplications.create(call, {
    ...readForm(call, supplierId, bankId),
    ...parse(invoice, call.body),
    status: PAYMENT_APPLICATION.draft,
    supplierId,
    creditType: type,
    creditId: joinedOnce(
      owed.map((credit) => credit.id),
      ',',
    ),
    purchaseOrderId: joinedOnce(
      owed.map((credit) => credit.purchaseOrderId),
      ',',
    ),
    project: joinedOnce(
      owed.map((credit) => credit.project),
      ',',
    ),
    totalPrice,
    shares: spread(totalPrice, limits),
  })
  return { id }
}

/** `idField` names the body's field that holds the credit's id, or several joined by ",". */
export const applyOnCredits = (idField: 'id' | 'ids') => (call: Call) => {
  // The Set drops repeated ids. Without it a credit with 4000 free that is named twice would seem
  // to allow 8000.
  const ids = new Set(splitIds(parse(field.longText, call.input[idField])).map(Number))
  const chosen = [...ids].map((id) => credits.own(call, id))
  return apply(call, chosen, parse(field.money, call.input.applyPrice), call.input.supplierBankId)
}

/** An amount of 0 leaves all of the order on account, where it already is. */
export function applyOnOrder(call: Call) {
  const order = purchaseOrders.own(call, call.input.purchaseOrderId)
  // Looked up before the amount is read, so an order without a goods credit is refused even when 0
  // is asked for.
  const credit = goodsCreditOf(call, order) ?? refuse('采购单上传合同后才能申请付款')
  const amount = parse(field.money, call.input.totalPrice)
  if (amount !== 0) return apply(call, [credit], amount, call.input.bankId)
}

/** An order that has another supplier by now tells of that one's invoices. */
const isInvoiced = (call: Call, application: PaymentApplicationRecord) =>
  application.creditType === CREDIT_TYPE.seller &&
  splitIds(application.purchaseOrderId)
    .map((id) => purchaseOrders.get(call, id))
    .every(
      ({ invoiceStatus, sellerId }) =>
        invoiceStatus === INVOICE_STATUS.all && sellerId === application.supplierId,
    )

/** The form cannot change the amount of a batch, so it shows what still fits, and that is stored. */
export function paymentApplicationView(application: PaymentApplicationRecord, call: Call) {
  const isFitted = isBatch(application) && paymentApplicationFlow.allows(application, 'edit')
  // Both false and 0 spread to nothing below, so a batch with no room left shows its stored amount
  // instead of 0.
  const fitting = isFitted && sumOf(fittingShares(call, application), (share) => share.amount)
  return {
    ...application,
    ...(fitting && { totalPrice: fitting }),
    ...(isInvoiced(call, application) && { hasInvoice: String(YES) }),
  }
}

/**
 * The amount sent is compared and not adopted: it shows that the user has seen the sum about to be
 * stored. If shares of 100 and 80 now fit as 90 and 80, a form that still sends 180 is refused and
 * has to be opened again at 170.
 */
function batchShares(call: Call, application: PaymentApplicationRecord): Share[] {
  const shares = fittingShares(call, application)
  const fitting = sumOf(shares, (share) => share.amount)
  if (!fitting) refuse('这些挂账已没有可申请的金额')
  const shown = parse(field.money, call.input.totalPrice)
  if (shown !== fitting) {
    refuse(`挂账金额已变动，现在可申请${myFixed(fitting, 2)}元，请重新打开后再操作`, OUTDATED)
  }
  return shares
}

/**
 * Reads the first share alone, so it suits an application on a single credit. What was paid is the
 * lower bound: with 3000 paid, 2999.99 is refused. With nothing paid that bound is 0, which is why
 * the test for a positive amount is still needed.
 */
function typedShare(call: Call, application: PaymentApplicationRecord): Share[] {
  const [{ creditId }] = application.shares
  const amount = parse(field.money, call.input.totalPrice)
  const [paid, room] = [paidOn(call, application), roomOn(call, application, creditId)]
  insist([
    [amount > 0, NOT_POSITIVE],
    [amount >= paid, `申请金额不能小于已付金额（${myFixed(paid, 2)}元）`],
    [amount <= room, `申请金额不能大于挂账金额（最多${myFixed(room, 2)}元）`],
  ])
  return [{ creditId, amount }]
}

/**
 * State and handler are checked before any share is worked out. The supplier stays that of the
 * stored application, and totalPrice is summed from the new shares so that the two cannot drift
 * apart.
 */
export function editPaymentApplication(call: Call) {
  const application = paymentApplications.own(call, call.input.id)
  paymentApplicationFlow.check(call, application, 'edit')
  const shares = (isBatch(application) ? batchShares : typedShare)(call, application)
  paymentApplications.update(call, application, {
    ...readForm(call, application.supplierId, call.input.supplierBankId, application),
    shares,
    totalPrice: sumOf(shares, (share) => share.amount),
  })
}
