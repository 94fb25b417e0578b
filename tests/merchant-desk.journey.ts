/** The merchant's own day: how the shop does, what is advised, and how it is set up. */
import { useAi } from '../server/billing/ai-usage'
import { quotaOf } from '../server/billing/ai-usage/quota'
import { shops } from '../server/catalog/shops/tables'
import { runCommand } from '../server/core/commands'
import { cardMoves } from '../server/loyalty/cards/tables'
import { paymentApplications } from '../server/onboarding/applications/tables'
import { orders } from '../server/sales/orders/tables'
import { payments } from '../server/sales/payments/tables'
import { recalculateAll } from '../server/sales/purchases/recalculate'
import { expect, type Phone, test } from './phone'

/**
 * Each sum on the desk is a button with its number in a `b`. Reading that element alone lets a
 * check compare the whole text, such as ¥20.00, without the label around it.
 */
const figure = (phone: Phone, name: string) => phone.top.getByRole('button', { name }).locator('b')
const goBack = (phone: Phone) => phone.top.getByRole('button', { name: '返回' }).click()

test('a merchant logs in, sees each payment of the day on their desk, and logs out', async ({ phone }) => {
  const { store } = phone.backend
  // The figures below are exact running totals, so shop 1 has to start the day from nothing. A
  // payment of today left in the store would be added to the first ¥20.00.
  for (const table of [payments, cardMoves]) store.remove(table, { shopId: 1 })
  recalculateAll(store)
  // By a link, as whoever pays follows one into WeChat: the login leads back there.
  await phone.open('/pages/merchant/redpacket-wallet')
  await phone.top.getByLabel('账号').fill('anjiacha')
  // The account stays filled in after the refusal. Only the password is replaced for the second
  // attempt.
  await phone.top.getByLabel('密码').fill('wrong')
  // A name given as a string also matches longer names that contain it, so `exact` keeps this to
  // the login button itself.
  await phone.top.getByRole('button', { name: '登录', exact: true }).click()
  await expect(phone.toast('账号或密码错误')).toBeVisible()
  await phone.top.getByLabel('密码').fill('vorlane123')
  await phone.top.getByRole('button', { name: '登录', exact: true }).click()
  // The balance belongs to the wallet page that was asked for before the login, so seeing it
  // proves the way back there. The desk is reached only by the step after it.
  await expect(phone.top.getByText('可提现余额')).toBeVisible()
  await goBack(phone)
  await expect(phone.top.getByRole('heading', { name: '安家茶手作奶茶' })).toBeVisible()

  // The second value is the day's sum so far, not the payment: 20 gives ¥20.00, then 20 + 7.5
  // gives ¥27.50. The list of payments shows the single one, +¥7.50.
  for (const [paid, shown] of [['20', '¥20.00'], ['7.5', '¥27.50']]) {
    runCommand(phone.backend, ['pay', 'anjiacha', paid])
    await phone.top.getByRole('button', { name: '今日收款' }).click()
    await expect(phone.top.getByText(`+¥${Number(paid).toFixed(2)}`)).toBeVisible()
    await goBack(phone)
    await expect(figure(phone, '今日收款')).toHaveText(shown)
  }
  // A payment that is read out moves the sum on the page where one is.
  await expect.poll(() => phone.stored('ws_connected')).toBe(true)
  // No page is opened or left between this payment and the check, so the figure has to move by
  // itself: 27.50 + 5 = 32.50. The wait for the connection comes first, or the news of the payment
  // could go out before the page listens.
  runCommand(phone.backend, ['pay', 'anjiacha', '5'])
  await expect(figure(phone, '今日收款')).toHaveText('¥32.50')

  await phone.top.getByRole('button', { name: '收款码' }).click()
  await expect(phone.top.getByRole('img', { name: '二维码' })).toBeVisible()
  await phone.top.getByRole('button', { name: '关闭' }).click()

  // A locator is looked up anew at each use. This one can be made before the dialog exists and
  // serves for both standings and for the check that it has gone.
  const window = phone.top.getByRole('dialog', { name: '我的收款码' })
  // The standing changes in the store while the desk stays open, and nothing is reloaded. What the
  // button opens must follow the standing at the moment of the press: a code before, a notice now,
  // and the way to the application form once it is rejected.
  phone.backend.store.change(paymentApplications, { shopId: 1 }, { standing: 'pending' })
  await phone.top.getByRole('button', { name: '收款码' }).click()
  await expect(window).toContainText('收款申请正在审核')
  await window.getByRole('button', { name: '关闭' }).click()
  phone.backend.store.change(paymentApplications, { shopId: 1 }, { standing: 'rejected' })
  await phone.top.getByRole('button', { name: '收款码' }).click()
  await window.getByRole('button', { name: '申请开通收款码' }).click()
  await expect(phone.top.getByRole('heading', { name: '申请开通收款码' })).toBeVisible()
  await goBack(phone)
  // Waiting for the desk's button first gives the next check its meaning, since a dialog also
  // counts as hidden while the desk itself isn't there yet.
  await expect(phone.top.getByRole('button', { name: '收款码' })).toBeVisible()
  await expect(window).toBeHidden()

  await phone.top.getByRole('button', { name: '退出登录' }).click()
  await phone.top.getByRole('button', { name: '确认' }).click()
  await expect(phone.page).toHaveURL(/chat/)
  // This reads the storage once and doesn't retry, so it has to follow the wait for the address,
  // which shows that the logout has gone through.
  expect(await phone.stored('merchantToken')).toBeUndefined()
})

