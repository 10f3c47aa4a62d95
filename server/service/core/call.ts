import type { Settings } from '../../settings'
import type { User } from '../account/people'
import type { Area } from './area'
import type { Store } from './store'

/** What the service has at hand, whoever is calling. */
export interface Context {
  store: Store
  settings: Settings
  areas: readonly Area[]
  /** Sends a frame to a user's open message sockets, once the running call is stored. */
  notify(userId: number, frame: object): void
  /** Where given, notes the ids of the records that are updated, and whether their state moved. */
  changed?: Map<number, boolean>
}

/** A call by anybody, logged in or not. */
export interface OpenCall extends Context {
  token: string
  /** The values of the path's `:name` segments, decoded. */
  path: Record<string, string>
  /** The body as it was sent. */
  body: unknown
  /** Query and body fields together: GET calls carry theirs in either. */
  input: Record<string, unknown>
  user?: User
  firmId?: number
}

export interface UserCall extends OpenCall {
  user: User
}

/** A call by a certified person who works for a company: the rule for all business. */
export interface Call extends UserCall {
  firmId: number
}
