import { reactive } from 'vue'
import { getWindowInfo } from '@/platform/system'

/** Less than that is a tap. */
const TAP = 8
const SIZE = 56

/** A button that can be pulled over the page, and never off it. In pixels from the corner below right. */
export function useDragged() {
  const place = reactive({ right: 16, bottom: 24 })
  let from: { x: number; y: number; right: number; bottom: number } | undefined
  let moved = false

  function put(right: number, bottom: number) {
    const { windowWidth, windowHeight } = getWindowInfo()
    place.right = Math.max(0, Math.min(right, windowWidth - SIZE))
    place.bottom = Math.max(16, Math.min(bottom, windowHeight - 2 * SIZE))
  }
  return {
    place,
    grasp({ clientX: x, clientY: y, pointerId, currentTarget }: PointerEvent) {
      from = { x, y, ...place }
      moved = false
      ;(currentTarget as Element).setPointerCapture(pointerId)
    },
    pull({ clientX, clientY }: PointerEvent) {
      if (!from) return
      const [x, y] = [clientX - from.x, clientY - from.y]
      moved ||= Math.abs(x) > TAP || Math.abs(y) > TAP
      if (moved) put(from.right - x, from.bottom - y)
    },
    release() { from = undefined },
    /** A click follows the pull too. */
    wasMoved: () => moved,
  }
}
