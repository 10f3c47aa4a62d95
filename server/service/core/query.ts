import { bodyWithout, fieldsOf, indexName, isKind, textOf, valueOf, type Table } from './indexes'

type Value = string | number

/** The names of a record's fields that hold a text, a number or a flag. */
export type FieldOf<Row> = keyof {
  [Name in keyof Row as NonNullable<Row[Name]> extends Value | boolean ? Name : never]: unknown
} &
  keyof Row &
  string

/** Bounds in the field's own type: `above` and `below` leave theirs out, the others include it. */
interface Range {
  above?: Value
  below?: Value
  from?: Value
  to?: Value
}

/** A field equals a value, or one of several, or lies within a range. */
type Match = Value | boolean | readonly Value[] | Range

/** What can be asked of the records of any kind. */
interface Basics<Field extends string = string> {
  /** Owned by this firm. */
  firm?: number
  /** Addressed to this firm. */
  otherFirm?: number
  /** Owned by or addressed to this firm. */
  eitherFirm?: number
  status?: number | readonly number[]
  handler?: number
  /** Part of the kind's search text. */
  search?: string
  /** Bounds of `createTime`, both included. */
  from?: string
  to?: string
  /** Record fields that contain a text. */
  contain?: { [Name in Field]?: string }
}

/**
 * What to look for among the records of one kind: the basics, and any of its fields by name. An
 * entry left undefined narrows nothing. Without `firm`, or one of the kind's `indexes`, all the
 * kind's records are read.
 */
export type Query<Row> = Basics<FieldOf<Row>> & {
  [Name in Exclude<FieldOf<Row>, keyof Basics>]?: Match
}

/** Records come in the order of their creation, or of the field `by`. */
export interface Order<Field extends string = string> {
  by?: Field
  descending?: boolean
  limit?: number
  offset?: number
  /** They end before they have more bytes than this together, though one always comes. */
  most?: number
  /** The records come without these fields. */
  without?: readonly Field[]
}

interface Clause {
  text: string
  values: Value[]
}

/** Whoever searches means the same by "（" and "(", or by "A" and "a". */
const searchable = (text: string) => text.normalize('NFKC').toLowerCase()

const textOfWords = (words: unknown[] = []) => searchable(words.join('\n'))

/**
 * The words by which a record's own firm finds it, those by which both firms do, and the other
 * firm's. A capital ends the first two parts: no search holds one, so none reaches across.
 */
export const searchText = (own?: unknown[], shared?: unknown[], other?: unknown[]) =>
  `${textOfWords(own)}A${textOfWords(shared)}B${textOfWords(other)}`

/** Whether the first match is in the first two parts: cutting them out would take twice the time. */
const FOUND_BY_OWN_FIRM = `instr(search, ?) BETWEEN 1 AND instr(search, 'B')`
const FOUND_BY_OTHER_FIRM = `instr(substr(search, instr(search, 'A')), ?)`

const COMPARISONS = { above: '>', below: '<', from: '>=', to: '<=' }

const asText = (value: unknown) => String(typeof value === 'boolean' ? Number(value) : value)

const isRange = (match: unknown): match is Range =>
  typeof match === 'object' && match !== null && !Array.isArray(match)

function whereClause(kind: string, query: Basics): Clause {
  const { firm, otherFirm, status, handler, search, from, to, contain, ...fields } = query
  const terms = [isKind(kind)]
  const values: Value[] = []

  function add(term: string, value?: Value) {
    if (value === undefined) return
    terms.push(term)
    values.push(value)
  }
  function addAnyOf(subject: string, wanted?: Value | readonly Value[]) {
    if (typeof wanted !== 'object') return add(`${subject} = ?`, wanted)
    add(`${subject} IN (SELECT value FROM json_each(?))`, JSON.stringify(wanted))
  }
  function addField(field: string, match: unknown) {
    if (isRange(match)) {
      for (const [bound, sign] of Object.entries(COMPARISONS)) {
        add(`${valueOf(field)} ${sign} ?`, match[bound as keyof Range])
      }
    } else if (match !== undefined) {
      addAnyOf(textOf(field), Array.isArray(match) ? match.map(asText) : asText(match))
    }
  }

  add('firm = ?', firm)
  add('other_firm = ?', otherFirm)
  addAnyOf('status', status)
  add('handler = ?', handler)
  add(
    otherFirm === undefined ? FOUND_BY_OWN_FIRM : FOUND_BY_OTHER_FIRM,
    search && searchable(search),
  )
  add('time >= ?', from)
  add('time <= ?', to)
  for (const [field, match] of Object.entries(fields)) addField(field, match)
  for (const [field, part] of Object.entries(contain ?? {})) {
    add(`instr(lower(${valueOf(field)}), lower(?))`, part)
  }
  return { text: `WHERE ${terms.join(' AND ')}`, values }
}

/** Left to itself, SQLite would read all of a firm's records to find the few of one order. */
function indexClause({ kind, indexes }: Table, query: object, by?: string) {
  const usable = indexes.filter((index) => {
    const match = (query as Record<string, unknown>)[fieldsOf(index)[0]]
    return match !== undefined && !isRange(match)
  })
  const index = usable.find((index) => fieldsOf(index)[1] === by) ?? usable[0]
  return index ? `INDEXED BY ${indexName(kind, index)}` : ''
}

/**
 * The `columns` of the matching records. Each side of `eitherFirm` is read along its own index and
 * the two are merged; as one condition they would have all the kind's records sorted for a page.
 */
export function selection(columns: string, table: Table, wanted: object, by?: string): Clause {
  const { eitherFirm, ...query } = wanted as Basics
  const select = (side: Basics, index = '') => {
    const { text, values } = whereClause(table.kind, { ...query, ...side })
    return { text: `SELECT ${columns} FROM records ${index} ${text}`, values }
  }
  const index = indexClause(table, query, by)
  if (eitherFirm === undefined) return select({}, index)
  const owned = select({ firm: eitherFirm }, index)
  const addressed = select({ otherFirm: eitherFirm }, index)
  return {
    text: `${owned.text} UNION ALL ${addressed.text} AND firm IS NOT other_firm`,
    values: [...owned.values, ...addressed.values],
  }
}

/** The bodies of the matching records, in their order, and how many bytes each has in store. */
export function orderedSelection(table: Table, query: object, order: Order): Clause {
  const { by, descending, limit = -1, offset = 0, without = [] } = order
  const columns = [
    bodyWithout(without),
    'octet_length(body)',
    `${by ? valueOf(by) : 'time'} AS place`,
    'id',
  ]
  const rows = selection(columns.join(), table, query, by)
  const direction = descending ? 'DESC' : 'ASC'
  return {
    text: `${rows.text} ORDER BY place ${direction}, id ${direction} LIMIT ? OFFSET ?`,
    values: [...rows.values, limit, offset],
  }
}
