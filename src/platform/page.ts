/** The life of a page, for `<script setup>`: every function here belongs to the page that calls it while it is set up. */
import { inject, type InjectionKey, onScopeDispose, watch } from 'vue'
import { off, on } from './events'
import type { Page } from './navigation'

export type Query = Record<string, string | undefined>

/** `path` is the page that the link opens, with its query. */
export interface ShareContent { title: string; summary?: string; path: string; imageUrl?: string }

interface HookTypes {
  load: (query: Query) => void
  show: () => void
  hide: () => void
  unload: () => void
  pullDownRefresh: () => void | Promise<unknown>
  reachBottom: () => void
  share: () => ShareContent
}

export type PageHooks = { [K in keyof HookTypes]?: HookTypes[K][] }

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the calling component stands on. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('This component stands on no page')
  return page
}

function hook<K extends keyof HookTypes>(name: K) {
  return (handler: HookTypes[K]) => {
    const hooks = usePage().hooks
    const list = (hooks[name] ??= []) as HookTypes[K][]
    list.push(handler)
    // A part of a page may go before its page does.
    if (name !== 'unload') onScopeDispose(() => list.splice(list.indexOf(handler), 1))
  }
}

/** The query as it stands in the address: decode a text once, with `decoded`. */
export const onLoad = hook('load')
export const onShow = hook('show')
export const onHide = hook('hide')
export const onUnload = hook('unload')
export const onPullDownRefresh = hook('pullDownRefresh')
export const onReachBottom = hook('reachBottom')
/** What the phone's share menu offers while this page is on top; without it there is no menu. */
export const onShare = hook('share')

/** Runs a page's handlers. One that fails doesn't stop the others. */
export function runHooks<K extends 'load' | 'show' | 'hide' | 'unload' | 'reachBottom'>(
  page: Page | undefined, name: K, ...args: Parameters<HookTypes[K]>
) {
  for (const handler of [...(page?.hooks[name] ?? [])]) {
    try {
      (handler as (...args: unknown[]) => unknown)(...args)
    } catch (error) {
      console.error(`[page] ${page?.route} ${name}:`, error)
    }
  }
}

/** For what lies over the page while `isOpen` says so: the back key closes what was opened last. */
export function closeOnBack(isOpen: () => boolean, close: () => void) {
  const { layers } = usePage()
  const leave = () => layers.delete(close)
  watch(isOpen, open => open ? layers.add(close) : leave(), { immediate: true })
  onScopeDispose(leave)
}

/** A value of the query, decoded; absent when it is missing, empty or can't be decoded. */
export function decoded(value: string | undefined): string | undefined {
  if (!value) return undefined
  try {
    return decodeURIComponent(value)
  } catch {
    return undefined
  }
}

/** Moves the calling page to its beginning or its end, softly unless it should be there at once. */
export function useScroll() {
  const page = usePage()
  return (to: 'top' | 'end', behavior: ScrollBehavior = 'smooth') => {
    const scroller = page.refs.scroller as HTMLElement | null
    scroller?.scrollTo({ top: to === 'top' ? 0 : scroller.scrollHeight, behavior })
  }
}

/** Timers that end with the page or component that made them. */
export function pageTimer() {
  const running = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => running.forEach(clearTimeout))

  function cancel(timer?: ReturnType<typeof setTimeout>) {
    clearTimeout(timer)
    if (timer !== undefined) running.delete(timer)
  }
  function after(ms: number, run: () => void) {
    const timer = setTimeout(() => {
      running.delete(timer)
      run()
    }, ms)
    running.add(timer)
    return timer
  }
  function every(ms: number, run: () => void) {
    const timer = setInterval(run, ms)
    running.add(timer)
    return timer
  }
  return { after, every, cancel }
}

/** Hears an app event for as long as the calling page or component lives. */
export function pageListener<T = undefined>(event: string, listener: (payload: T) => void) {
  on(event, listener)
  onScopeDispose(() => off(event, listener))
}
