/** In a real town customers pay in WeChat's own browser, without the app: its sheet opens, and the service says what was paid. */
import { WechatPayDouble } from '../server/billing/wechat-pay/double'
import { wechatOrders } from '../server/billing/wechat-pay/tables'
import { addShop } from '../server/catalog/shops/changes'
import { paymentApplications } from '../server/onboarding/applications/tables'
import { payments } from '../server/sales/payments/tables'
import { expect, type Phone, test } from './phone'
import { openWechat, wechatBrowser } from './wechat'

test.use({ sample: false })

/** A shop that is paid by WeChat. In WeChat's browser its sheet answers: the person there closes it once, and pays then. It refuses what was ordered for somebody else. */
async function meetWechat({ page, backend }: Phone) {
  addShop(backend.store, 1, { name: '张姐牛肉面', type: 4, categoryId: 1 })
  backend.store.add(paymentApplications, { shopId: 1, storeName: '张姐牛肉面', documents: {}, standing: 'approved', subMerchantId: '1600000001' })
  const pay = await WechatPayDouble.open()
  backend.settings.payAccounts = pay.accounts
  const closeLogin = await openWechat(backend)

  const answers = ['cancel']
  await page.exposeFunction('typePassword', (sheet: { package: string }) => {
    if ([...pay.orders.values()].at(-1)!.payer.sp_openid !== 'openid-laoli') return 'fail'
    const answer = answers.shift() ?? 'ok'
    if (answer === 'ok') pay.pay(sheet)
    return answer
  })
  await page.addInitScript(() => {
    const { typePassword } = window as unknown as { typePassword: (sheet: object) => Promise<string> }
    window.WeixinJSBridge = { invoke: (_, sheet, done) => void typePassword(sheet).then(answer => done({ err_msg: `get_brand_wcpay_request:${answer}` })) }
  })
  return { orders: pay.orders, close: () => { closeLogin(); pay.close() } }
}

test.describe('in WeChat', () => {
  test.use({ userAgent: wechatBrowser })

  test('whoever scans the counter’s code is known by WeChat, keeps the sum that was typed, and pays one order, though the service hasn’t told yet', async ({ phone }) => {
    const wechat = await meetWechat(phone)
    const button = phone.top.getByRole('button', { name: '微信支付' })
    await phone.page.goto(`${phone.backend.url}/pay/1`)
    await phone.top.getByLabel('支付金额').fill('23.5')
    await button.click()
    await phone.top.getByRole('checkbox').check()
    await phone.top.getByRole('button', { name: '微信授权登录' }).click()
    await expect(phone.toast('登录成功')).toBeVisible()
    await expect(button).toHaveText('微信支付 ¥23.50')
    expect(phone.page.url()).not.toContain('code=')

    await button.click()
    await expect(phone.toast('支付已取消')).toBeVisible()
    await button.click()
    await expect(phone.top.getByText('感谢您的消费')).toBeVisible()
    expect([...wechat.orders.values()]).toMatchObject([{ state: 'SUCCESS', amount: { total: 2350 }, sub_mchid: '1600000001', payer: { sp_openid: 'openid-laoli' } }])
    expect(phone.backend.store.all(payments)).toMatchObject([{ state: 'success', amount: 2350 }])

    // A login by phone number wouldn't tell WeChat's name for the payer: it is asked for before anything is typed.
    await phone.page.evaluate(() => localStorage.removeItem('wechat_openid'))
    const { wechat: account } = phone.backend.settings
    account!.secret = 'wrong'
    await phone.open('/pages/payment/pay?business_id=1')
    // Once, not in a circle.
    await expect(phone.toast('微信授权无效，请重试')).toBeVisible()
    await expect(button).toBeVisible()
    account!.secret = 'key'
    await phone.page.reload()
    await expect.poll(() => phone.stored('wechat_openid').catch(() => undefined)).toBe('openid-laoli')
    await expect(button).toBeVisible()

    // They had another account in WeChat when the phone learnt who pays.
    await phone.page.evaluate(() => localStorage.setItem('wechat_openid', JSON.stringify({ value: 'openid-before' })))
    await phone.page.reload()
    await phone.top.getByLabel('支付金额').fill('8')
    await button.click()
    await expect(phone.toast('支付失败，请重试')).toBeVisible()
    await button.click()
    await expect.poll(() => phone.stored('wechat_openid').catch(() => undefined)).toBe('openid-laoli')
    // While they type their password, the operator restores a backup.
    await phone.page.route('**/api/wechat-pay/outcome', async route => {
      phone.backend.store.remove(wechatOrders, { amount: 800 })
      await route.continue()
    })
    await expect(button).toHaveText('微信支付 ¥8.00')
    await button.click()
    await expect(phone.top.getByRole('dialog').getByText('钱已经付了，但这里没有记录')).toBeVisible()
    wechat.close()
  })
})

test('another browser says at once that WeChat is needed, and gives the way there', async ({ phone }) => {
  const wechat = await meetWechat(phone)
  await phone.open('/pages/payment/pay?business_id=1')
  const way = phone.page.getByRole('dialog', { name: '请在微信中打开本页付款' })
  await expect(way.getByText('/#/pages/payment/pay?business_id=1')).toBeVisible()
  await way.getByRole('button', { name: '关闭' }).click()
  // Nobody logs in for nothing.
  await phone.top.getByLabel('支付金额').fill('12.50')
  await phone.top.getByRole('button', { name: '微信支付 ¥12.50' }).click()
  await way.getByRole('button', { name: '关闭' }).click()
  expect(wechat.orders.size).toBe(0)
  wechat.close()
})

test('where the operator has no accounts, the page says so instead of asking for a sum, and leads to the shop', async ({ phone }) => {
  addShop(phone.backend.store, 1, { name: '张姐牛肉面', type: 4, categoryId: 1 })
  await phone.open('/pages/payment/pay?business_id=1')
  await expect(phone.top.getByText('平台尚未开通微信支付')).toBeVisible()
  await phone.top.getByRole('button', { name: '查看店铺' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
})
