import type { Conversation } from '@common/conversation'
import { membersOf, realNameOf, users } from '../account/people'
import type { Call, Context } from '../core/call'
import { field, parse } from '../core/fields'
import { Kind, type Stored } from '../core/kind'
import { refuse } from '../core/reply'

const ONE_TO_ONE = 6

interface Pair {
  userId: number
  friendUid: number
  pairKey?: string
}

/** The same whichever of the two began. */
const pairKey = ({ userId, friendUid }: Pair) => [userId, friendUid].sort().join()

const conversations = new Kind<Pair>('conversation', {
  label: '会话',
  indexes: ['pairKey'],
  computed: (pair) => ({ pairKey: pairKey(pair) }),
})

function conversationView(context: Context, conversation: Stored<Pair>): Conversation {
  const user = users.get(context, conversation.userId)
  const friend = users.get(context, conversation.friendUid)
  return {
    ...conversation,
    type: ONE_TO_ONE,
    userName: realNameOf(user),
    userAvatar: user.avatar,
    friendName: realNameOf(friend),
    friendAvatar: friend.avatar,
  }
}

/** Of the body only the colleague's id counts: the first side is the caller, the names are ours. */
export function startConversation(call: Call) {
  const wanted = parse(field.id, call.input.friendUid)
  const friend = membersOf(call, call.firmId).find(({ id }) => id === wanted)
  if (!friend || friend.id === call.user.id) refuse('请选择本企业的同事')

  const pair = { userId: call.user.id, friendUid: friend.id }
  const begun = conversations.first(call, { pairKey: pairKey(pair) })
  return conversationView(call, begun ?? conversations.insert(call, pair))
}
