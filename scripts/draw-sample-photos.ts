/** Draws the sample photos of goods. `npx tsx scripts/draw-sample-photos.ts`, after what stands on them has changed. */
import { chromium } from '@playwright/test'
import { menu, priceList, shelf } from '../server/back-office/product-editing/sample-photos'
import { drawPicture } from '../server/tools/pictures'
import { knownChromium } from './setup.mjs'

const drawing = (name: string) => `data:image/svg+xml;base64,${Buffer.from(drawPicture(`${name}.svg`)!).toString('base64')}`

const goods = shelf.map(({ name, price, spec, unit, picture }) => `
  <li><img src="${drawing(picture)}">
  <div class="tag"><b>${name}</b><i>${spec}</i><strong>${price === undefined ? '' : `¥${price.toFixed(2)}`}</strong><i>/${unit}</i></div></li>`)

const dishes = menu.map(({ name, price, spec, unit = '份', description, tastes }) => `
  <li><b>${name}</b>${spec ? `<i>${spec}</i>` : ''}<s></s><strong>${price}元/${unit}</strong>
  <small>${[description, tastes && `可选 ${tastes.join('、')}`].filter(Boolean).join(' · ')}</small></li>`)

const services = priceList.map(({ name, price, minutes, description }) => `
  <li><b>${name}</b><i>${minutes}分钟</i><s></s><strong>¥${price}</strong><small>${description ?? ''}</small></li>`)

const photos = {
  shelf: `<main class="shelf"><ul>${goods.join('')}</ul></main>`,
  menu: `<main class="wood"><section class="menu"><h1>今日菜单</h1><ul>${dishes.join('')}</ul></section></main>`,
  'price-list': `<main class="wall"><section class="prices"><h1>服务价目表</h1><ul>${services.join('')}</ul></section></main>`,
  package: '<main class="shelf"><section class="jar"><em>山里人</em><h1>野桂花蜜</h1><em>自然成熟 · 源自桂乡</em><p>净含量：500g</p></section></main>',
}

const style = `
  * { box-sizing: border-box; margin: 0; padding: 0; list-style: none; font-style: normal }
  body { font-family: 'Noto Sans CJK SC', sans-serif }
  main { width: 1200px; height: 900px; overflow: hidden; position: relative }
  .shelf { background: linear-gradient(#efe3cf, #d9c6a5) }
  .shelf ul { display: grid; grid-template-columns: repeat(3, 1fr); height: 100% }
  .shelf li { display: flex; flex-direction: column; align-items: center; justify-content: flex-end; border-bottom: 22px solid #8a5f3c; box-shadow: inset 0 -10px 16px #00000022 }
  img { width: 300px; height: 225px; border-radius: 18px }
  .tag { width: 290px; margin: 14px 0 10px; padding: 10px 16px; background: #fffdf5; border: 2px solid #c9b48c; display: grid; grid-template-columns: 1fr auto; align-items: baseline }
  .tag b { font-size: 30px } .tag i { font-size: 22px; color: #666 } 
  .tag strong { font-size: 40px; color: #c8321e; min-height: 58px }
  .wood { background: repeating-linear-gradient(92deg, #8c6239 0 90px, #7d5531 90px 94px, #96693e 94px 200px) }
  .wall { background: linear-gradient(120deg, #b8c9c6, #8ea9a6) }
  section { position: absolute; inset: 34px 150px; padding: 34px 60px; box-shadow: 0 20px 50px #0007 }
  .menu { background: #fdf4e1; transform: rotate(-1.4deg); color: #4b2a17 } .prices { background: #26323a; transform: rotate(0.9deg); color: #f5ead2 }
  .jar { inset: 90px 300px; padding: 80px 20px; border-radius: 60px; background: linear-gradient(100deg, #d98a1c, #ffd675 45%, #c9780f); color: #5a2c08; text-align: center }
  .jar h1 { font-size: 112px; letter-spacing: 0; margin: 40px 0 } .jar em { display: block; font-size: 34px; font-style: normal } .jar em:first-child { font-size: 64px } .jar p { margin-top: 130px; font-size: 32px }
  h1 { font-size: 54px; text-align: center; letter-spacing: 12px; margin-bottom: 16px }
  section li { display: flex; flex-wrap: wrap; align-items: baseline; gap: 0 16px; font-size: 36px } section b { font-weight: 600 }
  .prices li { margin-top: 22px }
  section i { font-size: 26px; opacity: .75 } s { flex: 1; border-bottom: 3px dotted currentColor; opacity: .4 } small { width: 100%; font-size: 22px; opacity: .7; min-height: 32px }`

const browser = await chromium.launch({ executablePath: knownChromium() })
const page = await browser.newPage({ viewport: { width: 1200, height: 900 } })
for (const [name, content] of Object.entries(photos)) {
  await page.setContent(`<style>${style}</style>${content}`)
  await page.screenshot({ path: `server/tools/photos/samples/${name}.jpg`, type: 'jpeg', quality: 82 })
}
await browser.close()
