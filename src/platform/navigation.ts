/**
 * The page stack. Pages below the top one stay alive; the browser's history follows the stack,
 * so that its back button is the phone's back key and a reload opens the page that was on top.
 */
import { markRaw, nextTick, shallowReactive, type Component, type ComponentPublicInstance } from 'vue'
import { closeTopPanel } from './dialogs'
import { runHooks, type PageHooks, type Query } from './page'

export interface RouteRecord {
  path: string
  title: string
  /** The page that the app starts with, and that back leaves the app from. */
  entry?: boolean
  /** The runtime draws a bar with title and back sign; otherwise the page draws its own. */
  nativeBar?: boolean
  background?: string
  pullDownRefresh?: boolean
}

export interface Page {
  id: number
  /** The path without a leading "/". */
  route: string
  /** Values as they stand in the address, undecoded. */
  query: Query
  url: string
  record: RouteRecord
  component: Component
  /** Wraps the page where it can be pulled down. */
  refresher?: Component
  hooks: PageHooks
  /** What the page exposes, once it is mounted. */
  instance?: ComponentPublicInstance
  /** Elements and components that others may reach, such as the page's own dialog. */
  refs: Record<string, unknown>
}

type PageLoader = () => Promise<{ default: Component }>

let routes = new Map<string, RouteRecord>()
let loaders: Record<string, PageLoader> = {}
let lastId = 0
let pending: { url: string; done: Promise<void> } | undefined

export const pageStack: Page[] = shallowReactive([])

