/**
 * The browser's history follows the page stack: one entry for each page, so that its back button is the phone's back key.
 * An entry keeps the addresses of its page and of those below, which a reload opens again.
 */
interface Followed {
  /** The addresses of the open pages, the top one last. */
  addresses: () => string[]
  /** The back key was pressed, so many times. */
  onBack: (times: number) => void
  /** An address was typed by hand. */
  onAddress: (address: string) => void
}

interface Entry { pages: string[] }

let stack: Followed
/** The pages up to where the history stands. One more entry lies below the first, so that back on it reaches the app before it leaves. */
let depth = 0
let travelling = false

const entry = () => history.state as Entry | null
const typedAddress = () => location.hash.slice(1)
/** Another site has sent its user back: its answer stands before the app's own address. */
export const bringsAnswer = () => location.search.includes('state=')

/** Gives the addresses to open: those from before a reload, or the typed one, if any. */
export function startHistory(followed: Followed): string[] {
  stack = followed
  addEventListener('popstate', onPopState)
  const pages = entry()?.pages ?? []
  depth = pages.length
  if (depth) return pages
  history.replaceState({ pages } satisfies Entry, '')
  return typedAddress() ? [typedAddress()] : []
}

/** Moves the history to where the stack is. Going back takes the browser a moment; it goes on when it is there. */
export function followStack() {
  const pages = stack.addresses()
  if (travelling || !pages.length) return
  if (pages.length < depth) {
    travelling = true
    travel(pages.length - depth)
  } else if (pages.length === depth) {
    write('replaceState', pages)
  } else {
    while (depth < pages.length) write('pushState', pages.slice(0, ++depth))
  }
}

/** To whatever the browser showed before the app. */
export const leaveHistory = () => history.go(-(depth + 1))

function write(how: 'pushState' | 'replaceState', pages: string[]) {
  history[how]({ pages } satisfies Entry, '', `#${pages.at(-1)}`)
}

/** Goes over the app's own entries. A site inside a frame adds entries of its own, which `history.go` would count too. */
function travel(steps: number) {
  const at = window.navigation?.currentEntry?.index ?? -1
  const there = at < 0 ? undefined : navigation.entries()[at + steps]
  if (there) navigation.traverseTo(there.key)
  else history.go(steps)
}

function onPopState() {
  const pages = entry()?.pages
  if (!pages) {
    // A typed address makes an entry of its own.
    depth++
    return stack.onAddress(typedAddress())
  }
  const times = depth - pages.length
  depth = pages.length
  const arrived = travelling
  travelling = false
  // There is no way forward: a page that was closed is gone.
  if (arrived || times <= 0) followStack()
  else stack.onBack(times)
}
