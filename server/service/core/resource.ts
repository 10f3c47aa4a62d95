import type { Call, OpenCall } from './call'
import { isNothing } from './fields'
import type { FirmKind, Kind, Owned, Stored } from './kind'
import type { FieldOf, Query } from './query'
import { rowsReply } from './reply'
import { del, get, post, put, type Route } from './route'

interface ListOptions<Row> {
  /** Input fields that filter the record fields of the same name. */
  equal?: FieldOf<Row>[]
  contain?: FieldOf<Row>[]
  /** Its rows are edited or deleted without reading the record, so the reply tells their latest saves. */
  isEdited?: boolean
  /** Long texts that only a detail shows. The rows come without them. */
  leavesOut?: readonly FieldOf<Row>[]
  /** What the reply holds for a record. */
  row?(record: Row): unknown
}

/** A filter's value as text; undefined where it filters nothing. */
export const filterText = (value: unknown) =>
  isNothing(value) || typeof value === 'object' ? undefined : String(value).trim() || undefined

export function filterNumber(value: unknown) {
  const text = filterText(value)
  return text === undefined ? undefined : Number(text)
}

/** No page needs more, and each row holds up everybody's calls. */
const MOST_ROWS = 10_000

/** What a list reads, in bytes, where its call names no `pageSize`. */
const MOST_UNASKED = 4_000_000

function counted(value: unknown, fallback: number) {
  const number = Math.floor(Number(value))
  return number >= 1 ? Math.min(number, 1_000_000) : fallback
}

/** The rows that `pageNum` and `pageSize` ask for; the first 10,000 where both are absent. */
export function pageOf({ input }: OpenCall) {
  const asked = counted(input.pageSize, 0)
  const limit = Math.min(asked || MOST_ROWS, MOST_ROWS)
  const most = asked ? undefined : MOST_UNASKED
  return { limit, offset: (counted(input.pageNum, 1) - 1) * limit, most }
}

/** The filters that every list understands, and those that `options` adds. */
function filtersOf({ input }: OpenCall, options: { equal?: string[]; contain?: string[] }) {
  const dates = (input.params ?? {}) as Record<string, unknown>
  const end = filterText(dates.endTime ?? dates.timeEnd)
  const pick = (names: string[] = []) =>
    Object.fromEntries(names.map((name) => [name, filterText(input[name])]))
  return {
    search: filterText(input.searchName),
    status: filterNumber(input.status),
    handler: filterNumber(input.sysUserId),
    from: filterText(dates.beginTime ?? dates.timeBegin),
    to: end && (end.includes(':') ? end : `${end} 23:59:59`),
    ...pick(options.equal),
    contain: pick(options.contain),
  }
}

/** Whose records a list shows. `anyFirm` is for those that belong to none, like the catalogue's. */
export type Scope<Row> = Query<Row> &
  ({ firm: number } | { otherFirm: number } | { eitherFirm: number } | { anyFirm: true })

/** One page of the records within `scope`, filtered as the call asks; newest first by default. */
export function listPage<Fields extends object>(
  call: OpenCall,
  kind: Kind<Fields>,
  scope: Scope<Stored<Fields>>,
  options: ListOptions<Stored<Fields>> = {},
) {
  const filters = filtersOf(call, options)
  const query = {
    ...filters,
    ...scope,
    anyFirm: undefined,
    contain: { ...filters.contain, ...scope.contain },
  }
  const page = pageOf(call)
  const descending = call.input.isAsc !== 'asc'
  const records = kind.all(call, query, { ...page, descending, without: options.leavesOut })
  if (options.isEdited) for (const { id } of records) call.subjects.add(id)
  // Counting is most of the work, and a page that is only partly filled already tells the total.
  const isLast = !page.most && records.length > 0 && records.length < page.limit
  const total = isLast ? page.offset + records.length : kind.count(call, query)
  return rowsReply(options.row ? records.map(options.row) : records, total)
}

interface ResourceOptions<Fields extends object> {
  /** GET path/list: the firm's own records. */
  list?: Omit<ListOptions<Owned<Fields>>, 'row'> & {
    row?(record: Owned<Fields>, call: Call): unknown
    /** Leaves out all others. */
    only?: Query<Owned<Fields>>
  }
  /** GET path/:id: the reply for a record. It alone also lets in the firm that was sent it. */
  getVisible?(record: Owned<Fields>, call: Call): unknown
  /** POST path: the fields of the new record. */
  add?(call: Call): Fields
  /** PUT path: the changes to the firm's own record that the body's `id` names. */
  update?(record: Owned<Fields>, call: Call): Partial<Owned<Fields>>
  /** After `add` and `update`: stores what hangs on the record, such as its goods lines. */
  saved?(record: Owned<Fields>, call: Call): void
  /** DELETE path/:ids: refuses, or clears away what hangs on the record. */
  remove?(record: Owned<Fields>, call: Call): void
}

/** The usual routes of a kind; each exists only where its option is given. */
export function resource<Fields extends object>(
  path: string,
  kind: FirmKind<Fields>,
  { list, getVisible, add, update, saved, remove }: ResourceOptions<Fields>,
): Route[] {
  function finish(record: Owned<Fields>, call: Call) {
    saved?.(record, call)
    return { id: record.id }
  }

  return [
    list &&
      get(`${path}/list`, (call) => {
        const row = (record: Owned<Fields>) => list.row?.(record, call) ?? record
        const isEdited = list.isEdited || !!remove
        return listPage(call, kind, { ...list.only, firm: call.firmId }, { ...list, isEdited, row })
      }),
    getVisible && get(`${path}/:id`, (call) => getVisible(kind.visible(call, call.path.id), call)),
    add && post(path, (call) => finish(kind.create(call, add(call)), call)),
    update &&
      put(path, (call) => {
        const record = kind.own(call, call.input.id)
        return finish(kind.update(call, record, update(record, call)), call)
      }),
    remove &&
      del(`${path}/:ids`, (call) => {
        for (const id of call.path.ids.split(',')) {
          const record = kind.own(call, id)
          remove(record, call)
          kind.remove(call, record)
        }
      }),
  ].filter((route) => !!route)
}
