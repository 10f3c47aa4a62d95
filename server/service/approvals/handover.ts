import type { User } from '../account/people'
import type { Context } from '../core/call'
import type { FirmKind } from '../core/kind'
import type { ApprovalRule } from './rule'

/**
 * Makes `successor` the handler of what `leaver` has recorded for the firm, since many steps are the
 * handler's alone: a draft payment application that nobody can submit or change would hold its credit
 * for ever. Office forms stay the applicant's own. `others` are kinds that need no approval.
 */
export function handOver(
  context: Context,
  firm: { id: number },
  leaver: User,
  successor: User,
  others: FirmKind<object>[] = [],
) {
  const rules = context.areas.flatMap((area) => area.approvals ?? []) as ApprovalRule[]
  const kinds = rules.filter((rule) => rule.taskFrom === undefined).map((rule) => rule.kind)
  const handler = { sysUserId: successor.id, sysUserName: successor.nickName }
  for (const kind of new Set<FirmKind<object>>([...kinds, ...others])) {
    for (const record of kind.all(context, { firm: firm.id, handler: leaver.id })) {
      kind.update(context, record, handler)
    }
  }
}
