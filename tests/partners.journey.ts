/** Partners and their employees win shops, and follow them until they are paid. */
import type { Locator } from '@playwright/test'
import { runCommand } from '../server/core/commands'
import { posts } from '../server/messaging/community/tables'
import { expect, Phone, test } from './phone'

/**
 * The wait for the file chooser starts before the tap that opens it, or the event could be missed.
 * The photo's path is relative, so the tests have to run from the project's root.
 */
async function pick(phone: Phone, name: string, file: string) {
  const picker = phone.page.waitForEvent('filechooser')
  await phone.top.getByRole('button', { name, exact: true }).click()
  await (await picker).setFiles(`server/tools/photos/samples/document-${file}.jpg`)
}
const field = (phone: Phone, name: string) => phone.top.getByRole('textbox', { name })
/**
 * Fields are filled one after another in the order given.
 */
async function fill(phone: Phone, fields: Record<string, string>) {
  for (const [name, text] of Object.entries(fields)) await field(phone, name).fill(text)
}
const button = (within: Locator, name: string | RegExp) => within.getByRole('button', { name })
/**
 * A name given as text matches part of a label too, so a card is found by its shop's name even if
 * its label says more. If two cards match, an action on the locator fails instead of picking one.
 */
const card = (phone: Phone, name: string) => phone.top.getByRole('article', { name })

/**
 * The account is taken to be the first text box on the page. A password is passed along where an
 * account has its own, as for the merchant signed up below.
 */
async function enter(phone: Phone, route: string, account: string, password = 'vorlane123') {
  await phone.open(`/${route}`)
  await phone.top.getByRole('textbox').first().fill(account)
  await phone.top.getByPlaceholder('请输入密码').fill(password)
  await phone.top.getByRole('button', { name: '登录', exact: true }).click()
}

/**
 * The row is looked for in the page on top, but its options in the whole document.
 */
async function choose(phone: Phone, row: string, option: string) {
  await button(phone.top, row).click()
  await phone.page.getByRole('option', { name: option }).click()
}

