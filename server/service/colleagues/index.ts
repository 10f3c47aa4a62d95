import { memberList } from '../account/people'
import type { Area } from '../core/area'
import { topLevel } from '../core/reply'
import { pageOf } from '../core/resource'
import { get, post } from '../core/route'

/** Here everybody may see all the records of their firm, whoever handles them. */
const WHOLE_FIRM = 1

/** Lists the people of the user's firm, for pages that let one choose among them. */
export const colleaguesArea: Area = {
  name: 'colleagues',
  routes: [
    post('/system/user/listCompanyUserWithoutUpper/steel', (call) => {
      const members = memberList(call, call.firmId)
      const sorted = call.input.isAsc === 'desc' ? members.reverse() : members
      const { offset, limit } = pageOf(call)
      return topLevel({ data: sorted.slice(offset, offset + limit), total: members.length })
    }),
    get('/system/user/userPermission', () => WHOLE_FIRM),
  ],
}
