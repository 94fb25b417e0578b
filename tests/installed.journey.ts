/** The app on the home screen, as any other app on the phone. */
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startBackend } from '../server/runtime/backend'
import { expect, test } from './phone'

test.use({ serviceWorkers: 'allow' })

test('it can be installed, and starts without a line', async ({ phone }) => {
  const { page } = phone
  await phone.open()
  const devtools = await page.context().newCDPSession(page)
  expect(await devtools.send('Page.getAppManifest')).toMatchObject({ url: `${phone.backend.url}/manifest.webmanifest`, errors: [] })
  const { installabilityErrors } = await devtools.send('Page.getInstallabilityErrors')
  expect(installabilityErrors.filter(({ errorId }) => errorId !== 'in-incognito')).toEqual([])
  await page.evaluate(() => navigator.serviceWorker.ready)

  await phone.backend.close()
  await page.reload()
  await expect(phone.top.getByRole('textbox')).toBeVisible()
  // Pages that nobody has opened yet are there too; what the town knows isn't.
  await phone.open('/pages/settings/index')
  await phone.top.getByRole('button', { name: '隐私保护指引' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/privacy/privacy')
  await phone.open('/pages/mall/business-detail?id=1')
  await expect(phone.top.getByRole('button', { name: '重新加载' })).toBeVisible()
})

/** The same app as another build, in which every file has another name. */
function nextBuild(): string {
  const folder = mkdtempSync(join(tmpdir(), 'build-'))
  cpSync('dist', folder, { recursive: true, filter: file => !file.endsWith('.br') })
  const renamed = (text: string) => text.replace(/([-\w.]+-[-\w]{8})\.(js|css)\b/g, '$1.next.$2')
  for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(file => /\.(js|css|html)$/.test(file))) {
    writeFileSync(join(folder, file), renamed(readFileSync(join(folder, file), 'utf8')))
    renameSync(join(folder, file), join(folder, renamed(file)))
  }
  return folder
}

test('after an update the newest build that is whole on the phone starts, whenever the line is lost', async ({ phone }) => {
  // It fetches a whole build twice.
  test.slow()
  const { page, backend } = phone
  const port = Number(new URL(backend.url).port)
  const restart = async () => { await page.reload(); await phone.top.waitFor() }
  const runsNext = () => page.evaluate(() => document.querySelector<HTMLScriptElement>('script[src]')!.src.includes('.next.'))
  const kept = () => page.evaluate(async () => (await (await caches.open('app')).keys()).map(({ url }) => url).join())
  const startPage = () => page.evaluate(async () => (await caches.match('/'))!.text())
  const appFolder = nextBuild()
  const file = join(appFolder, 'assets', readdirSync(join(appFolder, 'assets')).find(name => name.startsWith('community-'))!)
  await phone.open()
  await page.evaluate(() => navigator.serviceWorker.ready)
  await backend.close()

  renameSync(file, `${file}.lost`)
  let town = await startBackend({ port, appFolder })
  await restart()
  await expect.poll(kept, { timeout: 30_000 }).toContain('.next.')
  await town.close()
  await restart()
  expect(await runsNext()).toBe(false)

  renameSync(`${file}.lost`, file)
  town = await startBackend({ port, appFolder })
  await restart()
  await expect.poll(startPage, { timeout: 30_000 }).toContain('.next.')
  await town.close()
  rmSync(appFolder, { recursive: true })
  await restart()
  expect(await runsNext()).toBe(true)
  await phone.open('/pages/community/community')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/community/community')
})

test.describe('without any build on the phone', () => {
  test.use({ serviceWorkers: 'block' })

  test('an app whose script gets lost says so, and starts when it is asked again', async ({ phone }) => {
    const { page } = phone
    await page.route(/assets.index-.*js/, route => route.abort())
    await page.goto(phone.backend.url)
    await expect(page.getByText('加载失败，请检查网络')).toBeVisible()
    await page.unrouteAll()
    await page.getByRole('button', { name: '重新加载' }).click()
    await phone.top.waitFor()
  })
})
