import type { Msg } from '@common/conversation'
import type { Id } from '@common/protocol'
import { getStorage, removeStorage, setStorage } from '@/kit/storage'

/** Own messages that the history has not shown yet. They outlast the app. */
interface KeptMessages {
  messages: Msg[]
  /** The ids of those that were given up. */
  unsent?: Id[]
  /** None of them is in the history up to this message; null where it was empty. */
  checkedUpTo?: Id | null
}

/** What storage keeps of one person's messages in a conversation. All windows of the browser share it. */
export function openKeptMessages(writer: Id | null, conversationId: Id) {
  const key = `chat_outbox_${writer}_${conversationId}`
  /** The ids of what this window keeps there. */
  let held = new Set<Id>()

  /** What this window does not know of: another one's messages, or those of the app's last run. */
  function readOthers(): KeptMessages {
    const text = getStorage(key)
    const kept: KeptMessages = text ? JSON.parse(text) : { messages: [] }
    const messages = kept.messages.filter(({ id }) => !held.has(id))
    return { ...kept, messages, unsent: kept.unsent?.filter((id) => !held.has(id)) }
  }

  /** Keeps this window's messages, beside those of the others. */
  function keep({ messages, unsent = [], checkedUpTo }: KeptMessages) {
    const ids = messages.map(({ id }) => id)
    for (const id of ids) held.add(id)
    const others = readOthers()
    held = new Set(ids)
    const all: KeptMessages = {
      messages: [...others.messages, ...messages],
      unsent: [...(others.unsent ?? []), ...unsent],
      checkedUpTo: others.messages.length ? others.checkedUpTo : checkedUpTo,
    }
    if (all.messages.length) setStorage(key, JSON.stringify(all))
    else removeStorage(key)
  }

  return { readOthers, keep }
}
