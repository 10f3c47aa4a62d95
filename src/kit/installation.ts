/** Browsers offer service workers over https and on the machine itself, not on plain http. */
const workers: ServiceWorkerContainer | undefined = navigator.serviceWorker

const ADDRESS = '/service-worker.js'

/** Lets the service worker keep this version's files. The app works without it too. */
export function installWorker() {
  workers?.register(ADDRESS).catch(console.warn)
}

/** Whether all code of the running version is kept: the file that holds this line is kept last. */
export const codeIsKept = async () =>
  !!workers?.controller && !!(await caches.match(import.meta.url))

/** The running service worker's registration, where there is one: not where cookies are blocked. */
export async function activeWorker() {
  const registration = await workers?.getRegistration().catch(() => undefined)
  return registration?.active ? registration : undefined
}

/**
 * Has all kept files fetched anew. A browser installs a worker that it has only under another address,
 * and the query tells the worker what it is for. Each file stays until the new one has come, so the
 * app also opens while there is no line.
 */
export async function renewKeptFiles() {
  if (await activeWorker()) await workers?.register(`${ADDRESS}?${Date.now()}`)
}

export function onWorkerMessage<Message>(handler: (message: Message) => unknown) {
  workers?.addEventListener('message', ({ data }) => handler(data))
  workers?.startMessages()
}
