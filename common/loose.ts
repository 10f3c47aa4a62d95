// A real service is looser than the embedded one: it sends an id as a number or as text, and null
// for an empty text. And it is stricter about what it is sent: just the fields of the call.

type MaybeId = number | string | null | undefined

/** 7 and "7" are the same id. A missing id is the same as no other, not even another missing one. */
export const sameId = (one: MaybeId, other: MaybeId) =>
  one != null && one !== '' && String(one) === String(other)

export const findById = <Row extends { id?: MaybeId }>(
  rows: readonly Row[] | null | undefined,
  id: MaybeId,
) => rows?.find((row) => sameId(row.id, id))

/** The texts that are there, joined; a template literal would print "null" for the others. */
export const joined = (parts: (string | number | null | undefined)[], separator = ' ') =>
  parts.filter((part) => part != null && part !== '').join(separator)

/** The same, with a text that comes several times named once. */
export const joinedOnce = (parts: (string | number | null | undefined)[], separator: string) =>
  joined([...new Set(parts)], separator)

/** Just these fields of a record, for a body. */
export const pick = <Data extends object, Field extends keyof Data>(
  record: Data,
  fields: readonly Field[],
) => Object.fromEntries(fields.map((field) => [field, record[field]])) as Pick<Data, Field>
