import { BILL } from '@common/sales-bill'
import type { SalesTerms } from '@common/sales-line'
import type { Statement } from '@common/statement'
import { PEOPLE } from '../account/seed'
import { demoBill, type BillSketch } from '../bills/demo'
import type { Actor, Demo } from '../core/demo'
import { STATEMENT_PATH, statements } from './records'

// Statements for seeds and tests, made through the service's own operations.

export const readStatement = (actor: Actor, { id }: { id: number }) =>
  actor.get<Statement>(`${STATEMENT_PATH}/${id}`)

/** Has a new bill confirmed, and answers its statement as its page reads it. */
export async function demoStatement(demo: Demo, sketch: BillSketch = {}) {
  const bill = await demoBill(demo, BILL.confirmed, sketch)
  const statement = statements.first(demo.context, { billId: bill.id })!
  return readStatement(sketch.handler ?? demo.as(PEOPLE.trader), statement)
}

/** Saves the statement with `changes` typed on its lines, in their order. */
export function demoCorrect(actor: Actor, statement: Statement, ...changes: SalesTerms[]) {
  const itemList = statement.itemList.map((line, at) => ({ ...line, ...changes[at] }))
  return actor.put(STATEMENT_PATH, { ...statement, itemList })
}

export const demoAnalyse = (actor: Actor, { id }: { id: number }) =>
  actor.post(`${STATEMENT_PATH}/statementAnalysis/${id}`)
