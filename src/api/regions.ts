import { callCloud } from '@/kit/cloud'

/** A province, a city or a district. */
export interface Region {
  code: string
  name: string
}

/** The regions within one, in the order of their codes; without a parent, the provinces. */
export const listRegions = (parent?: Region) =>
  callCloud<Region[]>('regions', { parent_code: parent?.code })
