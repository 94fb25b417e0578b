import { readFileSync } from 'node:fs'
import { encode } from 'jpeg-js'
import { PNG } from 'pngjs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { subMerchantOf } from '../../billing/wechat-pay'
import { newShopNumber } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { members } from '../../identity/accounts/tables'
import { joinShop } from '../../loyalty/members/membership'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { tables } from '../../runtime/folders'
import { decode, turned } from '../../tools/photos/picture'
import { entryApplications } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Reply = Record<string, unknown> & { data: Record<string, unknown> }

async function ask(path: string, body?: object, token = ''): Promise<Reply> {
  const isForm = body instanceof FormData
  const init = body && { method: 'POST', body: isForm ? body : JSON.stringify(body) }
  const response = await fetch(`${backend.url}/api/${path}`, { ...init, headers: { token, ...!isForm && { 'Content-Type': 'application/json' } } })
  return response.json() as Promise<Reply>
}

const sample = (name: string) => readFileSync(new URL(`../../tools/photos/samples/${name}.jpg`, import.meta.url))
const photo = (name: string, content: BlobPart = sample(name)) => new File([content], 'photo.jpg', { type: 'image/jpeg' })
const onItsHead = (name: string) => photo(name, new Uint8Array(encode(turned(decode(sample(name))!, 2), 80).data))
const screenshot = (name: string) => {
  const { width, height, data } = decode(sample(name))!
  const png = new PNG({ width, height })
  png.data.set(data)
  return photo(name, new Uint8Array(PNG.sync.write(png)))
}

function form(fields: Record<string, string | File>) {
  const data = new FormData()
  for (const [name, value] of Object.entries(fields)) data.append(name, value)
  return data
}

const upload = async (name: string) => String((await ask('upload/image', form({ file: photo(name), type: 'document' }))).data.url)
const login = (username: string, password: string) => ask('quorvex-business/login', { username, password })

const entry = {
  name: '满记手工饺子', desc: '现包现煮', cid: 4, business_type: 4, pic: '/media/town/logo-1.svg', linkman: '林小满', linktel: '13800000021', tel: '0715-8123456',
  address: '书台街8号', latitude: 0, longitude: 0, un: 'manji', pwd: 'jiaozi88', legal_name: '林小满', legal_id_no: '42230119880520001x',
}

async function signAndSend(fields: object, token?: string) {
  const { data: { versions } } = await ask('contract/versions?contract_type=merchant_agreement,dpa,privacy_policy')
  const { data } = await ask('contract/batch-sign', { contracts: versions, user_type: 'merchant', party_b: { name: '满记手工饺子', credit_code: '92421202MA49N2CX8T' } }, token)
  return ask('quorvex-business/apply', {
    ...entry, license_url: await upload('document-license-lin'), legal_id_front_url: await upload('document-idcard-front-lin'),
    legal_id_back_url: await upload('document-idcard-back-lin'),
    contract_record_ids: (data.records as { record_id: string }[]).map(record => record.record_id), ...fields,
  })
}

/** As whoever has proven this number reads it. */
async function standing(phone: string) {
  const { id } = backend.store.first(members, { phone }) ?? backend.store.add(members, { phone, nickname: phone })
  return (await ask('quorvex-business/check-apply-status', undefined, backend.tokens.issue({ kind: 'member', id }))).apply_status
}

