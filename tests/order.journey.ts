/** A resident orders: from a product's page, and from their cart. */
import type { Locator } from '@playwright/test'
import { gt } from 'drizzle-orm'
import { products } from '../server/catalog/products/tables'
import { productLikes } from '../server/catalog/relations/tables'
import { shops } from '../server/catalog/shops/tables'
import { joinShop, membership } from '../server/loyalty/members/membership'
import { giveCoupon } from '../server/promotion/coupons'
import { coupons } from '../server/promotion/coupons/tables'
import { orders } from '../server/sales/orders/tables'
import { expect, type Phone, test } from './phone'

/**
 * Taken when the tests are loaded, after the sample orders' times. ISO texts sort in order of
 * time, so `gt` can compare them.
 */
const begun = new Date().toISOString()
/** Those of the journey, without the sample town's past. */
const placed = ({ backend }: Phone) => backend.store.all(orders, gt(orders.createdAt, begun))
/**
 * Pages are known by the `data-page` of the top one. The check retries, so it also waits for a
 * change of page to finish.
 */
const isAt = (phone: Phone, page: string) => expect(phone.top).toHaveAttribute('data-page', `pages/mall/${page}`)

/**
 * The choice of place is sought in the whole page, not in `phone.top`. It yields the street and
 * the estate; the door number is a field of its own on the order.
 */
async function pickPlace({ page }: Phone) {
  await page.getByLabel('搜索地点').fill('桂语')
  await page.getByRole('button', { name: '桂语花园' }).click()
}

/**
 * The box has to be ticked before the login button. The resident is then chosen outside the sheet,
 * and the order that was waiting goes on without another press.
 */
async function logIn({ page, top }: Phone) {
  const sheet = top.getByRole('dialog', { name: '授权登录' })
  await sheet.getByRole('checkbox').check()
  await sheet.getByRole('button', { name: '微信授权登录' }).click()
  await page.getByRole('button', { name: '以示例居民登录' }).click()
}

