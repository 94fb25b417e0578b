/** A phone in the town: every journey gets its own backend with the sample town, and one page to tap through. */
// What tells the time comes first.
import { expect, type Page, test as base } from '@playwright/test'
import { faultsOfLedger } from '../server/billing/money/adds-up'
import { shops } from '../server/catalog/shops/tables'
import { memberRecord } from '../server/identity/accounts'
import { members, merchants } from '../server/identity/accounts/tables'
import { type RunningBackend, startBackend } from '../server/runtime/backend'
import { faultsOfPurchases } from '../server/sales/purchases/adds-up'
import { privacyEdition } from '../src/legal/editions'
import type { IdentityKind, IdentityProfiles } from '../src/types/identity'
import { clockAhead, moveClock } from './clock.mjs'

export { expect }

export class Phone {
  constructor(readonly page: Page, readonly backend: RunningBackend) {}

  /** Starts the app at a page, given by its route with a query. */
  async open(url = '/pages/chat/chat') {
    await this.page.goto(`${this.backend.url}/#${url}`)
    await this.top.waitFor()
  }

  /** The page on top of the stack; the ones below are alive but hidden. */
  get top() { return this.page.locator('.page:visible') }

  /** What the app says for a moment, above whichever page. */
  toast(text: string | RegExp) { return this.page.locator('.platform-toast').getByText(text) }

  /** A finger comes down, moves on from place to place, rests for so many ms, and is lifted. */
  async touch(places: { x: number; y: number }[], rests = 0) {
    const screen = await this.page.context().newCDPSession(this.page)
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      screen.send('Input.dispatchTouchEvent', { type, touchPoints })
    for (const [index, place] of places.entries()) await send(index ? 'touchMove' : 'touchStart', place)
    await this.page.waitForTimeout(rests)
    await send('touchEnd')
  }

  /** The second half of a double tap, where the first one was, whatever lies there by now. */
  async tapAgain() {
    await this.page.mouse.down({ clickCount: 2 })
    await this.page.mouse.up({ clickCount: 2 })
  }

  /** Puts a value into the phone's storage before the app starts. */
  async store(key: string, value: unknown) {
    await this.page.addInitScript(([name, text]) => {
      // An empty page has no storage, a frame within the app may have none.
      if (location.protocol === 'about:' || window !== top) return
      // Only at the first start: what the app changes later stays changed.
      if (!sessionStorage.getItem(`given ${name}`)) localStorage.setItem(name, text)
      sessionStorage.setItem(`given ${name}`, '1')
    }, [key, JSON.stringify({ value })] as const)
  }

  stored(key: string) {
    return this.page.evaluate(name => JSON.parse(localStorage.getItem(name) ?? 'null')?.value, key)
  }

  /** To the privacy terms, as they are now. */
  async agree() {
    await this.store('has_agreed_privacy', true)
    await this.store('agreed_privacy_edition', privacyEdition)
  }

  /** Logs one of the town's people in before the app starts; by default the first of their kind. */
  async login<Kind extends IdentityKind>(kind: Kind, id = 1) {
    const { store, tokens } = this.backend
    const token = tokens.issue({ kind, id })
    const shop = kind === 'merchant' ? store.find(shops, store.find(merchants, id)!.shopId) : undefined
    const info: Partial<IdentityProfiles[IdentityKind]> = kind === 'member'
      ? memberRecord(store.find(members, id)!)
      : { id: shop?.id ?? id, business_id: shop?.id, business_name: shop?.name, business_type: shop?.type }
    await this.store(`${kind}Token`, token)
    await this.store(`${kind}Info`, JSON.stringify(info))
    if (kind === 'member') await this.store('token', token)
  }
}

export const test = base.extend<{ phone: Phone; newcomer: boolean; sample: boolean; speech: string | undefined }>({
  /** False for a new town, in which nobody lives yet. */
  sample: [true, { option: true }],
  /** The model that the backend hears speech with; without it nobody is heard. */
  speech: [undefined, { option: true }],
  /** True for a phone that starts the app for the first time; otherwise its user has agreed to the privacy terms. */
  newcomer: [false, { option: true }],
  phone: async ({ page, newcomer, sample, speech }, use) => {
    const backend = await startBackend({ port: 0, secret: 'journey', appFolder: 'dist', sample, settings: { speech } })
    const faults: Error[] = []
    page.on('pageerror', error => faults.push(error))
    const phone = new Phone(page, backend)
    await page.context().addInitScript(moveClock, clockAhead)
    await page.addInitScript(keepToasts)
    if (!newcomer) await phone.agree()
    await use(phone)
    await page.close()
    // A journey may have ended its backend itself.
    const wrong = backend.store.isOpen ? [...faultsOfLedger(backend.store), ...faultsOfPurchases(backend.store)] : []
    await backend.close()
    expect(wrong, 'money, cards and purchases that don’t add up').toEqual([])
    expect(faults, 'errors that nothing caught').toEqual([])
  },
})

/** Lets a toast stand some seconds longer, unless the next one comes: a busy machine looks too seldom to see each. */
function keepToasts() {
  let kept: Element | undefined
  const toastIn = (nodes: NodeList) => [...nodes].find(node => node instanceof Element && node.matches('.platform-toast')) as Element | undefined
  new MutationObserver(changes => {
    for (const { addedNodes, removedNodes } of changes) {
      const gone = toastIn(removedNodes), come = toastIn(addedNodes)
      if (gone && gone !== kept) {
        kept = gone
        document.body.append(gone)
        setTimeout(() => gone.remove(), 5000)
      }
      if (come && come !== kept) kept?.remove()
    }
  }).observe(document, { childList: true, subtree: true })
}
