import { OFFICE_FORM } from '@common/approval'
import { WORK_ORDER_OPEN } from '@common/work-order'
import { isMember, type Firm, type User } from '../service/account/people'
import { STEP, steps, submissions } from '../service/approvals/records'
import type { ApprovalRule } from '../service/approvals/rule'
import { LONG_TERMS, contracts } from '../service/contracts/records'
import type { Context } from '../service/core/call'
import type { FirmKind, Ownership } from '../service/core/kind'
import { payables } from '../service/payments/records'
import { plans } from '../service/plans/records'
import { relays } from '../service/relays/records'
import { statements } from '../service/statements/records'
import { workOrders } from '../service/work-orders/records'

type Handler = Pick<Ownership, 'sysUserId' | 'sysUserName'>

/** Those that need no approval. A payable has the handler of its application. */
const UNAPPROVED = [statements, payables, plans, relays] as unknown as FirmKind<object>[]

function handledKinds({ areas }: Context) {
  const rules = areas.flatMap((area) => area.approvals ?? []) as ApprovalRule[]
  const approved = rules.filter((rule) => rule.taskFrom === undefined).map((rule) => rule.kind)
  return new Set<FirmKind<object>>([...approved, ...UNAPPROVED])
}

/**
 * Only those involved can read an office form. One that `leaver` was the last of them to read goes to
 * the successor as a copy.
 */
function unreadForms(context: Context, firm: Firm, leaver: User, successor: Handler) {
  const mine = { firm: firm.id, handler: leaver.id, taskFrom: OFFICE_FORM }
  const ids = new Set([
    ...submissions.distinct(context, 'bissinessId', mine),
    ...steps.distinct(context, 'bissinessId', mine),
  ])
  return [...ids].flatMap((bissinessId) => {
    const about = { firm: firm.id, taskFrom: OFFICE_FORM, bissinessId }
    const involved = [...submissions.all(context, about), ...steps.all(context, about)]
    if (involved.some(({ sysUserId }) => isMember(context, firm.id, sysUserId))) return []
    const latest = steps.first(context, about, { descending: true })!
    const copy = { ...latest, status: STEP.copied, level: undefined, opinion: undefined }
    return () => void steps.insert(context, { ...copy, ...successor })
  })
}

/**
 * Makes `successor` the handler of what `leaver` has recorded for the firm, since many steps are the
 * handler's alone: a draft payment application that nobody can submit or change would hold its credit
 * for ever. Office forms stay the applicant's own. Answers what is to be done, record by record.
 */
export function handingOver(context: Context, firm: Firm, leaver: User, successor: User) {
  // Another handler changes no sum and no state, so nothing that follows is worked out anew.
  const alone = { ...context, areas: context.areas.map((area) => ({ ...area, follows: [] })) }
  const handler = { sysUserId: successor.id, sysUserName: successor.nickName }
  const heir = (userId: number) => (userId === leaver.id ? successor.id : userId)

  const mine = { firm: firm.id, handler: leaver.id }
  // All are read at once, and there may be thousands of contracts among them.
  const without = LONG_TERMS as never
  const handled = [...handledKinds(context)].flatMap((kind) =>
    kind.all(context, mine, { without }).map(({ id }) => () => {
      if (kind.find(context, id)?.sysUserId === leaver.id) kind.update(alone, { id }, handler)
    }),
  )
  const received = contracts
    .all(context, { otherFirm: firm.id }, { without: LONG_TERMS })
    .filter(({ receiver }) => receiver?.sysUserId === leaver.id)
    .map(({ id }) => () => {
      const isStillHis = contracts.find(context, id)?.receiver?.sysUserId === leaver.id
      if (isStillHis) contracts.update(alone, { id }, { receiver: handler })
    })
  const assigned = workOrders
    .all(context, { firm: firm.id, status: WORK_ORDER_OPEN })
    .filter(({ sysUserId, acceptors }) => [sysUserId, ...acceptors].includes(leaver.id))
    .map(({ id }) => () => {
      const order = workOrders.get(context, id)
      const acceptors = [...new Set(order.acceptors.map(heir))]
      workOrders.update(alone, order, { acceptors, ...(order.sysUserId === leaver.id && handler) })
    })
  const forms = unreadForms(context, firm, leaver, handler)
  return [...handled, ...received, ...assigned, ...forms]
}
