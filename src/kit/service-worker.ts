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

// Only a user who clears the cache has this worker installed under an address with a query. Then it
// replaces also those files that are kept already.
if (self.location.search) {
  addPlugins([
    {
      cachedResponseWillBeUsed: async ({ event, cachedResponse }) =>
        event?.type === 'install' ? null : cachedResponse,
    },
  ])
}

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
 * Asks the server first, so that each launch has the newest version; but the app also opens where
 * the server is out of reach, has no answer yet, or is just starting behind its proxy.
 */
async function entryPage(request: Request) {
  const asked = fetch(request).catch(() => Response.error())
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE_MS))
  const answer = await Promise.race([asked, late])
  const isGood = answer && answer.type !== 'error' && answer.status < 500
  return isGood ? answer : ((await matchPrecache('/index.html')) ?? asked)
}

/** Also finds the code of a version that is still waiting, whose files carry other hashes. */
const code = async (request: Request) => (await caches.match(request)) ?? fetch(request)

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
