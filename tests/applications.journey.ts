/** From "I have a shop" to a shop in the app that can be paid. */
import type { Locator } from '@playwright/test'
import { runCommand } from '../server/core/commands'
import { merchants } from '../server/identity/accounts/tables'
import { expect, type Phone, test } from './phone'

/**
 * Relative to the directory in which the tests are started.
 */
const document = (name: string) => `server/tools/photos/samples/document-${name}.jpg`

/**
 * The wait for the file chooser begins before the click, as the event could otherwise pass unseen.
 * It is awaited after the click, because no chooser opens without one.
 */
async function pick(phone: Phone, button: Locator, file: string) {
  const picker = phone.page.waitForEvent('filechooser')
  await button.click()
  await (await picker).setFiles(file)
}

/**
 * Playwright matches names by part unless told otherwise: "身份证正面" would also find "AI识别身份证正面" and
 * "重新拍摄身份证正面", and a click on several matches fails.
 */
const slot = (phone: Phone, name: string) => phone.top.getByRole('button', { name, exact: true })
/**
 * Matched by part, so a label may carry more than the name given here.
 */
const field = (phone: Phone, name: string) => phone.top.getByRole('textbox', { name })

async function fill(phone: Phone, fields: Record<string, string>) {
  for (const [name, text] of Object.entries(fields)) await field(phone, name).fill(text)
}

