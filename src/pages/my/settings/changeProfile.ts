import type { ApiResult } from '@common/protocol'
import { useUserStore } from '@/store/modules/user'

/** Has the store follow a change to the user's profile, even if its page is closed meanwhile. */
export async function changeProfile(call: Promise<ApiResult>) {
  const reply = await call
  if (reply.code === 200) useUserStore().GetInfo()
  return reply
}
