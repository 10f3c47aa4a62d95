/** An entry of one of the three lists from which a contract's project is composed. */
export type ConfigEntry<Field extends string> = Record<Field, string> & {
  id: number
  createBy: string
}

/** What all three lists are sent: the fields of the other two stay empty. */
export interface ConfigForm {
  id: number | null
  projectName: string | null
  contractTime: string | null
  address: string | null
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
