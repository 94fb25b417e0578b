/** A resident books, and says how it was. */
import { gt } from 'drizzle-orm'
import { shops as townShops } from '../server/catalog/shops/tables'
import { runCommand } from '../server/core/commands'
import { cartLines } from '../server/sales/cart/tables'
import { orders } from '../server/sales/orders/tables'
import { expect, type Phone, test } from './phone'

const tomorrow = new Date(Date.now() + 24 * 3600_000).toLocaleDateString('sv')
const openForm = (phone: Phone, query: string) => phone.open(`/pages/mall/booking?dinein_time=${tomorrow}%2018:30&${query}`)
const submit = ({ top }: Phone) => top.getByRole('button', { name: '确认预约' })
const begun = new Date().toISOString()
/** Those of the journey, without the sample town's past. */
const bookings = ({ backend }: Phone) => backend.store.all(orders, gt(orders.createdAt, begun))

async function giveContact({ top }: Phone) {
  await top.getByLabel('电话').fill('13800000009')
  await top.getByLabel('地址').fill('淦河大道1号')
}

const shops: { kind: string; product: number; choose: (phone: Phone) => Promise<void>; fill: (phone: Phone) => Promise<void>; booked: object }[] = [
  {
    kind: 'retail', product: 1601,
    choose: ({ top }) => top.getByRole('radio', { name: '整箱10斤' }).click(),
    async fill(phone) {
      await expect(phone.top.getByText('¥48')).toBeVisible()
      await expect(phone.top.getByText('规格：整箱10斤')).toBeVisible()
      await phone.top.getByRole('radio', { name: '商家配送' }).click()
      await giveContact(phone)
    },
    booked: { type: 1, lines: [{ choices: ['整箱10斤'], price: 4800 }], phone: '13800000009', address: '淦河大道1号' },
  },
  {
    kind: 'in-store service', product: 2301,
    choose: ({ top }) => top.getByRole('radio', { name: '小满' }).click(),
    async fill({ top }) {
      await expect(top.getByText('技师：小满')).toBeVisible()
      await top.getByRole('button', { name: '增加' }).click()
    },
    booked: { type: 2, people: 2, technicianId: 232 },
  },
  {
    kind: 'home service', product: 3102,
    async choose({ top, page }) {
      await expect(top.getByRole('button', { name: '预约上门' })).toBeDisabled()
      await top.getByRole('checkbox', { name: '我同意授权商户' }).click()
      await top.getByRole('button', { name: '服务地址' }).click()
      await page.getByLabel('搜索地点').fill('桂语')
      await page.getByRole('button', { name: '桂语花园' }).click()
    },
    async fill({ top }) {
      await top.getByRole('button', { name: '同意并提供' }).click()
      await expect(top.getByLabel('电话')).toHaveValue('13800000001')
      await top.getByLabel('门牌号').fill('3栋502')
    },
    booked: { type: 3, phone: '13800000001', address: '咸宁市咸安区金桂路26号桂语花园3栋502' },
  },
  {
    kind: 'food, at the door', product: 101,
    choose: ({ top }) => expect(top.getByRole('radio', { name: '外卖配送' })).toBeChecked(),
    async fill(phone) {
      await phone.top.getByRole('button', { name: '同意并提供' }).click()
      await giveContact(phone)
    },
    booked: { type: 4, lines: [{ productId: 101, price: 1500 }], address: '淦河大道1号' },
  },
  {
    kind: 'food, at a table', product: 101,
    async choose({ top }) {
      await top.getByRole('radio', { name: '堂食预订' }).click()
      await top.getByRole('button', { name: '增加' }).click()
    },
    fill: ({ top }) => top.getByLabel('备注').fill('不要"香菜" <b>100%</b> 😀'),
    booked: { type: 4, people: 3, lines: [], remark: '不要"香菜" <b>100%</b> 😀' },
  },
]

for (const { kind, product, choose, fill, booked } of shops) {
  test(`a booking at a shop of the kind ${kind} starts at its product and ends with a code`, async ({ phone }) => {
    // Any time of today that is still to come will do.
    phone.backend.store.change(townShops, Math.floor(product / 100), { hours: '00:00-23:59' })
    await phone.login('member')
    await phone.open(`/pages/mall/product-detail?id=${product}`)
    await choose(phone)
    await phone.top.getByRole('navigation').getByRole('button').last().click()
    await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/booking')
    await fill(phone)

    await submit(phone).click()
    await expect(phone.toast('请选择预约日期')).toBeVisible()
    await phone.top.getByRole('button', { name: '选择日期' }).click()
    await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
    await phone.top.getByRole('button', { name: '选择时间' }).click()
    const wheels = phone.top.getByRole('dialog')
    await wheels.getByRole('button', { name: '23' }).first().click()
    // Too far down the wheel for a finger.
    await wheels.getByRole('button', { name: '59' }).dispatchEvent('click')
    await wheels.getByRole('button', { name: '确定' }).click()
    await submit(phone).click()

    await expect(phone.top.getByRole('dialog')).toContainText('预约成功')
    const [booking] = bookings(phone)
    expect(booking).toMatchObject({ memberId: 1, shopId: Math.floor(product / 100), time: '23:59', ...booked })
    await expect(phone.top.getByRole('dialog')).toContainText(booking.verifyCode)
  })
}

