import type { IndexInfo, TradeTotals, UnfinishedOrders } from '@common/home'
import type { CallRecord } from '@common/protocol'
import type { MailList } from '@common/tenant'
import type { Settings } from '../../settings'
import type { Dictionary } from './dictionary'
import type { Store } from './store'

/** What the calls of one area use of the others. The rest of an `Area` is needed only at the start. */
export interface AreaShare {
  name: string
  dictionaries?: Record<string, Dictionary>
  /** This area's share of the home page's figures, by their field names. */
  counters?(call: Call): Partial<IndexInfo & TradeTotals>
  /** The newest of this area's orders that still need work, for the older home page. */
  unfinished?(call: Call): Partial<UnfinishedOrders>
  /** The sizes of those directories of the contacts tab that this area keeps. */
  directorySizes?(call: Call): Partial<Omit<MailList, 'userList'>>
  /** The kinds of record that go through approval: one `defineApproval` for each. */
  approvals?: object[]
  /** What this area derives from records, so that their own area need not know of it. */
  follows?: Follower[]
  /** Clears away what this area keeps on a record, of whatever kind, that has been deleted. */
  onRemoved?(context: Context, id: number): void
}

export interface Follower {
  kind: object
  keepUp(context: Context, record: object, before?: object): void
}

/** What the service has at hand, whoever is calling. */
export interface Context {
  store: Store
  settings: Settings
  areas: readonly AreaShare[]
  /** Sends a frame to a user's open message sockets, once the running call is stored. */
  notify(userId: number, frame: object): void
  /**
   * In a call, notes the ids of the records that are updated or deleted, and whether the caller has
   * taken a step that moved their state.
   */
  changed?: Map<number, boolean>
  /** In a call, the records that it saves whatever the page has seen of them. */
  touched?: Set<number>
  /** Where given, how much of the records may still be read, in characters. */
  readable?: { left: number }
}

/**
 * Answers a call record, with the reply of a refusal too. `address` is the caller's, as the server
 * sees it: a record could claim any.
 */
export type Dispatch = (record: CallRecord, address?: string) => Promise<unknown>

/** The person who calls: what the service tells its areas of a user. */
export interface Caller {
  id: number
  /** Also the login name. */
  phonenumber: string
  nickName: string
  /** The name on the identity card, once certified; unlike `nickName`, it cannot be changed. */
  realName?: string
  avatar: string
  email?: string
  /** 1 once the person is certified. */
  isAuth: number
  /** The companies that the person belongs to; set by `addUser` and `addMember`. */
  firmIds: number[]
}

/** A call by anybody, logged in or not. */
export interface OpenCall extends Context {
  token: string
  /** Where the call came from; "" for one of this process. */
  address: string
  /** The values of the path's `:name` segments, decoded. */
  path: Record<string, string>
  /** The body as it was sent. */
  body: unknown
  /** Query and body fields together: GET calls carry theirs in either. */
  input: Record<string, unknown>
  /**
   * The records that it saves or reads: those that the body names by `id`, and any that the handler
   * adds. Refused if somebody has saved one of them since the page read it.
   */
  subjects: Set<number>
  /** Those that it rests on without saving them, such as those that its address names. Refused likewise. */
  basis: Set<number>
  touched: Set<number>
  /** By record id, the latest save that the page has seen, and its own calls that have got no reply yet. */
  seen: Record<string, string>
  own: string[]
  /** The figures with which its form began, and which the user has left as they were. */
  shown: Record<string, number>
  changed: Map<number, boolean>
  user?: Caller
  firmId?: number
}

export interface UserCall extends OpenCall {
  user: Caller
}

/** A call by a certified person who works for a certified company: the rule for all business. */
export interface Call extends UserCall {
  firmId: number
}
