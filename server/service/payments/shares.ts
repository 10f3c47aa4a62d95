import { myFixed, sum } from '@common/decimal'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { roomFor } from '../credits/balance'
import { credits } from '../credits/records'
import type { PaymentApplicationRecord, Share } from './records'

/** Spreads `total` over the shares, filling each before the next; their amounts are the limits. */
export function spread(total: number, limits: Share[]): Share[] {
  let rest = total
  return limits.map(({ creditId, amount: limit }) => {
    const amount = Math.min(limit, rest)
    rest = sum([rest, -amount])
    return { creditId, amount }
  })
}

/** The most that a stored application may ask of one of its credits. */
export const roomOn = (context: Context, application: PaymentApplicationRecord, creditId: number) =>
  roomFor(credits.get(context, creditId), 'payment', application.id)

/** Its shares, lowered to what their credits still have room for. */
export const fittingShares = (context: Context, application: PaymentApplicationRecord): Share[] =>
  application.shares.map(({ creditId, amount }) => ({
    creditId,
    amount: Math.min(amount, roomOn(context, application, creditId)),
  }))

/** Less may be owed than when it was saved, or another application may have been quicker. */
export function checkShares(
  context: Context,
  application: PaymentApplicationRecord,
  advice: string,
) {
  for (const { creditId, amount } of application.shares) {
    const room = roomOn(context, application, creditId)
    if (amount <= room) continue
    const { purchaseOrderId } = credits.get(context, creditId)
    refuse(`采购单${purchaseOrderId}现在最多可申请${myFixed(room, 2)}元，${advice}`)
  }
}
