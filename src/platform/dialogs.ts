/** The toast, the loading sign, what screen readers say by themselves, and the panels that the platform opens over the app. */
import { type Component, markRaw, reactive, shallowReactive } from 'vue'

export type ToastIcon = 'success' | 'error' | 'warning'
export interface ToastOptions {
  title: string
  icon?: ToastIcon
  duration?: number
  /** Over the page's bar, where it lies on nothing that is filled in. */
  inBar?: boolean
}

interface Panel { id: number; component: Component; props: Record<string, unknown>; done: (result?: unknown) => void }

export const dialogs = reactive({
  toast: undefined as ToastOptions | undefined,
  loading: undefined as string | undefined,
})
export const panels: Panel[] = shallowReactive([])

/** Longer than a reader needs to notice a line; it reads on when the line has gone. */
const HEARD_FOR = 5000
export const heard: { id: number; text: string }[] = shallowReactive([])

/** Has screen readers say it, in turn with what else they are told. */
export function announce(text: string) {
  if (!text.trim()) return
  const line = { id: ++lastId, text }
  heard.push(line)
  setTimeout(() => heard.splice(heard.indexOf(line), 1), HEARD_FOR)
}

let toastTimer: ReturnType<typeof setTimeout> | undefined
let lastId = 0

export function showToast(options: ToastOptions) {
  clearTimeout(toastTimer)
  dialogs.toast = options
  announce(options.title)
  toastTimer = setTimeout(() => { dialogs.toast = undefined }, options.duration ?? 1500)
}

/** Blocks all taps until it is hidden. */
export function showLoading(title = '加载中...') {
  dialogs.loading = title
}

export function hideLoading() {
  dialogs.loading = undefined
}

/** Fetches a part of the app that is loaded when it is needed; undefined when it doesn't come, and the user is told. */
export async function fetchPart<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  try {
    return await load()
  } catch (error) {
    console.error('[platform] a part of the app did not come:', error)
    showToast({ title: '加载失败，请检查网络' })
  }
}

/** A panel is being fetched. */
let isComing = false

/**
 * Opens a panel over the app and waits for it. The panel ends by its event `done`;
 * the back key ends it without a result. The page below stays shown.
 * Who taps again before it stands gets one all the same.
 */
export async function openPanel<Result>(
  load: () => Promise<{ default: Component }>, props: Record<string, unknown> = {},
): Promise<Result | undefined> {
  if (isComing) return undefined
  isComing = true
  const part = await fetchPart(load)
  isComing = false
  if (!part) return undefined
  const component = markRaw(part.default)
  return new Promise(resolve => {
    const id = ++lastId
    const done = (result?: unknown) => {
      const at = panels.findIndex(panel => panel.id === id)
      if (at < 0) return
      panels.splice(at, 1)
      resolve(result as Result | undefined)
    }
    panels.push({ id, component, props, done })
  })
}

/** Closes the topmost panel, as the back key does; false when there is none. */
export function closeTopPanel(): boolean {
  const panel = panels[panels.length - 1]
  panel?.done()
  return panel !== undefined
}
