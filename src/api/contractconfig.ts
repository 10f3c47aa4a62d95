/*
 * Offers the same four calls, listing, adding, changing and deleting, for three settings of
 * contracts: project, address and time. One factory makes them and each group is unpacked under
 * its own export names, so a change in the factory reaches all three.
 */
import type { ConfigEntry, ConfigForm } from '@common/project-config'
import type { Id, ListQuery } from '@common/protocol'
import { del, list, path, post, put } from './request'

/**
 * `Field` types the listed rows and vanishes at run time. Nothing ties it to `url`, so the two
 * have to be matched by hand.
 */
const callsOf = <Field extends string>(url: string) => ({
  list: (query: ListQuery) => list<ConfigEntry<Field>>(`${url}/list`, query),
  add: (entry: ConfigForm) => post(url, entry),
  update: (entry: ConfigForm) => put(url, entry),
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
