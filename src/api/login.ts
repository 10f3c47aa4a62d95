import { post, request, type ApiResult } from './request'

export interface AppUser {
  userId: number
  userName: string
  nickName: string
  avatar: string
  phonenumber: string
  tenantId: number | null
  /** 1 once the person is certified. */
  isAuth: number
}

/** A company of the user. */
export interface Tenant {
  id: number
  entName: string
  /** 1 once the company is certified. */
  isAuth: number
  /** 1 on the company that this login works for. */
  current?: number
}

type UserInfo = ApiResult & { user?: AppUser; tenantList?: Tenant[] }

export const getInfo = () => request<UserInfo>({ url: '/system/user/getUserInfo' })
export const logout = () => post('/auth/logout')