export const getCurrentPages = (): readonly Page[] => pageStack
export const topPage = (): Page | undefined => pageStack[pageStack.length - 1]
export const isRoute = (path: string) => routes.has(path.replace(/^\//, ''))

/** Opens the first page: the one in the address when there is one, else the entry page. */
export async function startNavigation(options: { routes: RouteRecord[]; loaders: Record<string, PageLoader> }) {
  routes = new Map(options.routes.map(record => [record.path, record]))
  loaders = options.loaders
  addEventListener('popstate', onPopState)
  if (!history.state) history.replaceState({ position: WAY_OUT }, '')
  position = historyPosition()
  firstPosition = Math.max(position, WAY_OUT + 1)
  const wanted = addressedUrl()
  try {
    await reLaunch(wanted || entryUrl())
  } catch {
    await reLaunch(entryUrl())
  }
}

const showListeners: (() => void)[] = []

/** Runs whenever any page shows, before the page's own handlers. */
export const onPageShow = (listener: () => void) => showListeners.push(listener)

export function showPage(page: Page | undefined) {
  for (const listener of showListeners) listener()
  runHooks(page, 'show')
}

/** Opens a page on top of the others. */
export const navigateTo = (url: string) => open(url, page => {
  runHooks(topPage(), 'hide')
  pageStack.push(page)
})

/** Opens a page in place of the top one. */
export const redirectTo = (url: string) => open(url, page => {
  const old = topPage()
  runHooks(old, 'unload')
  pageStack.splice(-1, 1, page)
})

/** Closes all pages, then opens one. */
export const reLaunch = (url: string) => open(url, page => {
  for (const old of [...pageStack].reverse()) runHooks(old, 'unload')
  pageStack.splice(0, pageStack.length, page)
})

/** Closes the top pages; fails when there is nothing below. */
export async function navigateBack(delta = 1): Promise<void> {
  if (pageStack.length < 2) throw new Error('navigateBack:fail there is no page below')
  const gone = pageStack.splice(Math.max(1, pageStack.length - delta))
  for (const page of gone.reverse()) runHooks(page, 'unload')
  showPage(topPage())
  followStack()
  await nextTick()
}

/** Goes back, or to the entry page when this page was opened directly. */
export async function leavePage(): Promise<void> {
  if (pageStack.length > 1) await navigateBack()
  else await reLaunch(entryUrl())
}

export const entryUrl = () => `/${[...routes.values()].find(record => record.entry)?.path}`

async function open(url: string, place: (page: Page) => void): Promise<void> {
  if (pending?.url === url) return pending.done
  const before = pending?.done
  const done = (async () => {
    await before?.catch(() => {})
    const page = await makePage(url)
    place(page)
    followStack()
    await nextTick()
  })()
  const mine = { url, done }
  pending = mine
  try {
    await done
  } finally {
    if (pending === mine) pending = undefined
  }
}

async function makePage(url: string): Promise<Page> {
  const [path, query = ''] = split(url, '?')
  const route = path.replace(/^\//, '')
  const record = routes.get(route)
  const loader = loaders[route]
  if (!record || !loader) throw new Error(`navigateTo:fail page "${route}" is not found`)
  const [component, refresher] = await Promise.all([loader(), record.pullDownRefresh ? import('./PullRefresh.vue') : undefined])
  return {
    id: ++lastId,
    route,
    query: parseQuery(query),
    url: `/${route}${query && `?${query}`}`,
    record,
    component: markRaw(component.default),
    refresher: refresher && markRaw(refresher.default),
    hooks: {},
    refs: {},
  }
}

export function parseQuery(text: string): Query {
  const pairs = text.split('&').filter(Boolean).map(pair => split(pair, '='))
  return Object.fromEntries(pairs.map(([key, value = '']) => [key, value]))
}

function split(text: string, separator: string): [string, string?] {
  const at = text.indexOf(separator)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

// The browser's history: one entry for each page of the stack. `position` is where it stands now.

/** Below the first page lies one more entry: the back key on it reaches the page before it leaves the app. */
const WAY_OUT = 0

let position = WAY_OUT
let firstPosition = 0
let travelling = false

const historyPosition = () => (history.state as { position?: number } | null)?.position ?? 0

function addressedUrl() {
  const saved = (history.state as { url?: string } | null)?.url
  const shown = location.hash.slice(1)
  return saved && encodeURI(saved) === encodeURI(decodeSafely(shown)) ? saved : shown
}

function decodeSafely(text: string) {
  try {
    return decodeURI(text)
  } catch {
    return text
  }
}

/** Moves the history to where the stack is. Going back takes the browser a moment; it calls again when it is there. */
function followStack() {
  if (travelling) return
  const wanted = firstPosition + pageStack.length - 1
  if (wanted < position) {
    travelling = true
    travel(wanted - position)
    return
  }
  while (position < wanted) {
    position++
    writeEntry('pushState', pageStack[position - firstPosition])
  }
  writeEntry('replaceState', topPage()!)
}

/** Goes over the app's own entries. A site inside a frame adds entries of its own, which `history.go` would count too. */
function travel(steps: number) {
  const at = window.navigation?.currentEntry?.index ?? -1
  const entry = at < 0 ? undefined : navigation.entries()[at + steps]
  if (entry) navigation.traverseTo(entry.key)
  else history.go(steps)
}

function writeEntry(how: 'pushState' | 'replaceState', page: Page) {
  history[how]({ position, url: page.url }, '', `#${page.url}`)
}

function onPopState() {
  if (!history.state) {
    // The address was changed by hand, which made an entry of its own.
    position++
    return void openAddress()
  }
  const now = historyPosition()
  if (travelling) {
    travelling = false
    position = now
    return followStack()
  }
  const steps = position - now
  position = now
  if (steps < 0) return followStack()
  systemBack(steps)
}

async function openAddress() {
  try {
    await reLaunch(addressedUrl())
  } catch {
    followStack()
  }
}

function systemBack(steps: number) {
  if (closeTopPanel() || runHooks(topPage(), 'backPress')) return followStack()
  if (position === WAY_OUT || topPage()?.record.entry) return leaveApp()
  if (position < firstPosition) {
    // A page from before a reload is no longer alive; its address is.
    firstPosition = position
    return void openAddress()
  }
  void navigateBack(steps)
}

/** The entry page is the way out, even with other pages below it. */
function leaveApp() {
  for (const page of pageStack.splice(0, pageStack.length - 1)) runHooks(page, 'unload')
  history.go(-(position + 1))
}
