/** What lies over a page or the app: dialogs, sheets, panels. */
import type { Directive } from 'vue'

/** The longest time between the halves of a double tap, in ms. */
const DOUBLE_TAP = 400

/** The newest is last. */
const layers: HTMLElement[] = []
let resting: HTMLElement[] = []
/** Where the keyboard was when each was opened. */
const cameFrom = new WeakMap<HTMLElement, Element | null>()

/** `v-opened`: for a layer over the page. Keyboards and screen readers stay within it, and are led back when it closes. */
export const vOpened: Directive<HTMLElement> = {
  mounted(layer) {
    ignoreSecondHalf(layer)
    cameFrom.set(layer, document.activeElement)
    layers.push(layer)
    restBeside(layer)
    const panel = layer.matches('[role=dialog]') ? layer : layer.querySelector<HTMLElement>('[role=dialog]')
    panel?.setAttribute('tabindex', '-1')
    ;(layer.querySelector<HTMLElement>('[autofocus]') ?? panel)?.focus({ preventScroll: true })
  },
  beforeUnmount(layer) {
    layers.splice(layers.indexOf(layer), 1)
    restBeside(layers.at(-1))
    const before = cameFrom.get(layer)
    if (before instanceof HTMLElement && before !== document.body) before.focus({ preventScroll: true })
  },
}

/** The second half of the double tap that opened a layer isn't meant for it. */
function ignoreSecondHalf(layer: HTMLElement) {
  const openedAt = performance.now()
  layer.addEventListener('click', event => {
    const isSecondHalf = event.detail > 1 || event.target === layer
    if (isSecondHalf && event.timeStamp - openedAt < DOUBLE_TAP) event.stopImmediatePropagation()
  }, { capture: true })
}

/** Only the newest layer can be reached; what the app says for a moment is heard all the same. */
function restBeside(layer?: HTMLElement) {
  for (const element of resting) element.inert = false
  resting = []
  for (let inner: HTMLElement | null | undefined = layer; inner?.parentElement && !inner.matches('.page, #app'); inner = inner.parentElement) {
    for (const beside of inner.parentElement.children) {
      if (beside !== inner && beside instanceof HTMLElement && !beside.inert && beside.role !== 'status') resting.push(beside)
    }
  }
  for (const element of resting) element.inert = true
}
