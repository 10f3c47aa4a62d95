import { isYes } from './flag'

/** A province, a city or a district. */
export interface Region {
  code: string
  name: string
}

type Name = string | null | undefined

/** What the lists of regions have in a city's place, as in 重庆市, 县, 云阳县. */
const ONLY_A_LEVEL = /^(县|市辖区)$|直辖/

/** The parts of an address. A municipality is its own city, and is named once. */
export function placesOf(province: Name, city: Name, ...within: Name[]) {
  const isNoPlace = city === province || ONLY_A_LEVEL.test(city ?? '')
  return [province, isNoPlace ? '' : city, ...within]
}

/** An address as one text. */
export const fullAddress = (province: Name, city: Name, district: Name, street: Name) =>
  placesOf(province, city, district, street).join('')

/** A receiving address stays on its order, hidden by `removed`, while no goods go there. */
export const shownAddresses = <Address extends { removed?: number }>(
  addresses?: readonly Address[] | null,
) => (addresses ?? []).filter(({ removed }) => !isYes(removed))
