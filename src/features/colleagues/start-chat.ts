import type { Member } from '@common/tenant'
import { startConversation } from '@/api/conversation'
import { useUserStore } from '@/store/modules/user'

/** Begins the user's conversation with a colleague, or finds the one that they have. */
export function startChatWith(colleague: Member) {
  const user = useUserStore()
  return startConversation({
    userId: user.userid,
    userName: user.nickName,
    userAvatar: user.avatar,
    friendUid: colleague.userId,
    friendName: colleague.realName,
    friendAvatar: colleague.avatar,
    sceneId: '1',
  })
}
