import { useAccountData } from '@/composables/useAccountData'
import { onShow } from '@/kit/page'
import { coalesced } from '@/utils/async'
import { onAppEvent } from '@/utils/events'
import { wakeSocket } from '@/utils/socket'
import { readConversations } from './conversations'

/** The user's conversations, kept up to date while the page is shown. */
export function useConversations() {
  const source = useAccountData(async () => ({
    code: 200,
    msg: '',
    data: await readConversations(),
  }))

  const keepUp = coalesced(() => source.reload().catch(() => {}))
  onAppEvent('userMsg', keepUp)
  // Whatever moves the badge changes a row too: a notice, a cleared count, a link that is back.
  onAppEvent('initUnreadAmount', keepUp)
  onShow(wakeSocket)

  return source
}
