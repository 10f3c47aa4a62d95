import { ref, shallowRef } from 'vue'
import { findById, sameId } from '@common/loose'
import type { Msg } from '@common/conversation'
import type { Id } from '@common/protocol'
import { useBusy } from '@/composables/useBusy'
import { isLoggedIn } from '@/kit/auth'
import { noteSaid } from '@/kit/feedback'
import { useUserStore } from '@/store/modules/user'
import { coalesced, failureText } from '@/utils/async'
import { APP_SOURCE, readHistory } from '../conversations'

/**
 * The part of a conversation that the service has answered: oldest first, and without a gap.
 * The first read takes the newest page, or goes back as far as the message `backTo` (null: to the
 * very first).
 */
export function useHistory(conversationId: Id, backTo?: Id | null) {
  const reader = useUserStore().userid
  const stored = shallowRef<Msg[]>([])
  const loaded = ref(false)
  const reachedStart = ref(false)
  /** Why the last read failed. */
  const failure = ref('')

  /** What comes before the messages in hand, which are given newest first. */
  async function pageBefore(inHand: Msg[]) {
    const id = inHand.at(-1)?.id ?? null
    const query = { id, fromSource: APP_SOURCE, conversationId }
    const page = await readHistory(query, isLoggedIn(reader))
    const older = page.filter((message) => !findById(inHand, message.id))
    if (!older.length) reachedStart.value = true
    return older
  }

  async function readNewest() {
    const newestHeld = stored.value.at(-1)?.id
    const goal = loaded.value ? (newestHeld ?? null) : backTo
    const read: Msg[] = []
    let page: Msg[]
    do read.push(...(page = await pageBefore(read)))
    while (page.length && goal !== undefined && !findById(page, goal))

    const held = read.findIndex(({ id }) => sameId(id, newestHeld))
    if (held < 0) stored.value = read.reverse()
    else if (held > 0) stored.value = [...stored.value, ...read.slice(0, held).reverse()]
    loaded.value = true
  }

  async function readOlder() {
    const page = await pageBefore(stored.value.slice(0, 1))
    stored.value = [...page.reverse(), ...stored.value]
  }

  /** True where the read succeeded. */
  async function attempt(read: () => Promise<void>) {
    try {
      await read()
      failure.value = ''
    } catch (reason) {
      failure.value = failureText(reason)
      // It stands in the chat. A closed one has it read too, as long as something is on its way.
      noteSaid(failure.value)
    }
    return !failure.value
  }

  const catchUp = coalesced(() => attempt(readNewest))
  /**
   * The same without the user's doing. Where another window has logged somebody else in, each call would
   * ask them about that.
   */
  const keepUp = () => isLoggedIn(reader) && catchUp()
  const { run: loadOlder, busy: loadingOlder } = useBusy(
    () => loaded.value && !reachedStart.value && attempt(readOlder),
  )

  return { stored, loaded, reachedStart, failure, catchUp, keepUp, loadOlder, loadingOlder }
}

export type History = ReturnType<typeof useHistory>
