/** Taps that meet something else than they were meant for are dropped. */

/** What the last tap met. */
let met: Element | undefined
/** What the finger did is done, though it still rests: lifted, it would tap whatever lies under it by then. */
let isFingerDone = false

/** For a long press, once it has been answered. */
export const endFinger = () => { isFingerDone = true }

/** A page, or what lies over one. */
const groundOf = (element: Element) => element.closest('.page, [data-layer], [role=dialog], [role=menu]')

/** The second half of a double tap is meant for what the first one met, not for what has taken its place. */
function isLateHalf({ target, detail }: MouseEvent) {
  const before = met
  met = (target as Element).closest('button, label') ?? target as Element
  return detail > 1 && before !== undefined && (!before.isConnected || groundOf(before) !== groundOf(met))
}

export function dropStrayTaps() {
  addEventListener('pointerdown', () => { isFingerDone = false }, { capture: true })
  addEventListener('click', event => {
    // Keyboards and screen readers tap without a finger: they count no taps.
    const isStray = isLateHalf(event) || isFingerDone && event.detail > 0
    if (!isStray) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }, { capture: true })
}
