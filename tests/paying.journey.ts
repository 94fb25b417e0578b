/** A resident pays at the counter, and the shop hears it: both sides see the same, and nothing happens twice. */
import { balanceOf, moveMoney, walletOf } from '../server/billing/money/ledger'
import { runCommand } from '../server/core/commands'
import { dayOf } from '../server/core/town-time'
import { giveCoupon } from '../server/promotion/coupons'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { shopFigures } from '../server/sales/figures'
import { orders } from '../server/sales/orders/tables'
import { bookPayment, openPayment } from '../server/sales/payments/settle'
import { payments } from '../server/sales/payments/tables'
import { serveByHttps } from './https-proxy'
import { expect, Phone, test } from './phone'

/**
 * Both dialogs are looked up in the whole document, so they are found whichever page is on top.
 */
const scanner = (phone: Phone) => phone.page.getByRole('dialog', { name: '扫一扫' })
const sheet = (phone: Phone) => phone.page.getByRole('dialog', { name: '微信支付' })

/**
 * Text typed here stands in for what a camera would read. The tests pass it a bare code, an app
 * link and a web address.
 */
async function scan(phone: Phone, text: string) {
  await scanner(phone).getByLabel('码上的文字').fill(text)
  await scanner(phone).getByRole('button', { name: '确定' }).click()
}

/**
 * The terms are agreed to before the login button is tapped. The choice of the sample resident is
 * then looked for outside the top page.
 */
async function logIn(phone: Phone) {
  const login = phone.top.getByRole('dialog', { name: '授权登录' })
  await login.getByRole('checkbox').check()
  await login.getByRole('button', { name: '微信授权登录' }).click()
  await phone.page.getByRole('button', { name: '以示例居民登录' }).click()
}

/** The phone on the shop's counter, in the same town. */
async function counter({ page, backend }: Phone): Promise<Phone> {
  // A context of its own keeps the merchant's login apart from the resident's on the first phone.
  // Certificate errors are ignored because one test reaches the backend through a proxy. The
  // context is opened by hand, so the tests that call this close it at their end.
  const context = await page.context().browser()!.newContext({ viewport: { width: 390, height: 844 }, timezoneId: 'Asia/Shanghai', ignoreHTTPSErrors: true })
  const shop = new Phone(await context.newPage(), backend)
  await shop.agree()
  await shop.login('merchant')
  await shop.open('/pages/merchant/payment/voice')
  // No phone makes a sound before it was tapped.
  await shop.top.getByText('已连接 · 点一下屏幕，开启声音').click()
  // The phone is handed over once it is connected, so a payment made afterwards is heard live and
  // not just found in a list.
  await expect(shop.top.getByText('已连接 · 实时播报中')).toBeVisible()
  return shop
}

test('a sum is what people mean by it, while they type and afterwards; what is none says so', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/payment/pay?business_id=1')
  const field = phone.top.getByLabel('支付金额')
  // Each row holds what is typed and the sum it means; undefined stands for text that is refused.
  // A comma can be either sign: 12,50 is twelve and a half, while 1,250 is one thousand two
  // hundred and fifty.
  for (const [typed, sum] of [
    ['12块5', '12.50'], ['12元5', '12.50'], ['12,50', '12.50'], ['12，5', '12.50'], ['1,250', '1250.00'], ['1,234.50', '1234.50'], ['12元', '12.00'], ['¥12', '12.00'],
    ['12 50', undefined], ['12、50', undefined], ['12.345', undefined], ['1250元5角', undefined],
  ] as const) {
    await field.fill('')
    // Typing key by key, with the text compared afterwards, shows that the field changes nothing
    // under the fingers. Filling it in one go would miss that.
    await field.pressSequentially(typed)
    await expect(field).toHaveValue(typed)
    await expect(phone.top.getByText('请输入正确金额')).toHaveCount(sum ? 0 : 1)
    // For refused text the button reads ¥0.00 and is disabled; for a valid sum it carries that sum
    // and can be tapped.
    await expect(phone.top.getByRole('button', { name: `微信支付 ¥${sum ?? '0.00'}` })).toBeEnabled({ enabled: Boolean(sum) })
  }
  await field.fill('12块5')
  // Leaving the field is the moment when the text is tidied: 12块5 turns into 12.5.
  await field.blur()
  await expect(field).toHaveValue('12.5')
})

