/** The app on the home screen, as any other app on the phone. */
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
