import { defineStore } from 'pinia'
import { getInfo, logout, type Tenant } from '@/api/login'
import { SESSION_EXPIRED } from '@/api/request'
import { removeToken } from '@/utils/auth'

/** Who is logged in and for which company. Only the token outlives the app. */
export const useUserStore = defineStore('user', {
  state: () => ({
    isLogin: false,
    isGetInfo: 0,
    userid: null as number | null,
    name: null as string | null,
    avatar: null as string | null,
    tel: null as string | null,
    isrealname: 0,
    tenantid: null as number | null,
    nickName: null as string | null,
    tenantList: [] as Tenant[],
  }),

  actions: {
    async GetInfo() {
      const { user, tenantList = [], msg } = await getInfo()
      if (!user) throw msg
      this.$patch({
        isLogin: true,
        isGetInfo: 1,
        userid: user.userId,
        name: user.userName,
        avatar: user.avatar,
        tel: user.phonenumber,
        isrealname: user.isAuth,
        tenantid: user.tenantId,
        nickName: user.nickName,
        tenantList,
      })
    },

    async LogOut() {
      await logout().catch((reason) => {
        if (reason !== SESSION_EXPIRED) throw reason
      })
      this.$reset()
      removeToken()
    },
  },
})
