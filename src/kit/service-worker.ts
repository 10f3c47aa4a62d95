/// <reference lib="webworker" />
import { addPlugins, matchPrecache, precache, type PrecacheEntry } from 'workbox-precaching'

// The service worker: it keeps the app's code and pictures, and hears taps on notifications.
//
// A new version installs beside the old one and waits until every window of that has closed. So a
// deployment takes no code away from an open app, and nothing is reloaded under the user's hands.

declare const self: ServiceWorkerGlobalScope
/** Written in by tools/worker-plugin.ts. */
declare const APP_FILES: PrecacheEntry[]

precache(APP_FILES)

/** Our server writes its settings into the entry page; some proxies leave out the quotes. */
const isOurs = (html: string) => /id="?deployment/.test(html)

/** A proxy may answer with a page of its own: for a missing file, or while the app is being updated. */
async function isFile({ url }: Request, answer?: Response) {
  if (!answer?.ok) return false
  if (url.includes('/index.html')) return isOurs(await answer.clone().text())
  return !answer.headers.get('content-type')?.includes('html')
}

/** The browser's own cache may hold such a page too. */
const unlessPage = async (request: Request, answer: Response) =>
  (await isFile(request, answer)) ? answer : fetch(request, { cache: 'reload' })

// Only a user who clears the cache has this worker installed under an address with a query. Then it
// replaces also those files that are kept already.
const isRenewal = !!self.location.search

// A version that lacks a file is not installed, and the next launch tries again.
addPlugins([
  {
    fetchDidSucceed: ({ request, response }) => unlessPage(request, response),
    cacheWillUpdate: async ({ request, response }) =>
      (await isFile(request, response)) ? response : null,
    cachedResponseWillBeUsed: async ({ request, cachedResponse }) =>
      !isRenewal && (await isFile(request, cachedResponse)) ? cachedResponse : null,
  },
])

interface RoutingEvent extends ExtendableEvent {
  addRoutes?(rules: { condition: { requestMethod: string }; source: 'network' }): Promise<void>
}

// The service's calls need not wait until this worker has been woken. Older browsers ask it all
// the same.
self.addEventListener('install', (event: RoutingEvent) => {
  event.addRoutes?.({ condition: { requestMethod: 'POST' }, source: 'network' })
})

self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()))

const PATIENCE_MS = 3000

/**
 * Also finds the code of a version that is still waiting, whose files carry other hashes. A gateway may
 * say that each answer depends on who asks, but code doesn't.
 */
async function keptCode(request: Request) {
  const kept = await caches.match(request, { ignoreVary: true })
  return (await isFile(request, kept)) ? kept : undefined
}

const fetchCode = async (request: Request) => unlessPage(request, await fetch(request))

const code = async (request: Request) => (await keptCode(request)) ?? fetchCode(request)

/** Read to its end, a file is in the browser's own cache when the page asks for it. */
async function comesWhole(address: string) {
  const request = new Request(address)
  if (await keptCode(request)) return true
  const answer = await fetchCode(request)
  return (await isFile(request, answer)) && !!(await answer.blob())
}

async function hasItsCode(page: Response) {
  const html = await page.text()
  // A proxy's own page, such as its login, is shown as it is.
  if (!isOurs(html)) return true
  const named = [...html.matchAll(/(?:src|href)="(\/assets\/[^"]+)"/g)]
  return (await Promise.all(named.map(([, address]) => comesWhole(address)))).every(Boolean)
}

/**
 * Asks the server first, so that each launch has the newest version; but the app also opens where
 * the server is out of reach, has no answer yet, or is just starting behind its proxy. A new version
 * counts only with its code, since the line may drop in between.
 */
async function entryPage(request: Request) {
  const asked = fetch(request).catch(() => Response.error())
  const good = asked.then(
    (answer) => answer.type !== 'error' && answer.status < 500 && hasItsCode(answer.clone()),
  )
  const late = new Promise<false>((resolve) => setTimeout(resolve, PATIENCE_MS, false))
  const isGood = await Promise.race([good.catch(() => false), late])
  return isGood ? asked : ((await matchPrecache('/index.html')) ?? asked)
}

const picture = async (request: Request) => (await matchPrecache(request)) ?? fetch(request)

// Everything else goes past us: no reply of the service and no upload is ever kept.
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== self.location.origin) return
  if (pathname === '/' || pathname.startsWith('/pages/')) event.respondWith(entryPage(request))
  else if (pathname.startsWith('/assets/')) event.respondWith(code(request))
  else if (/^\/static\/.+\.svg$/.test(pathname)) event.respondWith(picture(request))
})

/** Tells the open app of the tap; a closed one is started at the notification's route. */
async function openFrom({ data }: Notification) {
  const windows = await self.clients.matchAll({ type: 'window' })
  const app = windows.find((client) => client.frameType === 'top-level')
  if (!app) return self.clients.openWindow(data.route)
  app.postMessage(data)
  return app.focus()
}

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openFrom(event.notification))
})
