import { path, post, request, type ApiResult, type Id, type ListQuery } from './request'
import type { Member } from './tenant'

/** The users of the own company; all of them, unless the query asks for a page. */
export const listCompanyUserWithoutUpper = (query?: ListQuery) =>
  post<Member[]>('/system/user/listCompanyUserWithoutUpper/steel', query)

/** The users of a partner company. They come as a bare list, though a refusal does not. */
export async function selectCompanyUserList(companyId: Id) {
  const url = path`/system/user/selectCompanyUserList/${companyId}`
  const reply = await request<Member[] | ApiResult<Member[] | undefined>>({ url })
  return Array.isArray(reply) ? reply : (reply.data ?? [])
}
