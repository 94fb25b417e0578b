import type { Directive } from 'vue'

/** The longest time between the halves of a double tap, in ms. */
const DOUBLE_TAP = 400

/** `v-opened`: for a layer over the page. The second half of the double tap that opened it isn't meant for it. */
export const vOpened: Directive<HTMLElement> = {
  mounted(layer) {
    const openedAt = performance.now()
    layer.addEventListener('click', event => {
      const isSecondHalf = event.detail > 1 || event.target === layer
      if (isSecondHalf && event.timeStamp - openedAt < DOUBLE_TAP) event.stopImmediatePropagation()
    }, { capture: true })
  },
}