test('an employee signs up a new shop at its counter; the line drops, nothing is lost; it opens with its payments, and its merchant’s post is found', async ({ phone, browser }) => {
  // A merchant's login on the same phone takes nothing of it.
  await phone.login('merchant', 2)
  await enter(phone, 'pages/employee/login', '13800000005')
  await expect(phone.top).toContainText('咸宁远行商务服务部')
  await button(phone.top, /发展新商户/).click()

  const next = button(phone.top, '下一步')
  // Going on with an empty form is refused with a message, and the form stays open to be filled.
  await next.click()
  await expect(phone.toast('请输入店铺名称')).toBeVisible()
  await phone.top.getByRole('radio', { name: /^餐饮/ }).click()
  await fill(phone, { 店铺名称: '满记手工饺子', 联系电话: '13800000061', 联系人姓名: '林小满', 店铺地址: '书台街8号' })
  // With times set to 1 just the first upload fails. The photo of the front is lost, the one of
  // the inside goes through, and the form still goes on without the first being picked again.
  await phone.page.route('**/api/wechat-pay-media/upload', route => route.abort(), { times: 1 })
  await pick(phone, '商户门头照片', 'license-lin')
  await expect(phone.toast('上传失败: 网络错误')).toBeVisible()
  await pick(phone, '店内环境照片', 'license-lin')
  await expect(phone.toast('店内照片上传成功')).toBeVisible()
  await next.click()

  await pick(phone, '身份证正面', 'idcard-front-lin')
  // Each value checked here is read from the photo picked just before. Waiting for it keeps the
  // next photo from being picked while the last one is still being read.
  await expect(field(phone, '身份证号')).toHaveValue('429901198805200025')
  await pick(phone, '身份证背面', 'idcard-back-lin')
  await expect(field(phone, '身份证有效期')).toHaveValue('2018.06.01-2038.06.01')
  await pick(phone, '营业执照', 'license-lin')
  await expect(field(phone, '统一社会信用代码')).toHaveValue('92429901MA4X7K2H16')
  await expect(field(phone, '法人姓名')).toHaveValue('林小满')
  await next.click()

  await pick(phone, '银行卡照片', 'bankcard-lin')
  await expect(field(phone, '银行卡号')).toHaveValue('6222021800000000010')
  await fill(phone, { 开户人姓名: '林小满' })
  const send = button(phone.top, '提交申请')
  // Sent too early on purpose: the region is missing. After the refusal just the region is added,
  // so the other entries must have stayed.
  await send.click()
  await expect(phone.toast('请选择开户银行所在省市')).toBeVisible()
  await button(phone.top, '开户银行所在区县').click()
  // The region is chosen from the province down to the district, one option after another, and
  // then confirmed.
  for (const region of ['湖北省', '咸宁市', '咸安区']) await phone.page.getByRole('option', { name: region }).click()
  await phone.page.getByRole('button', { name: '确认选择' }).click()
  // The first request is cut off before it reaches the backend, so no shop comes of it. The second
  // tap sends the same form with nothing typed again.
  await phone.page.route('**/api/merchant-onboarding/apply', route => route.abort(), { times: 1 })
  await send.click()
  await expect(phone.toast('提交失败: 网络错误')).toBeVisible()
  await send.click()

  const account = phone.page.getByRole('dialog')
  await expect(account).toContainText('13800000061')
  // The password has to be read before the dialog is closed; the merchant logs in with it further
  // down.
  const password = await account.getByRole('status').getAttribute('aria-label') ?? ''
  await button(account, '知道了').click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/partner/onboarding-status')
  await expect(phone.top).toContainText('审核中')
  // One step back leads to the dashboard and not into the form that was already sent.
  await phone.page.goBack()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/employee/dashboard')

  // Approval goes by the shop's phone number, before the list is opened. The other shop's card
  // must still be waiting afterwards.
  runCommand(phone.backend, ['approve', '13800000061'])
  await button(phone.top, /代商家进件/).click()
  await expect(card(phone, '满记手工饺子')).toContainText('已进件')
  await expect(card(phone, '双鹤桥早点')).toContainText('审核中')
  // A count of 0 would hold for a missing card as well; the check of its text above rules that
  // out.
  await expect(button(card(phone, '满记手工饺子'), '代进件')).toHaveCount(0)

  // Merchant and resident get a browser context each, so their logins don't replace the
  // employee's, while the three share one backend.
  const another = async () => {
    const other = new Phone(await (await browser.newContext()).newPage(), phone.backend)
    await other.agree()
    return other
  }
  const merchant = await another()
  await enter(merchant, 'pages/merchant/login', '13800000061', password)
  // The login has to be through before the next page is opened, and arriving here shows that it
  // is.
  await expect(merchant.top).toHaveAttribute('data-page', 'pages/merchant/ai-manager')
  await merchant.open('/pages/merchant/shop-settings')
  // The first sentence comes back in the post. Shop name, comma and 荠菜饺子现包现煮。 make up the text
  // that the resident reads at the end.
  await fill(merchant, { 店铺简介: '荠菜饺子现包现煮。荠菜是清早从双溪挖来的。' })
  await button(merchant.top, '保存修改').click()
  await expect(merchant.toast('保存成功')).toBeVisible()
  await merchant.open('/pages/merchant/ai-posts')
  await button(merchant.top, 'AI 一键生成').click()
  await merchant.top.getByText('特色推荐').click()
  await button(merchant.top, '让AI帮我写').click()
  await merchant.top.getByRole('button', { name: '发布', exact: true }).click()
  await merchant.page.getByRole('button', { name: '确定' }).click()
  await expect(merchant.top.getByRole('article')).toContainText('待审核')
  // Ordering by -id takes the latest post with this status, the one just published. Its id is
  // turned into text because the command takes a list of strings. The resident asks after this
  // approval, not before.
  runCommand(phone.backend, ['community-approve', 'post', String(phone.backend.store.first(posts, { status: 2 }, '-id')!.id)])

  const resident = await another()
  await resident.login('member')
  await resident.open()
  await resident.top.getByRole('textbox').fill('有荠菜的帖子吗')
  await resident.page.keyboard.press('Enter')
  await button(resident.top, '荠菜饺子现包现煮').click()
  await expect(resident.top).toHaveAttribute('data-page', 'pages/community/post-detail')
  await expect(resident.top).toContainText('满记手工饺子，荠菜饺子现包现煮。')
})

