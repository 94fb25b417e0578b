/** Where keyboards and screen readers go on when a page comes: they would be left on the whole document. */
import { lastTapped } from './tapped'

/** `back` is the button that led away from the page; without it one begins at the page's heading. */
export function arriveOn(frame: HTMLElement, back?: HTMLElement | null) {
  // A page may have opened a dialog, or put the cursor into its field.
  if (frame.contains(document.activeElement)) return
  if (back && frame.contains(back)) return back.focus({ preventScroll: true })
  const start = frame.querySelector<HTMLElement>('[autofocus]') ?? frame.querySelector<HTMLElement>('h1, h2') ?? frame
  start.tabIndex = -1
  start.focus({ preventScroll: true })

  // The heading may come anew with what the page has fetched.
  const watcher = new MutationObserver(() => {
    if (document.activeElement === start) return
    watcher.disconnect()
    if (!start.isConnected && document.activeElement === document.body) arriveOn(frame)
  })
  watcher.observe(frame, { childList: true, subtree: true })
}

/** The button of this page that led to the next; a field would bring up the phone's keyboard again. */
export function leftBy(frame: HTMLElement): HTMLElement | null {
  const tapped = lastTapped()
  return tapped?.matches('button') && frame.contains(tapped) ? tapped : null
}
