import type { ApiResult } from '@common/protocol'
import type { AppUser } from '@common/user'
import type { Dispatch } from '../service/core/call'

/** The app's end of a message link. */
export interface Listener {
  userId: number
  token: string
  deliver(frame: string): void
  hangUp(): void
}

/** The business service behind the cloud space: the embedded one, or one that is forwarded to. */
export interface Backend {
  dispatch: Dispatch
  /** How many calls of one person it is given at a time. */
  atOnce: number
  /** Who calls with a token: the same for all logins of a person, where that is known; "" for nobody. */
  personOf(token: string): string
  /** Links a user to their messages; answers the service's end of the link. */
  link(listener: Listener): { send(frame: string): void; close(): void }
  /** For how long the service's word on who holds a token is taken, while a message link is open. */
  loginCheckMs: number
  /** What the operator is told at the start. */
  describe(): Promise<string>
  close(): void
}

/** Who holds a token, as the service sees it. Without a `user`, `code` and `msg` say why not. */
export const askCaller = (dispatch: Dispatch, token: string, ksnAppCode: string) =>
  dispatch({
    url: '/system/user/getUserInfo',
    data: { ksnAppCode },
    header: { Authorization: `Bearer ${token}`, BaseSource: '3' },
  }) as Promise<ApiResult & { user?: AppUser }>
