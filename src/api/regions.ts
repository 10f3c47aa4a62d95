import type { Region } from '@common/address'
import { callCloud } from '@/kit/cloud'

/** The regions within one, in the order of their codes; without a parent, the provinces. */
export const listRegions = (parent?: Region) =>
  callCloud<Region[]>('regions', { parent_code: parent?.code })