test('a desk that stays open learns of a booking within a minute', async ({ phone }) => {
  const { store } = phone.backend
  // With the shop's orders gone the count starts at 0单, and the one order added below must make it
  // 1单.
  store.remove(orders, { shopId: 1 })
  recalculateAll(store)
  // The clock is replaced before the desk is opened, so that the timers the page sets are ones
  // that `runFor` can fire.
  await phone.page.clock.install()
  await phone.login('merchant')
  // The staff login is for the last list below, staff-verify. The desk and the booking list belong
  // to the merchant.
  await phone.login('staff')
  await phone.open('/pages/merchant/ai-manager')
  await expect(phone.top.getByText('今日预定')).toBeVisible()
  await expect(phone.top).toContainText('0单')
  // The order is written straight into the store, so no action on the phone announces it. Sums are
  // kept in hundredths of a yuan: 1500 is ¥15.00.
  store.add(orders, { shopId: 1, type: 4, total: 1500, number: 'NO12345678', verifyCode: '12345678' })
  // Runs every timer that falls due within the minute, repeated ones as often as they come,
  // without a real minute of waiting.
  await phone.page.clock.runFor(60_000)
  await expect(phone.top).toContainText('1单')

  // So do the lists from which orders are carried out.
  for (const [at, list] of ['booking-list', 'staff-verify'].entries()) {
    await phone.open(`/pages/merchant/${list}`)
    // The earlier order has to be on the page before the next one is added. Otherwise the first
    // loading could bring both, and nothing would be shown about a list that stays open.
    await expect(phone.top).toContainText('12345678')
    // `at` is the position in the list of pages, which keeps the orders apart: later-0 with code
    // 20000000, then later-1 with 20000001.
    store.add(orders, { shopId: 1, type: 4, total: 1500, number: `later-${at}`, verifyCode: `2000000${at}` })
    await phone.page.clock.runFor(60_000)
    await expect(phone.top).toContainText(`later-${at}`)
  }
})

