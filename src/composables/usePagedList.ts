import { shallowReactive } from 'vue'
import type { ListQuery, ListReply } from '@common/protocol'
import { newestFirst, rowsOf } from '@/api/request'
import { onAppEvent } from '@/kit/events'
import { onShowAgain } from '@/kit/page'
import { failureText, newestOnly } from '@/utils/async'

export type ListSource<Row> = (query: ListQuery) => Promise<ListReply<Row>>

interface Options {
  /** Sent with every call, over the usual ten rows a page, newest first. */
  query?: ListQuery
  /** Loads on `search` and `reload` alone: not at once, nor when the page is shown again. */
  manual?: boolean
}

export interface PagedList<Row> {
  /** Replaced as a whole; a row's own fields are not watched. */
  rows: Row[]
  total: number
  state: 'loading' | 'more' | 'noMore' | 'failed'
  failure: string
  /** Those of the last search. */
  filters: ListQuery
  /** Counts the times that the rows began anew; ticks and scroll position follow it. */
  reloads: number
  /** The next page, or the one that failed. */
  more(): Promise<void>
  /** Page 1 again; the rows stay until it arrives. */
  reload(): Promise<void>
  /** Page 1 with other filters. */
  search(filters: ListQuery): Promise<void>
}

const USUAL_QUERY = newestFirst(10)

/** For the `query` of lists whose calls name these two beside the page, though they never change. */
export const FIXED_COUNTERS = { totalAmount: 0, maxPage: 1 }

export const keyOf = (row: unknown) => (row as { id?: number | string }).id

/** Tells rows apart: by their id, or else by all that they hold. */
const identityOf = (row: unknown) => String(keyOf(row) ?? JSON.stringify(row))

/** The rows that we don't hold yet: a record added meanwhile pushes others onto the next page. */
function newAmong<Row>(rows: Row[], held: Row[]) {
  const known = new Set(held.map(identityOf))
  return rows.filter((row) => !known.has(identityOf(row)))
}

/** The rows of a list call, page by page; `PagedList` shows them. */
export function usePagedList<Row>(source: ListSource<Row>, { query, manual }: Options = {}) {
  const ask = newestOnly(source)
  let nextPage = 1

  async function load() {
    list.state = 'loading'
    try {
      const asked = { ...USUAL_QUERY, ...query, ...list.filters, pageNum: nextPage }
      const reply = await ask(asked)
      if (!reply) return
      const rows = rowsOf(reply)
      const held = nextPage === 1 ? [] : list.rows
      const added = newAmong(rows, held)
      if (nextPage === 1) list.reloads++
      list.rows = [...held, ...added]
      const total = 'total' in reply ? reply.total : null
      list.total = total ?? list.rows.length
      // A service that tells no total is asked until a page brings nothing new.
      const isLast =
        total == null
          ? !('rows' in reply && added.length)
          : !rows.length || list.rows.length >= total
      list.state = isLast ? 'noMore' : 'more'
      nextPage++
    } catch (reason) {
      list.failure = failureText(reason)
      list.state = 'failed'
    }
  }

  const list: PagedList<Row> = shallowReactive({
    rows: [],
    total: 0,
    state: 'loading',
    failure: '',
    filters: {},
    reloads: 0,
    async more() {
      if (list.state === 'more' || list.state === 'failed') await load()
    },
    reload() {
      nextPage = 1
      return load()
    },
    search(filters) {
      list.filters = filters
      list.rows = []
      return list.reload()
    },
  })

  onAppEvent('reconnected', () => list.state === 'failed' && list.more())
  if (!manual) {
    list.reload()
    onShowAgain(list.reload)
  }
  return list
}
