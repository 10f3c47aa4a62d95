import { timestamp } from '@common/days'
import { sum } from '@common/decimal'
import type { Call, Context, Follower } from './call'
import {
  declareTable,
  digitsOf,
  isKind,
  STORE_ROW,
  valueOf,
  type Index,
  type Table,
} from './indexes'
import {
  orderedSelection,
  searchText,
  selection,
  type FieldOf,
  type Order,
  type Query,
} from './query'
import { refuse } from './reply'
import { noteTakenBack, refuseTakenBack } from './taken-back'
import { timeAgo } from './time'

/** What the service itself writes on every record. */
export interface Stamps {
  id: number
  createTime: string
  updateTime: string
}

/** What it writes on a firm's record: the owner, and the handler who made it. */
export interface Ownership {
  firmId: number
  sysUserId: number
  sysUserName: string
  /** Who asked to modify it, and may act in the handler's place until it is approved again. */
  modifyUserId?: number | null
  /** The firm that the record was sent to; it may read it and take its own steps. */
  otherFirmId?: number | null
}

export type Stored<Fields> = Fields & Stamps
export type Owned<Fields> = Stored<Fields & Ownership>

interface KindOptions<Row> {
  /** The record's name in messages to the user. */
  label: string
  /** What its firm reads where it is gone without being deleted, and may come back. */
  whenGone?: string
  /** The texts that a list's search looks through. */
  search?(record: Row): unknown[]
  /** Further ones for its own firm alone: the partner's name, and what the other firm does not see. */
  ownSearch?(record: Row): unknown[]
  /** Further ones for the other firm alone, to which the record's own firm is the partner. */
  otherSearch?(record: Row): unknown[]
  /**
   * The fields by which records are looked up; a query that names several reads along the first.
   * `['conversationId', 'sequence']` also keeps those of one conversation in the order `by` sequence.
   */
  indexes?: Index<FieldOf<Row>>[]
  /** Fields that follow from the others. They are stored too, so that a query can name them. */
  computed?(record: Row): Partial<Row>
}

/** Deleted in one call, which takes some milliseconds. */
const MOST_EXPIRED = 500

const toRecord = <Row>(body: unknown) => JSON.parse(body as string) as Row

/** Ends a call that would take up all the memory, and keep everybody else waiting. */
function readRecord<Row>({ readable }: Context, body: string): Row {
  if (readable && (readable.left -= body.length) < 0) refuse('数据过多，无法一次读取')
  return toRecord(body)
}

/** An older record lacks the fields that were added since; its form sends them all the same, empty. */
function isUnchanged(stored: unknown, given: unknown): boolean {
  if (stored === undefined) return given === null || given === ''
  if (!(stored instanceof Object && given instanceof Object)) return stored === given
  const [before, now] = [stored, given] as Record<string, unknown>[]
  // Of two lists, the longer one has an entry more, even if that is empty.
  if (before.length !== now.length) return false
  return Object.keys({ ...before, ...now }).every((name) => isUnchanged(before[name], now[name]))
}

/** The records of one kind. Nothing here checks a right: that is `FirmKind`'s part. */
export class Kind<Fields extends object> {
  private readonly table: Table
  protected readonly options: Omit<KindOptions<Stored<Fields>>, 'indexes'>

  constructor(
    readonly name: string,
    options: KindOptions<Stored<Fields>>,
  ) {
    this.options = options
    this.table = declareTable({
      kind: name,
      indexes: options.indexes ?? [],
      rowOf: (record) => this.rowOf(this.complete(record as Stored<Fields>)),
    })
  }

  get label() {
    return this.options.label
  }

  find(context: Context, id: unknown): Stored<Fields> | undefined {
    const select = context.store.sql('SELECT body FROM records WHERE id = ? AND kind = ?').pluck()
    const body = select.get(Number(id), this.name) as string | undefined
    return body ? readRecord(context, body) : undefined
  }

  get(context: Context, id: unknown): Stored<Fields> {
    return this.find(context, id) ?? this.missing()
  }

