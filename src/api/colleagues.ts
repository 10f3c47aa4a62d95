import { post, type ListQuery } from './request'
import type { Member } from './tenant'

/** The users of the own company; all of them, unless the query asks for a page. */
export const listCompanyUserWithoutUpper = (query?: ListQuery) =>
  post<Member[]>('/system/user/listCompanyUserWithoutUpper/steel', query)
