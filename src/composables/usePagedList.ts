import { shallowReactive } from 'vue'
import type { ListQuery, ListReply } from '@common/protocol'
import { newestFirst, rowsOf } from '@/api/request'
import { readAs } from '@/api/saves'
import { onAppEvent } from '@/kit/events'
import { onRefused, onShowAgain, usePageIfAny } from '@/kit/page'
import { failureText, newestOnly } from '@/utils/async'
import { useReading } from './useReading'

/** Reads a page. `held` are the rows before it, for a service that goes by these. */
export type ListSource<Row> = (query: ListQuery, held: Row[]) => Promise<ListReply<Row>>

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
  /** Counts the times that the rows began anew; ticks follow it. */
  reloads: number
  /** The next page, or the one that failed. */
  more(): Promise<void>
  /** As many rows as there are now, read again. They stay until the new ones arrive. */
  reload(): Promise<void>
  /** Page 1 with other filters. */
  search(filters: ListQuery): Promise<void>
}

const USUAL_QUERY = newestFirst(10)
const MOST_AT_ONCE = 100

/** For the `query` of lists whose calls name these two beside the page, though they never change. */
export const FIXED_COUNTERS = { totalAmount: 0, maxPage: 1 }

export const keyOf = (row: unknown) => (row as { id?: number | string }).id

/** Tells rows apart: by their id, or else by all that they hold. */
const identityOf = (row: unknown) => String(keyOf(row) ?? JSON.stringify(row))

/** Some rows come again, as they are now: a record added meanwhile pushes others onto the next page. */
function merged<Row>(held: Row[], answered: Row[]) {
  const known = new Set(held.map(identityOf))
  const again = new Map<string, Row>()
  const further: Row[] = []
  for (const row of answered) {
    const identity = identityOf(row)
    if (known.has(identity)) again.set(identity, row)
    else further.push(row)
  }
  const current = again.size ? held.map((row) => again.get(identityOf(row)) ?? row) : held
  return [...current, ...further]
}

/** Unchanged rows stay the same objects, so that `PagedList` does not draw them again. */
function reuse<Row>(former: Row[], rows: Row[]) {
  if (!former.length) return rows
  const known = new Map(former.map((row) => [JSON.stringify(row), row]))
  return rows.map((row) => known.get(JSON.stringify(row)) ?? row)
}

/** The rows of a list call, page by page; `PagedList` shows them. */
export function usePagedList<Row>(source: ListSource<Row>, { query, manual }: Options = {}) {
  const page = usePageIfAny()?.page
  const ask = newestOnly((asked: ListQuery, held: Row[]) => readAs(page, () => source(asked, held)))
  let nextPage = 1
  /** The total on the first page, and what that was when a later page last told fewer. */
  let firstTotal = 0
  let recounted: number | undefined

  /** One page, added to the rows in hand; undefined where another read has begun meanwhile. */
  async function readPage(held: Row[], asked: ListQuery) {
    const reply = await ask(asked, held)
    if (!reply) return
    const answered = rowsOf(reply)
    const rows = merged(held, answered)
    const total = 'total' in reply ? reply.total : null
    const isNothingNew = rows.length === held.length
    // A service that tells no total is asked until a page brings nothing new. One that tells it may
    // count a row twice, or answer its last page to whoever asks for one beyond.
    const isLast =
      total == null
        ? isNothingNew || !('rows' in reply)
        : !answered.length ||
          rows.length >= total ||
          (isNothingNew && Number(asked.pageNum) * Number(asked.pageSize) >= total)
    return { rows, total: total ?? rows.length, isLast }
  }

  /** Answers what shows the rows. */
  async function load() {
    list.state = 'loading'
    // A list that begins anew gets as many rows as it held, in few calls.
    const former = nextPage === 1 ? list.rows : []
    const asked = { ...USUAL_QUERY, ...query, ...list.filters }
    const size = Number(asked.pageSize)
    const pages = Math.min(Math.ceil(former.length / size), Math.floor(MOST_AT_ONCE / size)) || 1
    let pageNum = nextPage
    let read = { rows: nextPage === 1 ? [] : list.rows, total: 0, isLast: false }
    try {
      do {
        const next = await readPage(read.rows, { ...asked, pageSize: pages * size, pageNum })
        if (!next) return
        read = next
        pageNum++
      } while (!read.isLast && read.rows.length < former.length)
    } catch (reason) {
      list.failure = failureText(reason)
      list.state = 'failed'
      return
    }
    return () => {
      const isFirst = nextPage === 1
      nextPage = pages > 1 ? Math.floor(read.rows.length / size) + 1 : pageNum
      list.rows = reuse(former, read.rows)
      list.total = read.total
      list.state = read.isLast ? 'noMore' : 'more'
      if (isFirst) {
        list.reloads++
        firstTotal = read.total
      } else if (read.total < firstTotal && recounted !== firstTotal) {
        // Rows have gone, and others have moved up from here onto the pages before. But some services tell
        // fewer on each later page, and then the first one goes on telling the same.
        recounted = firstTotal
        readWhenFree()
      }
    }
  }

  const { readNow, readWhenFree, readOn } = useReading({
    read() {
      nextPage = 1
      return load()
    },
    isFilled: () => list.rows.length > 0,
    failure: () => list.failure,
    manual,
  })

  const list: PagedList<Row> = shallowReactive({
    rows: [],
    total: 0,
    state: 'loading',
    failure: '',
    filters: {},
    reloads: 0,
    async more() {
      if (list.state === 'failed' && nextPage === 1) await readNow()
      else if (list.state === 'more' || list.state === 'failed') await readOn(load)
    },
    reload: () => readNow(),
    search(filters) {
      list.filters = filters
      list.rows = []
      return list.reload()
    },
  })

  onAppEvent('reconnected', () => list.state === 'failed' && readWhenFree())
  if (!manual) {
    list.reload()
    onShowAgain(readWhenFree)
    // After another refusal the user goes on choosing among these rows.
    onRefused(({ outdated }) => outdated && readWhenFree())
  }
  return list
}
