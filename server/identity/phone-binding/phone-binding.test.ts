/** Who somebody is in a town without the sample: by phone number, by WeChat, or by both. */
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { relations } from '../../catalog/relations/tables'
import { runCommand } from '../../core/commands'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../../sales/orders/tables'
import { noteInviter } from '../accounts/changes'
import { members, merchants, partners } from '../accounts/tables'
import { smsCodes } from './tables'

/** Stands in for WeChat, which vouches for whoever a code names, and for a service that sends short messages. */
const sent = new Map<string, string>()
const outside = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url!, 'http://outside')
  if (pathname === '/sms') {
    request.on('data', data => {
      const form = new URLSearchParams(`${data}`)
      sent.set(form.get('mobile')!, form.get('text')!)
    })
  }
  const person = searchParams.get('secret') === 'key' && /^of-(\w+)/.exec(searchParams.get('code') ?? '')?.[1]
  request.on('end', () => response.end(JSON.stringify(person ? { openid: person, is_snapshotuser: person === 'nobody' ? 1 : undefined } : { errcode: 40029 }))).resume()
})

let backend: RunningBackend
beforeAll(async () => {
  await new Promise<void>(resolve => void outside.listen(0, '127.0.0.1', resolve))
  const tells = `http://127.0.0.1:${(outside.address() as AddressInfo).port}`
  backend = await startBackend({ port: 0, sample: false, settings: { proxies: ['127.0.0.1'], sms: `${tells}/sms?mobile={phone}&text=您的验证码是{code}`, wechat: { id: 'town', secret: 'key', tells } } })
})
afterAll(async () => {
  await backend.close()
  outside.close()
})

