/** The app works for a shop: what its merchant is told, agrees to, and sees come of it. */
import { cruises } from '../server/assistants/autopilot/tables'
import { shops } from '../server/catalog/shops/tables'
import { daysAgo } from '../server/core/sample/dates'
import { merchants } from '../server/identity/accounts/tables'
import { cardMoves } from '../server/loyalty/cards/tables'
import { shopMembers } from '../server/loyalty/members/tables'
import { notices } from '../server/messaging/notices/tables'
import { coupons } from '../server/promotion/coupons/tables'
import { orders } from '../server/sales/orders/tables'
import { payments } from '../server/sales/payments/tables'
import { recalculateAll } from '../server/sales/purchases/recalculate'
import { expect, test } from './phone'

test('a warning leads to the strategist, whose plan reaches members once', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/ai-member/command-center')
  await phone.top.getByRole('button', { name: '营收' }).first().click()
  await expect(phone.top.getByText('日均营收')).toBeVisible()
  await phone.top.getByRole('button', { name: '生成营销方案' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/ai-member/advice')

  await phone.open('/pages/ai-member/ai-strategist')
  await phone.top.getByRole('button', { name: '生成本周周报' }).click()
  await phone.top.getByRole('button', { name: '查看推荐方案 →' }).click()
  await phone.top.getByRole('button', { name: '预览' }).first().click()
  const dialog = phone.top.getByRole('dialog')
  await expect(dialog.getByText('——')).toBeVisible()
  const before = phone.backend.store.count(notices, { byAi: true })
  await dialog.getByRole('button', { name: '确认执行' }).click()
  await expect(phone.top.getByText('发送记录')).toBeVisible()
  expect(phone.backend.store.count(notices, { byAi: true })).toBeGreaterThan(before)
  await phone.top.getByRole('button', { name: '← 返回执行' }).click()
  await phone.top.getByRole('button', { name: '查看汇报' }).first().click()
  await expect(phone.top.getByText('发送记录')).toBeVisible()
})

test('a warning on the radar tells what it is about and leads to what helps, as do the cockpit’s quick entries', async ({ phone }) => {
  const { store } = phone.backend
  const best = store.first(shopMembers, { shopId: 1 }, '-spent')!
  const his = { shopId: 1, memberId: best.memberId }
  store.change(payments, his, { paidAt: daysAgo(40) })
  store.change(orders, { ...his, state: 'done' }, { doneAt: daysAgo(40) })
  store.change(cardMoves, his, { at: daysAgo(40) })
  recalculateAll(store)
  await phone.login('merchant')
  await phone.open('/pages/ai-member/command-center')
  await phone.top.getByRole('button', { name: '名VIP已30天未消费' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '一键召回' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/notice-send')
  await phone.open('/pages/ai-member/command-center')
  await phone.top.getByRole('button', { name: '话术库' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/ai-member/product-script')
})

test('behind a new shop’s stand-ins stand no figures of its own, and what got lost leaves a way on', async ({ phone }) => {
  const { store } = phone.backend
  const { id } = store.add(shops, { name: '新店', type: 1, categoryId: 4 })
  store.change(merchants, 2, { shopId: id })
  await phone.login('merchant', 2)
  await phone.open('/pages/ai-member/command-center')
  await phone.top.getByRole('button', { name: '营收' }).first().click()
  await expect(phone.top.getByRole('dialog')).toContainText('示例数据本周营收表现良好，环比上升15.3%')

  for (const path of ['daily-advice', 'ext/connections']) await phone.page.route(`**/${path}*`, route => route.abort(), { times: 1 })
  await phone.open('/pages/ai-member/advice')
  await phone.top.getByRole('button', { name: '立即生成建议' }).click()
  await expect(phone.top).toContainText('今日建议')
  await phone.open('/pages/external-connection/index')
  await phone.top.getByRole('button', { name: '重新加载' }).click()
  await expect(phone.top).toContainText('收银系统')
})

test('a merchant changes a rule of the cruise, and a value that can’t be is refused', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/ai-member/cruise-config')
  await phone.top.getByRole('button', { name: '沉睡唤醒' }).click()
  await phone.top.getByLabel('沉睡天数').fill('')
  await phone.top.getByRole('button', { name: '保存修改' }).click()
  await expect(phone.toast('请把内容填写完整')).toBeVisible()
  await phone.top.getByLabel('沉睡天数').fill('45')
  await phone.top.getByRole('button', { name: '保存修改' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/ai-member/cruise-config')
  const sleeper = phone.top.getByRole('switch', { name: '沉睡唤醒' })
  await sleeper.click()
  await expect(sleeper).not.toBeChecked()
})

test('a coupon that was just made for the square stays there when the cruise begins, and so does what another phone has changed', async ({ phone }) => {
  const { store } = phone.backend
  const { shopId } = store.find(merchants, 2)!
  store.change(coupons, { shopId }, { plaza: false })
  await phone.login('merchant', 2)
  await phone.open('/pages/ai-member/cruise-config')
  await expect(phone.top).toContainText('开启后广场上可展示本商户的券')
  await phone.top.getByRole('button', { name: '创建广场券' }).click()
  await phone.top.getByRole('button', { name: '快捷建券' }).click()
  await phone.top.getByRole('listitem').first().getByRole('button', { name: '一键创建' }).click()
  await phone.page.getByRole('button', { name: '知道了' }).click()
  await phone.page.goBack()
  await expect(phone.top).toContainText('广场上可领到本商户的券')
  await phone.top.getByRole('switch', { name: '自动巡航' }).click()
  await expect(phone.top).toContainText('AI正在全盘接管')
  expect(store.first(cruises, { shopId })).toMatchObject({ enabled: true, plaza: true })

  store.change(cruises, { shopId }, { plaza: false })
  await phone.top.getByRole('switch', { name: '自动巡航' }).click()
  await expect(phone.top).toContainText('开启后AI将自动执行营销策略')
  expect(store.first(cruises, { shopId })).toMatchObject({ enabled: false, plaza: false })
})
