/** How pages open, stay alive and close. */
import { expect, type Phone, test } from './phone'

/**
 * Waiting for the page's name here means a caller's next step already works on the messages, not
 * on the page below.
 */
async function openMessages(phone: Phone) {
  await phone.top.getByRole('button', { name: '消息' }).click()
  await phone.top.getByRole('menuitem', { name: '站内信' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/messages')
}

test('pages below stay alive with their state and scroll; back leads through them', async ({ phone }) => {
  // Forty answers are more than the screen holds, so the list has somewhere to scroll. Counting
  // starts at 0, which makes 回答39 the last one. They are stored before the page opens, so it finds
  // them at its start.
  await phone.store('chatHistory_guest', Array.from({ length: 40 }, (_, i) => ({ role: 'assistant', content: `回答${i}` })))
  await phone.open()
  const list = phone.page.getByRole('list')
  // This locator goes by the page's own name, not by what is on top, and climbs two levels from
  // the list to the element that scrolls.
  const scroller = phone.page.locator('[data-page="pages/chat/chat"] ol').locator('xpath=../..')
  await expect(list.getByText('回答39')).toBeInViewport()
  await expect(list.getByRole('listitem')).toHaveCount(40)
  // An offer that comes later pushes the messages down.
  await scroller.getByRole('button', { name: /送了您|首单/ }).scrollIntoViewIfNeeded()
  // The position is set after the offer has come, since a late offer would shift what stands at
  // 60.
  await scroller.evaluate(element => element.scrollTo({ top: 60 }))
  await phone.top.getByRole('textbox').fill('想吃面')

  await openMessages(phone)
  // An unknown address must not replace the page on top. It must not leave a step of its own in
  // the history either: the single goBack below has to reach the chat.
  await phone.page.evaluate(() => { location.hash = '/pages/nowhere/else' })
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/messages')

  await phone.page.goBack()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  await expect(phone.top.getByRole('textbox')).toHaveValue('想吃面')
  // This reads the position once, without retrying, so it stands after the checks that wait for
  // the chat to be back.
  expect(await scroller.evaluate(element => element.scrollTop)).toBe(60)
})

test('a reload opens the page that was on top, and back still leads through those below', async ({ phone }) => {
  await phone.open('/pages/settings/index')
  await phone.top.getByRole('button', { name: '用户协议' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/privacy/policy')
  // A reload drops what the app holds in memory, so the way back has to be restored from something
  // that outlives it.
  await phone.page.reload()
  await expect(phone.top).toContainText('用户协议')
  await phone.top.getByRole('button', { name: '返回' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/index')
})

test('back gives up a page that is slow to come; one that can’t be had is told, and tried again', async ({ phone }) => {
  // Where data is saved, no page is fetched ahead.
  await phone.page.addInitScript(() => Object.defineProperty(navigator, 'connection', { value: { saveData: true } }))
  await phone.open('/pages/settings/index')
  const entry = phone.top.getByRole('button', { name: '用户协议' })
  // The promise runs its function at once, so arrive is the real resolve before the route below
  // can be asked. Until arrive is called, the request for the page hangs.
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => { arrive = resolve })
  await phone.page.route('**/assets/policy-*.js', route => arrival.then(() => route.continue()))
  await entry.click()
  await expect(phone.page.getByRole('status', { name: '加载中' })).toBeVisible()
  await phone.page.goBack()
  await expect(phone.page.getByRole('status', { name: '加载中' })).toBeHidden()
  // Listening starts before the request is released; the other way round, the response could pass
  // unnoticed.
  const arrived = phone.page.waitForResponse('**/assets/policy-*.js')
  arrive()
  // Once the late file has fully arrived, the settings must still be on top: a page that was given
  // up may not push itself in.
  await (await arrived).finished()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/index')

  const guide = phone.top.getByRole('button', { name: '隐私保护指引' })
  const lost = '**/assets/privacy-*.js'
  // The same button fails first and works after the route is lifted, so one failed load must not
  // be remembered as final.
  await phone.page.route(lost, route => route.abort())
  await guide.click()
  await expect(phone.toast('加载失败，请检查网络')).toBeVisible()
  await phone.page.unroute(lost)
  await guide.click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/privacy/privacy')
})

test('an address that names no page opens the entry page', async ({ phone }) => {
  await phone.open('/pages/nowhere/else')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})

test('the back key closes what was opened last, and leaves the app from the entry page', async ({ phone }) => {
  await phone.agree()
  // The blank page gives the history an entry before the app, where the last step back can land.
  await phone.page.goto('about:blank')
  await phone.open()
  await phone.top.getByRole('button', { name: '切换地区' }).click()
  await expect(phone.top.getByRole('dialog')).toBeVisible()
  await phone.page.goBack()
  await expect(phone.top.getByRole('dialog')).toBeHidden()
  await phone.page.goBack()
  await expect(phone.page).toHaveURL('about:blank')
})

test('the app works where the browser keeps nothing', async ({ phone }) => {
  await phone.page.addInitScript(() => {
    // The getter throws on the mere reading of the property, as browsers do when storage is
    // denied, so a guard around getItem alone would not be enough.
    Object.defineProperty(window, 'localStorage', { get() { throw new DOMException('denied', 'SecurityError') } })
  })
  await phone.open('/pages/settings/theme')
  await phone.top.getByRole('button', { name: '简约明亮' }).click()
  // Given a string, toHaveClass compares the whole attribute, so no other theme's class may be
  // left beside this one.
  await expect(phone.page.locator('html')).toHaveClass('theme-clean')
})