test('a shop is applied for once, waits unseen, and opens with the login that was chosen', async () => {
  expect(await signAndSend({ contract_record_ids: ['guessed'] })).toMatchObject({ status: 0, msg: '请先完成电子签约' })
  expect(await signAndSend({ un: 'anjiacha' })).toMatchObject({ status: 0, msg: '该登录账号已被使用，请换一个' })
  expect(await signAndSend({ un: '13912345678' })).toMatchObject({ status: 0, msg: '该登录账号已被使用，请换一个' })
  expect(await standing(entry.linktel)).toBe(0)

  expect(await signAndSend({})).toMatchObject({ status: 1 })
  expect(await signAndSend({ un: 'manji2' })).toMatchObject({ status: 0, msg: '您已有入驻申请在审核中，请耐心等待。不是您申请的，请用这个手机号登录后再申请' })
  expect(await signAndSend({ linktel: '13800000022' })).toMatchObject({ status: 0, msg: '该登录账号已被使用，请换一个' })
  expect(await standing(entry.linktel)).toBe(1)
  expect(await login('manji', 'jiaozi88')).toMatchObject({ status: 0, msg: '入驻申请还在审核，通过后就能登录' })
  expect(await login('manji', 'wrong')).toMatchObject({ status: 0, msg: '账号或密码错误' })

  expect(() => runCommand(backend, ['approve', '满记'])).toThrow(/名字里有“满记”.*\n\d+ 满记手工饺子/)
  runCommand(backend, ['refuse', 'manji', '门头照片不清晰'])
  expect(await login('manji', 'jiaozi88')).toMatchObject({ status: 0, msg: '入驻申请未通过：门头照片不清晰' })
  expect(await signAndSend({})).toMatchObject({ status: 1 })
  expect(runCommand(backend, ['approve', 'manji'])).toMatch(/没有验证过手机号。请打 1\d+，.*不是的话，换一个密码/)
  // Done twice, or known by its name alone; later somebody may ask who is behind the shop.
  const command = (...words: string[]) => () => runCommand(backend, words)
  expect(command('approve', 'manji')).toThrow(/开店申请在 .* 已通过/)
  expect(command('close', '满记')).toThrow(/名字里有“满记”.*\n\d+ 满记手工饺子，书台街8号$/)
  expect(command('applications', 'manji')()).toMatch(/经营者：林小满.*\n公司：满记手工饺子，92421202MA49N2CX8T\n/s)
  expect(await standing(entry.linktel)).toBe(2)
  const { data: account } = await login('manji', 'jiaozi88')
  expect(account).toMatchObject({ business_name: '满记手工饺子', business_type: 4 })
  expect(backend.store.find(shops, Number(account.business_id))?.industryCode).toBe('restaurant')
  expect(subMerchantOf(backend.store, Number(account.business_id))).toBeUndefined()
  expect(await signAndSend({ un: 'manji2' })).toMatchObject({ status: 0, msg: '该手机号已开通商户账号，请登录后再申请' })
  // Its address was typed, so nobody knows how far it is.
  const { data: found } = await ask('business?keyword=满记手工饺子&latitude=29.85&longitude=114.32')
  expect(found).toMatchObject({ list: [{ id: account.business_id, juli: '' }] })
  // Its first member carries a tag at once.
  joinShop(backend.store, Number(account.business_id), 1)
  expect((await ask('member-tags/defs', undefined, String(account.token))).data).toContainEqual(expect.objectContaining({ tag_name: '新会员', usage_count: 1 }))
})

test('an applicant who calls themselves like another shop is neither approved in its place nor paid', async () => {
  const other = Number(runCommand(backend, ['applications']).split(' ')[0])
  expect(await signAndSend({ linktel: '13800000091', un: String(other), name: `饺子馆\n${other} 老店：申请开店\x1b[2K` })).toMatchObject({ status: 1 })
  expect(runCommand(backend, ['applications']).match(new RegExp(`^${other} `, 'gm'))).toHaveLength(1)
  expect(backend.store.first(entryApplications, { username: String(other) })!.name).not.toContain('\n')
  expect(runCommand(backend, ['applications', String(other)])).not.toContain('饺子馆')
  expect(runCommand(backend, ['approve', String(other)])).toMatch(new RegExp(`^${other} .*开张了`))
  expect(await standing('13800000091')).toBe(1)
})

test('who opens a shop with another’s name is asked about, unless both have one owner', () => {
  const { store } = backend
  const { id: _, ...known } = store.first(entryApplications, { username: 'manji' })!
  const { id: memberId } = store.add(members, { nickname: '满记' })
  const apply = (username: string, contactPhone: string, owner?: number) =>
    store.add(entryApplications, { ...known, name: '满记老灶', username, contactPhone, memberId: owner, standing: 'pending', shopId: newShopNumber(store) })
  apply('first', '13900000071', memberId)
  apply('other', '13900000073')
  expect(runCommand(backend, ['applications']).match(/满记老灶：.*同名的还有 \d+（书台街8号）/g)).toHaveLength(2)
  expect(runCommand(backend, ['approve', 'first'])).toContain('开张了')
  expect(() => runCommand(backend, ['approve', 'other'])).toThrow(/同名的店：\d+（书台街8号），店主的电话 13900000071.*\n.*加上 yes/)
  apply('second', '13900000072', memberId)
  expect(runCommand(backend, ['approve', 'second'])).toContain('开张了')
})

