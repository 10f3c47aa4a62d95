/*
 * Lists, reads and adds linked units and lists their contacts. It also offers customers in a form
 * that code written for linked units can show.
 */
import type { LinkedUnit, LinkedUnitFields, ListedContact } from '@common/linked-unit'
import type { Id, ListQuery } from '@common/protocol'
import { listCustomer } from './company'
import { get, list, path, post } from './request'

export const getSteelCompanyList = (query: ListQuery) =>
  list<LinkedUnit>('/steel/steel/company/list', query)
/**
 * Takes an object with the id, not the bare id, so a record or a page's query can be handed over
 * as it is.
 */
export const getSteelCompanyInfo = ({ id }: { id: Id }) =>
  get<LinkedUnit>(path`/steel/steel/company/${id}`)
export const addSteelCompany = (unit: LinkedUnitFields) => post('/steel/steel/company', unit)
export const getContactsUserList = (query: ListQuery) =>
  list<ListedContact>('/steel/steel/company/contactsList', query)

/** The customers, under the field names of linked units. */
export async function getCustomerList(query: ListQuery) {
  const reply = await listCustomer(query)
  // The rows are copied, so those of `listCustomer` stay unchanged, and `entName` remains beside
  // the new field. A reply without rows keeps `rows` undefined.
  return { ...reply, rows: reply.rows?.map((row) => ({ ...row, memberFullname: row.entName })) }
}
