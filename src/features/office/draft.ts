/*
 * Turns an office form into the draft that pages edit, and the draft back into the body to send.
 * `officeDraftOf` fills gaps with empty values and sets the items apart; `bodyOf` puts them back
 * under the name that their kind gives them.
 */
import type { OfficeForm, OfficeValues } from '@common/office'
import type { OfficeField, OfficeKind } from '@common/office-forms'
import { convertCurrency } from '@/utils/chinese'

/** A form as the pages hold it: its items apart from its own fields. */
interface Draft {
  values: OfficeValues
  items: OfficeValues[]
}

export const emptyValues = (fields: OfficeField[]): OfficeValues =>
  Object.fromEntries(fields.map(({ name }) => [name, '']))

/**
 * Empty both for a kind without items and for a form that has none yet.
 */
export const itemsOf = ({ items }: OfficeKind, form: Partial<OfficeForm>) =>
  ((items && form[items.name]) ?? []) as OfficeValues[]

export function officeDraftOf(kind: OfficeKind, form: Partial<OfficeForm> = {}): Draft {
  const stored = itemsOf(kind, form)
  // Stored values come last and so win over the blanks. A kind with items starts with one blank
  // item, while stored items are taken as they are, not copied.
  return {
    values: { ...emptyValues(kind.fields), ...(form as OfficeValues) },
    items: kind.items && !stored.length ? [emptyValues(kind.items.fields)] : stored,
  }
}

/** Capitals are always written from their amount, so the two cannot differ. */
function withCapitals(fields: OfficeField[], item: OfficeValues) {
  // `capitals` names the field to write to; an amount not filled in is converted as empty text.
  const written = fields.flatMap(({ name, capitals }) =>
    capitals ? [[capitals, convertCurrency(item[name] ?? '')]] : [],
  )
  return { ...item, ...Object.fromEntries(written) }
}

export function bodyOf(kind: OfficeKind, { values, items }: Draft) {
  if (!kind.items) return values
  const { name, fields } = kind.items
  const sent = items.map((item) => withCapitals(fields, item))
  // `values` may still hold the loaded items under the same name, so the edited ones must come
  // last.
  return { ...values, ...kind.derive?.(items), [name]: sent }
}
