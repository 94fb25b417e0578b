/** A merchant and the people who buy from them. */
import { cards } from '../server/loyalty/cards/tables'
import { expect, test } from './phone'

test('a member at the counter is found by their card, gets money on it, and finds it in their history', async ({ phone }) => {
  await phone.login('merchant')
  const card = phone.backend.store.first(cards, { shopId: 1, kind: 1, disabled: false })!
  await phone.open('/pages/ai-member/member-code')
  await phone.top.getByLabel('会员码').fill('MC0000000000')
  await phone.top.getByRole('button', { name: '确认' }).click()
  await expect(phone.toast('没有找到这位会员，请核对会员卡号或会员ID')).toBeVisible()
  await phone.top.getByLabel('会员码').fill(card.number)
  await phone.top.getByRole('button', { name: '确认' }).click()

  await expect(phone.top.getByText(card.number)).toBeVisible()
  await phone.top.getByRole('button', { name: '充值' }).first().click()
  const dialog = phone.top.getByRole('dialog')
  await dialog.getByRole('button', { name: '确认充值' }).click()
  await expect(phone.toast('请输入有效金额')).toBeVisible()
  await dialog.getByLabel('充值金额').fill('12.5')
  await dialog.getByRole('button', { name: '确认充值' }).click()
  await expect(phone.top.getByText(`余额 ¥${(card.balance / 100 + 12.5).toFixed(2)}`)).toBeVisible()

  await phone.top.getByRole('button', { name: '会员记录' }).click()
  await phone.top.getByRole('tab', { name: '充值' }).click()
  await expect(phone.top.getByText('+¥12.50')).toBeVisible()
})

test('a shop words its members: a tag is made, given, asked for and thrown away', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/ai-member/member-tags')
  await phone.top.getByRole('button', { name: '创建标签' }).click()
  const dialog = phone.top.getByRole('dialog')
  await dialog.getByLabel('标签名称').fill('爱靠窗')
  await dialog.getByRole('button', { name: '创建' }).click()
  await expect(phone.top.getByRole('button', { name: /爱靠窗 ?0/ })).toBeVisible()

  const row = phone.top.getByRole('button', { name: '+ 标签' }).first()
  await row.click()
  await dialog.getByText('爱靠窗').click()
  await dialog.getByRole('button', { name: '保存' }).click()
  await phone.top.getByRole('button', { name: /爱靠窗 ?1人/ }).click()
  await expect(phone.top.getByRole('button', { name: '+ 标签' })).toHaveCount(1)

  await phone.top.getByRole('button', { name: '删除爱靠窗' }).click()
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(phone.top.getByText('爱靠窗')).toHaveCount(0)
  expect(await phone.top.getByRole('button', { name: '+ 标签' }).count()).toBeGreaterThan(1)
})

test('a recharge plan is made, changed, paused and deleted', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/ai-member/recharge-plan')
  await phone.top.getByRole('button', { name: '创建充值方案' }).click()
  await phone.top.getByLabel('方案名称').fill('充88送8')
  await phone.top.getByLabel('实付金额').fill('88')
  await phone.top.getByLabel('赠送金额').fill('8')
  await phone.top.getByRole('button', { name: '确认保存' }).click()
  const plan = phone.top.getByRole('article').filter({ hasText: '充88送8' })
  await expect(plan).toContainText('¥96')
  await plan.getByRole('button', { name: '编辑' }).click()
  await phone.top.getByLabel('赠送金额').fill('12')
  await phone.top.getByRole('button', { name: '确认保存' }).click()
  await expect(plan).toContainText('¥100')
  await plan.getByRole('button', { name: '停用' }).click()
  await expect(plan.getByRole('button', { name: '启用' })).toBeVisible()
  await plan.getByRole('button', { name: '删除' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(plan).toHaveCount(0)
})
