/*
 * Turns the values of office fields into text for display. The dictionaries are requested once,
 * when the composable is set up, and the function it answers looks labels up at each call.
 */
import type { Figure } from '@common/decimal'
import type { OfficeField } from '@common/office-forms'
import { useDict } from '@/composables/useDict'
import { getDay } from '@/utils/format'

/**
 * A zero is a value and stays: only null, undefined and empty text become "无".
 */
export const orNone = (value: Figure) => (value == null || value === '' ? '无' : value)

/** Words a field's value: a choice by its label. Empty where there is nothing to say. */
export function useFieldText(fields: OfficeField[]) {
  const dictionaries = new Map(
    fields.map(({ name, dictionary }) => [name, dictionary && useDict(dictionary)]),
  )

  return ({ name, input }: OfficeField, value: Figure) => {
    const entries = dictionaries.get(name)
    if (input === 'day') return getDay(value)
    if (!entries) return input === 'count' && value === 0 ? '' : String(value ?? '')
    // Both sides are compared as text, so a stored 1 finds the entry "1". A value without an
    // entry, or one whose dictionary is still empty, gives "".
    return (
      entries.value.find(({ dictValue }) => String(dictValue) === String(value))?.dictLabel ?? ''
    )
  }
}
