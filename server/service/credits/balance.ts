import { CREDIT } from '@common/credit'
import { sum, sumOf } from '@common/decimal'
import type { Claim, StoredCredit } from './records'

// The arithmetic between what a credit is worth and the claims on it. Nothing here is stored.

type Account = Pick<StoredCredit, 'actualPrice' | 'claims'>

/** The money that has gone out on a share, or come back on a refund. */
function moved({ way, standing, amount, paid = 0 }: Claim) {
  if (way === 'payment') return paid
  return standing === 'approved' ? amount : 0
}

const claimed = (claim: Claim) => (claim.standing === 'rejected' ? moved(claim) : claim.amount)

function total({ claims }: Account, way: Claim['way'], figure: (claim: Claim) => number) {
  return sumOf(claims, (claim) => (claim.way === way ? figure(claim) : 0))
}

const paidOf = (credit: Account) => total(credit, 'payment', moved)
const refundedOf = (credit: Account) => total(credit, 'refund', moved)

/** What the payee has been paid and has not given back. */
export const netPaidOf = (credit: Account) => sum([paidOf(credit), -refundedOf(credit)])

/** What can still be applied for; below 0 where more was applied for than is owed by now. */
export const freeOf = (credit: Account) =>
  sum([credit.actualPrice, refundedOf(credit), -total(credit, 'payment', claimed)])

/** What was paid beyond what is owed, and has not been asked back. */
export const overOf = (credit: Account) =>
  sum([paidOf(credit), -total(credit, 'refund', claimed), -credit.actualPrice])

/**
 * The most that the application or refund `id` may claim when it is saved, submitted or approved.
 * Other drafts are left out, or two of them could block each other. What it has paid always fits.
 */
export function roomFor(credit: Account, way: Claim['way'], id: number) {
  const own = credit.claims.find((claim) => claim.id === id)
  const claims = credit.claims
    .filter((claim) => claim !== own)
    .map((claim): Claim =>
      claim.standing === 'draft' ? { ...claim, standing: 'rejected' } : claim,
    )
  if (way === 'refund') return Math.max(overOf({ ...credit, claims }), 0)
  return Math.max(freeOf({ ...credit, claims }), own?.paid ?? 0)
}

function balanceOf(credit: Account) {
  const [free, over] = [freeOf(credit), overOf(credit)]
  if (free > 0) return free
  return over > 0 ? -over : 0
}

function statusOf(credit: Account, balance: number) {
  if (balance) return balance > 0 ? CREDIT.onAccount : CREDIT.awaitsRefund
  return netPaidOf(credit) === credit.actualPrice ? CREDIT.settled : CREDIT.inProgress
}

/** The fields of a credit that follow from its worth and its claims. */
export function balanceFields(credit: Account) {
  const balancePrice = balanceOf(credit)
  return {
    applyPrice: total(credit, 'payment', claimed),
    payedPrice: paidOf(credit),
    refundPrice: total(credit, 'refund', claimed),
    balancePrice,
    status: statusOf(credit, balancePrice),
  }
}
