/** A field by which records are found; as a pair, with the field that then orders them. */
export type Index<Field extends string = string> = Field | readonly [found: Field, ordered: Field]

/** A kind as SQL sees it. Its name and its fields come from our code, never from a call. */
export interface Table {
  kind: string
  indexes: readonly Index[]
  /** The values with which `STORE_ROW` stores a record. */
  rowOf(record: object): unknown[]
}

export const STORE_ROW = 'INSERT OR REPLACE INTO records VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)'

function checked(name: string) {
  if (!/^[\w:-]+$/.test(name)) throw new Error(`"${name}" cannot name a kind or a field`)
  return name
}

// SQLite uses an index on an expression only for a query that spells it alike, so these three are
// written into the statements and not bound.
export const isKind = (kind: string) => `kind = '${checked(kind)}'`
export const valueOf = (field: string) => (field === 'id' ? field : `body ->> '${checked(field)}'`)
/** Fields are compared as text, because ids and states arrive from queries as text. */
export const textOf = (field: string) => `CAST(${valueOf(field)} AS TEXT)`

/** A figure as it was written; as a number, SQLite could change its last digit. */
export const digitsOf = (field: string) => `body -> '${checked(field)}'`

/** SQLite leaves a long text out many times faster than it hands it over. */
export const bodyWithout = (fields: readonly string[]) =>
  fields.length ? `json_remove(body, ${fields.map((field) => `'$.${checked(field)}'`)})` : 'body'

export const fieldsOf = (index: Index) => (typeof index === 'string' ? [index] : index)

export const indexName = (kind: string, index: Index) => `"${kind} by ${fieldsOf(index).join(' ')}"`

/** The last columns let a list be narrowed, searched and counted without reading a record. */
export function indexStatement(kind: string, index: Index) {
  const [found, ordered] = fieldsOf(index)
  const order = ordered ? valueOf(ordered) : 'time'
  return `CREATE INDEX IF NOT EXISTS ${indexName(kind, index)}
    ON records (${textOf(found)}, ${order}, id, firm, other_firm, status, handler, kind, search)
    WHERE ${isKind(kind)}`
}

/** Every kind that the program has declared, by its name. */
export const tables = new Map<string, Table>()

export function declareTable(table: Table) {
  if (tables.has(table.kind)) throw new Error(`Two kinds are named ${table.kind}`)
  tables.set(table.kind, table)
  return table
}
