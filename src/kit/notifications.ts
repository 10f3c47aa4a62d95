import { getStorage, setStorage } from './storage'

const CLIENT_ID = 'Dozor-Cid'

const permission = () => ('Notification' in window ? Notification.permission : 'denied')

export function askToNotify() {
  if (permission() === 'default') Notification.requestPermission()
}

/** Shows nothing where the user or the browser does not allow it. */
export function showNotification(title: string, text: string, onTap: () => unknown) {
  if (permission() !== 'granted') return
  try {
    const notification = new Notification(title, { body: text, icon: '/static/logo.svg' })
    notification.onclick = () => {
      window.focus()
      notification.close()
      onTap()
    }
  } catch (error) {
    // Some phone browsers leave notifications to service workers alone.
    console.warn(error)
  }
}

/** Names this installation to the service. A browser has no push service that would issue one. */
export function pushClientId() {
  if (!getStorage(CLIENT_ID)) {
    setStorage(CLIENT_ID, crypto.getRandomValues(new Uint32Array(4)).join('-'))
  }
  return getStorage(CLIENT_ID)
}
