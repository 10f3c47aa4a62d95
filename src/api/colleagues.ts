import type { ListQuery } from '@common/protocol'
import type { Member } from '@common/tenant'
import { readByPost } from './request'
import { withLists } from './with-lists'

/** The users of the own company; all of them, unless the query asks for a page. */
export const listCompanyUserWithoutUpper = (query?: ListQuery) =>
  withLists(readByPost<Member[]>('/system/user/listCompanyUserWithoutUpper/steel', query), [])
