/** Draws the picture at the top of the README: five screens of the sample town, each in both themes. `npm run build && npx tsx scripts/draw-readme-picture.ts`, after they have changed. */
import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { products } from '../server/catalog/products/tables'
import { startBackend } from '../server/runtime/backend'
import { clockAhead, moveClock } from '../tests/clock.mjs'
import { Phone } from '../tests/phone'
import { knownChromium } from './setup.mjs'

const WIDTH = 390, HEIGHT = 844
/** Of a phone on the picture. */
const SHOWN = 240, GAP = 18

const browser = await chromium.launch({ executablePath: knownChromium() })
const backend = await startBackend({ port: 0, secret: 'picture', appFolder: 'dist' })

const screens: [url: string, prepare?: (phone: Phone) => Promise<unknown>][] = [
  ['/pages/chat/chat', async ({ top }) => {
    await top.getByRole('textbox').fill('附近哪里有奶茶？')
    await top.getByRole('textbox').press('Enter')
    await top.getByText('进店看看').waitFor()
    await top.locator('.writing').waitFor({ state: 'detached' })
    await top.getByText('思考中').waitFor({ state: 'detached' })
  }],
  ['/pages/mall/business-detail?id=1'],
  [`/pages/mall/product-food?id=${backend.store.first(products, { shopId: 1, onSale: true })!.id}`],
  ['/pages/merchant/ai-manager'],
  ['/pages/ai-member/command-center'],
]

async function shoot(theme: string, [url, prepare]: typeof screens[number]): Promise<string> {
  const context = await browser.newContext({ viewport: { width: WIDTH, height: HEIGHT }, isMobile: true, hasTouch: true, locale: 'zh-CN', timezoneId: 'Asia/Shanghai', reducedMotion: 'reduce' })
  await context.addInitScript(moveClock, clockAhead)
  const phone = new Phone(await context.newPage(), backend)
  await phone.store('has_agreed_privacy', true)
  await phone.store('theme_mode', theme)
  await phone.login('merchant')
  await phone.open(url)
  await prepare?.(phone)
  await phone.page.waitForLoadState('networkidle')
  await phone.page.waitForTimeout(500)
  const shot = await phone.page.screenshot()
  await context.close()
  return `data:image/png;base64,${shot.toString('base64')}`
}

const phones: [dark: string, light: string][] = []
for (const screen of screens) phones.push([await shoot('cyber', screen), await shoot('clean', screen)])

const page = await browser.newPage()
const picture = await page.evaluate(async ({ phones, SHOWN, GAP, high }) => {
  const canvas = Object.assign(document.createElement('canvas'), { width: phones.length * (SHOWN + GAP) - GAP, height: high })
  const pen = canvas.getContext('2d')!
  pen.imageSmoothingQuality = 'high'
  for (const [index, themes] of phones.entries()) {
    const left = index * (SHOWN + GAP)
    for (const [isLight, address] of themes.entries()) {
      const shot = Object.assign(new Image(), { src: address })
      await shot.decode()
      pen.save()
      pen.beginPath()
      pen.roundRect(left, 0, SHOWN, high, 20)
      pen.clip()
      if (isLight) {
        // The lower right half.
        pen.beginPath()
        pen.moveTo(left + SHOWN, high * 0.2)
        pen.lineTo(left + SHOWN, high)
        pen.lineTo(left, high)
        pen.lineTo(left, high * 0.8)
        pen.clip()
      }
      pen.drawImage(shot, left, 0, SHOWN, high)
      pen.restore()
    }
    // The light half would run into a white page.
    pen.beginPath()
    pen.roundRect(left + 0.5, 0.5, SHOWN - 1, high - 1, 20)
    pen.strokeStyle = '#8886'
    pen.stroke()
  }
  return canvas.toDataURL('image/webp', 0.7)
}, { phones, SHOWN, GAP, high: Math.round(SHOWN * HEIGHT / WIDTH) })
writeFileSync('docs/app.webp', Buffer.from(picture.split(',')[1], 'base64'))

await browser.close()
await backend.close()
