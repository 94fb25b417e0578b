/** Draws the app's sign as phones want it on their home screen. `npx tsx scripts/draw-icons.ts`, after app.svg has changed. */
import { readFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { knownChromium } from './setup.mjs'

const FOLDER = 'public/static/icons'
const sign = readFileSync(`${FOLDER}/app.svg`, 'utf8')
/** Without corners of its own: the phone cuts it into its shape. */
const whole = sign.replace(/ rx="\d+"/, '')

const browser = await chromium.launch({ executablePath: knownChromium() })
const page = await browser.newPage()
for (const [name, size, drawing] of [['192', 192, sign], ['512', 512, sign], ['whole', 512, whole], ['touch', 180, whole]] as const) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${drawing}`)
  await page.screenshot({ path: `${FOLDER}/app-${name}.png`, omitBackground: true })
}
await browser.close()
