import { watch } from 'vue'
import { appEvents } from '@/kit/events'
import { askToNotify, onNotificationTap, pushClientId } from '@/kit/notifications'
import { useUserStore } from '@/store/modules/user'
import { configClick } from './configClick'
import { initUnreadAmount, openFromNotification, receiveFrame, showUnread } from './messages'
import { univerifyManagerLogin } from './oneTapLogin'
import { closeSocket, connectSocketInit } from './socket'

/** Brings the app into the state of the stored token: the user, their link, their badge. */
export async function restoreLogin() {
  await useUserStore().GetInfo()
  connectSocketInit()
  initUnreadAmount()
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

  appEvents.on('loginsuccess', () => restoreLogin().then(initAppCid))
  appEvents.on('sessionExpired', () => user.$reset())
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
