import { join } from 'node:path'
import { createService } from '../service'
import { describeDemoLogins } from '../service/account/demo-logins'
import type { Settings } from '../settings'
import type { Backend, Listener } from './backend'

/** The service in this process, over the database in the data folder. */
export async function embeddedBackend(settings: Settings): Promise<Backend> {
  const listeners = new Set<Listener>()

  function notify(userId: number, frame: object) {
    for (const listener of listeners) {
      if (listener.userId === userId) listener.deliver(JSON.stringify(frame))
    }
  }

  const file = join(settings.dataDir, 'kestrine.db')
  const { context, dispatch, close } = await createService(settings, file, notify)

  return {
    dispatch,
    close,
    describe: () => describeDemoLogins(context),
    link(listener) {
      listeners.add(listener)
      // The app sends heartbeats alone, and they need no answer.
      return { send() {}, close: () => listeners.delete(listener) }
    },
  }
}
