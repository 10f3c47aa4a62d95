/*
 * Posts one demo notice per listed plan as the trader, then runs that notice's approval steps,
 * which leaves one notice approved, one rejected, one awaiting its decision and one still a draft.
 */
import { APPROVAL } from '@common/approval'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import type { Demo } from '../core/demo'
import { demoPlan } from '../plans/demo'
import { PLANS } from '../plans/seed'
import { noticeForm } from './demo'
import { NOTICE_PATH } from './records'

/** The plan, and the steps of its notice's approval. */
const NOTICES = [
  [PLANS.rebar, ['approve']],
  [PLANS.secondSections, ['submit', 'reject']],
  [PLANS.sections, ['submit']],
  [PLANS.plate, []],
] as const

export async function seedShippingNotices(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  for (const [plan, steps] of NOTICES) {
    const { id } = await trader.post(NOTICE_PATH, noticeForm(demo, demoPlan(trader, plan)))
    // Each step is awaited before the next, since 'reject' needs the approval that 'submit'
    // opened.
    for (const step of steps) await approvalOf(demo, APPROVAL.shippingNotice, id)[step]()
  }
}
