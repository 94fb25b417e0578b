/** What lies over a page or the app: dialogs, sheets, panels. */
import { type Directive, shallowReactive } from 'vue'

/** So long after it has opened a tap beside a layer doesn't close it, in ms. */
const JUST_OPENED = 400

/** The newest is last. */
export const layers: HTMLElement[] = shallowReactive([])
let resting: HTMLElement[] = []
/** Where the keyboard was when each was opened. */
const cameFrom = new WeakMap<HTMLElement, Element | null>()

/** `v-opened`: for a layer over the page. Keyboards and screen readers stay within it, and are led back when it closes. */
export const vOpened: Directive<HTMLElement> = {
  mounted(layer) {
    layer.dataset.layer = ''
    stayAtFirst(layer)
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

/** Who taps twice to open it means to see it. */
function stayAtFirst(layer: HTMLElement) {
  const openedAt = performance.now()
  layer.addEventListener('click', event => {
    if (event.target === layer && event.timeStamp - openedAt < JUST_OPENED) event.stopImmediatePropagation()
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
