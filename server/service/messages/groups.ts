import { z } from 'zod'
import { CONVERSATION, MESSAGE, type ChatGroup } from '@common/conversation'
import { colleagueFinder, realNameOf, users } from '../account/people'
import type { Call, Caller, Context } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { postMessage } from './posting'
import { conversations, ownPlace, seats, seatsOf, takeSeat, type Seat, type Talk } from './records'
import { GROUP_PICTURE, isForsaken } from './views'

const LONGEST_NAME = 50
/** A new group is named after its first members. */
const NAMED_AFTER = 4

/** `crowdFriend` marks those whom the user has just ticked. */
const memberList = field.list(
  z.object({ userId: field.id, nickName: field.text, crowdFriend: field.flag }),
)

const namesOf = (people: Caller[]) => people.map(realNameOf).join('、')

/** A group that still stands, and the caller's seat in it. */
function ownGroup(call: Call, id = call.input._Id) {
  const { conversation: group, seat } = ownPlace(call, id)
  insist([
    [group.type === CONVERSATION.group, '该会话不是群聊'],
    [!group.dissolved, '该群已解散'],
  ])
  return { group, seat }
}

function groupOfOwner(call: Call, id = call.input._Id) {
  const { group } = ownGroup(call, id)
  return group.userId === call.user.id ? group : refuse('只有群主可以进行该操作')
}

/** Tells a conversation's people what somebody has done: the caller, unless another is named. */
function tip(context: Context & { user: Caller }, conversation: Talk, deed: string) {
  const { user } = context
  const isGroup = conversation.type === CONVERSATION.group
  postMessage(context, conversation, {
    type: 'tip',
    msgType: isGroup ? MESSAGE.group : MESSAGE.pair,
    title: conversation.name ?? realNameOf(user),
    content: `${realNameOf(user)}${deed}`,
    sysUserId: user.id,
  })
}

/** The people of the body's `userList` who are not among `present`; all must be of this firm. */
function newcomers(call: Call, firmId: number, present: number[]) {
  const colleague = colleagueFinder(call, firmId)
  const ticked = parse(memberList, call.input.userList).filter((entry) => entry.crowdFriend)
  const wanted = ticked.filter(({ userId }) => !present.some((id) => id === userId))
  return [...new Set(wanted.map(({ userId, nickName }) => colleague(userId, nickName)))]
}

export function createGroup(call: Call) {
  const { user, firmId } = call
  const invited = newcomers(call, firmId, [user.id])
  if (!invited.length) refuse('请至少选择一位同事')
  const people = [user, ...invited]
  const name = namesOf(people.slice(0, NAMED_AFTER)).slice(0, LONGEST_NAME)
  const type = CONVERSATION.group
  const group = conversations.insert(call, { type, userId: user.id, firmId, name })
  for (const { id } of people) takeSeat(call, group, id)
  tip(call, group, `邀请${namesOf(invited)}加入了群聊`)
  return { _Id: group.id }
}

/**
 * The body lists all members that the page knew, with the new ones ticked. Somebody may have left since,
 * or been added by another, so it takes nobody out and brings nobody back.
 */
export function addMembers(call: Call) {
  const { group } = ownGroup(call)
  const present = seatsOf(call, group).map(({ userId }) => userId)
  const invited = newcomers(call, group.firmId!, present)
  for (const { id } of invited) takeSeat(call, group, id)
  if (invited.length) tip(call, group, `邀请${namesOf(invited)}加入了群聊`)
}

export function groupInfo(call: Call): ChatGroup {
  const { group, seat } = ownGroup(call, call.path.id)
  call.subjects.add(group.id)
  return {
    _Id: group.id,
    tenantId: group.firmId,
    name: group.name!,
    avatarFile: GROUP_PICTURE,
    userId: group.userId,
    notification: group.notification,
    hasTop: seat.pinned ? 1 : 0,
    userList: seatsOf(call, group).map(({ userId }) => {
      const { nickName, avatar } = users.get(call, userId)
      return { userId, nickName, avatar }
    }),
  }
}

// Name and notice are typed in forms, where nobody may undo a colleague's change unseen. One is in
// nobody's way who types the other.

export function renameGroup(call: Call) {
  const { group } = ownGroup(call)
  call.subjects.add(group.id)
  const name = parse(z.string(), call.input.updateName ?? '')
  insist([
    [name, '群名称不能为空'],
    [name.length <= LONGEST_NAME, `群名称不能超过${LONGEST_NAME}个字`],
  ])
  if (name === group.name) return
  tip(call, conversations.update(call, group, { name }), `修改群名称为“${name}”`)
}

export function publishNotice(call: Call) {
  const group = groupOfOwner(call)
  call.subjects.add(besides(group.id))
  const notification = parse(field.longText, call.input.notification)
  if (notification === (group.notification ?? '')) return
  tip(call, conversations.update(call, group, { notification }), '更新了群公告')
}

export const pinGroup = (pinned: boolean) => (call: Call) =>
  void seats.update(call, ownGroup(call).seat, { pinned })

/** An owner who leaves hands the group to its longest-standing member. */
function leave(context: Context & { user: Caller }, group: Talk, seat: Seat) {
  seats.update(context, seat, { left: true })
  const [heir] = seatsOf(context, group)
  const handsOver = heir && group.userId === context.user.id
  if (!handsOver) return tip(context, group, '退出了群聊')
  conversations.update(context, group, { userId: heir.userId })
  tip(context, group, `退出了群聊，${realNameOf(users.get(context, heir.userId))}成为群主`)
}

export function quitGroup(call: Call) {
  const { group, seat } = ownGroup(call)
  leave(call, group, seat)
}

/** Closes the firm's groups, and the chats with those who are colleagues no longer, to who has left. */
export function leaveConversations(context: Context, firmId: number, user: Caller) {
  const leaver = { ...context, user }
  for (const seat of seats.all(context, { userId: user.id }).filter(({ left }) => !left)) {
    const conversation = conversations.get(context, seat.conversationId)
    const { type } = conversation
    if (type === CONVERSATION.group && conversation.firmId === firmId) {
      leave(leaver, conversation, seat)
    }
    if (isForsaken(context, conversation)) {
      seats.update(context, seat, { left: true })
      tip(leaver, conversation, '已离开企业')
    }
  }
}

/** Its members keep the history. */
export function dissolveGroup(call: Call) {
  const group = groupOfOwner(call, call.path.id)
  tip(call, conversations.update(call, group, { dissolved: true }), '解散了群聊')
}
