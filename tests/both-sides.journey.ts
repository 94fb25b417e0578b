/** Two phones, a resident's and the shop's: for each kind of order both say the same, after ordering, after paying and after it was written off; it can be had again where it was found. */
import { shops } from '../server/catalog/shops/tables'
import { merchants } from '../server/identity/accounts/tables'
import { finishOrder } from '../server/sales/orders/finish'
import { orders } from '../server/sales/orders/tables'
import { bookPayment, openPayment } from '../server/sales/payments/settle'
import { expect, Phone, test } from './phone'

async function pickPlace({ page }: Phone) {
  await page.getByLabel('搜索地点').fill('桂语')
  await page.getByRole('button', { name: '桂语花园' }).click()
}

/** Today, at the last minute that there is. */
async function pickTime({ top }: Phone, day: RegExp, time: RegExp) {
  await top.getByRole('button', { name: day }).click()
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await top.getByRole('button', { name: time }).click()
  const wheels = top.getByRole('dialog')
  await wheels.getByRole('button', { name: '23' }).first().click()
  // Too far down the wheel for a finger.
  await wheels.getByRole('button', { name: '59' }).dispatchEvent('click')
  await wheels.getByRole('button', { name: '确定' }).click()
}

const tap = ({ top }: Phone, name: string | RegExp) => top.getByRole('button', { name }).last().click()

/** The map knows the building alone. */
const giveDoor = ({ top }: Phone) => top.getByLabel('门牌号').fill('3栋502')

interface Kind {
  kind: string
  shop: number
  page: string
  order: (phone: Phone) => Promise<void>
  /** What the resident reads once it is ordered, and on the order's page. */
  success: string
  state: string
  next: string
  /** What the shop reads. */
  shopNext: string
  pay: string
  due: string
}
const visit = { state: '待到店', next: '请按时到店核销', success: '请前往门店，向商家出示此页面' }

const kinds: Kind[] = [
  {
    ...visit, kind: 'goods to pick up', shop: 15, page: 'product-retail?id=1504', success: '营业时间内来取，要提前做的先打电话，到店请出示核销码', next: '营业时间内来取，要提前做的先打电话', shopNext: '营业时间内来取。备好货，客人到店出示核销码', pay: '到店付¥19', due: '待收¥19',
    async order(phone) {
      await tap(phone, '加入购物车')
      await tap(phone, '确认预订')
    },
  },
  {
    kind: 'goods delivered', shop: 15, page: 'product-retail?id=1504', success: '送到桂语花园3栋502，时间请电话与商家确认', state: '待送达', next: '送到桂语花园3栋502', shopNext: '送到桂语花园3栋502，送到后请客人出示核销码',
    pay: '送到后付¥19', due: '待收¥19',
    async order(phone) {
      await phone.top.getByRole('radio', { name: '同城配送' }).click()
      await tap(phone, '加入购物车')
      await tap(phone, '点击选择配送地址')
      await pickPlace(phone)
      await giveDoor(phone)
      await tap(phone, '确认预订')
    },
  },
  {
    ...visit, kind: 'a service in the shop', shop: 23, page: 'product-service?id=2301', shopNext: '客人到店出示核销码', pay: '到店付¥38', due: '待收¥38',
    async order(phone) {
      await pickTime(phone, /预约日期/, /预约时间/)
      await tap(phone, '立即预约')
      await tap(phone, '确认预约')
    },
  },
  {
    kind: 'a service at home', shop: 31, page: 'product-home-service?id=3102', success: '今天23:59上门：桂语花园3栋502', state: '待上门', next: '今天23:59上门：桂语花园3栋502',
    shopNext: '今天23:59上门：桂语花园3栋502，做完后请客人出示核销码', pay: '上门后付¥', due: '待收¥',
    async order(phone) {
      await pickTime(phone, /上门日期/, /上门时间/)
      await tap(phone, /服务地址/)
      await pickPlace(phone)
      await giveDoor(phone)
      await phone.top.getByRole('checkbox', { name: /我同意授权商家/ }).check()
      await tap(phone, '预约上门')
      await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/confirm-booking')
      await tap(phone, '预约上门')
    },
  },
  {
    ...visit, kind: 'food taken away', shop: 1, page: 'product-food?id=101', shopNext: '备好货，客人到店出示核销码', pay: '到店付¥15', due: '待收¥15',
    async order(phone) {
      await phone.top.getByRole('radio', { name: '到店自取' }).click()
      await pickTime(phone, /预约日期/, /取餐时间/)
      await phone.top.getByRole('navigation').getByRole('button').last().click()
      await tap(phone, '提交订单')
    },
  },
  {
    kind: 'food delivered', shop: 1, page: 'product-food?id=101', success: '送到桂语花园3栋502，时间请电话与商家确认', state: '待送达', next: '送到桂语花园3栋502', shopNext: '送到桂语花园3栋502，送到后请客人出示核销码',
    pay: '送到后付¥15', due: '待收¥15',
    async order(phone) {
      await tap(phone, /配送地址/)
      await pickPlace(phone)
      await tap(phone, '点外卖')
      await giveDoor(phone)
      await tap(phone, '提交订单')
    },
  },
  {
    ...visit, kind: 'a table', shop: 1, page: 'booking?business_id=1&business_type=4&business_name=%E5%AE%89%E5%AE%B6&product_name=%E5%A5%B6%E8%8C%B6&price=15', success: '请按时到店，出示预约码',
    shopNext: '留好位子，客人到店出示核销码', pay: '价格待定', due: '价格待定',
    async order(phone) {
      await expect(phone.top).not.toContainText('奶茶')
      await pickTime(phone, /选择日期/, /选择时间/)
      await tap(phone, '确认预约')
    },
  },
]

