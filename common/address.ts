import { isYes } from './flag'

/** A province, a city or a district. */
export interface Region {
  code: string
  name: string
}

type Name = string | null | undefined

/** An address as one text. A municipality is its own city, and is named once. */
export const fullAddress = (province: Name, city: Name, district: Name, street: Name) =>
  [province, city === province ? '' : city, district, street].join('')

/** A receiving address stays on its order, hidden by `removed`, while no goods go there. */
export const shownAddresses = <Address extends { removed?: number }>(
  addresses?: readonly Address[] | null,
) => (addresses ?? []).filter(({ removed }) => !isYes(removed))