test('a guest scans the counter’s code, logs in on the way and pays once; the shop’s page tells it at once', async ({ phone }) => {
  const { store } = phone.backend
  const shop = await counter(phone)
  // Payments may already be there, so the test compares with this count and expects one more at
  // the end.
  const before = store.count(payments, { shopId: 1 })
  await phone.open('/pages/payment/scan')
  await scan(phone, 'dyfo://pay?business_id=1&methods=wechat')
  await expect(phone.top.getByText('安家茶手作奶茶')).toBeVisible()
  await phone.top.getByRole('button', { name: '前往支付' }).click()
  // Their finger slips, and they mend the one digit.
  await phone.top.getByLabel('支付金额').fill('１25.50')
  // From the end, three steps left put the caret between the 5 and the dot. Backspace takes the 5,
  // the 8 comes in, and 125.50 becomes 128.50. This works just if the field leaves the caret
  // alone, also after the full-width １.
  for (const key of ['End', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'Backspace', '8']) await phone.page.keyboard.press(key)
  await phone.top.getByRole('button', { name: '微信支付 ¥128.50' }).click()

  await logIn(phone)

  // Closing the sheet leaves the same order open.
  await sheet(phone).getByRole('button', { name: '取消支付' }).click()
  await expect(phone.toast('支付已取消')).toBeVisible()
  // Tapping again after the cancelled sheet goes on without another login.
  await phone.top.getByRole('button', { name: '微信支付 ¥128.50' }).click()
  await sheet(phone).getByRole('button', { name: '支付 ¥128.50' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  await expect(phone.top.getByText('¥128.50')).toBeVisible()
  // The sheet was opened twice, yet one payment has been added.
  expect(store.count(payments, { shopId: 1 })).toBe(before + 1)

  // The live line drops the closing zero, while the list and the bill write 128.50 in full.
  await expect(shop.top.getByText('+¥128.5')).toBeVisible()
  await shop.top.getByRole('button', { name: '查看全部' }).click()
  await shop.top.getByRole('button', { name: /小安.*128\.50/ }).click()
  await expect(shop.top.getByText('商户订单号')).toBeVisible()

  await phone.top.getByRole('button', { name: '查看订单' }).click()
  await expect(phone.top.getByRole('article').first()).toContainText('实付 ¥128.50')
  await shop.page.context().close()
})

test('who has ordered there says what they pay for: both drinks at once, and nothing that was called off meanwhile', async ({ phone }) => {
  const { store } = phone.backend
  // Orders the resident already had are called off, so the page asks about the three made below
  // and no others.
  store.change(orders, { memberId: 1, state: 'booked' }, { state: 'cancelled' })
  // Prices are given in yuan and stored in cents, so 17.5 becomes 1750. The name doubles as number
  // and code, which lets the order's card be found by it later.
  const order = (name: string, yuan: number) => {
    const lines = [{ productId: 101, name, choices: [], price: yuan * 100, quantity: 1 }]
    return store.add(orders, { number: name, verifyCode: name, shopId: 1, memberId: 1, type: 4, total: yuan * 100, lines })
  }
  const [tea, coffee, cake] = [order('乌龙', 15), order('拿铁', 17.5), order('蛋糕', 30)]
  await phone.open('/pages/payment/pay?business_id=1')
  const [field, asked] = [phone.top.getByLabel('支付金额'), phone.top.getByRole('group', { name: '付的是' })]
  // What somebody typed themselves stays.
  await field.fill('40')
  // With orders open and none chosen, the payment stops after the login and asks what it is for.
  await phone.top.getByRole('button', { name: '微信支付 ¥40.00' }).click()
  await logIn(phone)
  await expect(phone.toast('请选择付的是什么')).toBeVisible()
  await asked.getByRole('checkbox', { name: '蛋糕 ¥30' }).click()
  await expect(field).toHaveValue('40')
  // The order is called off behind the phone's back, while it is still ticked there. The next try
  // must be turned down, and the choices are then read anew without it.
  store.change(orders, cake.id, { state: 'cancelled' })
  await phone.top.getByRole('button', { name: '微信支付 ¥40.00' }).click()
  await expect(phone.toast('订单有变动，请重新选择付的是什么')).toBeVisible()
  await expect(asked.getByRole('checkbox')).toHaveText([/乌龙/, /拿铁/, '其他消费'])

  // Emptying the field lets the choice set the sum again, as it no longer counts as typed by hand.
  await field.fill('')
  await asked.getByRole('checkbox', { name: '乌龙 ¥15' }).click()
  // A deposit comes from another phone.
  bookPayment(store, openPayment(store, { shopId: 1, memberId: 1, amount: 500 }, [tea]))
  // The phone still shows ¥15, but ¥5 has been paid meanwhile. The tap brings no sheet for the old
  // sum; the choice comes back as ¥10, what is left.
  await phone.top.getByRole('button', { name: '微信支付 ¥15.00' }).click()
  await asked.getByRole('checkbox', { name: '乌龙 ¥10' }).click()
  await expect(field).toHaveValue('10')
  await asked.getByRole('checkbox', { name: '拿铁' }).click()
  // The rest of the first drink and the second one together: 10 + 17.50 = 27.50.
  await phone.top.getByRole('button', { name: '微信支付 ¥27.50' }).click()
  await sheet(phone).getByRole('button', { name: '支付 ¥27.50' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  await phone.open('/pages/my/my-order')
  // Both orders must name the one payment that covered them, with its full sum.
  for (const { number } of [tea, coffee]) await expect(phone.top.getByRole('article').filter({ hasText: number })).toContainText('在App付过¥27.50，其中这单')
  await phone.open('/pages/payment/pay?business_id=1')
  await phone.page.reload()
  await field.fill('5')
  await expect(phone.top.getByRole('button', { name: '微信支付 ¥5.00' })).toBeEnabled()
  // Two orders are paid and the third is called off, so nothing is left to ask. The check waits
  // for the button first, since the question is also missing while the page loads.
  await expect(asked).toHaveCount(0)
})

test('behind a proxy with a certificate, as real phones reach the town, somebody pays and the shop hears it', async ({ phone: { page, backend } }) => {
  const proxy = await serveByHttps(backend.url)
  // Just the address is replaced; the store stays that of the running backend. The counter takes
  // its backend from this phone, so its live line runs through the proxy too.
  const phone = new Phone(page, { ...backend, url: proxy.url })
  const shop = await counter(phone)
  await phone.login('member')
  await phone.open('/pages/payment/pay?business_id=1')
  await phone.top.getByLabel('支付金额').fill('12.50')
  await phone.top.getByRole('button', { name: '微信支付 ¥12.50' }).click()
  await sheet(phone).getByRole('button', { name: '支付 ¥12.50' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  await expect(shop.top.getByText('+¥12.5')).toBeVisible()
  // The shop's page is closed before the proxy, so its open line ends before the proxy it runs
  // through.
  await shop.page.context().close()
  proxy.close()
})

test('a coupon and the balance come off the bill; a reply that is lost after "paid" charges nothing again', async ({ phone }) => {
  const { store } = phone.backend
  const lines = [{ productId: 2301, name: '染发', choices: [], price: 6000, quantity: 1 }]
  const { id: orderId } = store.add(orders, { number: 'hair', verifyCode: 'hair', shopId: 23, memberId: 1, type: 2, total: 6000, lines })
  await phone.login('member')
  // The link asks for ¥1.50 from the balance. With the coupon's ¥10 that leaves 60 − 10 − 1.50 =
  // 48.50 to pay.
  await phone.open('/pages/payment/pay?business_id=23&cash_deduct=1.5')
  await phone.top.getByRole('checkbox', { name: '染发 ¥60' }).click()
  await phone.top.getByRole('button', { name: '张优惠券可用' }).click()
  await phone.top.getByRole('radio', { name: '新客剪发券' }).click()
  // The request is let through to the backend and just the reply is dropped. The payment is booked
  // there while the phone believes it failed.
  await phone.page.route('**/api/wechat-pay/notify', async route => { await route.fetch(); await route.abort() })
  await phone.top.getByRole('button', { name: '确认选择此券并支付' }).click()
  await sheet(phone).getByRole('button', { name: '支付 ¥48.50' }).click()
  await expect(phone.toast('支付失败，请重试')).toBeVisible()
  await phone.page.unroute('**/api/wechat-pay/notify')

  // The second tap leads straight to the thanks, without a sheet: the payment is found to be
  // settled already.
  await phone.top.getByRole('button', { name: '微信支付 ¥48.50' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  // A list of one also checks the length, so a second payment would fail here. Amounts are in
  // cents. The order is worth 5000, its price less the discount; what came from the balance is not
  // taken off.
  expect(store.all(payments, { shopId: 23, memberId: 1 })).toMatchObject([{ state: 'success', amount: 6000, discount: 1000, fromBalance: 150, paidFor: [{ orderId, price: 6000, worth: 5000 }] }])
  expect(store.first(claims, { memberId: 1, couponId: 11 })).toMatchObject({ usedShopId: 23 })

  // Their pocket money is spent on another phone while the sheet is open.
  await phone.open('/pages/payment/pay?business_id=1&cash_deduct=1')
  await phone.top.getByLabel('支付金额').fill('9')
  await phone.top.getByRole('button', { name: '微信支付 ¥8.00' }).click()
  // The bill of 9 counted on 1 from the balance, hence the sheet's 8. Moving the whole balance
  // away while the sheet is open leaves that 1 uncovered.
  const wallet = walletOf('member', 1)
  moveMoney(store, { from: wallet, to: walletOf('shop', 1), amount: balanceOf(store, wallet), reason: 'payment' })
  await sheet(phone).getByRole('button', { name: '支付 ¥8.00' }).click()
  await expect(phone.top.getByRole('dialog').getByText('零钱余额不足，付的钱会原路退回')).toBeVisible()
})

test('a gift coupon is spent once its gift was handed over, also from the sheet; the shop reads what was given, and why less came', async ({ phone }) => {
  const { store } = phone.backend
  // After handing out a coupon, the latest claim by id is taken, so an older claim on the same
  // coupon isn't mistaken for it.
  const [voucher, gift] = [102, 103].map(id => {
    giveCoupon(store, store.find(coupons, id)!, 1)
    return store.first(claims, { memberId: 1, couponId: id }, '-id')!
  })
  const shop = await counter(phone)
  // The button's wording changes once a coupon has been chosen, so the pattern accepts both, and
  // the helper works for the first choice and for a later one.
  const payWith = async (title: string) => {
    await phone.top.getByRole('button', { name: /张优惠券可用|已选/ }).click()
    await phone.top.getByRole('radio', { name: title }).click()
    await phone.top.getByRole('button', { name: '确认选择此券并支付' }).click()
  }
  await phone.login('member')
  await phone.open('/pages/payment/pay?business_id=1')
  await phone.top.getByLabel('支付金额').fill('60')
  await payWith('桂花冻免费加一份')
  const question = phone.top.getByRole('dialog', { name: '礼品券确认' })
  await question.getByRole('button', { name: '取消' }).click()
  // Saying no to the question must open no sheet and leave the bill as it was, ready to be paid.
  await expect(sheet(phone)).toHaveCount(0)
  await expect(phone.top.getByRole('button', { name: '微信支付 ¥60.00' })).toBeEnabled()
  await payWith('桂花冻免费加一份')
  await question.getByRole('button', { name: '已兑换礼品' }).click()
  // A gift takes nothing off the sum: 60 stays 60. The voucher further down takes off 10, which
  // the shop reads as the reason for getting 50.
  await sheet(phone).getByRole('button', { name: '支付 ¥60.00' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  await expect(shop.top.getByRole('main')).toContainText('礼品券【桂花冻免费加一份】')

  await phone.open('/pages/payment/pay?business_id=1')
  await phone.top.getByLabel('支付金额').fill('60')
  await payWith('到店代金券')
  await sheet(phone).getByRole('button', { name: '支付 ¥50.00' }).click()
  await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
  await expect(shop.top.getByText('用券抵¥10')).toBeVisible()
  // Both claims must be marked as used at this shop, the gift as well, although it lowered no sum.
  expect([voucher, gift].map(({ id }) => store.find(claims, id)!.usedShopId)).toEqual([1, 1])
  await shop.top.getByRole('button', { name: '查看全部' }).click()
  await shop.top.getByRole('button', { name: /小安.*礼品券【桂花冻免费加一份】.*60\.00/ }).click()
  await expect(shop.top.getByText('礼品券【桂花冻免费加一份】')).toBeVisible()
  await shop.page.context().close()
})

test('whoever goes on while they pay stays where they are, and hears that it worked', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/payment/pay?business_id=1')
  await phone.top.getByLabel('支付金额').fill('12')
  await phone.top.getByRole('button', { name: '微信支付 ¥12.00' }).click()
  // The wait is set up before paying. The route below holds the notice back until the chat is on
  // the screen, so the success comes in after the payer has left, whatever the timing.
  const hasLeft = phone.page.waitForSelector('[data-page="pages/chat/chat"]')
  await phone.page.route('**/api/wechat-pay/notify', async route => { await hasLeft; await route.continue() })
  await sheet(phone).getByRole('button', { name: '支付 ¥12.00' }).click()
  await phone.top.getByRole('button', { name: '返回' }).click()
  await expect(phone.toast('支付成功')).toBeVisible()
  // The good news comes as a toast; it must not pull them away from the page they went to.
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})

test('a payment that comes while the day’s figures load is counted, once', async ({ phone }) => {
  const { store } = phone.backend
  let answer = () => {}
  const isHeard = new Promise<void>(resolve => { answer = resolve })
  await phone.page.route('**/api/merchant-payment/stats*', async route => {
    // The figures are fetched at once but handed over later, so they are those from before the
    // payment.
    const response = await route.fetch()
    await isHeard
    await route.fulfill({ response })
  })
  await phone.login('merchant')
  await phone.open('/pages/merchant/payment/voice')
  // The line must be up before the payment is made, or there would be nothing live to add to the
  // figures.
  await expect(phone.top.getByText('已连接')).toBeVisible()
  // The number of sales is taken straight from the store before the payment, as the base for the
  // check at the end.
  const [{ sales }] = shopFigures(store, 1, dayOf(), dayOf()).days
  runCommand(phone.backend, ['pay', 'anjiacha', '20'])
  await expect(phone.top.getByText('+¥20')).toBeVisible()
  // The payment has been shown by now, and the old figures arrive after it. The page has to add it
  // to them: sales + 1, neither overwritten nor added twice.
  answer()
  await expect(phone.top.getByText(`${sales + 1}笔交易`)).toBeVisible()
})

test('whoever works at the counter writes an order off by its code, once; a resident may not', async ({ phone }) => {
  const { store } = phone.backend
  const order = store.first(orders, { shopId: 1, state: 'booked' })!
  await phone.login('member')
  await phone.open('/pages/scan/smart-scan')
  await scan(phone, order.verifyCode)
  // The refusal has to leave the order booked, since the shop writes off the same one below.
  await expect(phone.toast('仅员工/商户可核销')).toBeVisible()

  const shop = await counter(phone)
  await shop.open('/pages/scan/smart-scan')
  // Here the code sits inside a web address, and has to be found there just as well as when it is
  // scanned alone.
  await scan(shop, `https://town.test/order?verify_code=${order.verifyCode}`)
  await shop.top.getByRole('button', { name: '确定' }).click()
  await expect(shop.toast('核销成功')).toBeVisible()
  await shop.top.getByLabel('码', { exact: true }).fill(order.verifyCode)
  await shop.top.getByRole('button', { name: '确认' }).click()
  await shop.top.getByRole('button', { name: '确定' }).click()
  // The same code entered by hand is turned down the second time, so an order can't be written off
  // twice.
  await expect(shop.toast('该订单已核销')).toBeVisible()
  await shop.page.context().close()
})

test('a merchant keeps one usual account for their takings', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/payment/account')
  // Waiting for the number to appear makes sure one account is in the list before the next is
  // begun.
  const add = async (holder: string, number: string) => {
    await phone.top.getByRole('button', { name: '添加结算账户' }).click()
    await phone.top.getByLabel('账户名称').fill(holder)
    await phone.top.getByLabel('账号').fill(number)
    await phone.top.getByRole('button', { name: '确认添加' }).click()
    await expect(phone.top.getByText(number)).toBeVisible()
  }
  await add('阿岚', 'alan-tea')
  await add('秦禾', 'qin-he')
  // The tap needs exactly one matching button, so of the two accounts just one may offer to become
  // the usual one.
  await phone.top.getByRole('button', { name: '设为默认' }).click()
  await expect(phone.top.getByRole('article').first()).toContainText('qin-he')
  // The usual account, which has moved to the front, is itself deleted, and the other one remains.
  await phone.top.getByRole('article').first().getByRole('button', { name: '删除' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.top.getByRole('article')).toHaveCount(1)
})
