/** What people feel when they open a page: from the tap to the painted page with its data, the first time and again. */
import type { CDPSession, Page } from '@playwright/test'
import { shopRecord } from '../server/shops/record'
import { shops } from '../server/shops/tables'
import type { Store } from '../server/store'
import { readBusiness } from '../src/utils/records/shop'

interface Phone { page: Page; devtools: CDPSession }

const RUNS = 5
/** How long people look at a page before they tap. */
const LOOKS_FOR = 3000
/** A train, or a market hall. */
const SLOW_LINE = { offline: false, latency: 300, downloadThroughput: 128 * 1024, uploadThroughput: 64 * 1024 }

export async function tapToPage(slowPhone: () => Promise<Phone>, url: string, store: Store) {
  const times = { 'a shop from its card': [] as number[][], 'the same on a slow line': [] as number[][] }
  // In turn, so that a busy moment of the machine falls on both.
  for (let run = 0; run < RUNS; run++) {
    times['a shop from its card'].push(await openShop(await slowPhone(), url, store))
    times['the same on a slow line'].push(await openShop(await slowPhone(), url, store, SLOW_LINE))
  }
  return Object.fromEntries(Object.entries(times).map(([name, runs]) => [name, {
    'drawn, ms': middle(runs, 0), 'with its data, ms': middle(runs, 1), 'again, ms': middle(runs, 2),
  }]))
}

async function openShop({ page, devtools }: Phone, url: string, store: Store, line?: typeof SLOW_LINE): Promise<number[]> {
  const merchants = store.all(shops, [], { limit: 3 }).map(shop => readBusiness(shopRecord(store, shop)))
  // What runs in the page was named for a debugger.
  await page.addInitScript('globalThis.__name = value => value')
  await page.addInitScript(stored => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, JSON.stringify({ value }))
  }, { has_agreed_privacy: true, chatHistory_guest: [{ role: 'user', content: '吃什么' }, { role: 'assistant', content: '这几家不错', merchants }] })
  await page.goto(url)
  await page.waitForSelector('text=进店看看')
  if (line) {
    await devtools.send('Network.enable')
    await devtools.send('Network.emulateNetworkConditions', line)
  }
  await page.waitForTimeout(LOOKS_FOR)
  const first = await tap(page)
  await page.goBack()
  await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  const [, again] = await tap(page)
  await page.context().close()
  return [...first, again]
}

/** The ms until the shop's name is painted, and until what the shop told of itself is. */
function tap(page: Page): Promise<[drawn: number, whole: number]> {
  return page.evaluate(async () => {
    const painted = async (has: () => unknown) => {
      while (!has()) await new Promise(requestAnimationFrame)
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      return performance.now() - start
    }
    const start = performance.now()
    ;[...document.querySelectorAll('button')].find(({ textContent }) => textContent?.includes('进店看看'))!.click()
    const shop = () => document.querySelector('[data-page="pages/mall/business-detail"]')
    const drawn = await painted(() => shop()?.querySelector('main h2'))
    return [drawn, await painted(() => shop()?.textContent?.includes('营业信息'))]
  })
}

const middle = (runs: number[][], at: number) => Math.round(runs.map(run => run[at]).sort((a, b) => a - b)[Math.floor(runs.length / 2)])
