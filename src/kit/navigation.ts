import { markRaw, shallowReactive, watch, type Component } from 'vue'
import {
  createRouter,
  createWebHistory,
  START_LOCATION,
  type RouteLocationNormalized,
  type Router,
} from 'vue-router'
import { loadCode, loadFirst, stopWaiting } from './code'
import { confirm, dismissQuestion, isAsking, toast } from './feedback'
import { stepBack } from './history'
import { slidesWanted } from './motion'
import { onNetworkBack, reachesServer } from './network'
import type { PageTable, Route } from './page-table'
import { actingPage, placeOnTop, stack, tabPages, topPage, type Channel, type Page } from './stack'

export type PageQuery = Record<string, string | number | boolean | null | undefined>

const entries = createWebHistory()
let router: Router
let table: PageTable
const components = new Map<string, Component>()
let lastKey = 0

/** The operation under way. Without one, a navigation comes from the browser itself. */
let running: { opens?: boolean; passing?: boolean; channel?: Channel } | undefined
let queue: Promise<unknown> = Promise.resolve()
const waiting = new Set<string>()

/** Each history entry knows its place on the stack, so the stack survives a reload. */
const depth = (): number => history.state?.depth ?? 0
/** How many entries lie over the bottom page's own, up to this one; see `holdBack`. */
const held = (): number => history.state?.held ?? 0
const isTab = (route: string) => table.tabs.some((tab) => tab.route === route)
const home = () => table.tabs[0].route

/** Has the page's component at hand, so that a tap need not wait for it. */
export async function loadPage(route: string) {
  if (!components.has(route))
    components.set(route, markRaw(await loadCode(() => table.load(route))))
}

/**
 * What the user has asked for last, with the address whose page is still on its way. Whatever they ask
 * for next calls that off.
 */
let wish: { awaited?: string } = {}

/** The page that moves by itself, or undefined where the user wishes it. */
function noteMover() {
  const by = actingPage()
  if (!by) {
    wish = {}
    stopWaiting()
  }
  return by
}

/** Without its first page the app is blank, and an installed one has no button to load it anew. */
async function reloadOnceReachable() {
  onNetworkBack(dismissQuestion)
  do {
    await confirm({
      title: '页面加载失败',
      text: '请检查网络后重试',
      confirmText: '重新加载',
      cancelText: false,
      about: 'unsent',
    })
  } while (!(await reachesServer()))
  location.reload()
  return new Promise<never>(() => {})
}

/** Tells the user when the page's code cannot be fetched. */
function pageArrives(route: string, isFirst = false) {
  const own = wish
  return loadFirst(() => loadPage(route)).then(
    () => true,
    () => {
      if (isFirst) return reloadOnceReachable()
      if (own === wish) toast('页面加载失败，请检查网络后重试')
      return false
    },
  )
}

function createPage({ path, query }: RouteLocationNormalized): Page {
  const texts = Object.entries(query).map(([name, value]) => [name, [value].flat()[0] ?? ''])
  return {
    key: ++lastKey,
    route: path,
    query: Object.fromEntries(texts),
    channel: running?.channel ?? {},
    style: table.styleOf(path)!,
    component: components.get(path)!,
    isTab: isTab(path),
    sheets: shallowReactive(new Set()),
    backHandlers: new Set(),
  }
}

function show(to: RouteLocationNormalized) {
  const returnedTo = running?.opens ? undefined : stack.value[depth()]
  const kept = returnedTo?.route === to.path ? returnedTo : tabPages.get(to.path)
  placeOnTop(kept ?? createPage(to), depth(), slidesWanted())
}

/** Closes what was opened last on the page on top, or lets the page hold the way back; true if so. */
export function closeFrontSheet() {
  const { sheets = [], backHandlers = [] } = topPage.value ?? {}
  const close = [...sheets].at(-1)
  close?.()
  return !!close || [...backHandlers].reverse().some((held) => held())
}

/** Typed addresses, reloads and the browser's own back and forward buttons. */
async function admitBrowserNavigation(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (!table.styleOf(to.path)) return home()
  if (from === START_LOCATION) return (await table.mayOpen(to.path)) || home()
  noteMover()
  const pagesBack = stack.value.length - 1 - depth()
  const hasClosed = dismissQuestion() || (pagesBack >= 0 && closeFrontSheet())
  // Only the entry of what was open is gone.
  if (pagesBack === 0) return true
  return !hasClosed && (pagesBack > 0 || table.mayOpen(to.path))
}

/** Makes the router a page stack over `pageTable`. The app installs the router that this answers. */
export function createPageStack(pageTable: PageTable): Router {
  table = pageTable
  router = createRouter({
    history: entries,
    routes: [{ path: '/:route(.*)', component: {} }],
  })
  router.beforeEach((to, from) => !!running || admitBrowserNavigation(to, from))
  router.beforeResolve(
    (to, from) =>
      running?.passing || components.has(to.path) || pageArrives(to.path, from === START_LOCATION),
  )
  router.afterEach((to, _, failure) => {
    if (!failure && !running?.passing) show(to)
  })
  queue = router.isReady().catch(() => {})
  watch([stack, openOnPage], () => inTurn(holdBack))
  return router
}

/** Operations run one after another. */
function inTurn(operation: () => Promise<unknown>) {
  const done = queue.then(operation).finally(() => (running = undefined))
  queue = done.catch(() => {})
  return done
}

/** Waits for the operations under way; until then, another step back would be dropped. */
export const atRest = () => queue

/** Browsers ask whether the document may go a moment after they are told to leave it. */
const ASKED_WITHIN_MS = 1000
let leaving = false