test('an applicant is known by their login, whichever phone they have named', async () => {
  const { store, tokens } = backend
  const { id } = store.add(members, { nickname: '没绑手机' })
  const stands = async () => (await ask('quorvex-business/check-apply-status?phone=', undefined, tokens.issue({ kind: 'member', id }))).apply_status
  expect(await stands()).toBe(0)
  expect(await signAndSend({ linktel: '13800000081', un: 'manji81' }, tokens.issue({ kind: 'member', id }))).toMatchObject({ status: 1 })
  expect([await stands(), await standing('13800000082')]).toEqual([1, 0])
})

const account = {
  store_name: '远航自行车', contact_phone: '13800000031', category_id: 3, industry_code: 'auto', store_address: '陆水湖大道3号', open_time: '09:00', close_time: '',
  business_hours: '', description: '', legal_person_name: '周远航', legal_person_id: '429902197911030017', idcard_back_local: '', business_license_local: '',
  account_holder: '周远航', bank_account: '6217002800000000021', bank_name: '中国建设银行', bank_branch: '',
}

test('somebody who only typed a number waits until its owner applies; then theirs is over', async () => {
  const { store, tokens } = backend
  const contact_phone = '13800000071'
  const [owner, stranger, other] = [contact_phone, undefined, undefined].map(phone => tokens.issue({ kind: 'member', id: store.add(members, { nickname: '王七', phone }).id }))
  const status = (token: string) => ask('quorvex-business/check-apply-status', undefined, token)
  const sent = []
  for (const token of [stranger, other, owner, owner]) {
    sent.push((await ask('business/apply', { ...account, contact_phone }, token)).status)
    if (token === stranger) expect(await status(owner)).toMatchObject({ apply_status: 1, can_replace: true })
  }
  expect(sent).toEqual([1, 0, 1, 0])
  expect([await status(owner), await status(stranger)]).toMatchObject([{ apply_status: 1, can_replace: false }, { apply_status: 3, reject_reason: '这个手机号的主人自己申请了' }])
})

test('a new shop that names its bank account opens with its payments and a password that is told once', async () => {
  const member = backend.tokens.issue({ kind: 'member', id: 3 })
  expect(await ask('business/apply', { ...account, idcard_front_local: await upload('document-idcard-front-zhou') }, member)).toMatchObject({ status: 1 })
  expect(await ask('merchant-onboarding/my-latest', undefined, member)).toMatchObject({ data: { status: 'PENDING', store_name: '远航自行车' } })

  const [, password] = /初始密码 (\w+)/.exec(runCommand(backend, ['approve', account.contact_phone]))!
  const { data } = await login(account.contact_phone, password)
  expect(data).toMatchObject({ business_name: '远航自行车', business_type: 2 })
  expect(subMerchantOf(backend.store, Number(data.business_id))).toBeDefined()
  expect(await ask('business-notification/list', undefined, String(data.token))).toMatchObject({ data: { list: [{ title: '收款已开通' }, { title: '已申请开通收款' }] } })
  expect(await ask('merchant-onboarding/my-latest', undefined, String(data.token))).toMatchObject({ data: { status: 'APPROVED', sub_mch_id: expect.stringMatching(/^\d+$/) } })
})

