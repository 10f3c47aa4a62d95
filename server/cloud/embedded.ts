import { createService } from '../service'
import { describeDemoLogins } from '../service/account/demo-logins'
import { identify } from '../service/account/sessions'
import { databaseFile, type Settings } from '../settings'
import type { Backend, Listener } from './backend'

/** The chat message in a frame; undefined for heartbeats and junk. */
function chatMessageIn(frame: string): object | undefined {
  try {
    const record = JSON.parse(frame)
    return record.conversationId ? record : undefined
  } catch {
    return undefined
  }
}

/** The service in this process, over the database in the data folder. */
export async function embeddedBackend(settings: Settings): Promise<Backend> {
  const listeners = new Set<Listener>()

  function notify(userId: number, frame: object) {
    for (const listener of listeners) {
      if (listener.userId === userId) listener.deliver(JSON.stringify(frame))
    }
  }

  const file = databaseFile(settings)
  const { context, dispatch, close } = await createService(settings, file, notify)

  /**
   * A chat frame is a call like any other, by the link's own login, so it is checked and stored
   * in the same way and cannot throw. The socket has no replies: a refusal reaches nobody.
   */
  function receive({ token }: Listener, frame: string) {
    const data = chatMessageIn(frame)
    const header = { Authorization: `Bearer ${token}` }
    if (data) dispatch({ method: 'post', url: '/system/msg', data, header })
  }

  return {
    dispatch,
    // While it runs one, everybody else waits.
    atOnce: 1,
    personOf: (token) => String(identify(context, token).user?.id ?? ''),
    close,
    loginCheckMs: 0,
    describe: () => describeDemoLogins(context),
    link(listener) {
      listeners.add(listener)
      return { send: (frame) => receive(listener, frame), close: () => listeners.delete(listener) }
    },
  }
}
