import { del, list, path, post, put, type Id, type ListQuery } from './request'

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

const callsOf = <Field extends string>(url: string) => ({
  list: (query: ListQuery) => list<ConfigEntry<Field>>(`${url}/list`, query),
  add: (entry: Record<Field, string>) => post(url, entry),
  update: (entry: Record<Field, string> & { id: number }) => put(url, entry),
  del: (id: Id) => del(url + path`/${id}`),
})

export const {
  list: getProjectList,
  add: addProject,
  update: updateProject,
  del: delProject,
} = callsOf<'projectName'>('/steel/steel/contractprojectconfig')

export const {
  list: getProjectAddress,
  add: addAddress,
  update: updateAddress,
  del: delAddress,
} = callsOf<'address'>('/steel/steel/contractaddressconfig')

export const {
  list: getProjectTime,
  add: addTime,
  update: updateTime,
  del: delTime,
} = callsOf<'contractTime'>('/steel/steel/contractdateconfig')