async function ask(path: string, body: object, token = '', from = '') {
  const headers = { 'Content-Type': 'application/json', token, 'X-Forwarded-For': from }
  const response = await fetch(`${backend.url}/api/auth/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return response.json()
}

async function codeFor(phone: string, token?: string): Promise<string> {
  backend.store.remove(smsCodes, { phone })
  sent.delete(phone)
  expect(await ask('send-bind-sms', { phone }, token)).toMatchObject({ status: 1 })
  await expect.poll(() => sent.get(phone)).toMatch(/^您的验证码是\d{6}$/)
  return sent.get(phone)!.slice(-6)
}

const wrongFor = (code: string) => code === '000000' ? '000001' : '000000'

test('a number leads back to its account from any phone; what a newcomer collected by WeChat comes along', async () => {
  const phone = '13800001111'
  const first = await ask('app-login', { phone, code: await codeFor(phone) })
  for (const [shopId, openid] of [[1, 'private'], [2, 'atwork']] as const) {
    const newcomer = await ask('app-login', { code: `of-${openid}` })
    expect(newcomer.mid).not.toBe(first.mid)
    backend.store.add(relations, { memberId: newcomer.mid, shopId, kind: 'follow' })
    noteInviter(backend.store, first.mid, newcomer.mid)
    const bound = await ask('bind-phone', { phone, code: await codeFor(phone, newcomer.session_id) }, newcomer.session_id)
    expect([bound.mid, backend.store.count(relations, { memberId: first.mid })]).toEqual([first.mid, shopId])
    expect(backend.store.count(members, { inviterId: first.mid })).toBe(0)
    // Somebody may have lured the newcomer into an account of their own.
    expect(backend.tokens.read(newcomer.session_id)).toBeUndefined()
  }
  for (const openid of ['private', 'atwork']) expect(await ask('app-login', { code: `of-${openid}` })).toMatchObject({ mid: first.mid, openid })
})

test('a number that was silent for months may have a new owner, who says so and gets a new account', async () => {
  const phone = '13800002222'
  const { id } = backend.store.add(members, { nickname: '老李', phone, phoneAt: '2020-01-01T00:00:00.000Z' })
  const code = await codeFor(phone)
  expect(await ask('app-login', { phone, code })).toMatchObject({ status: 0, held_by: '老李' })
  const { mid } = await ask('app-login', { phone, code, is_mine: false })
  expect(mid).not.toBe(id)
  expect([id, mid].map(each => backend.store.find(members, each)!.phone)).toEqual([undefined, phone])
})

test('who lost their number gets their account back under the new one, with what they have collected there since', async () => {
  const [lost, phone] = ['13800003001', '13800003002']
  const own = await ask('app-login', { phone: lost, code: await codeFor(lost) })
  const since = await ask('app-login', { phone, code: await codeFor(phone) })
  // A stranger had them type their code into another WeChat.
  const byWechat = async (openid: string) => ask('app-login', { code: `of-${openid}` })
  for (const openid of ['stranger', 'theirs']) {
    const { session_id } = await byWechat(openid)
    await ask('bind-phone', { phone: lost, code: await codeFor(lost, session_id) }, session_id)
  }
  backend.store.add(relations, { memberId: since.mid, shopId: 1, kind: 'follow' })
  // One is for somebody else, by their number.
  for (const [verifyCode, contact] of [['90000001', lost], ['90000002', '13800003009']]) {
    backend.store.add(orders, { number: verifyCode, verifyCode, shopId: 1, memberId: own.mid, type: 4, total: 0, phone: contact })
  }
  backend.store.remove(smsCodes, { phone })
  sent.delete(phone)
  const town = (...words: string[]) => runCommand(backend, ['new-phone', lost, phone, ...words])

  // Nobody could tell that name.
  expect(town()).toMatch(new RegExp(`居民000${own.mid}（${own.mid}）.*请您打 ${lost}，`))
  await expect.poll(() => sent.get(phone)).toBeDefined()
  const code = sent.get(phone)!.slice(-6)
  expect(runCommand(backend, ['sms', phone])).toContain(code)
  expect(() => town(wrongFor(code))).toThrow('验证码错误')
  const { id: couponId } = backend.store.add(coupons, { title: '每人一张', kind: 3, value: 100 })
  for (const memberId of [own.mid, since.mid]) backend.store.add(claims, { couponId, memberId, code: `of ${memberId}` })
  expect(() => town(code)).toThrow(new RegExp(`（${since.mid}）.*只算一份.*“每人一张”`, 's'))
  expect(town(code, 'yes')).toContain('每人一张')
  for (const { session_id } of [own, since]) expect(backend.tokens.read(session_id)).toBeUndefined()
  expect(await ask('app-login', { phone, code: await codeFor(phone) })).toMatchObject({ mid: own.mid })
  expect((await byWechat('stranger')).mid).not.toBe(own.mid)
  // Their own WeChat asks for the number once, and knows them from then on.
  const { session_id } = await byWechat('theirs')
  await ask('bind-phone', { phone, code: await codeFor(phone, session_id) }, session_id)
  expect((await byWechat('theirs')).mid).toBe(own.mid)
  expect(backend.store.has(relations, { memberId: own.mid, shopId: 1 })).toBe(true)
  expect(backend.store.all(orders, { memberId: own.mid }).map(order => order.phone)).toEqual([phone, '13800003009'])
  expect((await ask('app-login', { phone: lost, code: await codeFor(lost) })).mid).not.toBe(own.mid)
})

test('whoever lost their phone and keeps their number ends all logins on it, also without an account of a resident', async () => {
  const [phone, atWork] = ['13800003003', '13800003004']
  // They began in WeChat, which is on the lost phone, too.
  const first = await ask('app-login', { code: 'of-lost' })
  const { session_id } = await ask('bind-phone', { phone, code: await codeFor(phone, first.session_id) }, first.session_id)
  const shop = backend.store.add(merchants, { name: '安宁', username: 'lost', phone, passwordHash: 'x', shopId: 3, memberId: first.mid })
  const partner = backend.store.add(partners, { name: '老周', phone: atWork, passwordHash: 'x' })
  const tokens = [session_id, backend.tokens.issue({ kind: 'merchant', id: shop.id }), backend.tokens.issue({ kind: 'partner', id: partner.id })]
  for (const number of [phone, atWork]) {
    const end = (...words: string[]) => runCommand(backend, ['new-phone', number, number, ...words])
    expect(() => end()).toThrow('加上 yes')
    end('yes')
  }
  expect(tokens.map(token => backend.tokens.read(token))).toEqual([undefined, undefined, undefined])
  expect((await ask('app-login', { code: 'of-lost' })).mid).not.toBe(first.mid)
  expect((await ask('app-login', { phone, code: await codeFor(phone) })).mid).toBe(first.mid)
})

test('a new number goes for all logins of the same person, and never for those of somebody else who had the old one', async () => {
  const { store, settings } = backend
  const [former, next] = ['13800004001', '13800004002']
  const owner = store.add(members, { nickname: '安宁', phone: former })
  const account = { name: '安宁', phone: former, passwordHash: 'x' }
  const own = store.add(partners, { ...account, memberId: owner.id })
  const others = store.add(partners, { ...account, name: '前任', memberId: 1 })
  const merchant = store.add(merchants, { ...account, username: 'anning', shopId: 3 })
  const token = backend.tokens.issue({ kind: 'partner', id: own.id })
  const { sms } = settings
  settings.sms = undefined
  const renew = (...words: string[]) => runCommand(backend, ['new-phone', former, next, ...words])
  const told = renew()
  settings.sms = sms
  expect(told).toMatch(/合伙人 安宁、3 .+ 的商户 安宁/)
  expect(told).not.toContain('前任')
  expect(renew(/\d{6}$/.exec(told)![0])).toContain('作为合伙人 安宁')
  expect([store.find(partners, own.id), store.find(partners, others.id), store.find(merchants, merchant.id)].map(one => one!.phone)).toEqual([next, former, next])
  expect(backend.tokens.read(token)).toBeUndefined()
})

test('no reply of a real town holds a code, with a service for short messages or without', async () => {
  const { settings, store } = backend
  const { sms } = settings
  for (const [phone, service] of [['13800007777', sms], ['13800008888', undefined]] as const) {
    settings.sms = service
    const reply = JSON.stringify(await ask('send-bind-sms', { phone }))
    expect(reply).not.toContain(store.first(smsCodes, { phone })!.code)
  }
  settings.sms = sms
})

test('a code holds for five minutes, and for an hour where the operator has to tell it', async () => {
  const { settings, store } = backend
  const { sms } = settings
  const phone = '13800009999'
  const code = await codeFor(phone)
  const show = (minutes: number) => {
    store.change(smsCodes, { phone }, { at: new Date(Date.now() - minutes * 60_000).toISOString() })
    return runCommand(backend, ['sms', phone])
  }
  expect(show(4)).toContain(code)
  expect(() => show(6)).toThrow('过期了')
  settings.sms = undefined
  expect(show(55)).toContain(code)
  expect(await ask('app-login', { phone, code })).toMatchObject({ status: 1 })
  settings.sms = sms
})

const times = <Result>(count: number, run: (time: number) => Promise<Result>) => Promise.all(Array.from({ length: count }, (_, time) => run(time)))

test.each<[attack: string, outcome: string, run: () => Promise<unknown>, told: unknown]>([
  ['guesses at one code from thirty addresses that asked for it, too', 'five are checked, and one more of each; nine more messages go out; who holds the phone gets in', async () => {
    const phone = '13800003333'
    const code = await codeFor(phone)
    let messages = 0
    const count = (request: IncomingMessage) => { if (request.url === '/sms') messages++ }
    outside.on('request', count)
    const login = (typed: string, from: string) => ask('app-login', { phone, code: typed }, '', from)
    await times(30, async place => ask('send-bind-sms', { phone }, '', `stranger ${place}`))
    const told = await times(180, async guess => login(wrongFor(code), `stranger ${guess % 30}`))
    outside.off('request', count)
    return [told.filter(({ msg }) => msg === '验证码错误').length, messages, (await login(code, 'stranger 1')).msg, (await login(code, 'home')).status]
  }, [35, 9, expect.stringMatching(/^操作太频繁，请在\d\d:\d\d以后再试$/), 1]],
  ['who asks again on the way home, mistypes the code three times and then takes that of the first message', 'gets in', async () => {
    const phone = '13800003334'
    const code = await codeFor(phone)
    await ask('send-bind-sms', { phone }, '', 'on the way')
    const told = []
    for (const typed of [...Array<string>(3).fill(wrongFor(code)), code]) told.push((await ask('app-login', { phone, code: typed }, '', 'home')).status)
    return told
  }, [0, 0, 0, 1]],
  ['one code on twenty phones', 'one gets in', async () => {
    const phone = '13800004444'
    const code = await codeFor(phone)
    const told = await times(20, () => ask('app-login', { phone, code }))
    return [told.filter(({ status }) => status === 1).length, backend.store.count(members, { phone })]
  }, [1, 1]],
  ['codes without end to one number', 'ten an hour', async () => {
    const told = []
    for (let time = 0; time < 12; time++) {
      backend.store.remove(smsCodes, { phone: '13800005555' })
      told.push(await ask('send-bind-sms', { phone: '13800005555' }))
    }
    return told.filter(({ status }) => status === 1).length
  }, 10],
  ['a number of the finder for an account that has one, free or with an account', 'refused, with whom to ask; its own number isn’t', async () => {
    const [own, free, others] = ['13800006666', '13800006667', '13800001111']
    const { mid, session_id } = await ask('app-login', { phone: own, code: await codeFor(own) })
    const told = []
    for (const phone of [free, others, own]) told.push(await ask('bind-phone', { phone, code: await codeFor(phone) }, session_id))
    return [told.map(({ status, msg }) => [status, /请联系.+@/.test(msg)]), backend.store.find(members, mid)!.phone]
  }, [[[0, true], [0, true], [1, false]], '13800006666']],
  ...[{ code: 'sim.anybody' }, { access_token: 'sim.sample-1', openid: 'sample-1' }, { code: 'of-nobody' }, { code: 'forged' }, {}].map(proof =>
    [`${JSON.stringify(proof)} in place of WeChat’s word`, 'refused', async () => (await ask('app-login', proof)).status, 0] as [string, string, () => Promise<unknown>, unknown]),
  // The last, since it uses up what this address may do.
  ['codes to everybody from one address', 'three hundred a day that nobody types in', async () => {
    const told = await times(310, person => ask('send-bind-sms', { phone: `139${String(person).padStart(8, '0')}` }))
    return told.some(({ msg }) => /明天再试/.test(msg)) && told.filter(({ status }) => status === 1).length <= 300
  }, true],
])('%s: %s', async (_, __, run, told) => {
  expect(await run()).toEqual(told)
})
