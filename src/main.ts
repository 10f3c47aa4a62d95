import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import App from './App.vue'
import NotBuilt from './components/shell/NotBuilt.vue'
import { loadAtFirstTouch } from './kit/code'
import { reportFailure, reportUnhandledFailures } from './kit/feedback'
import { createPageStack } from './kit/navigation'
import { pages, tabs } from './pages'
import './styles/app.css'
import { appInit } from './utils/appInit'
import { mayOpen } from './utils/interceptor'

// A file whose name starts with a capital is a part of its area's pages, not a page.
const files = import.meta.glob<Component>(['./pages/**/*.vue', '!**/[A-Z]*.vue'], {
  import: 'default',
})

const pageStack = createPageStack({
  tabs,
  mayOpen,
  styleOf(route) {
    const name = /^\/pages\/(.+\/.+)/.exec(route)?.[1]
    const entry = name && pages[name]
    return typeof entry === 'string' ? { title: entry } : entry
  },
  load: async (route) => files[`.${route}.vue`]?.() ?? NotBuilt,
})

const app = createApp(App).use(createPinia()).use(pageStack)
app.config.errorHandler = reportFailure
reportUnhandledFailures()
appInit()
app.mount('#app')

// The shared machines are one file, so asking for one of them brings them all.
loadAtFirstTouch(() => import('./components/list/PagedList.vue'))