test('whoever books a table or sends off their cart can be called by the shop, until they were there', async ({ phone }) => {
  phone.backend.store.add(cartLines, { memberId: 1, productId: 101, quantity: 1 })
  for (const kind of ['member', 'merchant', 'staff'] as const) await phone.login(kind)
  await openForm(phone, 'business_id=1&business_type=4')
  await expect(phone.top).toContainText('服务完成后，您的联系方式将自动隐藏')
  await phone.top.getByLabel('联系电话').fill('139')
  await submit(phone).click()
  await expect(phone.toast('请输入正确的手机号')).toBeVisible()
  await phone.top.getByLabel('联系电话').fill('13900000009')
  await submit(phone).click()
  await expect(phone.top.getByRole('dialog')).toContainText('预约成功')
  await phone.open('/pages/mall/cart')
  await expect(phone.top).toContainText('服务完成后，您的联系方式将自动隐藏')
  await phone.top.getByRole('button', { name: /提交预订/ }).click()
  await expect(phone.top.getByRole('dialog')).toContainText('预订成功')

  const rows = phone.top.getByRole('article')
  await phone.open('/pages/merchant/booking-list')
  await expect(rows.nth(0)).toContainText('营业时间内来取。备好货')
  await expect(rows.nth(0)).toContainText('电话:13800000001')
  await expect(rows.nth(1)).toContainText('电话:13900000009')
  for (const number of ['13800000001', '13900000009']) {
    await phone.open('/pages/merchant/staff-verify')
    await phone.top.getByRole('button', { name: number }).first().click()
    await phone.top.getByRole('button', { name: '确认核销' }).click()
    await expect(phone.top.getByRole('dialog').last()).toContainText('核销成功')
  }
  await phone.open('/pages/merchant/booking-list')
  for (const row of [rows.nth(0), rows.nth(1)]) await expect(row).toContainText('电话:无')
  await expect(rows.nth(0)).not.toContainText('营业时间内来取')
})

test('a form outlives what goes wrong, and an impatient thumb books once', async ({ phone }) => {
  await phone.login('member')
  await openForm(phone, 'business_id=15&product_id=1501&business_name=100%25%20%22%E9%9D%92%E7%A6%BE%22&price=9.90')
  await expect(phone.top.getByText('100% "青禾"')).toBeVisible()
  await phone.top.getByRole('radio', { name: '商家配送' }).click()
  await giveContact(phone)
  await phone.top.getByLabel('电话').fill('1380000000')
  await submit(phone).click()
  await expect(phone.toast('请输入正确的手机号')).toBeVisible()
  await phone.top.getByLabel('电话').fill('13800000009')

  // The shop has raised its price since: nothing is booked before they have seen it.
  await submit(phone).click()
  await expect(phone.toast('价格有变动，请确认新的金额')).toBeVisible()
  await expect(phone.top).toContainText('¥39')
  await phone.page.route('**/api/booking/submit', route => route.abort(), { times: 1 })
  await submit(phone).click()
  await expect(phone.toast('网络错误，请重试')).toBeVisible()
  await expect(phone.top.getByLabel('地址')).toHaveValue('淦河大道1号')

  const open = (hours: string) => phone.backend.store.change(townShops, 15, { hours })
  open('09:00-10:00')
  await submit(phone).click()
  await expect(phone.toast('该时间不营业')).toBeVisible()
  await expect(phone.top.locator('[data-missing]')).toContainText('选择时间')
  open('00:00-23:59')

  await submit(phone).dblclick()
  await expect(phone.top.getByRole('dialog')).toContainText('预约成功')
  expect(bookings(phone)).toHaveLength(1)
})

test('a review is seen once it has been published, with the photos that could be sent', async ({ phone }) => {
  await phone.login('member')
  await openForm(phone, 'business_id=10&business_type=4&business_name=%E5%B0%8F%E6%91%8A')
  await submit(phone).click()
  await phone.top.getByRole('button', { name: '去评价' }).click()
  await phone.top.getByRole('radio', { name: '4星' }).click()
  await phone.top.getByLabel('评价内容').fill('汤很鲜 <i>“真的”</i>')
  const picker = phone.page.waitForEvent('filechooser')
  await phone.top.getByRole('button', { name: '添加图片' }).click()
  await (await picker).setFiles(['lucky-bag', 'default-store', 'default-product'].map(name => `public/static/${name}.png`))
  await expect(phone.top.getByRole('button', { name: '查看第3张图片' })).toBeVisible()

  let uploads = 0
  await phone.page.route('**/api/upload/image', route => ++uploads === 2 ? route.abort() : route.continue())
  await phone.top.getByRole('button', { name: '发表评价' }).click()
  await expect(phone.toast('评价已提交，审核中（第2张图片未能上传）')).toBeVisible()
  await expect(phone.top).not.toHaveAttribute('data-page', 'pages/mall/review-create')

  await phone.open('/pages/mall/review-list?business_id=10')
  await expect(phone.top).toContainText('共 1 条评价')
  const [number] = runCommand(phone.backend, ['publish-reviews']).split(' ')
  runCommand(phone.backend, ['publish-reviews', number])
  await phone.page.reload()
  await expect(phone.top).toContainText('共 2 条评价')
  const review = phone.top.getByRole('article').first()
  await expect(review).toContainText('汤很鲜 <i>“真的”</i>')
  await expect(review.getByRole('img', { name: '4星' })).toBeVisible()
  await review.getByRole('button', { name: '查看图片2' }).click()
  await expect(phone.page.getByText('2 / 2')).toBeVisible()
})
