/** What a merchant looks after when the shop is closed: who bought what, what the adviser knows, and outside services. */
import { openPayment, settlePayment } from '../server/sales/payments/settle'
import { expect, test } from './phone'

test('a payment that fits no product is named by its merchant', async ({ phone }) => {
  settlePayment(phone.backend, openPayment(phone.backend.store, { shopId: 1, memberId: 1, amount: 123456 }))
  await phone.login('merchant')
  await phone.open('/pages/ledger/index')
  await phone.top.getByRole('button', { name: '立即初始化' }).click()
  await expect(phone.top.getByText('价格映射表')).toBeVisible()
  await phone.top.getByRole('button', { name: '???' }).first().click()
  const dialog = phone.top.getByRole('dialog')
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(phone.toast('请选择或输入商品')).toBeVisible()
  await dialog.getByLabel('商品名称').fill('年会茶歇')
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(phone.top.getByText('年会茶歇')).toBeVisible()
  // Until the first customer comes, it is the whole day's takings too.
  await expect(phone.top.getByText('¥1234.56').last()).toBeVisible()
})

test('what the shop wrote down, its own adviser says', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/ai-member/knowledge')
  await phone.top.getByRole('button', { name: '添加知识' }).click()
  const dialog = phone.top.getByRole('dialog')
  await dialog.getByLabel('知识标题').fill('停车')
  await dialog.getByLabel('知识内容').fill('后院有六个车位，消费免费。')
  await dialog.getByRole('button', { name: '保存' }).click()
  await expect(phone.top.getByRole('article').filter({ hasText: '停车' })).toBeVisible()
  await phone.open('/pages/ai-member/index')
  await phone.top.getByRole('button', { name: '问AI军师' }).click()
  await dialog.getByLabel('问题').fill('客人问停车怎么办')
  await dialog.getByRole('button', { name: '发送' }).click()
  await expect(dialog.getByText('后院有六个车位')).toBeVisible()
})

test('an outside service is linked by its page, synchronised, paused and unlinked', async ({ phone, context }) => {
  await phone.login('merchant')
  await phone.open('/pages/external-connection/index')
  await phone.top.getByRole('button', { name: '外卖平台甲' }).click()
  const opened = context.waitForEvent('page')
  await phone.top.getByRole('button', { name: '前往授权' }).click()
  const agreement = await opened
  await agreement.getByRole('button', { name: '同意授权' }).click()
  await expect(agreement.getByText('授权成功')).toBeVisible()
  await agreement.close()
  await phone.open('/pages/external-connection/index')
  await phone.top.getByRole('button', { name: '外卖平台甲' }).click()
  await phone.top.getByRole('button', { name: '手动同步' }).click()
  await expect(phone.top.getByText('暂无同步记录')).toBeHidden()
  await phone.top.getByRole('button', { name: '暂停同步' }).click()
  await expect(phone.top.getByRole('button', { name: '恢复同步' })).toBeVisible()
  await phone.top.getByRole('button', { name: '解除连接' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/external-connection/index')
  await expect(phone.top.getByRole('button', { name: '外卖平台甲' })).toContainText('已解除')
})

test('from the overview to one member and all that they have bought there', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/data-center/index')
  await phone.top.getByRole('button', { name: '查看全部' }).click()
  await phone.top.getByRole('tab', { name: '活跃' }).click()
  await phone.top.getByRole('button', { name: '最近消费' }).first().click()
  await expect(phone.top.getByText('当前阶段：')).toBeVisible()
  await phone.top.getByRole('button', { name: '查看完整档案' }).click()
  await expect(phone.top.getByText('消费足迹')).toBeVisible()
})
