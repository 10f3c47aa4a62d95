import { computed, onScopeDispose } from 'vue'
import type { Id } from '@common/protocol'
import { onAppEvent } from '@/kit/events'
import { useOutbox, type Line } from './outbox'

/** How often the history is read again where that failed, and for what is marked. */
const LOOK_AGAIN_MS = 5000

/**
 * The lines of an open chat. The socket acknowledges nothing and replays nothing, so the history alone
 * tells what has arrived and in which order; live and own messages follow it until it shows them.
 */
export function useTranscript(conversationId: Id) {
  const { recent, open, send, receive, discard } = useOutbox(conversationId)
  const history = open()
  const isUnsent = ({ delivery }: Line) => delivery === 'unsent'

  const lines = computed<Line[]>(() => [
    ...history.stored.value.map((message) => ({ message })),
    // The others' talk goes on above what did not arrive.
    ...[...recent.values()].sort((a, b) => Number(isUnsent(a)) - Number(isUnsent(b))),
  ])

  history.catchUp()
  onAppEvent('socketOpened', history.keepUp)

  /** A slow service may yet store what is marked. Its mark goes once the history shows it. */
  const looking = setInterval(() => {
    if (!history.loaded.value || [...recent.values()].some(isUnsent)) history.keepUp()
  }, LOOK_AGAIN_MS)
  onScopeDispose(() => clearInterval(looking))

  return { history, lines, send, receive, discard }
}