  /** Oldest first, unless `order` says otherwise. */
  all(
    context: Context,
    query: Query<Stored<Fields>> = {},
    order: Order<FieldOf<Stored<Fields>>> = {},
  ): Stored<Fields>[] {
    const { text, values } = orderedSelection(this.table, query, order)
    const rows = context.store.sql(text).raw()
    const records: Stored<Fields>[] = []
    let room = order.most ?? Infinity
    for (const [body, size] of rows.iterate(...values) as Iterable<[string, number]>) {
      room -= size
      if (room < 0 && records.length) break
      records.push(readRecord(context, body))
    }
    return records
  }

  first(
    context: Context,
    query: Query<Stored<Fields>>,
    order?: Order<FieldOf<Stored<Fields>>>,
  ): Stored<Fields> | undefined {
    return this.all(context, query, { ...order, limit: 1 })[0]
  }

  count({ store }: Context, query?: Query<Stored<Fields>>): number {
    const rows = selection('1', this.table, query ?? {})
    const select = store.sql(`SELECT count(*) FROM (${rows.text})`).pluck()
    return select.get(...rows.values) as number
  }

  /** The sum of a money field, added in whole cents. */
  sumMoney(
    { store }: Context,
    field: FieldOf<Stored<Fields>>,
    query: Query<Stored<Fields>>,
  ): number {
    const rows = selection(`${valueOf(field)} AS money`, this.table, query)
    const select = store.sql(`SELECT total(round(money * 100)) FROM (${rows.text})`)
    return (select.pluck().get(...rows.values) as number) / 100
  }

  /** The different values of a field, such as the ids that the records name, without reading them whole. */
  distinct<Field extends FieldOf<Stored<Fields>>>(
    { store }: Context,
    field: Field,
    query: Query<Stored<Fields>>,
  ): Stored<Fields>[Field][] {
    const rows = selection(`DISTINCT ${valueOf(field)}`, this.table, query)
    return store
      .sql(rows.text)
      .pluck()
      .all(...rows.values) as Stored<Fields>[Field][]
  }

  /** The sum of a figure with any number of decimals, without reading the records whole. */
  sum({ store }: Context, field: FieldOf<Stored<Fields>>, query: Query<Stored<Fields>>): number {
    const rows = selection(digitsOf(field), this.table, query)
    return sum(
      store
        .sql(rows.text)
        .pluck()
        .all(...rows.values) as string[],
    )
  }

  /** An `id` must have been reserved by `store.nextId`: whatever is stored under it is replaced. */
  insert(context: Context, fields: Fields, id = context.store.nextId()): Stored<Fields> {
    const now = timestamp()
    const stamps = { id, createTime: now, updateTime: now }
    return this.write(context, { ...fields, ...stamps })
  }

  /**
   * Stores `changes` over the record as it is now. A field set to undefined is dropped. Where that
   * changes nothing, nothing is stored and no follower runs, unless the record's lines, which are
   * stored apart, `haveChanged`.
   */
  update(
    context: Context,
    { id }: { id: number },
    changes: Partial<Fields>,
    haveChanged = false,
  ): Stored<Fields> {
    const stored = this.get(context, id)
    const { createTime, updateTime } = stored
    const record = this.complete({ ...stored, ...changes, id, createTime, updateTime })
    if (!haveChanged && isUnchanged(stored, toRecord(JSON.stringify(record)))) return stored
    this.noteChange(context, id)
    noteTakenBack(context, stored, record)
    return this.write(context, { ...record, updateTime: timestamp() }, stored)
  }

  remove(context: Context, { id }: { id: number }) {
    const record = this.find(context, id)
    this.noteChange(context, id)
    context.store.sql('DELETE FROM records WHERE id = ? AND kind = ?').run(id, this.name)
    for (const area of context.areas) area.onRemoved?.(context, id)
    if (record) noteTakenBack(context, record)
    if (record) this.tellFollowers(context, record, record)
  }

  removeAll(context: Context, query: Query<Stored<Fields>>) {
    for (const record of this.all(context, query)) this.remove(context, record)
  }