/** Whether the app itself leaves the document, or seems to, as where it calls a number. */
export const isLeaving = () => leaving

/** Leaves the document by `way` once the history is at rest: a step back would call it off. */
export const leave = (way: () => unknown) =>
  inTurn(async () => {
    leaving = true
    setTimeout(() => (leaving = false), ASKED_WITHIN_MS)
    way()
  })

/**
 * A second tap on an operation that still waits is dropped, and so is what a page does by itself once
 * the user has left it.
 */
async function enqueue(name: string, operation: () => Promise<unknown>, by?: Page) {
  if (waiting.has(name)) return
  waiting.add(name)
  const isLate = () => !!by && by !== topPage.value
  await inTurn(async () => isLate() || operation()).finally(() => waiting.delete(name))
}

function goBack(steps: number) {
  return new Promise<void>((resolve) => {
    const stop = router.afterEach(() => (stop(), resolve()))
    stepBack(steps, resolve)
  })
}

/** Goes back without showing or closing anything on the way. */
async function passBack(steps: number) {
  if (steps <= 0) return
  running = { passing: true }
  await goBack(steps)
}

const openOnPage = () => (topPage.value?.sheets.size ?? 0) + Number(isAsking())

/**
 * Nothing lies behind the bottom page, so going back from it leaves the app. Each thing that is
 * open on it therefore has a history entry of its own, and going back closes that thing first.
 */
async function holdBack() {
  // Not by the history: a step back that the page has held up is undone only after this.
  const wanted = stack.value.length > 1 ? 0 : openOnPage()
  while (held() < wanted) entries.push(entries.location, { depth: 0, held: held() + 1 })
  await passBack(held() - wanted)
}

/** The address of a route, which may be relative to the page on top and carry a query. */
function resolveAddress(url: string, query: PageQuery = {}) {
  const address = new URL(url, location.origin + (topPage.value?.route ?? '/'))
  for (const [name, value] of Object.entries(query)) {
    if (value != null) address.searchParams.set(name, String(value))
  }
  return address
}

type Way = 'push' | 'replace' | 'relaunch'

async function open(way: Way, url: string, query?: PageQuery, channel?: Channel) {
  const { origin, pathname: path, searchParams, href } = resolveAddress(url, query)
  if (origin !== location.origin || !table.styleOf(path)) return console.warn('No page at', path)
  // A second tap while its page is on its way.
  if (!actingPage() && wish.awaited === href) return
  const by = noteMover()
  const own = wish
  const admitted = table.mayOpen(path)
  if (admitted !== true && !(await admitted)) return
  if (own === wish && !components.has(path)) {
    own.awaited = href
    // Not in the queue of moves: while the line is gone, the ways back must work.
    const arrived = await pageArrives(path)
    own.awaited = undefined
    if (!arrived) return
  }
  if (own !== wish) return
  // A tab only ever stands at the bottom of the stack.
  if (isTab(path)) way = 'relaunch'

  const operation = async () => {
    await passBack(held() + (way === 'relaunch' ? depth() : 0))
    running = { opens: true, channel }
    await router.push({
      path,
      query: Object.fromEntries(searchParams),
      replace: way !== 'push',
      force: true,
      state: { depth: depth() + (way === 'push' ? 1 : 0) },
    })
  }
  await enqueue(href, operation, by)
}

/** Opens a page over the current one. Secrets go into `channel`, never into `query`. */
export const navigateTo = (url: Route, query?: PageQuery, channel?: Channel) =>
  open('push', url, query, channel)

/** Opens an address that the service has sent, query and all. One that names no page opens nothing. */
export const openAddress = (address: string, channel?: Channel) =>
  open('push', address, {}, channel)

/** Opens a page in place of the current one. Where it lies right under that, goes back to it. */
export function redirectTo(url: Route, query?: PageQuery) {
  const { pathname, searchParams } = resolveAddress(url, query)
  const below = stack.value.at(-2)
  const isBelow =
    below?.route === pathname && `${new URLSearchParams(below.query)}` === `${searchParams}`
  return isBelow ? navigateBack() : open('replace', url, query)
}

/** Opens the page on top anew. What its opener handed it is as old as itself, so then it goes back. */
export function reopenPage() {
  const { route, query, channel } = topPage.value!
  return Object.keys(channel).length ? navigateBack() : open('replace', route, query)
}

/** Closes every page, the tabs too, and opens one. */
export async function reLaunch(url: Route) {
  await open('relaunch', url)
  for (const [route, page] of tabPages) if (page !== topPage.value) tabPages.delete(route)
}

export async function switchTab(route: Route) {
  if (isTab(route)) await open('relaunch', route)
}

/** Closes `steps` pages. A page that was opened by its address has the home page behind it. */
export async function navigateBack(steps = 1) {
  if (stack.value.length <= 1) return switchTab(home())
  const by = noteMover()
  const operation = async () => {
    running = {}
    if (depth() > 0) await goBack(Math.min(steps, depth()))
  }
  await enqueue('back', operation, by)
}

/** Closes the first open page of this route and all above it, unless nothing lies under it. */
export function closeFrom(route: Route) {
  const at = stack.value.findIndex((page) => page?.route === route)
  if (at > 0) return navigateBack(stack.value.length - at)
}

/** The user's own wish to go back, which the page may hold up. */
export function pressBack() {
  if (!closeFrontSheet()) navigateBack()
}

/** What the page below the top offers through `defineExpose`; undefined if a reload has lost it. */
export const pageBelow = <Offers>() => stack.value.at(-2)?.exposed as Partial<Offers> | undefined
