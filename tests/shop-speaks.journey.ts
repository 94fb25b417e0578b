/** A shop speaks to its people: coupons, red packets, notices and notices, from its side to theirs. */
import { balanceOf, walletOf } from '../server/billing/money/ledger'
import { runCommand } from '../server/core/commands'
import { notices } from '../server/messaging/notices/tables'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { welcomes } from '../server/promotion/newcomers/tables'
import { expect, type Phone, test } from './phone'

const button = (phone: Phone, name: string | RegExp) => phone.top.getByRole('button', { name, exact: typeof name === 'string' })
const redpacketWallet = ({ backend }: Phone) => balanceOf(backend.store, walletOf('redpackets', 1))

test('a coupon is made from a template, handed into a conversation, and taken at the counter', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/coupon-list')
  await button(phone, '创建优惠券').click()
  await button(phone, '快捷建券').click()
  await phone.top.getByRole('listitem').filter({ hasText: '新客锁客券' }).getByRole('button', { name: '一键创建' }).click()
  await button(phone, '知道了').click()
  await phone.page.goBack()
  await expect(phone.top.getByRole('article').first()).toContainText('新客锁客券')
  await expect(phone.top.getByRole('article').first()).toContainText('满10减1')

  await phone.open('/pages/merchant/customer-msg')
  await button(phone, /桂花糕不加糖/).click()
  await phone.top.getByLabel('回复内容').fill('伞在吧台，随时来拿')
  await button(phone, '发送').click()
  await expect(phone.top.getByText('伞在吧台，随时来拿')).toBeInViewport()
  await button(phone, '发放优惠券').click()
  await phone.top.getByRole('radio', { name: /新客锁客券/ }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '发放优惠券' }).click()
  await expect(phone.top.getByText('🎁 已为您发放优惠券「新客锁客券」')).toBeInViewport()
  await phone.page.goBack()
  await expect(button(phone, /桂花糕不加糖/).getByText(/^\d$/)).toBeHidden()

  const claim = phone.backend.store.first(claims, { memberId: 5 }, '-id')!
  await phone.open(`/pages/merchant/coupon-verify?code=${claim.code}`)
  await expect(phone.top.getByText('核销成功')).toBeVisible()
  await button(phone, '继续核销').click()
  await phone.top.getByLabel('券码').fill(claim.code)
  await button(phone, '确认核销').click()
  await expect(phone.top.getByText(/该券已于.*使用/)).toBeVisible()
})

test('the wallet is filled, pays for a campaign, and gets back what nobody claimed', async ({ phone }) => {
  await phone.login('merchant')
  await phone.login('member', 2)
  await phone.open('/pages/merchant/redpacket-wallet')
  const before = redpacketWallet(phone)
  await button(phone, '充值').click()
  for (const outcome of ['取消支付', '支付 ¥102.04']) {
    await button(phone, '确认充值').click()
    await phone.page.getByRole('button', { name: outcome }).click()
    await expect(phone.toast(outcome === '取消支付' ? '已取消支付' : '充值成功')).toBeVisible()
  }
  await expect(phone.top.getByText('红包充值').first()).toBeVisible()
  expect(redpacketWallet(phone)).toBe(before + 10000)

  await button(phone, '发红包').click()
  await phone.top.getByLabel('红包标题').fill('进店有礼')
  await phone.top.getByLabel('单个红包金额').fill('25')
  await expect(phone.top.getByLabel('单个红包金额')).toHaveValue('10')
  await phone.top.getByLabel('单个红包金额').fill('1.5')
  await button(phone, '+10').click()
  await expect(phone.top.getByText('¥30.00', { exact: true })).toBeVisible()
  await button(phone, '确认创建并冻结资金').click()

  const campaign = phone.top.getByRole('article').filter({ hasText: '进店有礼' })
  await expect(campaign).toContainText('已领 0/20个')
  expect(redpacketWallet(phone)).toBe(before + 7000)
  await campaign.getByRole('button', { name: '停用' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(campaign).toContainText('已停用')
  expect(redpacketWallet(phone)).toBe(before + 10000)
})

test('a notice reaches the member who was picked, and they claim what it brings; who has had this month’s coupon is left out, which is told', async ({ phone }) => {
  const { store } = phone.backend
  const { id } = store.first(coupons, { title: '到店代金券' })!
  store.add(notices, { shopId: 1, memberId: 5, title: '昨天的券', text: '', couponId: id })
  await phone.login('merchant')
  await phone.login('member', 3)
  await phone.open('/pages/merchant/notice-send?type=recall')
  await phone.top.getByRole('radio', { name: '指定会员' }).click()
  await phone.top.getByRole('checkbox', { name: /河边跑步的鱼/ }).click()
  await phone.top.getByRole('checkbox', { name: /桂花糕不加糖/ }).click()
  await button(phone, '确定（2）').click()
  await phone.top.getByRole('switch').click()
  await phone.top.getByRole('radio', { name: /到店代金券/ }).click()
  await button(phone, '立即发送').click()
  await phone.top.getByText('将发送给选中的 2 位会员中的 1 位，其余已领过此券，或本月已收到过站内信优惠券。确定吗？').waitFor()
  await button(phone, '确定').click()
  await expect(phone.toast('发送成功，1位会员收到')).toBeVisible()

  await phone.open('/pages/chat/messages')
  await button(phone, /老客专属召回券/).click()
  await button(phone, '立即领取').click()
  await expect(button(phone, '已领取')).toBeVisible()
  expect(store.count(claims, { couponId: id, memberId: 3 })).toBe(1)
})

test('what new members get isn’t saved over settings that couldn’t be read', async ({ phone }) => {
  await phone.login('merchant')
  await phone.page.route('**/coupon-config*', route => route.abort())
  await phone.open('/pages/merchant/newbie-coupon')
  await expect(button(phone, '重新加载')).toBeVisible()
  await expect(button(phone, '保存配置')).toHaveCount(0)
  await phone.page.unroute('**/coupon-config*')
  await button(phone, '重新加载').click()
  await phone.top.getByRole('switch').first().check()
  await button(phone, '快捷创建新券').click()
  await phone.top.getByRole('listitem').filter({ hasText: '会员折扣券' }).getByRole('button', { name: '一键创建并选用' }).click()
  await expect(phone.top.getByLabel('折扣（折）')).toHaveValue('8.8')
  // A sum typed over a chosen coupon's is what they get.
  await button(phone, /已有优惠券/).click()
  await phone.top.getByRole('button', { name: /到店代金券/ }).click()
  await phone.top.getByLabel('券面额（元）').fill('12')
  await button(phone, '保存配置').click()
  await expect.poll(() => phone.backend.store.first(welcomes, { shopId: 1 })?.value).toBe(1200)
})

test('a frozen resident reads why, and explains themselves', async ({ phone }) => {
  runCommand(phone.backend, ['freeze', '1', '一天内领取了三十个红包'])
  await phone.login('member')
  await phone.open('/pages/square-coupon/index')
  await button(phone, /奶茶红包/).click()
  await button(phone, '立即领取').click()
  await expect(phone.toast('您的账号暂时不能领取红包，可以提交申诉')).toBeVisible()
  await expect(phone.top.getByText('一天内领取了三十个红包')).toBeVisible()
  await phone.top.getByLabel('申诉理由').fill('我在夜市帮老人们演示怎么领红包，不是刷的，以后会注意。')
  await button(phone, '提交申诉').click()
  await button(phone, '知道了').click()
  await expect(phone.top.getByText('账号正常')).toBeVisible()
  await expect(phone.top.getByText('已解封', { exact: true })).toBeVisible()
})
