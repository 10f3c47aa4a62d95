/** A province, a city or a district. */
export interface Region {
  code: string
  name: string
}

type Name = string | null | undefined

/** An address as one text. A municipality is its own city, and is named once. */
export const fullAddress = (province: Name, city: Name, district: Name, street: Name) =>
  [province, city === province ? '' : city, district, street].join('')
