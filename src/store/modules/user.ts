/*
 * Holds the logged-in user and the current company, starting from what was stored on the device.
 * `Login` just adopts the token; the user's data comes with a separate `GetInfo`. `LogOut` asks
 * the service first and clears the local login afterwards.
 */
import { defineStore } from 'pinia'
import type { AppUser, LoginForm, Tenant } from '@common/user'
import { addUserCid } from '@/api/appconfig'
import { getInfo, login, logout } from '@/api/login'
import { SESSION_EXPIRED } from '@/api/request'
import { adoptLogin, getStoredUser, getToken, removeToken } from '@/kit/auth'

/** Reads of the user are counted, so that a slow one cannot undo a later one. */
const reads = { started: 0, taken: 0 }

const VISITOR = {
  isLogin: false,
  isGetInfo: 0,
  userid: null as number | null,
  name: null as string | null,
  avatar: null as string | null,
  tel: null as string | null,
  isrealname: 0,
  tenantid: null as number | null,
  nickName: null as string | null,
  realName: null as string | null,
  tenantList: [] as Tenant[],
}

const stateOf = (user: AppUser, tenantList: Tenant[]): typeof VISITOR => ({
  isLogin: true,
  isGetInfo: 1,
  userid: user.userId,
  name: user.userName,
  avatar: user.avatar,
  tel: user.phonenumber,
  isrealname: user.isAuth,
  tenantid: user.tenantId,
  nickName: user.nickName,
  realName: user.realName ?? user.nickName,
  tenantList,
})

/** Who is logged in and for which company; at first, who was when the app last ran. */
export const useUserStore = defineStore('user', {
  state() {
    const stored = getStoredUser()
    return stored ? stateOf(stored.user, stored.tenantList) : { ...VISITOR }
  },

  actions: {
    async Login(form: LoginForm) {
      const { data, msg } = await login(form)
      // What is thrown is the service's message, not an Error.
      if (!data?.access_token) throw msg
      adoptLogin(data.access_token)
    },

    async GetInfo() {
      const read = ++reads.started
      // Remembered before the wait, to notice a logout or another login in the meantime.
      const token = getToken()
      const { user, tenantList = [], msg } = await getInfo()
      if (!user) throw msg
      // If read 2 has been taken, a reply to read 1 is dropped, because 1 is less than 2.
      if (read < reads.taken || token !== getToken()) return
      reads.taken = read
      this.$patch(stateOf(user, tenantList))
    },

    async LogOut() {
      // An expired session is already over for the service, so logging out goes on.
      await logout().catch((reason) => {
        if (reason !== SESSION_EXPIRED) throw reason
      })
      removeToken()
      // `$reset` runs `state()` again, which looks for a stored user, so the login must be removed
      // before it.
      this.$reset()
    },

    AddUserCid: addUserCid,
  },
})
