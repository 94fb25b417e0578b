import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { accountOf } from '../../billing/settlement/account'
import { subMerchantOf } from '../../billing/wechat-pay'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { DAY } from '../../core/town-time'
import { hashPassword } from '../../identity/accounts/passwords'
import { employees, members, merchants, partners } from '../../identity/accounts/tables'
import { operatorNotices } from '../../messaging/operator-notices/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { letTimePass } from '../../runtime/passing-time'
import { documents, entryApplications, paymentApplications } from '../applications/tables'
import { partnerApplications } from './tables'

type Reply = { status: number; msg: string; data: Record<string, unknown> & { list: Record<string, unknown>[] } }
type Who = ['partner' | 'employee' | 'member' | 'merchant', number]

let backend: RunningBackend
let colleague: Who
let otherPartner: Who
let otherEmployee: Who
const partner: Who = ['partner', 1]
const employee: Who = ['employee', 1]

beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  const account = { passwordHash: hashPassword('vorlane123') }
  colleague = ['employee', store.add(employees, { ...account, name: '小贺', phone: '13800000051', partnerId: 1 }).id]
  otherPartner = ['partner', store.add(partners, { ...account, name: '梁山', phone: '13800000052', city: '黄石市' }).id]
  otherEmployee = ['employee', store.add(employees, { ...account, name: '小乔', phone: '13800000053', partnerId: otherPartner[1] }).id]
})
afterAll(() => backend.close())

async function ask([kind, id]: Who, path: string, body?: object, method = body ? 'POST' : 'GET'): Promise<Reply> {
  const isForm = body instanceof FormData
  const headers = { token: backend.tokens.issue({ kind, id }), ...!isForm && { 'Content-Type': 'application/json' } }
  const response = await fetch(`${backend.url}/api/${path}`, { method, body: isForm ? body : body && JSON.stringify(body), headers })
  return response.json() as Promise<Reply>
}

async function photo(who: Who, name: string): Promise<unknown> {
  const form = new FormData()
  form.append('file', new File([readFileSync(new URL(`../../tools/photos/samples/document-${name}.jpg`, import.meta.url))], 'photo.jpg', { type: 'image/jpeg' }))
  form.append('type', 'idcard_front')
  return (await ask(who, 'wechat-pay-media/upload', form)).data.media_id
}

const newShop = {
  store_name: '满记手工饺子', contact_phone: '13800000061', contact_name: '林小满', store_address: '嘉鱼县书台街8号', industry_code: 'restaurant', business_type: 1, business_scene: 'ONLINE',
  legal_person_name: '林小满', legal_person_id: '42230119880520001x', id_card_valid_date: '2018.06.01-2038.06.01', business_license_no: '92429901MA4X7K2H16',
  account_holder: '林小满', bank_account: '6222021800000000010', bank_name: '工商银行', bank_address_code: '421202', login_account: 'manji', login_password: 'jiaozi88', submit_type: 3,
}
const apply = (who: Who, fields: object = {}) => ask(who, 'merchant-onboarding/apply', { ...newShop, ...fields })

test('an employee signs up a new shop, which opens with its payments; nobody else sees its papers', async () => {
  expect(await apply(partner)).toMatchObject({ status: 0, msg: '请选择商家' })
  expect(await apply(employee, { login_account: 'anjiacha' })).toMatchObject({ status: 0, msg: '该登录账号已被使用，请换一个' })
  expect(await apply(employee, { id_card_front: await photo(colleague, 'idcard-front-lin') })).toMatchObject({ status: 0, msg: '证件照片已失效，请重新上传' })
  const { data: { business_id: id } } = await apply(employee, { id_card_front: await photo(employee, 'idcard-front-lin') })
  expect(await apply(colleague)).toMatchObject({ status: 0, msg: '您已有入驻申请在审核中，请耐心等待' })

  expect((await ask(employee, 'employee/my-businesses?keyword=满记')).data.list).toMatchObject([{ id, apply_status: 'pending', onboarding_status: 'AUDITING', wx_sub_mchid: '' }])
  expect((await ask(colleague, 'employee/my-businesses')).data.list).toEqual([])
  for (const who of [partner, employee]) expect((await ask(who, `partner-api/business/${id}`)).data).toMatchObject({
    legal_person_id: '422301****001X', idcard_front_media_id: expect.stringMatching(/^media_/),
  })
  for (const who of [colleague, otherPartner, otherEmployee]) expect(await ask(who, `partner-api/business/${id}`)).toMatchObject({ status: 0, msg: '商家不存在' })
  expect((await ask(otherPartner, 'partner-api/business/list?partner_id=1')).status).toBe(0)

  // Refused, it is signed up again under its number.
  runCommand(backend, ['refuse', 'manji', '身份证照片不清晰'])
  const [{ apply_id }] = (await ask(partner, 'partner-api/business/list?keyword=满记')).data.list
  expect((await ask(partner, `partner-api/business/apply-detail/${apply_id}`)).data).toMatchObject({ apply_status: 'rejected', reject_reason: '身份证照片不清晰', employee_name: '夏青' })
  expect((await apply(colleague)).data.business_id).toBe(id)
  expect((await ask(partner, `partner-api/business/${id}`)).data).toMatchObject({ apply_status: 'pending', reject_reason: '' })

  expect(runCommand(backend, ['applications', 'manji'])).toContain('工商银行，湖北省 咸宁市 咸安区')
  runCommand(backend, ['approve', 'manji'])
  expect(subMerchantOf(backend.store, Number(id))).toBeDefined()
  expect((await ask(partner, 'partner-api/business/list?keyword=满记')).data.list).toMatchObject([{ apply_status: 'approved', wx_sub_mchid: expect.stringMatching(/^\d+$/) }])
  expect(await ask(['member', 1], 'quorvex-business/login', { username: 'manji', password: 'jiaozi88' })).toMatchObject({ status: 1, data: { business_type: 4 } })
  expect((await ask(['member', 1], 'business?district_code=421221')).data.list).toMatchObject([{ id }])

  const joined = async () => (await ask(partner, 'partner-api/business/list')).data.summary as { approved: number }
  const { approved } = await joined()
  backend.store.change(shops, Number(id), { closed: true })
  expect(await joined()).toMatchObject({ approved: approved - 1 })
  backend.store.change(shops, Number(id), { closed: false })
})

