/*
 * Keeps payables and claims in step with the applications, payments and credits that they depend
 * on. A stored application or a changed payment leads to `keepApplication`, which settles the
 * payable first and then posts a claim for each share. A changed credit leads to
 * `lapseApplications`, which looks at the applications that claim it. One can set off the other,
 * so an application's state is read again where it may have moved.
 */
import { UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import { PAYEE_ACCOUNT_FIELDS } from '@common/credit'
import { sum } from '@common/decimal'
import { pick } from '@common/loose'
import { PAYABLE } from '@common/payment'
import { PAYMENT_APPLICATION as STATUS } from '@common/payment-application'
import { keepLapsed, LAPSED } from '../approvals/lapsing'
import type { Context } from '../core/call'
import { claimantsOf, postClaim } from '../credits/claims'
import type { Claim, CreditRecord } from '../credits/records'
import {
  paymentApplications,
  paidOn,
  payableOf,
  payables,
  type PaymentApplicationRecord,
} from './records'
import { fittingShares, spread } from './shares'

/**
 * A lapsed application stands like a rejected one, and a reopened one like a draft.
 */
function standingOf({ status, examineStatus }: PaymentApplicationRecord): Claim['standing'] {
  if (status === STATUS.approved) return 'approved'
  if (status === STATUS.rejected || status === LAPSED) return 'rejected'
  if (status !== STATUS.inApproval) return 'draft'
  // A request to modify it changes nothing until it is adopted.
  return examineStatus === UNDER_MODIFICATION_APPROVAL ? 'approved' : 'pending'
}

/**
 * An existing payable receives these just while the application stands approved, so an account
 * edited after reopening does not reach it before the next approval.
 */
const approvedTerms = (application: PaymentApplicationRecord) => ({
  ...pick(application, ['firmId', 'sysUserId', 'sysUserName', 'purchaseOrderId', 'creditId']),
  ...pick(application, PAYEE_ACCOUNT_FIELDS),
  ...pick(application, ['tenantOpenNum', 'payEndTime', 'project']),
  payapplyId: application.id,
})

/** Only approval gives a payable its amount and its account. Reopened, it holds what was paid. */
function keepPayable(context: Context, application: PaymentApplicationRecord, payedPrice: number) {
  const payable = payableOf(context, application)
  const isApproved = standingOf(application) === 'approved'
  // With 8000 approved and 3000 paid, the payable has a total of 8000 and 5000 open. Reopened, it
  // has 3000 and 0.
  const totalPrice = isApproved ? application.totalPrice : payedPrice
  if (!totalPrice) {
    if (!payable) return
    // Removed before the application is updated: storing the application leads here again, and by
    // then no payable is found and the method returns.
    payables.remove(context, payable)
    // Approved anew, it is there again for whoever has its page open.
    return void paymentApplications.update(context, application, { payableId: payable.id })
  }

  const balancePrice = sum([totalPrice, -payedPrice])
  // A closed payable stays closed just while its balance is 0. If a payment is deleted or a higher
  // amount approved, it counts as paying or unpaid again.
  const staysClosed = payable?.status === PAYABLE.closed && !balancePrice
  const openStatus = payedPrice ? PAYABLE.paying : PAYABLE.unpaid
  const status = staysClosed ? PAYABLE.closed : openStatus
  const figures = { status, totalPrice, payedPrice, balancePrice }
  if (!payable) {
    const fields = { ...approvedTerms(application), ...figures }
    return void payables.insert(context, fields, application.payableId)
  }
  payables.update(context, payable, { ...(isApproved && approvedTerms(application)), ...figures })
}

/** An application and its payments decide its payable, and what it claims of each credit. */
export function keepApplication(context: Context, application: PaymentApplicationRecord) {
  const paid = paidOn(context, application)
  keepPayable(context, application, paid)

  const { id } = application
  const particulars = pick(application, ['payEndTime', 'payReason', 'invoiceAgreementContent'])
  // What was paid is divided over the shares: 3000 paid on a single share of 8000 gives that share
  // 3000.
  const paidShares = spread(paid, application.shares)
  for (const [at, { creditId, amount }] of application.shares.entries()) {
    // Entering the share before this one may have made the application lapse.
    const standing = standingOf(paymentApplications.get(context, id))
    const claim: Claim = { id, way: 'payment', standing, amount, paid: paidShares[at].amount }
    postClaim(context, creditId, claim, particulars)
  }
}

export function lapseApplications(context: Context, credit: CreditRecord) {
  for (const id of claimantsOf(credit, 'payment')) {
    const application = paymentApplications.get(context, id)
    // One share with room is enough to keep a batch from lapsing, since an edit can lower it to
    // what fits.
    const fitsInPart = () => fittingShares(context, application).some((share) => share.amount)
    keepLapsed(context, paymentApplications, application, fitsInPart)
  }
}

export const keepAfterPayment = (context: Context, { payapplyId }: { payapplyId: number }) =>
  keepApplication(context, paymentApplications.get(context, payapplyId))
