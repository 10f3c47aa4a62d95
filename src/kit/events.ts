import mitt from 'mitt'
import { onScopeDispose } from 'vue'
import type { AppConfig } from '@common/app-config'
import type { ApprovalMsg, Msg } from '@common/conversation'
import type { GoodsItem } from '@common/goods-line'
import type { PricingLine } from '@common/priced-line'
import type { SalesLine } from '@common/sales-line'

/** The app-wide events and what they carry. */
export type AppEvents = {
  /** A login was completed or the company changed; the token is stored. */
  loginsuccess: void
  /** Starts the one-tap login. */
  toLogin: string | void
  /** The service no longer knows the token, which is removed by now. */
  sessionExpired: void
  /** The service lets the user do less than the app thinks: they may have been taken out of the company. */
  turnedAway: void
  /** A call was answered, after one that was not. */
  answeredAgain: void
  /** What could not be read may be there now: the service answers again, or the user has logged in. */
  reconnected: 'byLogin' | void
  /** A page that the user had left by then has saved something: what is open may be older than that. */
  savedLate: void
  /** Opens a configured entry. */
  configClick: AppConfig
  /** The text of a frame from the message socket. */
  onMsg: string
  /** The message link has opened. What was sent to the user without one is not repeated on it. */
  socketOpened: void
  /** Refreshes the badge of the message tab. */
  initUnreadAmount: void
  /** A message for the conversation list, an open chat, the approval messages. */
  userMsg: Msg
  userChatMsg: Msg
  userApproveChatMsg: Msg
  /** The service tells of a record's approval: an open detail of it is out of date. */
  approvalNews: Pick<ApprovalMsg, 'msgType' | 'bissinessType' | 'bissinessId'>
  /** A plan line that was drawn from stock, as JSON text. */
  returnData: string
  /** A certification notice has arrived. */
  Auth: void
  /** A goods line comes back from its editor page, with its place in the form. */
  editProductFormData: (GoodsItem | SalesLine) & ({ index: string } | { dIndex: string })
  /** The same for a line of a price check: `cIndex` is its block's place, `pid` its own. */
  updateData: PricingLine & { cIndex: string; pid: string }
}

/** Handlers run at once, in the order in which they subscribed. */
export const appEvents = mitt<AppEvents>()

/** Listens for as long as the page or component lives. */
export function onAppEvent<Name extends keyof AppEvents>(
  name: Name,
  handler: (value: AppEvents[Name]) => unknown,
) {
  appEvents.on(name, handler)
  onScopeDispose(() => appEvents.off(name, handler), true)
}