test('a merchant applies for their own shop, hears why they were refused, and can apply again', async () => {
  const [own, other] = [1, 2].map(id => backend.tokens.issue({ kind: 'merchant', id }))
  const { data: media } = await ask('wechat-pay-media/upload', form({ file: photo('document-idcard-front-zhou'), type: 'idcard_front' }))
  const application = { ...account, business_id: 1, id_card_front: media.media_id }
  expect(await ask('merchant-onboarding/apply', application, own)).toMatchObject({ status: 1, data: { business_id: 1 } })
  expect(await ask('merchant-onboarding/apply', { ...application, business_id: 15 }, other)).toMatchObject({ status: 0, msg: '证件照片已失效，请重新上传' })

  runCommand(backend, ['refuse', 'anjiacha', '身份证照片不清晰'])
  const { data: refused } = await ask('merchant-onboarding/my-latest', undefined, own)
  expect(refused).toMatchObject({ status: 'REJECTED', reject_reason: '身份证照片不清晰' })
  expect(await ask('business-notification/list', undefined, own)).toMatchObject({ data: { list: [{ title: '收款申请未通过', content: '身份证照片不清晰。修改后可以重新申请。', is_read: 0 }, { content: expect.stringMatching(/^中国建设银行 周远航，尾号0021。不是您的账户/) }, {}, {}, {}] } })
  expect(await ask(`merchant-onboarding/query/${refused.applyment_id}`, undefined, other)).toMatchObject({ status: 0 })
  expect(subMerchantOf(backend.store, 1)).toBeDefined()

  expect(await ask('business/apply', { ...account, business_id: 1 }, own)).toMatchObject({ status: 1, data: { business_id: 1 } })
  expect(await ask('merchant-onboarding/my-latest', undefined, own)).toMatchObject({ data: { status: 'PENDING', reject_reason: '' } })
})

test.each<[string, path: string, fields: () => Record<string, string | File>, expected: object]>([
  ['an identity card', 'idcard', () => ({ image: photo('document-idcard-front-zhou'), side: 'front' }), { data: { name: '周远航', id_number: '429902197911030017' } }],
  ['its other side', 'idcard', () => ({ image: photo('document-idcard-back-zhou'), side: 'back' }), { data: { valid_date: '2015.03.12-2035.03.12' } }],
  ['one that stands on its head', 'idcard', () => ({ image: onItsHead('document-idcard-front-lin'), side: 'front' }), { data: { name: '林小满', id_number: '429901198805200025' } }],
  ['the wrong side', 'idcard', () => ({ image: photo('document-idcard-back-zhou'), side: 'front' }), { status: 0, msg: '这是身份证背面，请选择身份证正面' }],
  ['a licence', 'business-license', () => ({ image: photo('document-license-lin') }), { data: { company_name: '咸安区满记手工饺子馆', legal_person: '林小满' } }],
  ['a bank card', 'bank-card', () => ({ image: photo('document-bankcard-lin') }), { data: { card_number: '6222021800000000010' } }],
  ['a screenshot, which stays a PNG', 'bank-card', () => ({ image: screenshot('document-bankcard-zhou') }), { data: { card_number: '6217002800000000021', bank_name: '中国建设银行' } }],
  ['any other photo', 'bank-card', () => ({ image: photo('menu') }), { status: 0, msg: '没有认出这张照片，请换一张清晰的，或手动填写' }],
])('reads %s', async (_, path, fields, expected) => {
  expect(await ask(`ocr/${path}`, form(fields()))).toMatchObject(expected)
})

test('an uploaded document is read at its address, which can’t be guessed; other addresses are never asked', async () => {
  const url = await upload('document-license-lin')
  expect(await ask('ocr/license', { image_url: url })).toMatchObject({ data: { name: '咸安区满记手工饺子馆', code: '92429901MA4X7K2H16' } })
  expect((await fetch(backend.url + url)).headers.get('Content-Type')).toBe('image/jpeg')
  expect((await fetch(`${backend.url + url.slice(0, -4)}AAAA`)).status).toBe(404)
  for (const image_url of ['http://127.0.0.1:1/a.jpg', '/media/uploads/a.jpg', `${url}x`]) {
    expect(await ask('ocr/license', { image_url })).toMatchObject({ status: 0, msg: '证件照片已失效，请重新上传' })
  }
})

test('the database alone doesn’t show numbers of people and accounts', () => {
  const everything = JSON.stringify(tables.map(table => backend.store.all(table)))
  expect(everything).toContain('周远航')
  expect(everything).not.toMatch(/429902197911030017|6217002800000000021|42230119880520001X/i)
})

test('without a login only so many photos are read', async () => {
  const tries = await Promise.all(Array.from({ length: 41 }, () => ask('ocr/idcard', form({ image: new File(['no photo'], 'a.jpg', { type: 'image/jpeg' }) }))))
  expect(tries.at(-1)!.msg).toMatch(/^操作太频繁，请在\d\d:\d\d以后再试$/)
  const member = backend.tokens.issue({ kind: 'member', id: 1 })
  expect(await ask('ocr/idcard', form({ image: photo('document-idcard-front-lin') }), member)).toMatchObject({ status: 1 })
})