test('a partner sees what was won for them: what waits, why one was refused, and what can’t be paid yet', async ({ phone }) => {
  await enter(phone, 'pages/partner/login', '13800000004')
  await expect(phone.top).toContainText('一级合伙人')
  await button(phone.top, '商家列表').click()
  // The count of refused shops stands on the list itself; the reason is read on a page of its own,
  // and one step back returns to the list.
  await expect(phone.top).toContainText('已拒绝 1 家')
  await button(card(phone, '淦河渔具'), '查看原因').click()
  await expect(phone.top).toContainText('营业执照照片不清晰')
  await phone.page.goBack()

  await phone.top.getByRole('searchbox').fill('没有这家店')
  await button(phone.top, '搜索').click()
  await expect(phone.top).toContainText('未找到相关结果')
  // Part of a name is enough: 双鹤 finds 双鹤桥早点, after a search without a match has said so.
  await phone.top.getByRole('searchbox').fill('双鹤')
  await button(phone.top, '搜索').click()
  await expect(card(phone, '双鹤桥早点')).toContainText('审核中')

  // What changed meanwhile stands there on return.
  await button(phone.top, '查看详情').click()
  await expect(phone.top).toContainText('请耐心等待')
  // The approval happens while the details cover the list. The list stayed open below with its old
  // state, so it has to be read again on return for 审核中 to become 未进件.
  runCommand(phone.backend, ['approve', '13800000041'])
  await phone.page.goBack()
  await expect(card(phone, '双鹤桥早点')).toContainText('未进件')
})

test('an employee corrects a shop and chooses another password', async ({ phone }) => {
  await phone.login('employee')
  await phone.open('/pages/employee/business-list')
  // The label can run over several lines, of which the first is the shop's name. That name then
  // finds the card and is compared with the form.
  const [name] = (await phone.top.getByRole('article').last().getAttribute('aria-label') ?? '').split('\n')
  await button(card(phone, name), '编辑').click()
  await expect(field(phone, '店铺名称')).toHaveValue(name)
  await fill(phone, { 店铺名称: `${name}新店`, 联系电话: '13800000002', 联系人姓名: '阿岚' })
  await choose(phone, '经营场景', '线上电商')
  await button(phone.top, '下一步').click()
  await pick(phone, '身份证正面', 'idcard-front-zhou')
  await pick(phone, '身份证背面', 'idcard-back-zhou')
  await pick(phone, '营业执照', 'license-zhou')
  // These checks also wait until the photos have been read, so the form doesn't go on with empty
  // fields.
  await expect(field(phone, '统一社会信用代码')).toHaveValue('91429902MA49PQ3W5H')
  await expect(field(phone, '身份证有效期')).toHaveValue('2015.03.12-2035.03.12')
  await button(phone.top, '下一步').click()
  await button(phone.top, '保存修改').click()
  await expect(phone.toast('保存成功')).toBeVisible()
  // The old name is part of the new one, so the card is looked for by the longer text, which the
  // old card would not match.
  await expect(card(phone, `${name}新店`)).toBeVisible()

  // Later they read a mask of the number, which needn't be typed again.
  await button(card(phone, `${name}新店`), '编辑').click()
  await fill(phone, { 联系人姓名: '阿兰' })
  await button(phone.top, '下一步').click()
  // The mask keeps the first six and the last four characters. Saving with the field untouched
  // must be accepted, though it holds no complete number.
  await expect(field(phone, '身份证号')).toHaveValue('429902****0017')
  await button(phone.top, '下一步').click()
  await button(phone.top, '保存修改').click()
  await expect(card(phone, `${name}新店`)).toBeVisible()

  await phone.open('/pages/employee/change-password')
  await fill(phone, {})
  await phone.top.getByPlaceholder('请输入旧密码').fill('vorlane123')
  await phone.top.getByPlaceholder('请输入新密码（至少6位）').fill('Qingqing8')
  await phone.top.getByPlaceholder('请再次输入新密码').fill('Qingqing8')
  await button(phone.top, '确认修改').click()
  await phone.page.getByRole('button', { name: '确定' }).click()
  // After the change the employee has to log in again, which is why the login page is on top.
  await expect(phone.top).toHaveAttribute('data-page', 'pages/employee/login')
})

test('a resident asks to become a partner and hears the answer', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/partner/apply')
  // The number is filled in from the account they are logged in with, and the approval below goes
  // by the same number.
  await expect(field(phone, '联系电话')).toHaveValue('13800000001')
  await fill(phone, { 姓名: '安宁', 公司名称: '咸宁安宁商贸', 公司地址: '银泉大道9号', 注册资本: '50' })
  await button(phone.top, '提交申请').click()
  await expect(phone.toast('申请提交成功')).toBeVisible()
  runCommand(phone.backend, ['approve-partner', '13800000001'])
  await phone.open('/pages/partner/my-apply')
  // The capital is typed as a count of ten thousands: 50 in the form reads 50万元 here.
  await expect(phone.top).toContainText('50万元')
  await expect(phone.top).toContainText('登录账号：13800000001')
})