test('papers go a month after the last decision, and the account is left for the operator alone', async () => {
  const { store } = backend
  const { shopId } = store.first(entryApplications, { name: newShop.store_name })!
  const read = async () => (await ask(partner, `partner-api/business/${shopId}`)).data
  const look = async () => {
    const papers = store.all(documents, { shopId })
    const files = await Promise.all(papers.map(({ name }) => backend.documents.read(name)))
    return [files.filter(Boolean).length, (await read()).legal_person_id, (await read()).bank_account]
  }
  const [{ name }] = store.all(documents, { shopId })
  const pass = (days: number, fields: object) => {
    for (const table of [entryApplications, paymentApplications]) store.change(table, { shopId }, { decidedAt: new Date(Date.now() - days * DAY).toISOString(), ...fields })
    letTimePass(backend)()
  }
  const kept = [1, '422301****001X', '0010']
  expect(await look()).toEqual(kept)
  pass(29, {})
  expect(await look()).toEqual(kept)
  store.change(entryApplications, { shopId }, { standing: 'pending' })
  pass(31, {})
  expect((await look())[0]).toBe(1)
  // Its payments wait for their number, maybe for ever.
  store.change(entryApplications, { shopId }, { standing: 'approved' })
  store.change(paymentApplications, { shopId }, { standing: 'pending', decidedAt: null, at: new Date(Date.now() - 29 * DAY).toISOString() })
  letTimePass(backend)()
  expect((await look()).slice(0, 2)).toEqual(kept.slice(0, 2))
  store.change(paymentApplications, { shopId }, { at: new Date(Date.now() - 31 * DAY).toISOString() })
  letTimePass(backend)()
  expect((await look()).slice(0, 2)).toEqual([0, ''])
  expect(runCommand(backend, ['applications', String(shopId)])).toContain('证件：满30天，已经删除')
  await vi.waitFor(async () => expect(await backend.documents.read(name)).toBeUndefined())
  expect(accountOf(backend, shopId)).toContain('6222021800000000010')
  // Who corrects the shop needn't show them again.
  expect(await ask(employee, `partner-api/business/${shopId}`, { ...await read(), phone: '13800000061' }, 'PUT')).toMatchObject({ status: 1 })
})

test('a won shop gets its payments once, by the newest application and the papers on record, and its merchant sees the same state', async () => {
  const { data: before } = await ask(employee, 'partner-api/business/31')
  expect(before).toMatchObject({ apply_status: 'approved', wx_sub_mchid: '', submitted_at: '' })
  expect(await apply(otherEmployee, { business_id: 31 })).toMatchObject({ status: 0, msg: '商家不存在' })
  expect(await apply(partner, { business_id: 31 })).toMatchObject({ status: 1, data: { business_id: 31 } })
  expect(await apply(employee, { business_id: 31 })).toMatchObject({ status: 1 })
  expect(backend.store.count(paymentApplications, { shopId: 31, standing: 'pending' })).toBe(1)
  // What was typed needn't be typed again.
  runCommand(backend, ['refuse', '31', '门头照片不清晰'])
  const { contact_name, contact_phone, business_license_no } = newShop
  expect((await ask(partner, 'partner-api/business/31')).data).toMatchObject({ contact_name, contact_phone, business_license_no, onboarding_status: 'REJECTED' })
  expect(await apply(partner, { business_id: 31 })).toMatchObject({ status: 1 })
  runCommand(backend, ['approve', '31'])
  expect(await apply(employee, { business_id: 31 })).toMatchObject({ status: 0, msg: '该商家已开通收款' })
  expect((await ask(partner, 'partner-api/dashboard?partner_id=1')).data).toMatchObject({ month_onboarding: 2, employee_count: 4 })
})

