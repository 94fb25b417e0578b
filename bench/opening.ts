/** What people feel when they open a page: from the tap to the painted page with its data, the first time and again. */
import type { CDPSession, Page } from '@playwright/test'
import { shopRecord } from '../server/catalog/shops/record'
import { shops } from '../server/catalog/shops/tables'
import type { Store } from '../server/core/store'
import { privacyEdition } from '../src/legal/editions'
import { readBusiness } from '../src/utils/records/shop'

interface Phone { page: Page; devtools: CDPSession }

const RUNS = 5
/** How long people look at a page before they tap. */
const LOOKS_FOR = 3000
/** A train, or a market hall. */
const SLOW_LINE = { offline: false, latency: 300, downloadThroughput: 128 * 1024, uploadThroughput: 64 * 1024 }

interface Opening { button: string; route: string; /** Stands there with the page, and with its data. */ drawn: string; whole: string }

const openings: Record<string, Opening> = {
  'a shop from its card': { button: '进店看看', route: 'pages/mall/business-detail', drawn: 'main h2', whole: '营业信息' },
  'the mall': { button: '逛商城', route: 'pages/mall/index', drawn: 'header', whole: '¥' },
}
const lines = { '': undefined, ', on a slow line': SLOW_LINE }

export async function tapToPage(slowPhone: () => Promise<Phone>, url: string, store: Store) {
  const rows: Record<string, object> = {}
  for (const [name, opening] of Object.entries(openings)) {
    for (const [by, line] of Object.entries(lines)) {
      const runs: number[][] = []
      for (let run = 0; run < RUNS; run++) runs.push(await open(opening, await slowPhone(), url, store, line))
      rows[name + by] = { 'drawn, ms': middle(runs, 0), 'with its data, ms': middle(runs, 1), 'again, ms': middle(runs, 2) }
    }
  }
  return rows
}

async function open(opening: Opening, { page, devtools }: Phone, url: string, store: Store, line?: typeof SLOW_LINE): Promise<number[]> {
  const merchants = store.all(shops, [], { limit: 3 }).map(shop => readBusiness(shopRecord(store, shop)))
  // What runs in the page was named for a debugger.
  await page.addInitScript('globalThis.__name = value => value')
  await page.addInitScript(stored => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, JSON.stringify({ value }))
  }, { has_agreed_privacy: true, agreed_privacy_edition: privacyEdition, chatHistory_guest: [{ role: 'user', content: '吃什么' }, { role: 'assistant', content: '这几家不错', merchants }] })
  await page.goto(url)
  await page.waitForSelector(`text=${opening.button}`)
  if (line) {
    await devtools.send('Network.enable')
    await devtools.send('Network.emulateNetworkConditions', line)
  }
  await page.waitForTimeout(LOOKS_FOR)
  const first = await tap(page, opening)
  await page.goBack()
  await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  const [, again] = await tap(page, opening)
  await page.context().close()
  return [...first, again]
}

/** The ms until the page is painted, and until its data are. */
function tap(page: Page, opening: Opening): Promise<[drawn: number, whole: number]> {
  return page.evaluate(async ({ button, route, drawn, whole }) => {
    const painted = async (has: () => unknown) => {
      while (!has()) await new Promise(requestAnimationFrame)
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      return performance.now() - start
    }
    const start = performance.now()
    ;[...document.querySelectorAll('button')].find(({ textContent }) => textContent?.includes(button))!.click()
    const opened = () => document.querySelector(`[data-page="${route}"]`)
    const stands = await painted(() => opened()?.querySelector(drawn))
    return [stands, await painted(() => opened()?.textContent?.includes(whole))]
  }, opening)
}

const middle = (runs: number[][], at: number) => Math.round(runs.map(run => run[at]).sort((a, b) => a - b)[Math.floor(runs.length / 2)])
