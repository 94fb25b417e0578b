/*
 * Times a resting finger on one element: pressing starts a timer, and slipping, lifting,
 * cancelling or leaving clears it before it can call the bound function.
 */
import type { Directive } from 'vue'
import { endFinger } from './stray-taps'

const AFTER = 400
/**
 * In CSS pixels, straight from where the finger came down: 6 across and 8 down make 10 and still
 * rest, 7 and 8 don't.
 */
const SLIP = 10

/** `v-long-press="openMenu"`: a finger that rests on the element. The tap that would follow is dropped. */
export const vLongPress: Directive<HTMLElement, () => void> = {
  mounted(element, binding) {
    let timer: ReturnType<typeof setTimeout> | undefined
    let start = { x: 0, y: 0 }
    const end = () => clearTimeout(timer)

    element.style.webkitUserSelect = element.style.userSelect = 'none'
    element.addEventListener('pointerdown', ({ clientX: x, clientY: y, isPrimary }) => {
      // Comes before the test for the primary pointer, so a second finger ends the wait of the
      // first.
      end()
      start = { x, y }
      if (isPrimary) timer = setTimeout(() => {
        endFinger()
        binding.value()
      }, AFTER)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      if (Math.hypot(clientX - start.x, clientY - start.y) > SLIP) end()
    })
    for (const event of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(event, end)
    // Otherwise the browser's own menu could come up on the same press.
    element.addEventListener('contextmenu', event => event.preventDefault())
  },
}
