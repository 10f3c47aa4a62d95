/*
 * Creates demo invoice applications by matching a trader's statements to states by position: place
 * 0 becomes closed, place 7 a draft. The statements must already be seeded, and eight are needed,
 * one for each state. They are handled one after another.
 */
import { INVOICING } from '@common/invoicing'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { statements } from '../statements/records'
import { demoInvoiceApplication } from './demo'

/** An application in each state, the oldest the furthest on. The newest statements get none. */
export async function seedInvoicing(demo: Demo) {
  const { call } = demo.as(PEOPLE.trader)
  const settled = statements.all(call, { firm: call.firmId })
  const { closed, underWay, approved, reopened, inModificationApproval } = INVOICING
  const { rejected, inApproval, draft } = INVOICING
  const states = [closed, underWay, approved, reopened, inModificationApproval]
  for (const [at, status] of [...states, rejected, inApproval, draft].entries()) {
    await demoInvoiceApplication(demo, status, [settled[at]])
  }
}
