/** An entry of one of the three lists from which a contract's project is composed. */
export type ConfigEntry<Field extends string> = Record<Field, string> & {
  id: number
  createBy: string
}

/** One or more project names, an address and a year, each with its id. */
export interface ProjectChoice {
  /** Joined by ",", like the names in `configProject`. */
  configProjectIds: string
  configProject: string
  configAddressId: number
  configAddress: string
  configTimeId: number
  configTime: string
}
