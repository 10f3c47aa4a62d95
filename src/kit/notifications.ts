import { activeWorker, onWorkerMessage } from './installation'
import type { Route } from './page-table'
import { getStorage, setStorage } from './storage'

const CLIENT_ID = 'Dozor-Cid'

const permission = () => ('Notification' in window ? Notification.permission : 'denied')

export function askToNotify() {
  if (permission() === 'default') Notification.requestPermission()
}

/** What a notification carries: where its tap leads, and what the app is told of it there. */
export interface Notice<Payload> {
  route: Route
  payload: Payload
}

let tapped: (notice: Notice<never>) => unknown = () => {}

export function onNotificationTap<Payload>(handler: (notice: Notice<Payload>) => unknown) {
  tapped = handler
  onWorkerMessage(handler)
}

/** Phones show notifications through a service worker alone; a desktop needs none. */
async function raise(title: string, options: NotificationOptions) {
  const worker = await activeWorker()
  if (worker) return worker.showNotification(title, options)
  const notification = new Notification(title, options)
  notification.onclick = () => {
    window.focus()
    notification.close()
    tapped(options.data)
  }
}

/** Shows nothing where the user or the browser does not allow it. */
export function showNotification(title: string, text: string, notice: Notice<unknown>) {
  if (permission() !== 'granted') return
  raise(title, { body: text, icon: '/static/app/icon-192.png', data: notice }).catch(console.warn)
}

/** Names this installation to the service. A browser has no push service that would issue one. */
export function pushClientId() {
  if (!getStorage(CLIENT_ID)) {
    setStorage(CLIENT_ID, crypto.getRandomValues(new Uint32Array(4)).join('-'))
  }
  return getStorage(CLIENT_ID)
}
