/** Browsers offer service workers over https and on the machine itself, not on plain http. */
const workers: ServiceWorkerContainer | undefined = navigator.serviceWorker

/** Lets the service worker keep this version's files. The app works without it too. */
export function installWorker() {
  workers?.register('/service-worker.js').catch(console.warn)
}

/** The running service worker's registration, where there is one. */
export async function activeWorker() {
  const registration = await workers?.getRegistration()
  return registration?.active ? registration : undefined
}

export function onWorkerMessage<Message>(handler: (message: Message) => unknown) {
  workers?.addEventListener('message', ({ data }) => handler(data))
  workers?.startMessages()
}
