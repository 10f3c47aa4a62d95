import type { CreditFields } from '@common/credit'
import type { Context } from '../core/call'
import { purchaseOrders } from '../purchase/records'
import { balanceFields } from './balance'
import { awaitPrepayment, isPrepaid, releaseIfPrepaid } from './prepayment'
import { credits, creditsOf, type Claim, type CreditRecord } from './records'

type Particulars = Pick<CreditFields, 'payEndTime' | 'payReason' | 'invoiceAgreementContent'>

/**
 * Enters what an application or a refund asks of a credit now, in place of what it asked before.
 * The credit shows the `particulars` of its newest application.
 */
export function postClaim(
  context: Context,
  creditId: number,
  claim: Claim,
  particulars?: Particulars,
) {
  const credit = credits.get(context, creditId)
  const order = purchaseOrders.get(context, credit.purchaseOrderId)
  const wasPrepaid = isPrepaid(context, order)

  const claims = [...credit.claims.filter(({ id }) => id !== claim.id), claim]
  const isNewest = claims.every(({ id, way }) => way !== claim.way || id <= claim.id)
  credits.update(context, credit, {
    claims,
    ...balanceFields({ ...credit, claims }),
    ...(isNewest && particulars),
  })

  if (wasPrepaid && claim.way === 'payment') awaitPrepayment(context, order)
  releaseIfPrepaid(context, order)
}

export const claimantsOf = ({ claims }: CreditRecord, way: Claim['way']) =>
  claims.filter((claim) => claim.way === way).map((claim) => claim.id)

/** The ids of the payment applications that have a share in an order. */
export const applicationIdsOf = (context: Context, order: { id: number }) =>
  creditsOf(context, order).flatMap((credit) => claimantsOf(credit, 'payment'))
