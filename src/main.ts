/*
 * Starts the app: the page table and the glob of page files feed one page stack, which the app
 * uses beside Pinia. Error handling and listeners are set up before mounting. Production builds
 * then load the other pages, once the first has settled.
 */
import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import App from './App.vue'
import { loadWhileIdle } from './kit/code'
import { reportFailure, reportUnhandledFailures } from './kit/feedback'
import { listenToInputMethods } from './kit/input-method'
import { installWorker } from './kit/installation'
import { listenToKeyboard } from './kit/keyboard'
import { createPageStack, loadPage } from './kit/navigation'
import { dropStrayTaps } from './kit/taps'
import { stopZoomAtFields } from './kit/viewport'
import { pages, tabs } from './pages'
import './styles/app.css'
import { appInit } from './utils/appInit'
import { wait } from './utils/async'
import { mayOpen } from './utils/interceptor'

// A file whose name starts with a capital is a part of its area's pages, not a page.
const files = import.meta.glob<Component>(['./pages/**/*.vue', '!**/[A-Z]*.vue'], {
  import: 'default',
})

const pageStack = createPageStack({
  tabs,
  mayOpen,
  // '/pages/my/help/help' gives the key 'my/help/help', whose bare text becomes a title; a route
  // without two parts below '/pages/' gets undefined.
  styleOf(route) {
    const name = /^\/pages\/(.+\/.+)/.exec(route)?.[1]
    const entry = name && pages[name]
    return typeof entry === 'string' ? { title: entry } : entry
  },
  load: (route) => files[`.${route}.vue`](),
})

const app = createApp(App).use(createPinia()).use(pageStack)
// Set before mounting, so that errors in the first render reach it too.
app.config.errorHandler = reportFailure
reportUnhandledFailures()
listenToKeyboard()
dropStrayTaps()
listenToInputMethods()
stopZoomAtFields()
appInit()
app.mount('#app')

/** Long enough for the first screen to have its data and pictures. */
const FIRST_SCREEN_AT_REST = 500

async function fetchTheRest() {
  await pageStack.isReady()
  await wait(FIRST_SCREEN_AT_REST)
  // Wrapped in functions, so that no page loads before `loadWhileIdle` calls for it.
  await loadWhileIdle(Object.keys(pages).map((name) => () => loadPage(`/pages/${name}`)))
  installWorker()
}
if (import.meta.env.PROD) fetchTheRest()
