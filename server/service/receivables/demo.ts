import { today } from '@common/days'
import type { Receivable, ReceiptForm } from '@common/receivable'
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { ownCompany } from '../partners/views'
import { demoStatement } from '../statements/demo'
import { RECEIPT_PATH, RECEIVABLE_PATH, receivables } from './records'

// Receivables and receipts for seeds and tests, made through the service's own operations.

/** A statement's receivable, as its page reads it. */
export function receivableOf(actor: Actor, statement: { id: number }) {
  const { id } = receivables.first(actor.call, { statementId: statement.id })!
  return actor.get<Receivable>(`${RECEIVABLE_PATH}/${id}`)
}

/** Records a receipt of today on the firm's first account. */
export const demoReceipt = (
  actor: Actor,
  receivable: { id: number },
  receivePrice: number | string,
  changes: Partial<ReceiptForm> = {},
) =>
  actor.post<{ id: number }>(RECEIPT_PATH, {
    receivableId: receivable.id,
    receivePrice,
    receiveTime: today(),
    receiveBankId: ownCompany(actor.call, actor.call.firmId).bankList[0].id,
    agreementContent: DEMO_FILES.voucher,
    ...changes,
  })

/** The receivable of a new statement over 234026.98 yuan, after one receipt where one is given. */
export async function demoReceivable(demo: Demo, { received }: { received?: number } = {}) {
  const trader = demo.as(PEOPLE.trader)
  const statement = await demoStatement(demo)
  if (received) await demoReceipt(trader, await receivableOf(trader, statement), received)
  return receivableOf(trader, statement)
}
