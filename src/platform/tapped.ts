/** What somebody tapped last, so that it can show that its work is under way. */
import { nextTick } from 'vue'

let tapped: HTMLElement | null = null
let words: string | undefined

export function noteTaps() {
  document.addEventListener('click', ({ target }) => {
    const element = (target as Element).closest<HTMLElement>('button, input')
    // A question goes with its answer; what led to it stays.
    if (element?.closest('[data-question]')) return
    tapped = element
    words = element?.textContent
  }, { capture: true })
}

export const lastTapped = () => tapped

/** Until the returned function is called. */
export function showBusy() {
  const element = tapped, before = words
  element?.setAttribute('aria-busy', 'true')
  // Where its own words change, to "提交中..." and the like, they say it.
  void nextTick(() => element?.toggleAttribute('data-busy', element.hasAttribute('aria-busy') && element.textContent === before))
  return () => ['aria-busy', 'data-busy'].forEach(mark => element?.removeAttribute(mark))
}
