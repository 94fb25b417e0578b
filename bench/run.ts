/** What the first screen transfers, when it can be used, what opening a page costs and what stays in memory. */
import { type Browser, type CDPSession, chromium, type Page } from '@playwright/test'
import { knownChromium } from '../scripts/setup.mjs'
import { startBackend } from '../server/runtime/backend'
import { longAnswer } from './answer'
import { measureTowns } from './backend'
import { tapToPage } from './opening'

const SLOWER = 4
const RUNS = 5
const PAGES = 50

const backend = await startBackend({ port: 0, secret: 'bench', appFolder: 'dist' })
const browser = await chromium.launch({ executablePath: knownChromium() })

console.table(await firstScreens(browser, {
  'empty page': { url: `${backend.url}/empty/`, ready: '.page' },
  'chat page': { url: `${backend.url}/`, ready: '.page [data-page], .page .page-body > *' },
}))
console.table(await tapToPage(() => slowPhone(browser), backend.url, backend.store))
console.table(await openingPages(browser))
console.table(await longAnswer(() => slowPhone(browser), backend.url, backend.store))
await browser.close()
console.table(await keptMemory())
await backend.close()
await measureTowns()

/** The candidates take turns, so that a busy moment of the machine falls on all of them. */
async function firstScreens(browser: Browser, candidates: Record<string, { url: string; ready: string }>) {
  const results = new Map(Object.keys(candidates).map(name => [name, [] as { bytes: number; usable: number }[]]))
  for (let run = 0; run < RUNS; run++) {
    for (const [name, { url, ready }] of Object.entries(candidates)) results.get(name)!.push(await firstScreen(browser, url, ready))
  }
  return Object.fromEntries([...results].map(([name, runs]) => [name, {
    'transferred KB': round(median(runs.map(run => run.bytes)) / 1024), 'usable after ms': round(median(runs.map(run => run.usable))),
  }]))
}

async function firstScreen(browser: Browser, url: string, ready: string) {
  const { page, devtools } = await slowPhone(browser)
  // What is fetched ahead for later pages is not the first screen's.
  await page.addInitScript(() => Object.defineProperty(navigator, 'connection', { value: { saveData: true } }))
  let bytes = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => { bytes += encodedDataLength })
  await devtools.send('Network.enable')
  await page.goto(url)
  await page.waitForSelector(ready)
  const usable = await page.evaluate(() => new Promise<number>(done => requestAnimationFrame(() => setTimeout(() => done(performance.now())))))
  await page.waitForLoadState('networkidle')
  await page.context().close()
  return { bytes, usable }
}

async function openingPages(browser: Browser) {
  const { page } = await settingsPage(browser)
  const times = await openAndClose(page, PAGES)
  return { 'opening a page, ms': round(median(times)), 'slowest, ms': round(Math.max(...times)) }
}

/** What the app still holds when its pages have closed. The browser compiles nothing here, for machine code would count too. */
async function keptMemory() {
  const browser = await chromium.launch({ executablePath: knownChromium(), args: ['--js-flags=--no-opt --no-maglev --no-sparkplug'] })
  const { page, devtools } = await settingsPage(browser)
  const before = await usedMemory(devtools)
  await openAndClose(page, PAGES)
  const after = await usedMemory(devtools)
  await browser.close()
  return { 'memory before, KB': round(before / 1024), [`memory after ${PAGES} pages, KB`]: round(after / 1024) }
}

/** The settings, with everything loaded that their last page needs. */
async function settingsPage(browser: Browser) {
  const phone = await slowPhone(browser)
  await phone.page.goto(`${backend.url}/#/pages/settings/index`)
  await phone.page.waitForSelector('.page .page-body > *')
  await openAndClose(phone.page, 3)
  return phone
}

/** Taps the last entry of the settings, waits for its page and goes back. */
async function openAndClose(page: Page, count: number): Promise<number[]> {
  const times: number[] = []
  for (let i = 0; i < count; i++) {
    times.push(await page.evaluate(async () => {
      const start = performance.now()
      const entries = document.querySelectorAll<HTMLElement>('section:nth-of-type(2) button')
      entries[entries.length - 1].click()
      while (document.querySelectorAll('.page').length < 2) await new Promise(requestAnimationFrame)
      return performance.now() - start
    }))
    await page.goBack()
    await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  }
  return times
}

async function usedMemory(devtools: CDPSession): Promise<number> {
  await devtools.send('HeapProfiler.enable')
  for (let i = 0; i < 3; i++) await devtools.send('HeapProfiler.collectGarbage')
  return (await devtools.send('Runtime.getHeapUsage')).usedSize
}

async function slowPhone(browser: Browser) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  return { page, devtools }
}

function median(values: number[]) {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]
}
function round(value: number) {
  return Math.round(value * 10) / 10
}