test('somebody applies for a shop, signs, and finds it in the town once the operator has agreed', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/merchant/apply')
  const submit = phone.top.getByRole('button', { name: '提交入驻申请' })
  // Pressed on the empty form on purpose, to see the first thing it asks for. The locator is
  // looked up anew at each use, so the same one serves for the real submission at the end.
  await submit.click()
  await expect(phone.toast('请输入店铺名称')).toBeVisible()

  await fill(phone, { 店铺名称: '满记手工饺子', 店铺简介: '现包现煮', 联系人: '林小满', 联系电话: '13800000001', 客服电话: '0715-8123456', 登录账号: 'manji', 登录密码: 'jiaozi88' })
  // A contract names who signs it.
  await phone.top.getByRole('button', { name: '立即签约' }).click()
  await expect(phone.toast('请输入法人姓名')).toBeVisible()
  await phone.top.getByRole('radio', { name: '餐饮美食' }).click()
  await phone.top.getByRole('radio', { name: '餐饮商家' }).click()
  await pick(phone, slot(phone, '店铺Logo'), 'public/static/default-store.png')
  await phone.top.getByRole('button', { name: '确认裁剪' }).click()
  await expect(slot(phone, '店铺Logo').locator('img')).toBeVisible()

  // A finger slips: the district is that of the second place.
  for (const [place, longitude] of [['陆水湖花园', 113.8971], ['桂语花园', 114.3271]] as const) {
    // The wait starts before the place is chosen and ends with the request for its own longitude.
    // So the second place is picked after the first was asked about, and the loop ends when both
    // requests have gone out.
    const located = phone.page.waitForRequest(new RegExp(`longitude=${longitude}`))
    await phone.top.getByRole('button', { name: '详细地址' }).click()
    await phone.page.getByLabel('搜索地点').fill(place)
    await phone.page.getByRole('button', { name: place }).last().click()
    await located
  }

  // The map doesn't come, so the address is typed.
  await phone.page.route('**/api/place/list**', route => route.abort())
  await phone.top.getByRole('button', { name: '详细地址' }).click()
  await expect(phone.page.getByText('地点加载失败')).toBeVisible()
  await phone.page.getByRole('button', { name: '关闭' }).click()
  await phone.top.getByRole('button', { name: '知道了' }).click()
  await fill(phone, { 详细地址: '书台街' })
  // Then it does, but doesn't know the house, and the phone doesn't tell where it is.
  await phone.page.unroute('**/api/place/list**')
  await phone.top.getByRole('button', { name: '在地图上选择' }).click()
  await phone.page.getByLabel('搜索地点').fill('书台街8号')
  await phone.page.getByRole('button', { name: '只记下地址，不标位置' }).click()
  await expect(phone.top.getByRole('button', { name: '详细地址' })).toContainText('书台街8号')

  // One photo gets lost and is sent again, without being taken again.
  await phone.page.route('**/api/upload/image', route => route.abort(), { times: 1 })
  // The route above fails one upload and then steps aside, so the retry gets through without an
  // `unroute`.
  await pick(phone, slot(phone, '营业执照'), document('license-lin'))
  await phone.top.getByRole('button', { name: '重试' }).click()
  await phone.top.getByRole('button', { name: 'OCR识别' }).click()
  await expect(phone.top).toContainText('92429901MA4X7K2H16')
  await pick(phone, slot(phone, '法人身份证（正面）'), document('idcard-front-lin'))
  await pick(phone, slot(phone, '法人身份证（背面）'), document('idcard-back-lin'))
  // Counted from zero: the licence has the first button of this name, the identity card the
  // second.
  await phone.top.getByRole('button', { name: 'OCR识别' }).nth(1).click()
  await expect(field(phone, '法人身份证号')).toHaveValue('429901198805200025')
  // The field holds the whole number, while the page also shows it with its middle hidden: the
  // first six and the last four digits stay.
  await expect(phone.top).toContainText('429901****0025')

  await phone.top.getByRole('button', { name: '立即签约' }).click()
  const contracts = phone.top.getByRole('dialog', { name: '商户入驻签约' })
  // Any minor version of the contract will do, as long as the major one is 2.
  await expect(contracts).toContainText(/v2\.\d/)
  await expect(contracts).toContainText('咸安区满记手工饺子馆')
  // Signing without the tick must be refused; the same button works once the box is ticked.
  await contracts.getByRole('button', { name: '确认签约' }).click()
  await expect(phone.toast('请勾选所有协议')).toBeVisible()
  await contracts.getByRole('checkbox').click()
  await contracts.getByRole('button', { name: '确认签约' }).click()
  await expect(phone.top).toContainText('已完成电子签约')

  await submit.click()
  await expect(phone.toast('申请提交成功')).toBeVisible()
  await expect(phone.page.getByRole('dialog', { name: '等待审核' })).toContainText('用账号“manji”登录')
  await phone.page.getByRole('button', { name: '知道了' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/login/login')
  await phone.open('/pages/merchant/apply')
  await expect(phone.top).toContainText('审核中')
  // The operator's part is played by a command on this test's own backend. The open page is
  // reloaded afterwards to show the new state.
  runCommand(phone.backend, ['approve', 'manji'])
  await phone.page.reload()
  await expect(phone.top).toContainText('您的店铺「满记手工饺子」已开通')
  // The shop's id isn't known to the test beforehand, so it is looked up by the login name from
  // the application.
  const { shopId } = phone.backend.store.first(merchants, { username: 'manji' })!
  await phone.open(`/pages/mall/business-detail?id=${shopId}`)
  // The address chosen last has to win over the two places picked before it and the street typed
  // by hand.
  await expect(phone.top).toContainText('书台街8号')
})

test('a merchant applies for payments, corrects what was refused, and shows their code', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/payment/apply')
  const next = phone.top.getByRole('button', { name: '下一步' })
  await fill(phone, { 店铺名称: '安家茶', 店铺地址: '淦河大道1号', 联系电话: '13800000002' })
  await pick(phone, slot(phone, '门店门头照'), document('license-zhou'))
  await expect(phone.top.getByText('已上传（微信媒体ID）')).toBeVisible()
  await next.click()
  await expect(phone.toast('请上传店内环境照')).toBeVisible()
  await pick(phone, slot(phone, '店内环境照'), document('license-zhou'))
  // Waits until the second upload is done too, so that the next step isn't pressed too early.
  await expect(phone.top.getByText('已上传（微信媒体ID）')).toHaveCount(2)
  await next.click()

  // The wrong side is named. Of two photos only the newer writes, and nothing writes over what was typed meanwhile.
  await pick(phone, phone.top.getByRole('button', { name: 'AI识别身份证正面' }), document('idcard-back-zhou'))
  await expect(phone.toast('这是身份证背面，请选择身份证正面')).toBeVisible()
  // Each recognition request parks here until its entry is called. That lets the test decide in
  // which order the two photos are answered.
  const held: (() => void)[] = []
  await phone.page.route('**/api/ocr/idcard', async route => {
    await new Promise<void>(resolve => { held.push(resolve) })
    await route.continue()
  })
  await pick(phone, slot(phone, '身份证正面'), document('idcard-front-lin'))
  // The first request must be parked before the second photo is picked; otherwise the order in
  // `held` wouldn't tell the older from the newer.
  await expect.poll(() => held.length).toBe(1)
  await pick(phone, slot(phone, '重新拍摄身份证正面'), document('idcard-front-zhou'))
  await expect.poll(() => held.length).toBe(2)
  // Typed while both answers are outstanding, and different from the name that the newer card
  // gives further down.
  await fill(phone, { 法人姓名: '周大航' })
  // The newer request goes on first and the older last, the order in which a late answer could
  // overwrite a fresh one.
  held.toReversed().forEach(release => release())
  // The number has to come from the newer card, while the name stays as typed.
  await expect(field(phone, '法人身份证号')).toHaveValue('429902197911030017')
  await expect(field(phone, '法人姓名')).toHaveValue('周大航')
  await phone.page.unroute('**/api/ocr/idcard')

  await pick(phone, slot(phone, '身份证背面'), document('idcard-back-zhou'))
  await pick(phone, slot(phone, '营业执照'), document('license-zhou'))
  // Two photos of the shop, two sides of the card and the licence. The front that was taken twice
  // counts once.
  await expect(phone.top.getByText('已上传（微信媒体ID）')).toHaveCount(5)
  await next.click()
  await pick(phone, phone.top.getByRole('button', { name: 'AI识别银行卡' }), document('bankcard-zhou'))
  await expect(field(phone, '银行卡号')).toHaveValue('6217002800000000021')
  await fill(phone, { 开户人姓名: '周远航' })
  // Two quick clicks, as from an impatient finger, must still end in the message of success.
  await phone.top.getByRole('button', { name: '提交申请' }).dblclick()
  await expect(phone.toast('申请提交成功')).toBeVisible()

  // The reason given here is expected word for word on the status page.
  runCommand(phone.backend, ['refuse', 'anjiacha', '门头照片不清晰'])
  await phone.open('/pages/business/onboarding-status')
  await expect(phone.top).toContainText('门头照片不清晰')
  await phone.top.getByRole('button', { name: '重新申请' }).click()
  await phone.top.getByRole('button', { name: '确定' }).click()
  // The new application is made on another page than the first one, and the shop's details are
  // filled in again below.
  await expect(phone.top).toHaveAttribute('data-page', 'pages/business/apply')

  await fill(phone, { 店铺名称: '安家茶', 联系电话: '13800000002', 店铺地址: '淦河大道1号' })
  await phone.top.getByRole('button', { name: '店铺分类' }).click()
  await phone.top.getByRole('option', { name: '餐饮美食' }).click()
  // Anchored at its start, so a name with these characters further on doesn't match.
  await phone.top.getByRole('radio', { name: /^餐饮/ }).click()
  await next.click()
  await pick(phone, phone.top.getByRole('button', { name: 'AI识别身份证正面' }), document('idcard-front-zhou'))
  await expect(field(phone, '法人姓名')).toHaveValue('周远航')
  await next.click()
  await fill(phone, { 开户人姓名: '周远航', 银行卡号: '6217002800000000021', 开户银行: '中国建设银行' })
  await phone.top.getByRole('checkbox').click()
  await phone.top.getByRole('button', { name: '提交申请' }).click()
  await expect(phone.page.getByRole('dialog', { name: '等待审核' })).toContainText('站内信')
  await phone.page.getByRole('button', { name: '知道了' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/business/onboarding-status')
  await expect(phone.top).toContainText('审核中')

  runCommand(phone.backend, ['approve', 'anjiacha'])
  // The page is not reloaded this time: its own refresh button has to fetch the approval before
  // the payment code can be opened.
  await phone.top.getByRole('button', { name: '刷新状态' }).click()
  await expect(phone.toast('刷新成功')).toBeVisible()
  await phone.top.getByRole('button', { name: '查看收款码' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/payment/code')
})
