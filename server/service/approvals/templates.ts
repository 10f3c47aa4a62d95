import { OFFICE_FORM, type ApprovalTemplate, type Approver } from '@common/approval'
import { isYes } from '@common/flag'
import { firms, membersOf, users, type User } from '../account/people'
import type { Call, Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'
import { typeName, type Chain, type TaskType } from './records'

interface TemplateFields extends TaskType, Chain {
  name: string
}

export type Template = Owned<TemplateFields>

export const templates = new FirmKind<TemplateFields>('approvalTemplate', {
  label: '审批模板',
})

/** A stored template, or one that stands in where a firm has none. */
type OfferedTemplate = Chain & Pick<Template, 'id' | 'name'>

const decidedBy = ({ id }: User, name: string) => ({ id, name, levels: [[id]], copies: [] })

/** One for each colleague whom the firm has named to approve its records. */
function namedApprovers(call: Call): OfferedTemplate[] {
  const { approvers = [] } = firms.get(call, call.firmId)
  return membersOf(call, call.firmId)
    .filter(({ id }) => approvers.includes(id))
    .map((it) => decidedBy(it, `${it.nickName}审批`))
}

/**
 * The members who can decide, since they are certified. The firm's head leads: its legal representative,
 * or else the first of them.
 */
export function decidersOf(context: Context, firmId: number) {
  const { corporateName } = firms.get(context, firmId)
  const members = membersOf(context, firmId).filter(({ isAuth }) => isYes(isAuth))
  const head = members.find(({ realName }) => realName === corporateName) ?? members[0]
  return [head, ...members.filter(({ id }) => id !== head.id)]
}

/**
 * The firm's head decides, or any one colleague whom the head asks instead. These follow the firm's
 * members and are not stored; each has its approver's id.
 */
function defaultTemplates(call: Call): OfferedTemplate[] {
  const [head, ...colleagues] = decidersOf(call, call.firmId)
  return [
    decidedBy(head, '负责人审批'),
    ...(call.user.id === head.id ? colleagues : []).map((it) =>
      decidedBy(it, `${it.nickName}审批`),
    ),
  ]
}

/** The firm's own, without those who have left it, and without levels that had nobody else. */
function ownTemplates(call: Call, type: TaskType): OfferedTemplate[] {
  const members = new Set(membersOf(call, call.firmId).map(({ id }) => id))
  const staying = (userIds: number[]) => userIds.filter((id) => members.has(id))
  return templates
    .all(call, { firm: call.firmId, ...type })
    .map(({ id, name, levels, copies }) => ({
      id,
      name,
      levels: levels.map(staying).filter((level) => level.length),
      copies: staying(copies),
    }))
    .filter(({ levels }) => levels.length)
}

/** An office form takes the first, so its newest leads; it can also be filed without one. */
export function templatesOf(call: Call, { taskFrom, examineType }: TaskType): OfferedTemplate[] {
  const type = { taskFrom, examineType }
  const own = ownTemplates(call, type)
  if (taskFrom === OFFICE_FORM) return own.reverse()
  if (!typeName(type)) return own
  const named = namedApprovers(call)
  if (named.length) return named
  return own.length ? own : defaultTemplates(call)
}

export function approver(context: Context, userId: number): Approver {
  const { nickName, avatar } = users.get(context, userId)
  return { sysUserId: userId, sysUserName: nickName, sysUserAvatar: avatar }
}

export function showChain(context: Context, { levels, copies }: Chain) {
  const people = (userIds: number[]) => userIds.map((userId) => approver(context, userId))
  return {
    blockList: levels.map((level) => ({ appprovalUserList: people(level) })),
    ccUserList: people(copies),
  }
}

export const showTemplate = (context: Context, template: OfferedTemplate): ApprovalTemplate => ({
  id: template.id,
  name: template.name,
  ...showChain(context, template),
})
