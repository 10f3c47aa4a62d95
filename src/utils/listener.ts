import { watch } from 'vue'
import { HOLDER_CHANGED } from '@/api/holder'
import { isOutOfReach, SESSION_EXPIRED } from '@/api/request'
import { getToken } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { navigateTo, reLaunch } from '@/kit/navigation'
import { askToNotify, onNotificationTap, pushClientId } from '@/kit/notifications'
import type { Route } from '@/kit/page-table'
import { topPage } from '@/kit/stack'
import { useUserStore } from '@/store/modules/user'
import { coalesced, until, wait } from './async'
import { configClick } from './configClick'
import { mayOpen } from './interceptor'
import { initUnreadAmount, openFromNotification, receiveFrame, showUnread } from './messages'
import { univerifyManagerLogin } from './oneTapLogin'
import { closeSocket, connectSocketInit, redialSocket } from './socket'

const RETRY_MS = 3_000

/** Only the service can end a login: while it is out of reach, the app says so and asks again. */
async function readUser() {
  const user = useUserStore()
  const wasOutOfReach = isOutOfReach()
  for (let failed = false; ; failed = true) {
    try {
      await user.GetInfo()
      if (failed || wasOutOfReach) appEvents.emit('reconnected')
      return
    } catch (reason) {
      if (reason instanceof Error || reason === HOLDER_CHANGED || !getToken()) throw reason
      if (!failed) toast('暂时连接不上服务，正在重试')
      await wait(RETRY_MS)
    }
  }
}

/** Brings the app into the state of the stored token: the user, their link, their badge. */
export const restoreLogin = coalesced(async () => {
  await readUser()
  connectSocketInit()
  initUnreadAmount()
})

let isLoggingOut = false

/** Who logs out leaves all pages, whichever they are on by now. `next` opens over the home page. */
export async function logOut(next?: Route) {
  isLoggingOut = true
  await useUserStore()
    .LogOut()
    .finally(() => (isLoggingOut = false))
  await reLaunch('/pages/index/new_index')
  if (next) await navigateTo(next)
}

/** The login page opens over a page that needs a login, and that is as it was once the user is back. */
async function askToLogIn() {
  // At launch, the service may answer before the first page is there.
  if (!topPage.value) await until(() => !!topPage.value)
  if (!mayOpen(topPage.value!.route)) toast(SESSION_EXPIRED)
}

async function initAppCid() {
  const user = useUserStore()
  askToNotify()
  // The login stands without it, so a failure is not the user's concern.
  await user.AddUserCid({ cid: pushClientId(), userId: user.userid, source: '3' }).catch(() => {})
}

/** Subscribes the shell to the app-wide events, for the life of the app. */
export function installListeners() {
  const user = useUserStore()

  appEvents.on('loginsuccess', async () => {
    await restoreLogin()
    appEvents.emit('reconnected', 'byLogin')
    await initAppCid()
  })
  appEvents.on('answeredAgain', redialSocket)
  appEvents.on('sessionExpired', () => {
    user.$reset()
    if (!isLoggingOut) askToLogIn()
  })
  // The next page that they open has the user read again, and leads them on.
  appEvents.on('turnedAway', () => (user.isGetInfo = 0))
  appEvents.on('toLogin', univerifyManagerLogin)
  appEvents.on('configClick', configClick)
  appEvents.on('onMsg', receiveFrame)
  appEvents.on('initUnreadAmount', initUnreadAmount)
  onNotificationTap(openFromNotification)
  appEvents.on('socketOpened', () => appEvents.emit('initUnreadAmount'))

  watch(
    () => user.isLogin,
    (isLogin) => {
      if (isLogin) return
      closeSocket()
      showUnread(0)
    },
  )
}
