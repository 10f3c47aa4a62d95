import type { Check } from '@common/check'
import { LOADING_FAULTS, perLoadingField, type LoadingSide } from '@common/requirement'

/** `wording` is for a form that has its own names for some of the fields. */
export function loadingChecks(form: LoadingSide, wording?: Partial<LoadingSide>): Check[] {
  const faults = { ...LOADING_FAULTS, ...wording }
  return Object.values(perLoadingField<Check>((name) => [form[name]?.trim(), faults[name]]))
}
