/** Residents look for shops, products and offers, and take what they find where it stands. */
import { shops } from '../server/catalog/shops/tables'
import { daysAgo } from '../server/core/sample/dates'
import { members } from '../server/identity/accounts/tables'
import { shopMembers } from '../server/loyalty/members/tables'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { payments } from '../server/sales/payments/tables'
import { recalculateAll } from '../server/sales/purchases/recalculate'
import { expect, type Phone, test } from './phone'

const home = JSON.stringify({ name: '咸安区', region_code: '421202', district_code: '421202' })

async function enter(phone: Phone, page: string) {
  await phone.login('member')
  await phone.store('currentRegion', home)
  await phone.open(`/${page}`)
}
const tab = (phone: Phone, name: string) => phone.top.getByRole('tab', { name, exact: true })
const row = (phone: Phone, name: string) => phone.top.getByRole('article').filter({ hasText: name })

test('from the mall’s front page to the shops nearby: follow, claim and join where the shop stands', async ({ phone }) => {
  const { store } = phone.backend
  await enter(phone, 'pages/mall/index')
  await expect(phone.top.getByRole('heading', { name: '热门活动' })).toBeVisible()
  await phone.top.getByRole('button', { name: '附近商家' }).click()
  await tab(phone, '餐饮美食').click()
  const shop = row(phone, '藕香人家')

  await phone.page.route('**/api/merchant/interaction', route => route.fulfill({ json: { status: 0, msg: '稍后再试' } }), { times: 1 })
  await shop.getByRole('button', { name: '关注' }).click()
  await expect(phone.toast('稍后再试')).toBeVisible()
  await shop.getByRole('button', { name: '关注', exact: true }).click()
  await expect(shop.getByRole('button', { name: '已关注 1' })).toBeVisible()

  await shop.getByRole('button', { name: '家宴代金券（50元，满200可用）' }).click()
  const coupon = phone.top.getByRole('dialog', { name: '优惠券详情' })
  await coupon.getByRole('button', { name: '立即领取' }).dblclick()
  await coupon.getByRole('button', { name: '已领取' }).click()
  await expect(phone.toast('已领取过此优惠券')).toBeVisible()
  expect(store.count(claims, { memberId: 1, couponId: 5 })).toBe(1)
  await coupon.getByRole('button', { name: '关闭' }).click()

  await shop.getByRole('button', { name: '入会' }).click()
  const sheet = phone.top.getByRole('dialog', { name: '快速入会' })
  await sheet.getByRole('radio', { name: '80后' }).check()
  await sheet.getByRole('radio', { name: '1984' }).click()
  await sheet.getByRole('checkbox', { name: '我同意将手机号授权给该商户' }).click()
  await sheet.getByRole('button', { name: '同步微信手机号' }).click()
  await phone.page.getByRole('button', { name: '允许' }).click()
  await sheet.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await sheet.getByRole('button', { name: '立即入会' }).click()
  await expect(shop.getByRole('button', { name: '已入会' })).toBeVisible()
  expect(store.first(shopMembers, { shopId: 6, memberId: 1 })).toMatchObject({ birthday: '1984-06-15', phone: '13800000001' })
})

test('the newest choice wins on a slow line, and a hundred shops keep their place', async ({ phone }) => {
  const { store } = phone.backend
  const people = Array.from({ length: 100 }, (_, number) => store.add(members, { nickname: `第${number}位食客` }).id)
  for (let number = 1; number <= 100; number++) {
    const { id: shopId } = store.add(shops, { name: `第${number}家面馆`, type: 4, categoryId: 17, districtCode: '421202' })
    // Each by another customer: the list counts people, not payments.
    const sold = Array.from({ length: number }, (_, bowl) => ({ number: `${shopId}-${bowl}`, memberId: people[bowl] }))
    store.addAll(payments, { shopId, amount: 700, state: 'success', paidAt: daysAgo(0) }, sold)
  }
  recalculateAll(store)
  let answer = () => {}
  const late = new Promise<void>(resolve => { answer = resolve })
  await phone.page.route('**/api/business?*sort=rating*', route => late.then(() => route.continue()))

  await enter(phone, 'pages/mall/business-list?categoryId=17')
  await phone.top.getByRole('button', { name: '评分', exact: true }).click()
  await phone.top.getByRole('button', { name: '销量', exact: true }).click()
  const list = phone.top.getByRole('article')
  await expect(list.first()).toContainText('第100家面馆')
  const answered = phone.page.waitForResponse('**/api/business?*sort=rating*')
  answer()
  await (await answered).finished()
  await expect(list.first()).toContainText('第100家面馆')

  for (let shown = 20; shown < 100; shown += 20) {
    await expect(list).toHaveCount(shown)
    await phone.top.getByRole('button', { name: '加载更多' }).click()
  }
  await expect(list).toHaveCount(100)
  const last = row(phone, '第20家面馆')
  await last.getByRole('button', { name: /进店/ }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
  await phone.page.goBack()
  await expect(last).toBeInViewport()
})

test('a search takes any words, remembers them, and finds products and shops', async ({ phone }) => {
  await enter(phone, 'pages/mall/index')
  await phone.top.getByRole('button', { name: '搜索商家、商品、服务' }).click()
  const field = phone.top.getByRole('searchbox')
  const odd = `100% "老张's" 🍜 ${'面'.repeat(180)}`
  await field.fill(odd)
  // Who still types wasn't told yet that there is nothing.
  await tab(phone, '商品').waitFor()
  await expect(phone.top.getByText('未找到相关商品')).toBeHidden()
  await field.press('Enter')
  await expect(phone.top.getByText('未找到相关商品')).toBeVisible()
  await phone.top.getByRole('button', { name: '清空' }).click()
  await phone.top.getByRole('button', { name: '蛋糕' }).click()
  await expect(phone.top.getByRole('button', { name: /蛋糕.*¥/ }).first()).toBeVisible()
  await tab(phone, '商家').click()
  await expect(row(phone, '麦垛蛋糕房')).toBeVisible()
  await phone.top.getByRole('button', { name: '清空' }).click()
  await expect(phone.top.getByRole('region', { name: '搜索历史' }).getByRole('button')).toHaveText(['清除', '蛋糕', odd])
})

test('an offer of the square is claimed once; one that has ended meanwhile stays open and says so', async ({ phone }) => {
  const { store } = phone.backend
  await enter(phone, 'pages/square-coupon/index')
  const open = (name: string) => phone.top.getByRole('button', { name }).click()
  const terms = phone.top.getByRole('dialog', { name: '优惠券详情' })
  await open('奶茶红包')
  await terms.getByRole('button', { name: '立即领取' }).click()
  await expect(phone.toast('红包2元已入账')).toBeVisible()
  await expect(terms).toBeHidden()
  await expect(row(phone, '奶茶红包')).toContainText('已领取')

  await phone.top.getByRole('button', { name: '加载更多' }).click()
  store.change(coupons, { title: '家宴代金券' }, { active: false })
  await open('家宴代金券')
  await terms.getByRole('button', { name: '立即领取' }).click()
  await expect(phone.toast('活动已结束')).toBeVisible()
  await expect(terms).toBeVisible()
})

test('today’s offers lead to what they offer, and a coupon lies in the wallet by then', async ({ phone }) => {
  await enter(phone, 'pages/my/exclusive-offer')
  await phone.top.getByRole('button', { name: /优惠券.*查看/ }).first().click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/my-coupon')
  await phone.page.goBack()
  await phone.page.reload()
  await expect(phone.top.getByRole('button', { name: /优惠券.*已领取/ })).toHaveCount(1)
})