for (const { kind, shop: shopId, page, order, success, state, next, shopNext, pay, due } of kinds) {
  test(`${kind}: both sides say the same`, async ({ phone, browser }) => {
    const { store } = phone.backend
    store.change(shops, shopId, { hours: '00:00-23:59' })
    store.change(merchants, 1, { shopId })
    const shop = new Phone(await (await browser.newContext({ viewport: { width: 390, height: 844 }, timezoneId: 'Asia/Shanghai' })).newPage(), phone.backend)
    await shop.agree()
    await shop.login('merchant')
    await phone.login('member')

    await phone.open(`/pages/mall/${page}`)
    await order(phone)
    await expect(phone.top).toContainText(success)
    const booked = store.first(orders, { memberId: 1, shopId }, '-id')!
    await expect(phone.top).toContainText(booked.verifyCode)

    const bothSay = async (own: string[], shops: string[]) => {
      await phone.open(`/pages/my/my-order-detail?id=${booked.id}`)
      for (const text of own) await expect(phone.top).toContainText(text)
      await shop.open('/pages/merchant/booking-list')
      const row = shop.top.getByRole('article').filter({ hasText: booked.number })
      for (const text of shops) await expect(row).toContainText(text)
      await phone.page.reload()
      await shop.page.reload()
    }
    await bothSay([state, next, pay], [state, shopNext, due])

    bookPayment(store, openPayment(store, { shopId, memberId: 1, amount: booked.total || 3000 }, [booked]))
    const sum = due.replace('待收', '共')
    await bothSay([state, sum, '在App付过¥'], [state, sum, '在App付过¥'])

    await shop.open('/pages/merchant/coupon-verify')
    await shop.top.getByLabel('券码').fill(booked.number)
    await shop.top.getByRole('button', { name: '确认核销' }).click()
    for (const text of ['核销成功', sum, '在App付过¥']) await expect(shop.top).toContainText(text)
    await bothSay(['已核销', '订单已完成', '在App付过¥'], ['已核销', '在App付过¥'])
    await tap(phone, '再次预约')
    await expect(phone.top).toHaveAttribute('data-page', `pages/mall/${page.split('?')[0]}`)
  })
}

test('an order that is written off while its resident shows the code says so by itself', async ({ phone }) => {
  const { store } = phone.backend
  await phone.login('member')
  await phone.page.clock.install()
  for (const [verifyCode, page] of [['12345678', 'my-order-detail?id='], ['23456789', 'my-order?id=']]) {
    const order = store.add(orders, { number: verifyCode, verifyCode, shopId: 1, memberId: 1, type: 2, total: 1800 })
    await phone.open(`/pages/my/${page}${order.id}`)
    const code = phone.top.getByLabel(verifyCode)
    await expect(code).toBeVisible()
    finishOrder(store, order)
    await phone.page.clock.fastForward(61_000)
    await expect(code).toBeHidden()
    await expect(phone.top).toContainText('已核销')
  }
})
