/** The page stack. Pages below the top one stay alive. */
import { type Component, type ComponentPublicInstance, markRaw, nextTick, shallowReactive, shallowRef } from 'vue'
import { followStack, leaveHistory, startHistory } from './browser-history'
import { closeTopPanel, fetchPart, panels } from './dialogs'
import { type PageHooks, type Query, runHooks } from './page'

export interface RouteRecord {
  path: string
  title: string
  /** The page that the app starts with, and that back leaves the app from. */
  entry?: boolean
  /** The runtime draws a bar with title and back sign; otherwise the page draws its own. */
  nativeBar?: boolean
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
  /** Parts of it that come now have missed its first show. */
  hasShown?: boolean
  /** What closes each thing that lies over the page, the newest last. */
  layers: Set<() => void>
  /** What the page exposes, once it is mounted. */
  instance?: ComponentPublicInstance
  /** Elements and components that others may reach, such as the page's own dialog. */
  refs: Record<string, unknown>
}

export type PageLoader = () => Promise<{ default: Component }>

const TRY_AGAIN_AFTER = 3000

let routes = new Map<string, RouteRecord>()
let loaders: Record<string, PageLoader> = {}
let lastId = 0

const pageStack: Page[] = shallowReactive([])
/** The addresses of the pages that were below when the window was reloaded: back opens them again. */
const asleep: string[] = []

export const getCurrentPages = (): readonly Page[] => pageStack
export const topPage = (): Page | undefined => pageStack[pageStack.length - 1]
/** False for a page that has been closed. */
export const isOpen = (page: Page) => pageStack.includes(page)
/** True while this page is on top and nothing stands over it. */
export const isInSight = (page: Page) => page === topPage() && !panels.length && !page.layers.size

/** Opens the pages of the window's address, else the entry page. */
export async function startNavigation(options: { routes: RouteRecord[]; loaders: Record<string, PageLoader> }) {
  routes = new Map(options.routes.map(record => [record.path, record]))
  loaders = options.loaders
  const below = startHistory({
    addresses: () => [...asleep, ...pageStack.map(({ url }) => url)],
    onBack: onBackKey,
    onAddress: address => void reLaunch(address).catch(followStack),
  })
  addEventListener('keydown', onKey)
  let first = below.pop() ?? ''
  if (routes.has(routeOf(first))) asleep.push(...below)
  else first = entryUrl()
  for (;;) {
    await redirectTo(first)
    if (topPage()) break
    await new Promise(resolve => setTimeout(resolve, TRY_AGAIN_AFTER))
  }
}

const showListeners: (() => void)[] = []

/** Runs whenever any page shows, before the page's own handlers. */
export const onPageShow = (listener: () => void) => showListeners.push(listener)

export function showPage(page: Page | undefined) {
  for (const listener of showListeners) listener()
  if (page) page.hasShown = true
  runHooks(page, 'show')
}

/** True while pages come from the right and leave to it; a page that takes another's place just stands there, and so do all where less motion is wanted. */
export const slides = shallowRef(false)
const slide = () => { slides.value = !matchMedia('(prefers-reduced-motion: reduce)').matches }

/** Opens a page on top of the others; the entry page in place of all, since two of them would both live on. Like all that open pages, it fails when there is no such route. */
export const navigateTo = (url: string) => routes.get(routeOf(url))?.entry ? reLaunch(url) : open(url, page => {
  runHooks(topPage(), 'hide')
  slide()
  pageStack.push(page)
})

/** Opens a page in place of the top one. */
export const redirectTo = (url: string) => open(url, page => {
  runHooks(topPage(), 'unload')
  slides.value = false
  pageStack.splice(-1, 1, page)
})

/** Closes all pages, then opens one. */
export const reLaunch = (url: string) => open(url, page => replacePages(page, 0))

/** Closes the top pages; fails when there is nothing below. */
export async function navigateBack(delta = 1): Promise<void> {
  const all = asleep.length + pageStack.length
  if (all < 2) throw new Error('navigateBack:fail there is no page below')
  const left = Math.max(1, all - delta)
  if (left <= asleep.length) return open(asleep[left - 1], page => replacePages(page, left - 1))

  slide()
  const gone = pageStack.splice(left - asleep.length)
  for (const page of gone.reverse()) runHooks(page, 'unload')
  showPage(topPage())
  followStack()
  await nextTick()
}

