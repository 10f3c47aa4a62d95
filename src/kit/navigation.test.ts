/*
 * Runs a page stack over the browser's history with a small table of pages, and mostly compares
 * the names of the open pages after a move. Stack, router and queue of moves are shared by the
 * module, so before each test the pages home, list, detail and edit are set up again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, watch } from 'vue'
import * as navigation from './navigation'
import type { Route } from './page-table'
import { actAs, stack, tabPages, topPage } from './stack'

vi.mock('./feedback')

const { createPageStack, navigateBack } = navigation
// The pages of this test are not in the app's table.
const { navigateTo, redirectTo, reLaunch, switchTab } = navigation as unknown as Record<
  string,
  (url: string, query?: navigation.PageQuery) => Promise<void>
>

const tabs = ['/pages/tab/home', '/pages/tab/work'].map((route) => ({
  route: route as Route,
  label: '',
  icon: '',
}))
const [HOME, WORK] = tabs.map((tab) => tab.route)

/**
 * The page `slow` loads only once a test calls this, so other moves can be made meanwhile.
 */
let lineIsBack: (page: object) => void
const line = new Promise<object>((resolve) => (lineIsBack = resolve))

const router = createPageStack({
  tabs,
  styleOf: (route) => (route.startsWith('/pages/') ? { title: '' } : undefined),
  load: (route) => (route.endsWith('/slow') ? line : Promise.resolve({})),
  mayOpen: (route) => route !== '/pages/a/locked',
})
createApp({}).use(router)

const names = () => stack.value.map((page) => page?.route.split('/').at(-1))

beforeEach(async () => {
  await reLaunch(HOME)
  // Addresses resolve against the page on top, `../b/edit` to /pages/b/edit, so each move ends
  // before the next begins.
  for (const url of ['/pages/a/list', 'detail?id=1', '../b/edit']) await navigateTo(url)
})

// `navigateBack(9)` is cut to the depth of 3. Of two taps, the second finds `back` waiting and is
// dropped. A redirect to `detail?id=1` matches route and query of the page below and goes back;
// `id=2` does not, so it replaces edit.
test.each<[string, () => Promise<unknown>, string[]]>([
  ['back by a count', () => navigateBack(2), ['home', 'list']],
  ['back past the bottom', () => navigateBack(9), ['home']],
  [
    'a double tap on back',
    () => Promise.all([navigateBack(), navigateBack()]),
    ['home', 'list', 'detail'],
  ],
  [
    'back and on at once',
    () => (navigateBack(2), navigateTo('/pages/a/next')),
    ['home', 'list', 'next'],
  ],
  ['a redirect', () => redirectTo('done'), ['home', 'list', 'detail', 'done']],
  [
    'a redirect to the page below',
    () => redirectTo('../a/detail?id=1'),
    ['home', 'list', 'detail'],
  ],
  [
    'a redirect to such a page of another record',
    () => redirectTo('../a/detail?id=2'),
    ['home', 'list', 'detail', 'detail'],
  ],
  ['a relaunch', () => reLaunch('/pages/a/login'), ['login']],
  ['a guarded page', () => reLaunch('/pages/a/locked'), ['home', 'list', 'detail', 'edit']],
  ['a tab that is none', () => switchTab('/pages/a/list'), ['home', 'list', 'detail', 'edit']],
])('%s leaves the right pages open', async (_, move, open) => {
  await move()
  expect(names()).toEqual(open)
})

test('switching tab from deep in the stack shows no page on the way, and keeps the tabs', async () => {
  const home = tabPages.get(HOME)
  const shown: unknown[] = []
  // Synchronous, since a batched watcher would miss a page shown only in passing.
  const stop = watch(topPage, (page) => shown.push(page?.route), { flush: 'sync' })
  await switchTab(WORK)
  await switchTab(HOME)
  stop()
  expect(shown).toEqual([WORK, HOME])
  expect(topPage.value).toBe(home)
})

test('query values arrive as they were given, decoded once', async () => {
  const url = 'https://example.com/?a=%20&b=1+1#钢'
  await navigateTo('view', { url, id: 7, none: null })
  expect(topPage.value?.query).toEqual({ url, id: '7' })
})

test('a page that is long on its way holds up no other move, which calls it off', async () => {
  const opening = navigateTo('slow')
  await navigateBack()
  // The step back has replaced the wish, so `open` gives up although the code has arrived.
  lineIsBack({})
  await opening
  expect(names()).toEqual(['home', 'list', 'detail'])
})

test('a page that the user is leaving opens and closes nothing by itself any more', async () => {
  const left = topPage.value
  // Not awaited: it is queued first, so list is on top when the moves of `left` get their turn,
  // and they are dropped.
  navigateTo('/pages/a/list')
  await actAs(left, () => Promise.all([navigateBack(), redirectTo('late')]))
  expect(names()).toEqual(['home', 'list', 'detail', 'edit', 'list'])
})
