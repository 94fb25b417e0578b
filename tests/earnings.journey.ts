/** A partner and their employee: who works for whom, what they earn, and the shelves that they fill. */
import { products } from '../server/catalog/products/tables'
import { runCommand } from '../server/core/commands'
import { employees, partners } from '../server/identity/accounts/tables'
import { employeeProfile, partnerProfile } from '../server/onboarding/partners/profiles'
import { expect, type Phone, test } from './phone'

async function loginWithProfile(phone: Phone, kind: 'partner' | 'employee') {
  const { store } = phone.backend
  const profile = kind === 'partner' ? partnerProfile(store, store.find(partners, 1)!) : employeeProfile(store, store.find(employees, 1)!)
  await phone.store(`${kind}Info`, JSON.stringify(profile))
  await phone.login(kind)
}
const tap = (phone: Phone, name: string) => phone.top.getByRole('button', { name, exact: true }).click()

test('a partner adds an employee, gives them a shop and a share, and disables them', async ({ phone }) => {
  await loginWithProfile(phone, 'partner')
  await phone.open('/pages/partner/employee-list')
  await tap(phone, '+添加')
  await tap(phone, '添加员工')
  await expect(phone.toast('请输入员工姓名')).toBeVisible()
  for (const [label, text] of [['员工姓名', '林小雨'], ['联系电话', '13900000001'], ['分润比例(%)', '12.5']]) await phone.top.getByLabel(label).fill(text)
  await tap(phone, '添加员工')
  await expect(phone.top.getByText('初始密码', { exact: true })).toBeVisible()
  await tap(phone, '知道了')

  const card = phone.top.getByRole('article', { name: '林小雨' })
  await card.getByRole('button', { name: '分配商户' }).click()
  await phone.top.getByRole('checkbox', { name: '安家茶' }).click()
  await tap(phone, '确认分配')
  await expect(card).toContainText('商户: 1')

  await card.getByRole('button', { name: '调整分润' }).click()
  await expect(phone.top.getByLabel('新分润比例(%)')).toHaveValue('12.5')
  await phone.top.getByLabel('新分润比例(%)').fill('101')
  await tap(phone, '确认调整')
  await expect(phone.toast('分润比例必须在0-100之间')).toBeVisible()
  await phone.top.getByLabel('新分润比例(%)').fill('25')
  await tap(phone, '确认调整')
  await expect(card).toContainText('分润25%')

  await card.getByRole('button', { name: '禁用' }).click()
  await tap(phone, '确定')
  await expect(card.getByRole('button', { name: '启用' })).toBeVisible()
})

test('a partner sees what a plan brought them, tries out another sum, and withdraws, also beside an employee on their phone', async ({ phone }) => {
  runCommand(phone.backend, ['plan', 'anjiacha', '专业版', 'yes'])
  await loginWithProfile(phone, 'employee')
  await loginWithProfile(phone, 'partner')
  await phone.open('/pages/partner/profit-detail')
  await expect(phone.top.getByRole('article').first()).toContainText('¥205.21')

  await phone.open('/pages/partner/profit-simulator')
  await phone.top.getByRole('radio', { name: '员工发展' }).click()
  await phone.top.getByRole('button', { name: '请选择员工' }).click()
  await phone.top.getByRole('radio', { name: '夏青' }).click()
  await phone.top.getByLabel('商户交易金额').first().fill('599')
  await tap(phone, '开始计算')
  await expect(phone.top.getByText('¥205.21')).toBeVisible()

  await phone.open('/pages/partner/withdraw')
  await phone.top.getByRole('radio', { name: '100', exact: true }).click()
  for (const [label, text] of [['开户人姓名', '方远'], ['银行卡号', '6222000012345678'], ['开户银行', '中国工商银行']]) await phone.top.getByLabel(label).fill(text)
  await tap(phone, '提交申请')
  await tap(phone, '确定')
  await expect(phone.toast('提现申请已提交')).toBeVisible()
  await phone.open('/pages/partner/withdraw-record')
  await expect(phone.top.getByRole('article').first()).toContainText('中国工商银行（尾号5678）')
})

test('an employee sees each of their earnings, by kind', async ({ phone }) => {
  runCommand(phone.backend, ['plan', 'anjiacha', '专业版', 'yes'])
  await loginWithProfile(phone, 'employee')
  await phone.open('/pages/employee/profit')
  await phone.top.getByRole('tab', { name: '订阅分润' }).click()
  await expect(phone.top.getByRole('article').first()).toContainText('+¥87.95')
  await phone.open('/pages/employee/earnings')
  await expect(phone.top.getByRole('article').first()).toContainText('+¥87.95')
})

test('an employee photographs a shelf, corrects what was recognised, and puts it into the shop’s list', async ({ phone }) => {
  await loginWithProfile(phone, 'employee')
  // The shop's own kind of goods stands first.
  await phone.open('/pages/employee/business-list?redirect=ai-create-product')
  await phone.top.getByRole('article').filter({ hasText: '青禾' }).getByRole('button', { name: '查看' }).click()
  await expect(phone.top.getByRole('article', { name: '金桂蜂蜜' })).toBeVisible()
  await tap(phone, '+ AI建品')
  const chosen = phone.page.waitForEvent('filechooser')
  await tap(phone, '添加图片')
  await (await chosen).setFiles('server/tools/photos/samples/shelf.jpg')
  await tap(phone, '开始AI识别')
  const proposals = phone.top.getByRole('article')
  await expect(proposals.first()).toBeVisible()
  for (const box of (await phone.top.getByRole('checkbox').all()).slice(1)) await box.click()
  await proposals.first().getByLabel('商品名称').fill('桂花酱')
  await proposals.first().getByLabel('售价').fill('18.5')
  await tap(phone, '保存选中商品')
  await expect(phone.toast('成功创建1个商品')).toBeVisible()

  const created = phone.top.getByRole('article', { name: '桂花酱' })
  await expect(created).toContainText('¥18.5')
  expect(phone.backend.store.first(products, { name: '桂花酱' })).toMatchObject({ shopId: 15, onSale: false, price: 1850 })
  await created.getByRole('button', { name: '删除' }).click()
  await tap(phone, '确定')
  await expect(created).toBeHidden()
})

test('a merchant saves their payment code', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/partner/qrcode')
  await expect(phone.top.getByRole('heading', { name: '安家茶手作奶茶' })).toBeVisible()
  const saved = phone.page.waitForEvent('download')
  await tap(phone, '保存到相册')
  expect((await saved).suggestedFilename()).toBe('安家茶手作奶茶.png')
})
