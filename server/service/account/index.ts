import type { Area } from '../core/area'
import { topLevel } from '../core/reply'
import { loggedIn } from '../core/route'
import { firms } from './people'
import { seedPeople } from './seed'

export const account: Area = {
  name: 'account',
  routes: [
    loggedIn.get('/system/user/getUserInfo', (call) => {
      const { id, phonenumber, nickName, avatar, isAuth, firmIds } = call.user
      const tenantId = call.firmId ?? null
      return topLevel({
        user: {
          userId: id,
          userName: phonenumber,
          phonenumber,
          nickName,
          avatar,
          isAuth,
          tenantId,
        },
        tenantList: firmIds.map((firmId) => {
          const { entName, isAuth } = firms.get(call, firmId)
          return { id: firmId, entName, isAuth, current: firmId === tenantId ? 1 : 0 }
        }),
      })
    }),
  ],
  seed: seedPeople,
}
