/** WeChat's own browser says who its user is, but only to a site that sends them there: the app leaves, and goes on where it was. */
import { noteTyped, typeAgain, type Typed } from './typed'

const STORED = 'left-for-wechat'

interface Left<Purpose> { state: string; pages: string[]; typed: Typed; purpose: Purpose }

/** Leaves the app; `backFromWechat` gets `purpose` when it starts again. */
export function visitWechat<Purpose>(address: string, purpose: Purpose): Promise<never> {
  const state = Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('')
  const { pages } = history.state as { pages: string[] }
  sessionStorage.setItem(STORED, JSON.stringify({ state, pages, typed: noteTyped(), purpose } satisfies Left<Purpose>))
  // In place of this page, or the back key would lead to it twice.
  location.replace(`${address}&${new URLSearchParams({ redirect_uri: location.origin + location.pathname, state })}#wechat_redirect`)
  return new Promise(() => {})
}

/** Before the app's first page opens: what WeChat answered, if it was asked from here. The pages that were open will open again. */
export function backFromWechat<Purpose>(): { code: string; purpose: Purpose } | undefined {
  const answer = new URLSearchParams(location.search)
  const left = JSON.parse(sessionStorage.getItem(STORED) ?? 'null') as Left<Purpose> | null
  sessionStorage.removeItem(STORED)
  // Somebody else's code would log the user into somebody else's account.
  const isOurs = left !== null && answer.get('state') === left.state
  history.replaceState(isOurs ? { pages: left.pages } : null, '', location.pathname + (isOurs ? `#${left.pages.at(-1)}` : location.hash))
  if (!isOurs) return undefined
  typeAgain(left.typed)
  return { code: answer.get('code') ?? '', purpose: left.purpose }
}