  /**
   * Deletes what is older: for records that belong to no firm and have no followers. Of many it
   * leaves some to the next call, so ask `from` the time that it answers.
   */
  expire({ store }: Context, age: number): string {
    const from = timeAgo(age)
    const old = `SELECT id FROM records WHERE ${isKind(this.name)} AND firm IS NULL AND time < ?`
    store
      .sql(`DELETE FROM records WHERE id IN (${old} ORDER BY time LIMIT ${MOST_EXPIRED})`)
      .run(from)
    return from
  }

  protected missing(): never {
    return refuse(`${this.label}不存在或无权查看`)
  }

  private noteChange({ changed }: Context, id: number) {
    if (!changed?.has(id)) changed?.set(id, false)
  }

  private complete(given: Stored<Fields>): Stored<Fields> {
    return { ...given, ...this.options.computed?.(given) }
  }

  private rowOf(record: Stored<Fields>) {
    const { search, ownSearch, otherSearch } = this.options
    const { firmId, otherFirmId, sysUserId, status } = record as Record<string, unknown>
    return [
      record.id,
      this.name,
      firmId ?? null,
      otherFirmId ?? null,
      status ?? null,
      sysUserId ?? null,
      record.createTime,
      searchText(ownSearch?.(record), search?.(record), otherSearch?.(record)),
      JSON.stringify(record),
    ]
  }

  private write(context: Context, given: Stored<Fields>, before?: Stored<Fields>) {
    const record = this.complete(given)
    context.store.sql(STORE_ROW).run(this.rowOf(record))
    this.tellFollowers(context, record, before)
    return record
  }

  private tellFollowers(context: Context, record: Stored<Fields>, before?: Stored<Fields>) {
    for (const { kind, keepUp } of context.areas.flatMap((area) => area.follows ?? [])) {
      if (kind === this) keepUp(context, record, before)
    }
  }
}

/** Records that belong to a firm. To any other firm they look as if they did not exist. */
export class FirmKind<Fields extends object> extends Kind<Fields & Ownership> {
  /** A new record of the caller's firm, with the caller as its handler. */
  create(call: Call, fields: Fields & Pick<Ownership, 'otherFirmId'>, id?: number): Owned<Fields> {
    const { firmId, user } = call
    return this.insert(
      call,
      { ...fields, firmId, sysUserId: user.id, sysUserName: user.nickName },
      id,
    )
  }

  /** The record, if the caller's firm owns it. Every id from outside passes here or `visible`. */
  own(call: Call, id: unknown): Owned<Fields> {
    const record = this.find(call, id)
    return record?.firmId === call.firmId ? record : this.lost(call, id)
  }

  /** The record, if the caller's firm owns it or was sent it. */
  visible(call: Call, id: unknown): Owned<Fields> {
    const record = this.find(call, id)
    if (record && [record.firmId, record.otherFirmId].includes(call.firmId)) return record
    return this.lost(call, id)
  }

  private lost(call: Call, id: unknown): never {
    refuseTakenBack(call, id, this.options)
    return this.missing()
  }
}

/**
 * A row of an area's `follows`: `keepUp` runs each time that a record is stored or removed. With what
 * the record was `before`, it can tell a copy of that from what somebody has typed. A new record was
 * nothing before, and one that is removed is as it was.
 *
 * One that reads much names what it `restsOn`, and does not run while that stays the same.
 */
export const follow = <Fields extends object>(
  kind: Kind<Fields>,
  keepUp: (context: Context, record: Stored<Fields>, before?: Stored<Fields>) => void,
  restsOn?: (record: Stored<Fields>) => unknown,
): Follower => ({
  kind,
  keepUp(context, record: Stored<Fields>, before?: Stored<Fields>) {
    const isEdit = before && before !== record
    const isSame =
      isEdit && restsOn && JSON.stringify(restsOn(before)) === JSON.stringify(restsOn(record))
    if (!isSame) keepUp(context, record, before)
  },
})
