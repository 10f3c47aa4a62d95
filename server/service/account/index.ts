import type { Area } from '../core/area'
import { topLevel } from '../core/reply'
import { loggedIn } from '../core/route'
import { loginRoutes } from './login'
import { realNameOf } from './people'
import { seedPeople } from './seed'
import { tenantRoutes, tenantsOf } from './tenants'

/**
 * Who people are and which firms they work for. `core/` asks this area, and no other, who is
 * calling. A login starts without a company, and is bound to one when the user enters it.
 *
 * Any area can prove a phone number with `sendSmsCode` and `redeemSmsCode`: a code lasts five
 * minutes and works once. `limitGuesses` stops whoever keeps trying a password, a code or a
 * remitted amount.
 */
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
