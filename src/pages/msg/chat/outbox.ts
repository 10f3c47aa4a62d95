import type { Msg } from '@common/conversation'
import type { Id } from '@common/protocol'
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { useUserStore } from '@/store/modules/user'

/** Own messages that the history has not shown yet. They outlast the page, and the app. */
interface Outbox {
  messages: Msg[]
  /** The ids of those that were given up. */
  unsent?: Id[]
  /** None of them is in the history up to this message; null where it was empty. */
  checkedUpTo?: Id | null
}

/** The signed-in user's outbox for a conversation as it was left, and the way to keep it. */
export function openOutbox(conversationId: Id) {
  const key = `chat_outbox_${useUserStore().userid}_${conversationId}`
  const kept = getStorage(key)
  const outbox: Outbox = kept ? JSON.parse(kept) : { messages: [] }

  function keepOutbox(now: Outbox) {
    if (now.messages.length) setStorage(key, JSON.stringify(now))
    else removeStorage(key)
  }
  return { outbox, keepOutbox }
}
