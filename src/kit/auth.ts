import { appEvents } from './events'
import { getStorage, removeStorage, setStorage } from './storage'

const TOKEN = 'Dozor-Token'
const PUSH_STATUS = 'Dozor-Push'

export const getToken = () => getStorage(TOKEN)
export const setToken = (token: string) => setStorage(TOKEN, token)
export const removeToken = () => removeStorage(TOKEN)

/** Makes a login the app's own. The token is stored first, since the listeners call with it. */
export function adoptLogin(token: string) {
  setToken(token)
  appEvents.emit('loginsuccess')
}

/** Where the app is: its push status. */
export const PUSH = { foreground: '1', background: '2' } as const

export const getPushStatus = () => getStorage(PUSH_STATUS)
export const setPushStatus = (status: '1' | '2') => setStorage(PUSH_STATUS, status)
export const removePushStatus = () => removeStorage(PUSH_STATUS)