test('basic data are corrected by whoever looks after the shop', async () => {
  const fields = {
    name: '安家茶', contact_phone: '13800000051', address: '赤壁市淦河大道1号', business_scene: 'BOTH', legal_person_name: '周远航', legal_person_id: '429902197911030017',
    id_card_valid_date: '2015.03.12-2035.03.12', company_name: '咸宁安家茶饮', business_license_no: '91429902MA49PQ3W5H',
    idcard_front_media_id: await photo(employee, 'idcard-front-zhou'), business_license_media_id: await photo(employee, 'license-zhou'),
  }
  const { phone, contact_phone } = (await ask(employee, 'partner-api/business/1')).data
  expect(contact_phone).toBe('13800000002')
  const change = (who: Who) => ask(who, 'partner-api/business/1', { ...fields, phone: fields.contact_phone }, 'PUT')
  expect(await change(otherEmployee)).toMatchObject({ status: 0 })
  expect(await change(employee)).toMatchObject({ status: 1 })
  // Customers go on calling the shop's own line.
  expect((await ask(partner, 'partner-api/business/1')).data).toMatchObject({ ...fields, legal_person_id: '429902****0017', phone, apply_status: 'approved' })
  expect(backend.store.first(operatorNotices, { shopId: 1 }, '-id')!.text).toContain('法人周远航')
})

test('who is behind a shop stays hidden from those who look after it; what they read of the number stands for it', async () => {
  const { store, locker } = backend
  const { id, documents: { idcard_front = '' } } = store.first(entryApplications, { shopId: 1 })!
  const read = async () => (await ask(employee, 'partner-api/business/1')).data
  const change = async (legal_person_id: string) => (await ask(employee, 'partner-api/business/1', { ...await read(), phone: '13800000051', legal_person_id }, 'PUT')).status
  expect([await change('429902****0018'), await change('429902****0017')]).toEqual([0, 1])
  expect(locker.open(store.first(entryApplications, { shopId: 1 })!.legalId)).toBe('429902197911030017')

  const seen = async () => (await ask(employee, `partner-api/business/apply-detail/${id}`)).data.legal_id_front_url
  const address = await seen()
  expect(await ask(employee, 'ocr/idcard', { image_url: address })).toMatchObject({ status: 1 })
  expect(await ask(employee, 'ocr/idcard', { image_url: (await read()).idcard_front_media_id })).toMatchObject({ status: 0, msg: '证件照片已失效，请重新上传' })
  store.change(documents, { name: idcard_front }, { ownerKind: 'member', ownerId: 1 })
  expect(await seen()).toBe('')
})

test('a resident becomes a partner, and an employee chooses their password', async () => {
  const application = { name: '安宁', phone: '13800000071', company_name: '咸宁安宁商贸', company_address: '银泉大道9号', registered_capital: 500_000 }
  const resident: Who = ['member', 1]
  const enter = async (path: string, phone: string, password: string) => (await ask(resident, path, { username: phone, phone, password })).status
  const send = async () => (await ask(resident, 'partner-apply/submit', application)).status
  expect([await send(), await send()]).toEqual([1, 0])
  runCommand(backend, ['refuse-partner', application.phone, '资料不完整'])
  expect((await ask(resident, 'member-notice/list')).data.list[0]).toMatchObject({ title: '合伙人申请未通过', content: '资料不完整。修改后可以重新申请。' })
  expect(await send()).toBe(1)
  expect(() => runCommand(backend, ['approve-partner', application.phone, '火星'])).toThrow('没有找到城市“火星”')
  const [, password] = /初始密码 (\w+)/.exec(runCommand(backend, ['approve-partner', application.phone, '赤壁']))!
  expect(() => runCommand(backend, ['approve-partner', application.phone])).toThrow('安宁（13800000071）已经是赤壁市的合伙人')
  expect((await ask(resident, 'partner-apply/my-list')).data.list).toMatchObject([
    { status: 1, reject_reason: '', registered_capital: 500_000 },
    { status: 2, reject_reason: '资料不完整' },
  ])
  expect(await enter('partner-api/login', application.phone, password)).toBe(1)

  expect(await ask(employee, 'employee/change-password', { employee_id: 2, old_password: 'wrong', new_password: 'qingqing1' })).toMatchObject({ status: 0, msg: '旧密码错误' })
  expect(await ask(employee, 'employee/change-password', { old_password: 'vorlane123', new_password: 'qingqing1' })).toMatchObject({ status: 1 })
  expect(await enter('employee/login', '13800000005', 'qingqing1')).toBe(1)
})