test('a dish is brought with its extras, and the best coupon is taken off', async ({ phone }) => {
  const { store } = phone.backend
  // What `value` means depends on `kind`: 90 leaves 90 percent to pay, 500 takes ¥5.00 off. The
  // gift has the highest value but lowers no price, so picking the largest number would be wrong.
  for (const [title, kind, value] of [['赠奶茶', 4, 2000], ['九折', 2, 90], ['减5元', 3, 500]] as const) {
    giveCoupon(store, store.add(coupons, { title, kind, value, shopId: 1 }), 1)
  }
  await phone.login('member')
  await phone.open('/pages/mall/product-food?id=101')
  // Pressed too early on purpose: without an address there is a toast and no order.
  await phone.top.getByRole('button', { name: '点外卖' }).click()
  await expect(phone.toast('请选择配送地址')).toBeVisible()
  await phone.top.getByRole('button', { name: '配送地址' }).click()
  await pickPlace(phone)
  await phone.top.getByRole('radio', { name: '三分糖' }).click()
  await phone.top.getByRole('button', { name: '黑糖珍珠' }).click()
  await phone.top.getByRole('button', { name: '增加' }).click()
  await phone.top.getByRole('button', { name: '点外卖' }).click()

  await isAt(phone, 'confirm-booking')
  // Two cups with an extra of ¥2.00 each. A cup costs ¥17.00 with it, so the order comes to
  // ¥34.00.
  await expect(phone.top).toContainText('加料费用+¥4.00')
  // The app picks the coupon itself: ¥5.00 off beats the ten percent, which is ¥3.40, so 34 - 5 =
  // 29. Choosing the other by hand gives 34 - 3.40 = 30.60.
  await expect(phone.top).toContainText('实付金额¥29.00')
  await phone.top.getByRole('button', { name: /优惠券/ }).click()
  await phone.top.getByRole('radio', { name: '九折' }).click()
  await expect(phone.top).toContainText('实付金额¥30.60')
  // An address without its door number isn't enough to submit.
  await expect(phone.top.getByRole('button', { name: '提交订单' })).toBeDisabled()
  await phone.top.getByLabel('门牌号').fill('3栋502')
  await phone.top.getByRole('button', { name: '提交订单' }).click()

  await isAt(phone, 'booking-success')
  const [order] = placed(phone)
  // `total` is the sum before the discount, so 3060 is left to pay. `price` is for one cup with
  // its extras, and the address joins the chosen place and the door number.
  expect(order).toMatchObject({
    memberId: 1, shopId: 1, total: 3400, discount: 340, phone: '13800000001', address: '咸宁市咸安区金桂路26号桂语花园3栋502',
    lines: [{ productId: 101, quantity: 2, price: 1700, choices: ['三分糖', '黑糖珍珠'] }],
  })
  // The order number ends in the code by which the shop writes the order off.
  expect(order.number).toMatch(new RegExp(`${order.verifyCode}$`))
  await expect(phone.top).toContainText(order.number)
  await phone.page.goBack()
  // Back from the success page leads to the product, past the confirmation, so the order can't be
  // sent again from there. The choices made are still ticked.
  await isAt(phone, 'product-food')
  await expect(phone.top.getByRole('radio', { name: '三分糖' })).toBeChecked()

  await phone.open('/pages/my/my-order')
  const listed = phone.top.getByRole('article').first()
  // The list and the detail page must show the same two sums, so one check serves both. The colon
  // is optional, and `m` lets the pattern begin and end at any line of a longer text.
  const showsSums = async (place: Locator) => { for (const sum of [/订单金额：?¥34$/m, /^送到后付¥30.60$/m]) await expect(place.getByText(sum).last()).toBeVisible() }
  await showsSums(listed)
  await listed.getByRole('button').first().click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/my-order-detail')
  await showsSums(phone.top)

  // A double tap leaves one page, and the list is pulled down for what the shop has done meanwhile.
  await phone.top.getByRole('button', { name: '返回' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/my-order')
  await phone.tapAgain()
  // Changed behind the app's back, so only a fresh look at the backend can bring the new sum.
  store.change(orders, order.id, { total: 9900 })
  // Five points from y = 200 to 400 at the same x make one finger's drag downwards, which pulls
  // the list down.
  await phone.touch([200, 250, 300, 350, 400].map(y => ({ x: 200, y })))
  await expect(listed).toContainText('¥99')
})

test('what a resident orders reaches merchant and staff word for word; written off, it counts for the shop and for them', async ({ phone }) => {
  const { store } = phone.backend
  // The member joins first, so that there is a membership whose purchases and spending can be
  // compared before and after.
  joinShop(store, 1, 1)
  await phone.login('member')
  await phone.login('merchant')
  await phone.login('staff')
  await phone.open('/pages/mall/product-food?id=101')
  await phone.top.getByRole('button', { name: '配送地址' }).click()
  await pickPlace(phone)
  await phone.top.getByRole('radio', { name: '三分糖' }).click()
  await phone.top.getByRole('button', { name: '黑糖珍珠' }).click()
  await phone.top.getByLabel('备注').fill('放门口')
  await phone.top.getByRole('button', { name: '点外卖' }).click()
  await phone.top.getByLabel('门牌号').fill('3栋502')
  await phone.top.getByRole('button', { name: '提交订单' }).click()
  await isAt(phone, 'booking-success')

  // Three lines that booking list and staff page must show alike: the product with its choices,
  // the full address and the note.
  const told = ['金桂珍珠奶茶（三分糖、黑糖珍珠）', '配送到家：咸宁市咸安区金桂路26号桂语花园3栋502', '备注：放门口']
  await phone.open('/pages/merchant/booking-list')
  for (const part of told) await expect(phone.top.getByRole('article').first()).toContainText(part)
  // Read after the order but before it is written off, so the differences below come from the
  // writing off alone.
  const [before, member] = [store.find(shops, 1)!, membership(store, 1, 1)!]
  const sold = store.find(products, 101)!.sales
  await phone.open('/pages/merchant/staff-verify')
  await phone.top.getByRole('button', { name: told[0] }).click()
  await phone.top.getByRole('button', { name: '确认核销' }).click()
  for (const part of told) await expect(phone.top.getByRole('dialog').last()).toContainText(part)

  // `spent` grows by what was really paid, total less discount, and an order without a discount
  // counts as 0.
  const [{ total, discount = 0 }] = placed(phone)
  expect(store.find(shops, 1)!.monthlySales).toBe(before.monthlySales + 1)
  // One cup was ordered, so one more is sold.
  expect(store.find(products, 101)!.sales).toBe(sold + 1)
  expect(membership(store, 1, 1)).toMatchObject({ purchases: member.purchases + 1, spent: member.spent + total - discount })

  // It is done: the shop needs neither their door nor their number any more.
  await phone.open('/pages/merchant/booking-list')
  const done = phone.top.getByRole('article').first()
  // This text stays on a finished order. Waiting for it makes sure that the card is there before
  // the address is checked to be missing from it.
  await expect(done).toContainText('配送到家')
  await expect(done).not.toContainText('金桂路26号')
  await expect(done).toContainText('电话:无')
})

test('beside the order one claims a coupon, keeps the product and passes it on; a technician is booked for a time', async ({ phone }) => {
  const { store } = phone.backend
  // Opens the shop for the whole day, so that 23:59, chosen below, is within its hours and still
  // to come at almost any time the test runs.
  store.change(shops, 23, { hours: '00:00-23:59' })
  await phone.login('member')
  await phone.open('/pages/mall/product-service?id=2301')
  const offer = phone.top.getByRole('button', { name: '领取' }).first()
  await offer.click()
  await expect(phone.toast('领取成功')).toBeVisible()
  // The coupon's button now offers to use it, which shows that the page knows of the claim without
  // a reload.
  await expect(phone.top.getByRole('button', { name: '去使用' })).toBeVisible()
  await phone.top.getByRole('button', { name: '收藏' }).click()
  await expect(phone.toast('已收藏')).toBeVisible()
  expect(store.has(productLikes, { memberId: 1, productId: 2301 })).toBe(true)
  await phone.top.getByRole('button', { name: '分享' }).click()
  const menu = phone.page.getByRole('dialog', { name: '转发' })
  // The shared link must lead to this very product, with its id.
  await expect(menu).toContainText('/#/pages/mall/product-service?id=2301')
  // Closing the menu without choosing anybody counts as a cancelled share.
  await menu.getByRole('button', { name: '关闭' }).click()
  await expect(phone.toast('分享取消')).toBeVisible()

  await phone.top.getByRole('radio', { name: '小满' }).click()
  // A technician alone isn't enough; the date and the time are asked for first.
  await phone.top.getByRole('button', { name: '立即预约' }).click()
  await expect(phone.toast('请选择日期和时间')).toBeVisible()
  await phone.top.getByRole('button', { name: '预约日期' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await phone.top.getByRole('button', { name: '预约时间' }).click()
  const wheels = phone.top.getByRole('dialog')
  // 23 is on the wheel of hours and on that of minutes, so `first` takes the hour.
  await wheels.getByRole('button', { name: '23' }).first().click()
  // Too far down the wheel for a finger.
  await wheels.getByRole('button', { name: '59' }).dispatchEvent('click')
  await wheels.getByRole('button', { name: '确定' }).click()
  await phone.top.getByRole('button', { name: '立即预约' }).click()
  // Label and value stand next to each other without a space in the page's text.
  await expect(phone.top).toContainText('选择技师已选')
  await phone.top.getByRole('button', { name: '确认预约' }).click()
  await isAt(phone, 'booking-success')
  // Matching a list also checks its length, so this proves a single order with the chosen
  // technician and time.
  expect(placed(phone)).toMatchObject([{ shopId: 23, technicianId: 232, time: '23:59' }])
})

test('whoever isn’t logged in does it on the spot, and the order goes on by itself', async ({ phone }) => {
  await phone.open('/pages/mall/product-retail?id=1501')
  await phone.top.getByRole('radio', { name: '同城配送' }).click()
  // Refused until a size is chosen. The delivery picked before stays as it is.
  await phone.top.getByRole('button', { name: '加入购物车' }).click()
  await expect(phone.toast('请选择规格')).toBeVisible()
  await phone.top.getByRole('radio', { name: '10斤' }).click()
  await phone.top.getByRole('button', { name: '加入购物车' }).click()
  await expect(phone.top).toContainText('规格10斤')
  await phone.top.getByRole('button', { name: '点击选择配送地址' }).click()
  await pickPlace(phone)
  await phone.top.getByLabel('门牌号').fill('3栋502')
  // An incomplete number is left in the field. The order below nevertheless carries the member's
  // own, 13800000001, which comes with the login.
  await phone.top.getByLabel('联系电话').fill('139')
  await phone.top.getByRole('button', { name: '确认预订' }).click()
  await logIn(phone)
  // Nobody presses the order button again after the login: the order that was held up goes on
  // alone.
  await isAt(phone, 'booking-success')
  expect(placed(phone)).toMatchObject([{ memberId: 1, total: 7200, phone: '13800000001', lines: [{ choices: ['10斤'] }] }])
})

test('a login that ends under the order asks for a new one, and the order goes on once', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/mall/product-retail?id=1504')
  await phone.top.getByRole('button', { name: '加入购物车' }).click()
  await expect(phone.top).toContainText('实付金额¥19.00')
  // A token in three parts of which only the middle one can be read. Its `exp` is counted in
  // seconds since 1970, so 1 is long past.
  const ended = `x.${btoa(JSON.stringify({ exp: 1 }))}.x`
  // At once: any call in between, such as the look for a newer version, would find it ended first.
  await phone.top.getByRole('button', { name: '确认预订' }).evaluate((button: HTMLElement, token) => {
    localStorage.setItem('memberToken', JSON.stringify({ value: token }))
    button.click()
  }, ended)
  await logIn(phone)
  await isAt(phone, 'booking-success')
  // The attempt that was stopped and the one after the login must make one order together, not
  // two.
  expect(placed(phone)).toHaveLength(1)
})

test('a price that changed meanwhile is shown before it is booked, and a lost reply books once, with the coupon', async ({ phone }) => {
  const { store } = phone.backend
  // The coupon is made for the shop that sells product 1504, so it applies there: 19 - 3 = 16.
  giveCoupon(store, store.add(coupons, { title: '减3元', kind: 3, value: 300, shopId: store.find(products, 1504)!.shopId }), 1)
  await phone.login('member')
  await phone.page.clock.install()
  await phone.open('/pages/mall/product-retail?id=1504')
  await phone.top.getByRole('button', { name: '加入购物车' }).click()
  await expect(phone.top).toContainText('实付金额¥16.00')
  // The page still shows the old sum when the price rises to ¥21.00. The first press may only
  // bring up the new one, 21 - 3 = 18.
  store.change(products, 1504, { price: 2100 })
  const submit = phone.top.getByRole('button', { name: '确认预订' })
  // Time stands still from here, so however slow the test is, the second press below comes at the
  // very moment the new price appears.
  await phone.page.clock.pauseAt(Date.now() + 60_000)
  await submit.click()
  await expect(phone.toast('价格有变动，请确认新的金额')).toBeVisible()
  await expect(phone.top).toContainText('实付金额¥18.00')
  // Nobody orders at a new price before they can have read it.
  await phone.page.mouse.down()
  // The pointer still rests on the submit button from the click before, so this is a second tap on
  // it.
  await phone.page.mouse.up()
  // Time has to go on before the button can be used for the real order.
  await phone.page.clock.resume()
  expect(placed(phone)).toEqual([])

  await phone.page.route('**/api/booking/submit', async route => {
    // The backend gets the order and books it, but its reply is thrown away. `times: 1` lets the
    // next attempt through untouched.
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await submit.click()
  await expect(phone.toast('网络错误，请重试')).toBeVisible()
  // Started again, the app offers the coupon no more: the order has used it.
  await phone.page.reload()
  // The same order is sent once more after the restart. It must be recognised as the one already
  // booked, with its discount of ¥3.00, and not become a second one at the full price.
  await submit.click()
  await isAt(phone, 'booking-success')
  expect(placed(phone)).toMatchObject([{ total: 2100, discount: 300 }])
})

test('the cart gives each shop its order; what one refuses stays, and says why', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/mall/cart')
  const rice = phone.top.getByRole('listitem').filter({ hasText: '双溪新米' })
  await phone.page.setViewportSize({ width: 320, height: 640 })
  // On a screen 320 wide the button has to be visible in full, which is what a ratio of 1 asks.
  await expect(rice.getByRole('button', { name: '增加' })).toBeInViewport({ ratio: 1 })
  await rice.getByRole('button', { name: '增加' }).click()
  await expect(phone.top).toContainText('¥142.80')
  // Takes the tick off this product, so it should be neither ordered nor removed, and should still
  // be without its tick at the end.
  await phone.top.getByRole('checkbox', { name: '选择当日时蔬篮' }).click()
  // The rice leaves the shop while it is ticked in the open cart, so one of the three is refused
  // only when the orders are submitted.
  phone.backend.store.change(products, 1501, { onSale: false })
  await phone.top.getByRole('button', { name: '提交预订 (3)' }).click()

  const done = phone.top.getByRole('dialog')
  await expect(done).toContainText('已为您生成 2 个预订订单')
  await expect(done).toContainText('青禾生活杂货：双溪新米不存在或已下架')
  // Two of the three shops get an order; the refusal of one doesn't hold up the others.
  expect(placed(phone).map(({ shopId }) => shopId)).toEqual([10, 16])
  await done.getByRole('button', { name: '继续购物' }).click()
  // Left are the refused rice and the basket that wasn't ticked. What was ordered has gone from
  // the cart.
  await expect(phone.top.getByRole('listitem')).toHaveCount(2)
  await expect(phone.top.getByRole('listitem').filter({ hasText: '双溪新米' })).toContainText('已下架')
  await expect(phone.top.getByRole('checkbox', { name: '选择当日时蔬篮' })).not.toBeChecked()

  // What has taken its place stays, though they tap twice.
  await rice.getByRole('button', { name: '删除双溪新米' }).click()
  await expect(phone.toast('已删除')).toBeVisible()
  // The second tap falls on the same spot, where the next product may have moved up. It mustn't
  // delete that one too.
  await phone.tapAgain()
  // The reload fetches the cart again, so the one product left is what the backend has kept.
  await phone.page.reload()
  await expect(phone.top.getByRole('listitem')).toHaveCount(1)
})