test('a shop whose desk shows its cards finds its bookings among the usual ways', async ({ phone }) => {
  // The industry is changed before the desk is opened, so the desk is built for it from the start.
  // The switch under an open desk has its own test below.
  phone.backend.store.change(shops, 1, { industryCode: 'beauty' })
  await phone.login('merchant')
  await phone.open('/pages/merchant/ai-manager')
  await phone.top.getByRole('button', { name: '预约列表' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/booking-list')
})

test('a login that ends under a form leads back to it, but for another merchant to their own desk', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/shop-settings')
  // The rounds depend on their order. The first ends on the settings form again, and there the
  // second one starts; the other merchant ends on their own desk.
  for (const [account, next] of [['anjiacha', 'shop-settings'], ['qingheshop', 'ai-manager']]) {
    await phone.top.getByLabel('店铺名称').fill('安家茶二店')
    // A lifetime below zero yields a token that the backend itself issued but that has already
    // ended.
    const ended = phone.backend.tokens.issue({ kind: 'merchant', id: 1 }, -1)
    // The token is swapped beneath the open form, in the wrapping `{ value }` under which the app
    // stores it. The page notices nothing until saving sends the next request.
    await phone.page.evaluate(value => localStorage.setItem('merchantToken', JSON.stringify({ value })), ended)
    await phone.top.getByRole('button', { name: '保存修改' }).click()
    await phone.top.getByLabel('账号').fill(account)
    await phone.top.getByLabel('密码').fill('vorlane123')
    await phone.top.getByRole('button', { name: '登录', exact: true }).click()
    await expect(phone.top).toHaveAttribute('data-page', `pages/merchant/${next}`)
    // The name was typed but never saved, so finding it here shows that the form's contents
    // outlived the login.
    if (account === 'anjiacha') await expect(phone.top.getByLabel('店铺名称')).toHaveValue('安家茶二店')
  }
})

test('a new name and another industry show on the desk and in the mall at once', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/ai-manager')
  await phone.top.getByRole('button', { name: '店铺设置' }).click()
  await phone.top.getByLabel('店铺名称').fill('安家茶二店')
  await phone.top.getByRole('button', { name: '保存修改' }).click()
  // Saving leads back to the desk by itself, so there is no step back here, unlike after the
  // change of industry.
  await expect(phone.top.getByRole('heading', { name: '安家茶二店' })).toBeVisible()

  // Seen before the switch, so that its absence afterwards means that the switch removed it.
  await expect(phone.top.getByRole('button', { name: '菜品管理' })).toBeVisible()
  await phone.top.getByRole('button', { name: '业态设置' }).click()
  await phone.top.getByRole('radio', { name: '美容美发' }).click()
  await phone.top.getByRole('button', { name: '确定切换' }).click()
  await expect(phone.toast('已切换为美容美发')).toBeVisible()
  await goBack(phone)
  await expect(phone.top.getByRole('button', { name: '卡模板管理' })).toBeVisible()
  await expect(phone.top.getByRole('button', { name: '今日售卡' })).toBeVisible()
  await expect(phone.top.getByRole('button', { name: '菜品管理' })).toBeHidden()

  // The same shop from the resident's side: the mall must show the new name too, not only the
  // merchant's own pages.
  await phone.open('/pages/mall/business-detail?id=1')
  await expect(phone.top.getByRole('heading', { name: '安家茶二店' })).toBeVisible()
})

test('when the AI\'s uses run out, only a paid pack brings more', async ({ phone }) => {
  const { store } = phone.backend
  // Uses up whatever the sample shop has left, however much that is. Each use has to lower
  // `remaining`, or the loop wouldn't end.
  while (quotaOf(store, 1, 'ai_scripts').remaining) useAi(store, 1, 'generate')
  await phone.login('merchant')
  await phone.open('/pages/merchant/ai-consume-center')
  // `answer` is the name of the button pressed in the payment window. That window is sought in the
  // whole page, while the steps before it are in `phone.top`.
  const buy = async (answer: string) => {
    await phone.top.getByRole('button', { name: '补充' }).click()
    await phone.top.getByRole('button', { name: '确认购买' }).click()
    await phone.page.getByRole('button', { name: answer }).click()
  }
  await expect(phone.top.getByText('剩余 0/10 次')).toBeVisible()
  // A purchase that is broken off must leave the quota as it was, so 0/10 is checked a second
  // time.
  await buy('取消支付')
  await expect(phone.toast('支付未完成')).toBeVisible()
  await expect(phone.top.getByText('剩余 0/10 次')).toBeVisible()
  await buy('支付 ¥19.00')
  // The pack raises what is left and the whole alike: 0 + 100 of 10 + 100. The ten uses already
  // made stay counted.
  await expect(phone.top.getByText('剩余 100/110 次')).toBeVisible()
})
