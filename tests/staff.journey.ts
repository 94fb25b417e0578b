/** A shop's staff: they come, bring customers, serve them, and send some to other shops. */
import { reports } from '../server/back-office/reports/tables'
import { issueCard } from '../server/loyalty/cards/holding'
import { cardTemplates } from '../server/loyalty/cards/tables'
import { giveCoupon } from '../server/promotion/coupons'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { orders } from '../server/sales/orders/tables'
import { expect, type Phone, test } from './phone'

const tap = (phone: Phone, name: string | RegExp, exact = false) => phone.top.getByRole('button', { name, exact }).click()

test('a merchant adds somebody, who logs in with the password shown once, and is let go again', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/staff-manage')
  await tap(phone, '+添加', true)
  await phone.top.getByLabel('姓名').fill('新桃')
  await phone.top.getByLabel('手机号').fill('13911112222')
  // Who presses back while it is sent would never see the password.
  let goOn = () => {}
  const wentBack = new Promise<void>(resolve => { goOn = resolve })
  await phone.page.route('**/api/merchant/staff/create', route => wentBack.then(() => route.continue()))
  await tap(phone, '确认添加')
  await phone.page.goBack()
  goOn()
  const password = await phone.top.getByRole('status', { name: /^[a-z2-9]{8}$/ }).getAttribute('aria-label')
  await tap(phone, '知道了')
  await expect(phone.top.getByRole('article').filter({ hasText: '新桃' })).toContainText('启用')

  await phone.open('/pages/merchant/staff-login')
  await phone.top.getByLabel('手机号').fill('13911112222')
  await phone.top.getByLabel('密码').fill(password!)
  await tap(phone, '登录', true)
  await expect(phone.top.getByRole('heading', { name: '新桃' })).toBeVisible()
  await tap(phone, '推广海报')
  const saved = phone.page.waitForEvent('download')
  await tap(phone, '保存二维码')
  expect((await saved).suggestedFilename()).toBe('新桃的推广码.png')

  await phone.open('/pages/merchant/staff-manage')
  await phone.top.getByRole('article').filter({ hasText: '新桃' }).getByRole('button', { name: '删除' }).click()
  await tap(phone, '确认删除')
  await expect(phone.top.getByText('新桃')).toHaveCount(0)
  await phone.open('/pages/merchant/staff-dashboard')
  await expect(phone.top.getByText('账号已停用')).toBeVisible()
})

test('an order is written off by its code once, and only at its own shop', async ({ phone }) => {
  const { store } = phone.backend
  for (const [shopId, verifyCode] of [[1, '10000001'], [15, '10000002']] as const) store.add(orders, {
    number: `NO${verifyCode}`, verifyCode, shopId, memberId: 1, type: 4, total: 1800,
  })
  await phone.login('staff')
  await phone.open('/pages/merchant/staff-verify')
  await expect(phone.top.getByText('NO10000001')).toBeVisible()
  const verify = async (code: string) => {
    await phone.top.getByLabel('核销码').fill(code)
    await tap(phone, '核销', true)
  }
  // The first reply gets lost: the second says when it was done, and still what to hand over.
  await phone.page.route('**/api/staff/verify', async route => { await route.fetch(); await route.abort() }, { times: 1 })
  await verify(' 10000001 ')
  await tap(phone, '确认核销')
  await expect(phone.top.getByText('网络错误，请重试')).toBeVisible()
  await tap(phone, '确定')
  await verify('1000 0001')
  await tap(phone, '确认核销')
  await expect(phone.top.getByRole('heading', { name: '核销成功' })).toBeVisible()
  await expect(phone.top.getByText(/已经办好，没有重复办理\s*堂食/)).toBeVisible()
  await tap(phone, '确定')
  await expect(phone.top.getByText('NO10000001')).toBeHidden()
  // A coupon does as well; a card is the merchant's to take.
  giveCoupon(store, store.find(coupons, 103)!, 1)
  const coupon = store.first(claims, { memberId: 1, couponId: 103 }, '-id')!
  const card = issueCard(store, store.first(cardTemplates, { shopId: 1 })!, { memberId: 1, paid: 0, method: 'gift' })
  for (const [code, why] of [
    ['10000001', '该订单已核销'], ['10000002', '核销码不存在，请核对后重试'], [coupon.code, '桂花冻免费加一份'], [coupon.code.toLowerCase(), '该券已于'], [card.number, '这是会员卡'],
  ]) {
    await verify(code)
    await expect(phone.top.getByText(why)).toBeVisible()
    await tap(phone, '确定')
  }
})

test('a customer sent to another shop is confirmed there, and counts on both sides', async ({ phone }) => {
  const { store } = phone.backend
  store.remove(reports, reports.id.getSQL())
  await phone.login('staff')
  await phone.login('merchant', 2)
  await phone.open('/pages/merchant/staff-cross-store-submit')
  await tap(phone, '目标商户')
  await phone.top.getByRole('radio', { name: '青禾生活杂货' }).click()
  await phone.top.getByLabel('顾客姓名').fill('周敏')
  await tap(phone, '提交报单')
  await expect(phone.toast('成交报单需要填写预计金额')).toBeVisible()
  await phone.top.getByLabel('预计成交金额').fill('88.5')
  await tap(phone, '提交报单')
  await expect(phone.toast('提交成功')).toBeVisible()

  await phone.open('/pages/merchant/cross-store-pending')
  await tap(phone, '确认', true)
  await phone.top.getByLabel('实际成交金额').fill('80')
  await tap(phone, '确认成交')
  await expect(phone.top.getByRole('article')).toContainText('已确认')

  await phone.open('/pages/merchant/cross-store-ranking')
  await phone.top.getByRole('tab', { name: '员工榜' }).click()
  await expect(phone.top.getByRole('article')).toContainText(/小桃.*¥80/)
  await phone.open('/pages/merchant/staff-cross-store')
  await expect(phone.top.getByText('¥80.00')).toBeVisible()
})

test('a merchant confirms a visit as a purchase, and refuses a report with a reason; their own reports elsewhere can’t be answered', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/cross-store-contribution')
  await phone.top.getByRole('tab', { name: '待确认' }).click()
  const open = phone.top.getByRole('article')
  await expect(open.first()).toContainText('待确认')
  const before = await open.count()
  await open.filter({ hasText: '仅到店' }).first().getByRole('button', { name: '确认' }).click()
  const dialog = phone.page.getByRole('dialog')
  await dialog.getByRole('checkbox', { name: '转为已签单' }).click()
  await dialog.getByLabel('实际成交金额').fill('66')
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(open).toHaveCount(before - 1)
  expect(phone.backend.store.first(reports, { shopId: 1, actual: 6600 })).toMatchObject({ type: 1, state: 'confirmed' })

  await open.first().getByRole('button', { name: '拒绝' }).click()
  await tap(phone, '确认拒绝')
  await expect(phone.toast('请选择拒绝原因')).toBeVisible()
  await phone.top.getByRole('radio', { name: '重复报单' }).click()
  await tap(phone, '确认拒绝')
  await expect(open).toHaveCount(before - 2)
  await phone.top.getByRole('tab', { name: '贡献单' }).click()
  await expect(open.first()).toContainText('报单人')
  await expect(phone.top.getByRole('button', { name: '拒绝' })).toHaveCount(0)
})
