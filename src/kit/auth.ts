import { sameId } from '@common/loose'
import type { Id } from '@common/protocol'
import type { AppUser, Tenant } from '@common/user'
import { appEvents } from './events'
import { getStorage, removeStorage, setStorage } from './storage'

const TOKEN = 'Dozor-Token'
const USER = 'Dozor-User'
const PUSH_STATUS = 'Dozor-Push'

export const getToken = () => getStorage(TOKEN)
export const setToken = (token: string) => setStorage(TOKEN, token)
export function removeToken() {
  removeStorage(TOKEN)
  removeStoredUser()
}

/** The holder of the stored token, as the service last named them. */
interface StoredUser {
  user: AppUser
  tenantList: Tenant[]
}
export const getStoredUser = (): StoredUser | undefined => {
  const text = getStorage(USER)
  return text ? JSON.parse(text) : undefined
}
/** False also for the moment in which nobody is named. */
export const isLoggedIn = (userId: Id | null) => sameId(getStoredUser()?.user.userId, userId)
export const setStoredUser = (user: StoredUser) => setStorage(USER, JSON.stringify(user))
export const removeStoredUser = () => removeStorage(USER)

/** Makes a login the app's own. The token is stored first, since the listeners call with it. */
export function adoptLogin(token: string) {
  setToken(token)
  removeStoredUser()
  appEvents.emit('loginsuccess')
}

/** Where the app is: its push status. */
export const PUSH = { foreground: '1', background: '2' } as const

export const getPushStatus = () => getStorage(PUSH_STATUS)
export const setPushStatus = (status: '1' | '2') => setStorage(PUSH_STATUS, status)
export const removePushStatus = () => removeStorage(PUSH_STATUS)
