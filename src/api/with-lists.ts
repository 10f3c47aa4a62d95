type Lists<Data> = Data extends (infer Row)[]
  ? readonly [] | readonly [Lists<Row>]
  : { [Name in keyof Data]?: Lists<NonNullable<Data[Name]>> }

function fill(value: unknown, lists: unknown): unknown {
  if (Array.isArray(lists)) {
    const rows = (value ?? []) as unknown[]
    return lists.length ? rows.map((row) => fill(row, lists[0])) : rows
  }
  const record = value as Record<string, unknown> | null | undefined
  for (const [name, inner] of Object.entries(lists as object))
    if (record) record[name] = fill(record[name], inner)
  return record
}

/**
 * The reply with all of these lists, since a service may leave out those that are empty:
 * `withLists(get<Truck>(url), { driverList: [] })`. A list's own rows are described in it.
 */
export const withLists = async <Reply extends { data: unknown }>(
  call: Promise<Reply>,
  lists: Lists<NonNullable<Reply['data']>>,
) => {
  const reply = await call
  return { ...reply, data: fill(reply.data, lists) } as Reply
}
