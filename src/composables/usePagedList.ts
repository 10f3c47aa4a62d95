import { shallowReactive } from 'vue'
import type { ListQuery, ListReply } from '@common/protocol'
import { newestFirst, rowsOf } from '@/api/request'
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

export const keyOf = (row: unknown) => (row as { id?: number | string }).id

/** A record added meanwhile pushes rows that we hold onto the next page. */
function append<Row>(held: Row[], rows: Row[]) {
  const keys = new Set(held.map(keyOf).map(String))
  return [...held, ...rows.filter((row) => keyOf(row) == null || !keys.has(String(keyOf(row))))]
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
      if (nextPage === 1) list.reloads++
      list.rows = nextPage === 1 ? [...rows] : append(list.rows, rows)
      list.total = ('total' in reply ? reply.total : null) ?? list.rows.length
      list.state = rows.length && list.rows.length < list.total ? 'more' : 'noMore'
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

  if (!manual) {
    list.reload()
    onShowAgain(list.reload)
  }
  return list
}
