/** One member card, seen from both sides: defined, bought, filled, shown, used up at the counter. */
import { products } from '../server/catalog/products/tables'
import { shops } from '../server/catalog/shops/tables'
import { dayOf } from '../server/core/town-time'
import { cards } from '../server/loyalty/cards/tables'
import { joinShop } from '../server/loyalty/members/membership'
import { shopFigures } from '../server/sales/figures'
import { orderStatus } from '../server/sales/orders/status'
import { orders } from '../server/sales/orders/tables'
import { fenToYuan } from '../src/shared/format'
import { expect, Phone, test } from './phone'

/** songzhu, who sells massages. */
const MERCHANT = 3
const SHOP = 25

async function counter({ page, backend }: Phone): Promise<Phone> {
  const context = await page.context().browser()!.newContext({ viewport: { width: 390, height: 844 }, timezoneId: 'Asia/Shanghai' })
  const shop = new Phone(await context.newPage(), backend)
  await shop.agree()
  await shop.login('merchant', MERCHANT)
  return shop
}

const simulated = (phone: Phone, service: string, answer: string) => phone.page.getByRole('dialog', { name: service }).getByRole('button', { name: answer }).click()

test('a card that a merchant defines is bought, filled and shown by a resident, and taken off at the counter', async ({ phone }) => {
  const shop = await counter(phone)
  await shop.open('/pages/merchant/card-template-list')
  await shop.top.getByRole('button', { name: '创建卡模板' }).click()
  const create = shop.top.getByRole('button', { name: '创建卡模板' })
  await shop.top.getByLabel('卡名称').fill('体验储值卡')
  await shop.top.getByLabel('售价（元）').fill('45')
  await create.click()
  await expect(shop.toast('请输入面值')).toBeVisible()
  await expect(shop.top.getByLabel('面值（元）')).toBeFocused()
  await shop.top.getByLabel('面值（元）').fill('50')
  await shop.top.getByLabel('赠送金额（元）').fill('5')
  await expect(shop.top.getByText('用户花 ¥45 购买，卡内到账 ¥55.00')).toBeVisible()
  await create.click()
  await expect(shop.top.getByText('面值 ¥50 (送¥5)')).toBeVisible()

  // A phone that stays on the counter hears of cards, too.
  const till = await counter(phone)
  await till.open('/pages/merchant/payment/voice')
  await expect(till.top.getByText('已连接')).toBeVisible()
  const [{ takings }] = shopFigures(phone.backend.store, SHOP, dayOf(), dayOf()).days

  await phone.login('member', 2)
  await phone.open(`/pages/my/card-shop?business_id=${SHOP}`)
  await phone.top.getByRole('article').filter({ hasText: '体验储值卡' }).getByRole('button', { name: '立即开通' }).click()
  await simulated(phone, '微信支付', '支付 ¥45.00')
  await expect(phone.toast('开卡成功')).toBeVisible()
  await expect(till.top.getByText('办卡：体验储值卡')).toBeVisible()

  await phone.open('/pages/my/my-cards')
  await phone.top.getByRole('button', { name: '体验储值卡' }).click()
  const sheet = phone.top.getByRole('dialog', { name: '体验储值卡' })
  await expect(sheet.getByRole('img', { name: '二维码' })).toBeVisible()
  await sheet.getByRole('button', { name: '充值' }).click()
  await phone.top.getByRole('radio', { name: /1000元/ }).click()
  await expect(phone.top.getByText('¥1205.00')).toBeVisible()
  await phone.top.getByLabel('自定义金额').fill('20')
  await phone.top.getByRole('button', { name: '确认充值 ¥20.00' }).dblclick()
  await simulated(phone, '微信支付', '支付 ¥20.00')
  await expect(phone.top.getByText('¥75.00')).toBeVisible()
  await expect(till.top.getByText('充值：体验储值卡')).toBeVisible()
  await expect(till.top.getByText(`¥${fenToYuan(takings + 6500)}`)).toBeVisible()
  await till.page.context().close()

  // The reply gets lost on its way: the sum was taken, and a second tap takes no other, though the order that it paid is asked about no more.
  const { store } = phone.backend
  const { number } = store.first(cards, { shopId: SHOP, memberId: 2 })!
  const lines = [{ productId: 2502, name: '足部按摩', choices: [], price: 3000, quantity: 1 }]
  const order = store.add(orders, { number: 'massage', verifyCode: 'massage', shopId: SHOP, memberId: 2, type: 2, total: 3000, lines })
  await shop.open(`/pages/merchant/card-verify?card_no=${number}`)
  await shop.top.getByRole('checkbox', { name: '足部按摩 ¥30' }).click()
  await expect(shop.top.getByLabel(/消费金额/)).toHaveValue('30')
  await shop.page.route('**/api/card/verify', async route => {
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await shop.top.getByRole('button', { name: '确认核销' }).click()
  await expect(shop.toast('核销失败')).toBeVisible()
  await expect(shop.top.getByText('¥45.00')).toBeVisible()
  await shop.page.reload()
  await shop.top.getByLabel(/消费金额/).fill('30')
  await shop.top.getByRole('button', { name: '确认核销' }).click()
  await expect(shop.top.getByRole('heading', { name: /已经办好，没有重复办理/ })).toBeVisible()
  await expect(shop.top.getByText('消费 ¥30，余额 ¥45.00')).toBeVisible()
  expect(orderStatus(store, order).pay).toMatchObject({ shop: '共¥30', paid: expect.stringMatching(/用体验储值卡付过¥30$/) })
  await shop.top.getByRole('button', { name: '继续核销' }).click()

  // Now they mean the next one.
  await shop.top.getByLabel('卡号').fill(number)
  await shop.top.getByRole('button', { name: '查询会员卡' }).click()
  await shop.top.getByLabel(/消费金额/).fill('30')
  await shop.top.getByRole('button', { name: '确认核销' }).click()
  await expect(shop.top.getByRole('heading', { name: '核销成功' })).toBeVisible()
  await expect(shop.top.getByText('消费 ¥30，余额 ¥15.00')).toBeVisible()
  await shop.top.getByRole('button', { name: '继续核销' }).click()
  await expect(shop.top.getByLabel('卡号')).toHaveValue('')

  await shop.open('/pages/merchant/card-logs?tab=consume&filter=today')
  await expect(shop.top.getByRole('article').first()).toContainText('-¥30.00')
  await shop.top.getByRole('tab', { name: '充值流水' }).click()
  await expect(shop.top.getByRole('article')).toHaveCount(1)
  await expect(shop.top.getByRole('article')).toContainText('+¥20.00')
  await shop.page.context().close()
})

test('a merchant hands a card to a member without a phone; one whose terms didn’t come can’t be saved, and a new one is of a kind that their trade has', async ({ phone }) => {
  const { store } = phone.backend
  const silent = store.db.all<{ id: number; nickname: string }>('select id, nickname from members where phone is null and guestDevice is null' as never)[0]
  joinShop(store, SHOP, silent.id)
  await phone.login('merchant', MERCHANT)
  await phone.open('/pages/merchant/card-template-list')
  await phone.top.getByRole('article').filter({ hasText: '肩颈舒缓十次卡' }).getByRole('button', { name: '开卡' }).click()
  const sheet = phone.top.getByRole('dialog', { name: '手动开卡' })
  await sheet.getByRole('searchbox').fill(silent.nickname)
  await sheet.getByRole('button', { name: `${silent.nickname} 未绑定手机 0次到店` }).click()
  await expect(sheet.getByRole('button', { name: '确认开卡' })).toBeDisabled()
  await sheet.getByLabel('补充手机号').fill('13700000009')
  await sheet.getByRole('button', { name: '确认开卡' }).click()
  await expect(phone.toast('开卡成功')).toBeVisible()
  expect(store.first(cards, { memberId: silent.id }, '-id')).toMatchObject({ name: '肩颈舒缓十次卡', usesLeft: 10 })

  await phone.page.route('**/api/card-template/detail/*', route => route.abort(), { times: 1 })
  await phone.top.getByRole('article').filter({ hasText: '肩颈舒缓十次卡' }).getByRole('button', { name: '编辑' }).click()
  await expect(phone.top.getByText('加载失败')).toBeVisible()
  await expect(phone.top.getByRole('button', { name: '保存修改' })).toBeHidden()
  await phone.top.getByRole('button', { name: '重新加载' }).click()
  await phone.top.getByRole('button', { name: '关联服务项目' }).click()
  const { name } = store.first(products, { shopId: SHOP, onSale: true }, '-id')!
  await phone.top.getByRole('dialog', { name: '选择服务项目' }).getByRole('radio', { name }).click()
  await phone.top.getByRole('button', { name: '保存修改' }).click()
  await expect(phone.top.getByText(`10次卡 · ${name}`)).toBeVisible()

  // A school sells no money to fill up.
  store.change(shops, SHOP, { industryCode: 'education' })
  await phone.open('/pages/merchant/card-template-edit')
  await expect(phone.top.getByRole('radio', { name: /次卡/ })).toBeChecked()
  await expect(phone.top.getByLabel('总次数')).toBeVisible()
})