test('of two who want to become a partner with one phone, the one who has proven it does; else the operator says which', () => {
  const { store } = backend
  const run = (...words: string[]) => runCommand(backend, words)
  const apply = (memberId: number, name: string, phone: string) => store.add(partnerApplications, { memberId, name, phone, companyName: '商贸', companyAddress: '银泉大道9号', capital: 1 }).id
  store.change(members, 8, { phone: '13966660000' })
  const cheat = apply(7, '冒名', '13966660000')
  apply(8, '本人', '13966660000')
  expect(() => run('refuse-partner', '13966660000', '冒名')).toThrow(`${cheat} 冒名（商贸）、`)
  expect(run('approve-partner', '13966660000')).toMatch(/^本人 成为.+的合伙人.*\n.*13966660000，初始密码/)
  expect(() => run('approve-partner', String(cheat))).toThrow('本人（13966660000）已经是')
  expect(run('refuse-partner', String(cheat), '冒名')).toContain('已拒绝 冒名')

  const first = apply(7, '甲', '13966660001')
  apply(8, '乙', '13966660001')
  expect(() => run('approve-partner', '13966660001')).toThrow('有几个人用 13966660001 申请')
  expect(run('approve-partner', String(first))).toMatch(/^甲.+\n.*13966660001，初始密码/)
})

test('a shop that is sent again, since its first password got lost with the answer, opens with the newest; its merchant reads who gets its money', async () => {
  const shop = { contact_phone: '13800000062', login_account: 'manji2', account_holder: '夏青' }
  const { data: { business_id } } = await apply(employee, { ...shop, login_password: 'seen by nobody' })
  expect(await apply(employee, { ...shop, store_name: '满记二店' })).toMatchObject({ status: 0, msg: '您已有入驻申请在审核中，请耐心等待' })
  expect(await apply(employee, shop)).toMatchObject({ status: 1, data: { business_id } })
  const told = runCommand(backend, ['approve', 'manji2', 'yes'])
  expect(told).toMatch(/合伙人的员工\S+（13800000005）填的。请打 13800000062 .*new-password merchant \d+/)
  expect(told).toContain('会进 夏青 的账户，这既不是店主')
  expect(await ask(['member', 1], 'quorvex-business/login', { username: 'manji2', password: 'jiaozi88' })).toMatchObject({ status: 1 })
  expect(backend.store.first(operatorNotices, { shopId: Number(business_id) }, 'id')).toMatchObject({ text: expect.stringMatching(/工商银行 夏青，尾号0010。不是您的账户/) as string })
})

test('a merchant gets a new password by phone, login or shop; where one phone has several shops, the others keep theirs', async () => {
  const renew = (...words: string[]) => runCommand(backend, ['new-password', 'merchant', ...words])
  expect(() => renew('15')).toThrow(/15 青禾生活杂货 的商户是 .*13800000006.*\n.*加上 yes/)
  expect(() => renew('青禾')).toThrow(/\n15 青禾生活杂货/)
  const told = renew('13800000006')
  // The same once more would end what the merchant was told just now.
  expect(() => renew('13800000006')).toThrow(/已经告诉他的新密码.*\n.*加上 yes/)
  for (const answer of [told, renew('qingheshop', 'yes'), renew('15', 'yes')]) expect(answer).toMatch(/^15 青禾生活杂货 的新密码是 \w+，登录名 qingheshop。.*请打 13800000006，只告诉 .* 本人。$/)
  const first = backend.store.first(merchants, { shopId: 15 })!
  backend.store.add(merchants, { ...first, id: undefined, username: 'second', shopId: 16 })
  expect(() => renew('13800000006')).toThrow(/qingheshop（15 .*、second（16 /)
  expect(backend.store.find(merchants, first.id)).toEqual(first)

  // Nobody has proven what stands in a shop's settings, which its partner may change.
  const contact = (phone: string) => ({ name: '青禾生活杂货', phone, contact_phone: phone, contact_name: '方远', address: '咸安区', legal_person_name: '秦禾', legal_person_id: '42230119880520001X' })
  expect(await ask(partner, 'partner-api/business/15', contact('13711110034'), 'PUT')).toMatchObject({ status: 1 })
  expect(await ask(['merchant', first.id], 'merchant-dashboard/update-profile', contact('13711110034'))).toMatchObject({ status: 1 })
  expect(() => renew('13711110034')).toThrow('没有找到商户')
})
