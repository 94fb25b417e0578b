import { afterEach, beforeEach, expect, test } from 'vitest'
import { runCommand } from '../../core/commands'
import { members } from '../../identity/accounts/tables'
import { smsCodes } from '../../identity/phone-binding/tables'
import { notices } from '../../messaging/notices/tables'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { letTimePass } from '../../runtime/passing-time'
import { orders } from '../../sales/orders/tables'
import { openPayment, settlePayment } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import { issueCard } from '../cards/holding'
import { cards, cardTemplates } from '../cards/tables'
import { memberTags, tagDefs } from '../member-tags/tables'
import { shopMembers } from './tables'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

async function ask(path: string, body: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: 1 }) }
  return (await fetch(backend.url + path, { headers, method: 'POST', body: JSON.stringify(body) })).json()
}

test.each([
  ['with nothing more than his name', {}, 1, {}],
  ['with a birthday and the phone number', { member_birthday: '1992-02-29', phone_consent: 1 }, 1, { birthday: '1992-02-29', phone: '13800000001' }],
  ['but not with a day that never was', { member_birthday: '1993-02-29' }, 0, undefined],

])('a resident joins a shop %s', async (_, told, status, known) => {
  expect(await ask('/api/merchant-member/join', { merchant_id: 1, ...told })).toMatchObject({ status })
  const joined = backend.store.first(shopMembers, { shopId: 1, memberId: 1 })
  if (known) expect(joined).toMatchObject(known)
  else expect(joined).toBeUndefined()
})

const asMerchant = async (path: string, body?: object) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: 1 }) }
  return (await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })).json()
}

test('a shop learns a member’s number only when they share it, wherever it meets them; nobody is found by one that they keep', async () => {
  const { store } = backend
  const [PERSON, PHONE] = [1, '13800000001']
  const { id: payment } = openPayment(store, { shopId: 1, memberId: PERSON, amount: 2000 })
  settlePayment(backend, store.find(payments, payment)!)
  const receipt = async () => (await asMerchant(`merchant-payment/record/${payment}`)).data.user.phone
  expect(await receipt()).toBe('')

  await ask('/api/merchant-member/join', { merchant_id: 1 })
  const { number } = issueCard(store, store.find(cardTemplates, 1)!, { memberId: PERSON, paid: 0, method: 'gift' })
  await asMerchant('merchant-notice/send', { send_scope: 'members', scope_value: [PERSON], title: '您好', content: '欢迎' })
  const { id: notice } = store.first(notices, { shopId: 1, memberId: PERSON }, '-id')!
  const shown = async () => {
    giveCoupon(store, store.add(coupons, { shopId: 1, title: '券', kind: 3, value: 100, total: -1, minSpend: 0 }), PERSON)
    const { code: coupon_code } = store.first(claims, { memberId: PERSON }, '-id')!
    const row = async (path: string, id: string) => (await asMerchant(path)).data.list.find((person: Record<string, unknown>) => person[id] === PERSON)
    return {
      list: (await row('merchant-dashboard/members?pageSize=100', 'memberId')).phone,
      profile: (await asMerchant(`merchant-dashboard/member/${PERSON}`)).data.phone,
      club: (await row('merchant-member/list', 'member_id')).member_phone_raw,
      tags: (await row('member-tags/list?pageSize=100', 'member_id')).member_phone,
      card: (await asMerchant(`card/info?card_no=${number}`)).data.card.member_phone,
      notice: (await asMerchant(`merchant-notice/sent/${notice}`)).data.member_phone,
      coupon: (await asMerchant('merchant-coupon/verify', { coupon_code })).data.member_phone,
      receipt: await receipt(),
      found: (await asMerchant(`merchant-member/list?keyword=${PHONE}`)).data.total + (await asMerchant(`member-tags/list?keyword=${PHONE}`)).data.total,
    }
  }
  expect(await shown()).toEqual({ list: '未授权', profile: '未授权', club: '', tags: '', card: '', notice: '', coupon: '', receipt: '', found: 0 })
  await ask('/api/merchant-member/join', { merchant_id: 1, phone_consent: 1 })
  expect(await shown()).toEqual({
    list: PHONE, profile: PHONE, club: PHONE, tags: PHONE, card: PHONE, notice: PHONE, coupon: PHONE, receipt: PHONE, found: 2,
  })
  expect(store.find(members, PERSON)!.phone).toBe(PHONE)
})

test('a shop forgets who leaves it, but for the name on a card that something is left on', async () => {
  const { store } = backend
  const known = () => {
    const { name, birthday, phone } = store.first(shopMembers, { shopId: 1, memberId: 1 })!
    return { name, birthday, phone, tags: store.count(memberTags, { shopId: 1, memberId: 1 }) }
  }
  await ask('/api/merchant-member/join', { merchant_id: 1, member_birthday: '1992-02-29', phone_consent: 1 })
  store.change(shopMembers, { shopId: 1, memberId: 1 }, { name: '周老师' })
  await asMerchant('member-tags/add', { member_id: 1, tag_id: store.add(tagDefs, { shopId: 1, name: '怕辣', color: '#FF0000' }).id })
  const card = issueCard(store, store.find(cardTemplates, 1)!, { memberId: 1, paid: 0, method: 'gift' })
  expect(known()).toMatchObject({ birthday: '1992-02-29', tags: 1 })
  expect(await ask('/api/merchant-member/unjoin', { merchant_id: 1 })).toMatchObject({ status: 1 })
  expect(known()).toEqual({ name: '周老师', birthday: undefined, phone: undefined, tags: 0 })
  store.change(cards, card.id, { balance: 0, usesLeft: 0, expiresAt: '2026-01-01T00:00:00.000Z' })
  letTimePass(backend)()
  expect(known().name).toBeUndefined()
})

test('who changes their number can still be called by the shops that they told it, and by no others', async () => {
  const { store } = backend
  const known = (shopId: number) => store.first(shopMembers, { shopId, memberId: 1 })?.phone
  await ask('/api/merchant-member/join', { merchant_id: 1, phone_consent: 1 })
  await ask('/api/merchant-member/join', { merchant_id: 2 })
  runCommand(backend, ['new-phone', '1', '13900009999'])
  runCommand(backend, ['new-phone', '1', '13900009999', store.first(smsCodes, { phone: '13900009999' })!.code])
  expect([known(1), known(2)]).toEqual(['13900009999', undefined])
})

test('a shop can call whoever books, by the number that they gave for it or by their own, until that has its end', async () => {
  const { store } = backend
  const book = async (fields: object) => (await ask('/api/service/order', { business_id: 1, product_id: 101, ...fields })).data.order_id as number
  const [silent, called, cancelled] = [await book({}), await book({ contact_phone: '13900000009' }), await book({ contact_phone: '13900000009' })]
  const listed = async () => Object.fromEntries((await asMerchant('booking/list')).data.list.map(({ id, tel }: { id: number; tel: string }) => [id, tel]))
  expect(await listed()).toMatchObject({ [silent]: '13800000001', [called]: '13900000009' })
  await asMerchant('merchant/verify', { verify_code: store.find(orders, called)!.verifyCode })
  store.change(orders, cancelled, { state: 'cancelled' })
  expect(await listed()).toMatchObject({ [silent]: '13800000001', [called]: '', [cancelled]: '' })
})
