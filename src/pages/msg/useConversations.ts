import { useAccountData } from '@/composables/useAccountData'
import { onAppEvent } from '@/kit/events'
import { onShow } from '@/kit/page'
import { coalesced } from '@/utils/async'
import { initUnreadAmount } from '@/utils/messages'
import { wakeSocket } from '@/utils/socket'
import { CONVERSATION_BATCH, readConversations } from './conversations'

/** The user's conversations, kept up to date while the page is shown. */
export function useConversations() {
  let batches = 1
  const source = useAccountData(async () => {
    const reads = Array.from({ length: batches }, (_, at) => readConversations(at + 1))
    return { code: 200, msg: '', data: (await Promise.all(reads)).flat() }
  })

  const keepUp = coalesced(() => source.reload().catch(() => {}))
  onAppEvent('userMsg', keepUp)
  // Whatever moves the badge changes a row too: a notice, a cleared count, a link that is back.
  onAppEvent('initUnreadAmount', keepUp)
  // What was read on another phone has moved the badge without an event here.
  onShow(initUnreadAmount)
  onShow(wakeSocket)

  /** A further batch, where those in hand are full. */
  function more() {
    if (source.data.value?.length !== batches * CONVERSATION_BATCH) return
    batches++
    keepUp()
  }

  return { ...source, more }
}
