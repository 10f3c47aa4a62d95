/*
 * Lists the caller's companies and ties their login to one of them. Both ways of choosing look the
 * company up through ownTenant, so an id outside the caller's own list is refused before
 * bindSession stores it.
 */
import { isYes } from '@common/flag'
import type { Tenant } from '@common/user'
import type { UserCall } from '../core/call'
import { refuse } from '../core/reply'
import { loggedIn } from '../core/route'
import { firms } from './people'
import { bindSession } from './sessions'

/** Those that one can work for come first. */
export const tenantsOf = (call: UserCall): Tenant[] =>
  call.user.firmIds
    .map((id) => {
      const { entName, isAuth } = firms.get(call, id)
      return { id, entName, isAuth, current: id === call.firmId ? 1 : 0 }
    })
    .sort((one, other) => Number(isYes(other.isAuth)) - Number(isYes(one.isAuth)))

/**
 * Ids may come as text, from a path for instance, hence Number; "abc" becomes NaN, which equals no
 * id, and is refused.
 */
const ownTenant = (call: UserCall, id: unknown) =>
  tenantsOf(call).find((tenant) => tenant.id === Number(id)) ?? refuse('您不是该企业的成员')

const COMPANY = '/system/tenant/company'

export const tenantRoutes = [
  loggedIn.get(`${COMPANY}/getMyTenantList`, (call) => ({ companyList: tenantsOf(call) })),
  loggedIn.post(`${COMPANY}/getMyTenantListByUserId`, (call) => {
    if (Number(call.input.userId) !== call.user.id) refuse('无权查看该用户的企业')
    return { companyList: tenantsOf(call) }
  }),
  loggedIn.post(`${COMPANY}/loginToCompany`, (call) =>
    bindSession(call, call.token, ownTenant(call, call.input.companyId).id),
  ),
  loggedIn.post(
    `${COMPANY}/switchToCompany/:id`,
    (call) => {
      const { id, isAuth } = ownTenant(call, call.path.id)
      // loginToCompany has no such check: there, identify leaves the login without a firmId until
      // the company is certified.
      if (!isYes(isAuth)) refuse('该企业尚未认证')
      bindSession(call, call.token, id)
    },
    { isUpkeep: true },
  ),
]
