import mitt from 'mitt'
import { onScopeDispose } from 'vue'

/** The app-wide events and what they carry. */
export type AppEvents = {
  /** A login was completed or the company changed; the token is stored. */
  loginsuccess: void
  /** Starts the one-tap login. */
  toLogin: string | void
}

/** Handlers run at once, in the order in which they subscribed. */
export const appEvents = mitt<AppEvents>()

/** Listens for as long as the page or component lives. */
export function onAppEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (value: AppEvents[Name]) => unknown,
) {
  appEvents.on(name, handler)
  onScopeDispose(() => appEvents.off(name, handler))
}
