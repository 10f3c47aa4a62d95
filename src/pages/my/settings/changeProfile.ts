import type { ApiResult } from '@common/protocol'
import { useUserStore } from '@/store/modules/user'

type Changes = Partial<Pick<ReturnType<typeof useUserStore>, 'nickName' | 'avatar' | 'tel'>>

/**
 * Has the store follow a change to the user's profile, even if its page is closed meanwhile. It takes
 * the change at once, since the page below shows it, and then all that the service has made of it.
 */
export async function changeProfile(changes: Changes, call: Promise<ApiResult>) {
  const reply = await call
  if (reply.code === 200) {
    const user = useUserStore()
    user.$patch(changes)
    user.GetInfo()
  }
  return reply
}
