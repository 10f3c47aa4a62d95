import { watch } from 'vue'
import { HOLDER_CHANGED } from '@/api/holder'
import { getToken } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { askToNotify, onNotificationTap, pushClientId } from '@/kit/notifications'
import { topPage } from '@/kit/stack'
import { useUserStore } from '@/store/modules/user'
import { coalesced, wait } from './async'
import { configClick } from './configClick'
import { mayOpen } from './interceptor'
import { initUnreadAmount, openFromNotification, receiveFrame, showUnread } from './messages'
import { univerifyManagerLogin } from './oneTapLogin'
import { closeSocket, connectSocketInit, redialSocket } from './socket'

const RETRY_MS = 3_000

/** Only the service can end a login: while it is out of reach, the app says so and asks again. */
async function readUser() {
  const user = useUserStore()
  for (let failed = false; ; failed = true) {
    try {
      await user.GetInfo()
      if (failed) appEvents.emit('reconnected')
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

async function initAppCid() {
  const user = useUserStore()
  askToNotify()
  // The login stands without it, so a failure is not the user's concern.
  await user.AddUserCid({ cid: pushClientId(), userId: user.userid, source: '3' }).catch(() => {})
}

/** Subscribes the shell to the app-wide events, for the life of the app. */
export function installListeners() {
  const user = useUserStore()

  appEvents.on('loginsuccess', () => restoreLogin().then(initAppCid))
  appEvents.on('answeredAgain', redialSocket)
  appEvents.on('sessionExpired', () => {
    user.$reset()
    // The guard opens the login page over a page that needs a login.
    if (topPage.value) mayOpen(topPage.value.route)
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
