type Value = string | number

/** What to look for among the records of one kind. An entry left undefined narrows nothing. */
export interface Query {
  /** Owned by this firm. */
  firm?: number
  /** Addressed to this firm. */
  otherFirm?: number
  /** Owned by or addressed to this firm. */
  eitherFirm?: number
  status?: number | readonly number[]
  handler?: number
  parent?: number
  key?: string
  /** Part of the kind's search text. */
  search?: string
  /** Bounds of `createTime`, both included. */
  from?: string
  to?: string
  /** Record fields that equal a value, or one of several. */
  equal?: Record<string, Value | readonly Value[] | undefined>
  /** Record fields that contain a text. */
  contain?: Record<string, string | undefined>
}

/** Records come in the order of their creation. */
export interface Order {
  descending?: boolean
  limit?: number
  offset?: number
}

export interface Clause {
  text: string
  values: Value[]
}

export const fieldPath = (field: string) => `$.${field}`

function whereClause(kind: string, query: Query): Clause {
  const terms: string[] = []
  const values: Value[] = []

  function add(term: string, ...bound: (Value | undefined)[]) {
    if (bound.includes(undefined)) return
    terms.push(term)
    values.push(...(bound as Value[]))
  }
  function addAnyOf(subject: string, wanted?: Value | readonly Value[], ...bound: Value[]) {
    if (typeof wanted !== 'object') return add(`${subject} = ?`, ...bound, wanted)
    add(`${subject} IN (SELECT value FROM json_each(?))`, ...bound, JSON.stringify(wanted))
  }

  add('kind = ?', kind)
  add('firm = ?', query.firm)
  add('other_firm = ?', query.otherFirm)
  addAnyOf('status', query.status)
  add('handler = ?', query.handler)
  add('parent = ?', query.parent)
  add('key = ?', query.key)
  add('instr(search, ?)', query.search?.toLowerCase())
  add('time >= ?', query.from)
  add('time <= ?', query.to)
  for (const [field, wanted] of Object.entries(query.equal ?? {})) {
    // Compared as text, because ids and states arrive from queries as text.
    const texts = wanted === undefined ? undefined : [wanted].flat().map(String)
    addAnyOf('CAST(body ->> ? AS TEXT)', texts, fieldPath(field))
  }
  for (const [field, part] of Object.entries(query.contain ?? {})) {
    add('instr(lower(body ->> ?), lower(?))', fieldPath(field), part)
  }
  return { text: `WHERE ${terms.join(' AND ')}`, values }
}

/**
 * The `columns` of the matching records. Each side of `eitherFirm` is read along its own index and
 * the two are merged; as one condition they would have all the kind's records sorted for a page.
 */
export function selection(columns: string, kind: string, { eitherFirm, ...query }: Query): Clause {
  const select = (side: Query) => {
    const { text, values } = whereClause(kind, { ...query, ...side })
    return { text: `SELECT ${columns} FROM records ${text}`, values }
  }
  if (eitherFirm === undefined) return select({})
  const [owned, addressed] = [select({ firm: eitherFirm }), select({ otherFirm: eitherFirm })]
  return {
    text: `${owned.text} UNION ALL ${addressed.text} AND firm IS NOT other_firm`,
    values: [...owned.values, ...addressed.values],
  }
}

export function orderClause({ descending, limit = -1, offset = 0 }: Order): Clause {
  const direction = descending ? 'DESC' : 'ASC'
  return {
    text: `ORDER BY time ${direction}, id ${direction} LIMIT ? OFFSET ?`,
    values: [limit, offset],
  }
}
