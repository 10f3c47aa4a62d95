/** The service's reply: `code` 200 is success, anything else comes with a `msg`. */
export interface ApiResult<Data = unknown> {
  code: number
  msg: string
  data: Data
}

export interface Rows<Row> {
  code: number
  msg: string
  rows: Row[]
  total: number
}

/** Paging, sorting and filters of a list call. */
export interface ListQuery {
  pageNum?: number
  pageSize?: number
  /** The range of dates. */
  params?: Record<string, string | undefined>
  [filter: string]: unknown
}

/** Rows come in `rows`, page by page, or all at once in `data` or bare. */
export type ListReply<Row> =
  Row[] | { code?: number; msg?: string; rows?: Row[] | null; data?: Row[] | null; total?: number }

export type Id = number | string

/** A service call as one record, since even GET calls carry a body. */
export interface CallRecord {
  method?: string
  url: string
  data?: unknown
  header?: Record<string, string>
  timeout?: number
  dataType?: 'json'
  /** The same on a call that is sent again because no reply came. No real service gets it. */
  callId?: string
  /** By record id, the latest save that the page has seen. No real service gets this or what follows. */
  seen?: Record<string, string>
  /** The ids of the user's latest calls without a reply. */
  lost?: string[]
  /** Those of them whose saves the page may take for seen, since it is their own. */
  own?: string[]
  /**
   * Those of the lost ones that the same form has sent. If one was carried out, this call is not: one form
   * makes one record.
   */
  replaces?: string[]
  /** Figures of the record with which a form began, and which the user has left as they were. */
  shown?: Record<string, number>
}

/**
 * The `code` of a save that is not carried out, because the same one, or an earlier one from the same
 * form, was: `first` is the reply to that.
 */
export const ALREADY_DONE = 409

/** The `code` of a refused save: somebody else has saved the record since the page read it. */
export const OUTDATED = 412

/** How the text of such a refusal ends, after what has changed. */
export const OPEN_ANEW = '请重新打开后再操作'

/**
 * The `code` of a refused save: a figure that its form had filled in has been corrected since. The form
 * reads that anew.
 */
export const CORRECTED = 422

/** The `code` of a save that got no answer, and may have been carried out all the same. */
export const UNANSWERED = 504

/**
 * The `code` where a firm's own service has answered something unreadable. It is no gateway's: the service
 * was there, so that counts as a refusal.
 */
export const UNREADABLE = 520