/** Goes back, or to this address when there is nothing below. */
export const leaveTo = (otherwise: string) => asleep.length + pageStack.length > 1 ? navigateBack() : reLaunch(otherwise)
/** Goes back, or to the entry page when there is nothing below. */
export const leavePage = () => leaveTo(entryUrl())

/** Goes back to whoever led here. Who came by an address stays, and may log in first. */
export const returnBelow = async () => { if (asleep.length + pageStack.length > 1) await navigateBack() }

/** Closes a page that may have another on top of it by now, or may have gone already. */
export async function closePage(page: Page): Promise<void> {
  if (!isOpen(page)) return
  if (page === topPage()) return leavePage()
  pageStack.splice(pageStack.indexOf(page), 1)
  runHooks(page, 'unload')
  followStack()
}

export const entryUrl = () => `/${[...routes.values()].find(record => record.entry)?.path}`

function replacePages(page: Page, below: number) {
  for (const old of [...pageStack].reverse()) runHooks(old, 'unload')
  asleep.splice(below)
  slides.value = false
  pageStack.splice(0, pageStack.length, page)
}

/** What was asked for last, while it is on its way. */
export const opening = shallowRef<{ url: string; done: Promise<void> }>()
let timesGivenUp = 0

/** Opens pages one after the other. One that can't be fetched is told to the user, and everything stays as it is. */
async function open(url: string, place: (page: Page) => void): Promise<void> {
  if (opening.value?.url === url) return opening.value.done
  const before = opening.value?.done
  const whenAsked = timesGivenUp
  const done = (async () => {
    await before?.catch(() => {})
    const page = await makePage(url)
    if (page && whenAsked === timesGivenUp) place(page)
    followStack()
    await nextTick()
  })()
  const mine = { url, done }
  opening.value = mine
  try {
    await done
  } finally {
    if (opening.value === mine) opening.value = undefined
  }
}

/** The back key stops a page that is slow to come. */
function giveUpOpening(): boolean {
  if (!opening.value) return false
  timesGivenUp++
  opening.value = undefined
  return true
}

async function makePage(url: string): Promise<Page | undefined> {
  const route = routeOf(url)
  const record = routes.get(route)
  const loader = loaders[route]
  if (!record || !loader) throw new Error(`navigateTo:fail page "${route}" is not found`)
  const parts = await fetchPart(() => Promise.all([loader(), record.pullDownRefresh ? import('./PullRefresh.vue') : undefined]))
  if (!parts) return undefined
  const [component, refresher] = parts
  const query = split(url, '?')[1]
  return {
    id: ++lastId,
    route,
    query: parseQuery(query),
    url: `/${route}${query && `?${query}`}`,
    record,
    component: markRaw(component.default),
    refresher: refresher && markRaw(refresher.default),
    hooks: {},
    layers: shallowReactive(new Set()),
    refs: {},
  }
}

const routeOf = (url: string) => split(url, '?')[0].replace(/^\//, '')

const parseQuery = (text: string): Query => Object.fromEntries(text.split('&').filter(Boolean).map(pair => split(pair, '=')))

/** The text before and after the first separator. */
function split(text: string, separator: string): [string, string] {
  const at = text.indexOf(separator)
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)]
}

function closeTopLayer(): boolean {
  const close = [...topPage()?.layers ?? []].at(-1)
  close?.()
  return close !== undefined
}

/** Keyboards have Escape for what lies over a page, and leave no page by it. */
function onKey({ key, isComposing }: KeyboardEvent) {
  if (key === 'Escape' && !isComposing && !closeTopPanel()) closeTopLayer()
}

function onBackKey(times: number) {
  if (closeTopPanel() || giveUpOpening() || closeTopLayer()) return followStack()
  if (topPage()?.record.entry || times >= asleep.length + pageStack.length) return leaveApp()
  void navigateBack(times)
}

/** The entry page is the way out, even with other pages below it. */
function leaveApp() {
  for (const page of pageStack.splice(0, pageStack.length - 1)) runHooks(page, 'unload')
  asleep.splice(0)
  leaveHistory()
}
