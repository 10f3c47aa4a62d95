import type { Area } from '../core/area'
import { topLevel } from '../core/reply'
import { loggedIn } from '../core/route'
import { loginRoutes } from './login'
import { realNameOf } from './people'
import { seedPeople } from './seed'
import { tenantRoutes, tenantsOf } from './tenants'

export const accountArea: Area = {
  name: 'account',
  routes: [
    ...loginRoutes,
    ...tenantRoutes,
    loggedIn.get('/system/user/getUserInfo', (call) => {
      const { id, phonenumber, nickName, avatar, isAuth } = call.user
      const tenantId = call.firmId ?? null
      return topLevel({
        user: {
          userId: id,
          userName: phonenumber,
          phonenumber,
          nickName,
          realName: realNameOf(call.user),
          avatar,
          isAuth,
          tenantId,
        },
        tenantList: tenantsOf(call),
      })
    }),
  ],
  seed: seedPeople,
}
