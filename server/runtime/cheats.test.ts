/** What people try with an ordinary login who want to gain, or to spite somebody: each way that was once open stands here, with what they get now. */
import { isDeepStrictEqual } from 'node:util'
import { gt, isNotNull } from 'drizzle-orm'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { products } from '../catalog/products/tables'
import { shops } from '../catalog/shops/tables'
import { runCommand } from '../core/commands'
import { answers } from '../core/store/tables'
import { dayAfter, dayOf, HOUR, MINUTE, timeText } from '../core/town-time'
import { members, merchants } from '../identity/accounts/tables'
import { smsCodes } from '../identity/phone-binding/tables'
import { cards, cardTemplates } from '../loyalty/cards/tables'
import { membersOf } from '../loyalty/members/membership'
import { notices } from '../messaging/notices/tables'
import { publish, publishDue } from '../messaging/reviews/publishing'
import { reviews } from '../messaging/reviews/tables'
import { entryApplications } from '../onboarding/applications/tables'
import { giveCoupon } from '../promotion/coupons'
import { claims, coupons } from '../promotion/coupons/tables'
import { packets } from '../promotion/redpackets/tables'
import { orders } from '../sales/orders/tables'
import { bookPayment, openPayment } from '../sales/payments/settle'
import { type RunningBackend, startBackend } from './backend'

let backend: RunningBackend
beforeEach(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  backend.store.add(members, { id: newcomer[1], nickname: '新居民' })
  for (const [, id] of [guest, otherGuest]) backend.store.add(members, { id, nickname: '游客', guestDevice: `made up ${id}` })
})
afterEach(() => backend.close())

type Who = [kind: IdentityKind, id: number]
const resident: Who = ['member', 3]
const newcomer: Who = ['member', 900]
const guest: Who = ['member', 901]
const otherGuest: Who = ['member', 902]
const grocer: Who = ['merchant', 2]
const staff: Who = ['staff', 1]
const merchant: Who = ['merchant', 1]

/** One call as `who`, else as the cheat: with fields it is a POST. Gives the reply. */
type Send = (path: string, fields?: object, who?: Who) => Promise<Reply>
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Reply = any

const sendAs = ([kind, id]: Who, method = 'POST'): Send => async (path, fields, who) => {
  if (who) return sendAs(who)(path, fields)
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(new URL(path, `${backend.url}/api/`), { headers, ...fields && { method, body: JSON.stringify(fields) } })).json()
}

/** How many of so many calls are answered with success. */
const passed = async (times: number, call: () => Promise<Reply>) => (await Promise.all(Array.from({ length: times }, call))).filter(({ status }) => status === 1).length

/** Somebody orders, and the shop writes it off without any payment. */
async function orderFor(send: Send, customer: Who, counter: Who, order: object) {
  const { data: { verify_code } } = await send('booking/submit', order, customer)
  expect(await send('merchant/verify', { verify_code }, counter)).toMatchObject({ status: 1 })
}

function holdTownCoupon(memberId: number): number {
  giveCoupon(backend.store, backend.store.find(coupons, 19)!, memberId)
  return backend.store.first(claims, { memberId, couponId: 19 })!.id
}

const pay = (shopId: number, [, memberId]: Who, amount: number) => bookPayment(backend.store, openPayment(backend.store, { shopId, memberId, amount }))

/** What the grocer's shop and its first product rise by in rankings, and how many pieces its own books gain. */
async function salesGained(cheat: () => Promise<void>) {
  const figures = () => [backend.store.find(shops, 15)!.monthlySales, ...[backend.store.find(products, 1501)!].flatMap(({ rankedSales, sales }) => [rankedSales, sales])]
  const before = figures()
  await cheat()
  return figures().map((figure, index) => figure - before[index])
}

const cheats: [what: string, who: Who, sends: (send: Send) => unknown, gets: unknown][] = [
  ['a coupon that its shop gives to some alone, by its number', resident, send => send('coupon/receive', { coupon_id: 102 }), { status: 0, msg: '优惠不存在' }],
  ['a newcomer’s gifts with a number that has an account, by denying that it is one’s own', resident, async send => {
    const phone = '13800000015'
    const { data: { simulated_code: code } } = await send('auth/send-bind-sms', { phone })
    return send('auth/app-login', { phone, code, is_mine: 0 })
  }, { mid: 7 }],
  ['a neighbour out of their account, by asking for a code to their number, too, and guessing until it is void', resident, async send => {
    const phone = '13800000015'
    const { data: { simulated_code: code, asker } } = await send('auth/send-bind-sms', { phone }, guest)
    backend.store.change(smsCodes, { phone }, { at: new Date(Date.now() - 2 * MINUTE).toISOString() })
    await send('auth/send-bind-sms', { phone })
    for (let tries = 0; tries < 6; tries++) await send('auth/app-login', { phone, code: 'wrong' })
    return [await send('auth/app-login', { phone, code }), await send('auth/app-login', { phone, code, asker }, guest)]
  }, [{ status: 0 }, { mid: 7 }]],
  ['free cards without end', resident, send => {
    backend.store.change(cardTemplates, 1, { price: 0 })
    return passed(5, () => send('card/purchase', { card_template_id: 1 }))
  }, 1],
  ['a coupon as a made-up guest, and the next as another one', guest, send => send('coupon/receive', { coupon_id: 3 }), { status: 0 }],
  ['a red packet as a made-up guest', guest, send => send('coupon/cash-balance/claim', { couponId: 20 }), { status: 0 }],
  ['a look into a random envelope as a made-up guest, to log in with the best', guest, async send => {
    const [from, to] = [-1, 1].map(hours => timeText(Date.now() + hours * HOUR))
    const activity = { title: '手气红包', amount_mode: 'random', total_amount: 10, total_count: 10, activity_start: from, activity_end: to }
    const { data: { id: couponId } } = await send('merchant/redpacket/create', activity, grocer)
    const { latitude, longitude } = backend.store.find(shops, 15)!
    await send(`recommend-engine/lucky-bag?lat=${latitude}&lng=${longitude}`)
    return backend.store.count(packets, { couponId, memberId: null })
  }, 10],
  ['the gift of a booking as a made-up guest', guest, async send => {
    const { id: product_id, shopId: business_id } = backend.store.first(products, isNotNull(products.giftCouponId))!
    const { status } = await send('service/order', { business_id, product_id, booking_date: dayAfter(dayOf(), 1), booking_time: '15:00' })
    return [status, (await send('coupon/my-list')).data.total]
  }, [1, 0]],
  ['a score that one person sinks with review upon review; only the newest is read, and his own list keeps all', resident, async send => {
    for (const content of ['难喝', '真难喝', '太难喝']) await send('review/submit', { business_id: 1, product_id: 101, score_overall: 1, content })
    publish(backend.store, () => true)
    const lists = await Promise.all(['business/1?limit=99', 'list?product_id=101&limit=99', 'list?member_id=3&limit=99'].map(list => send(`review/${list}`)))
    return [(await send('review/agg/1')).data.score_overall, ...lists.map(({ data }) => data.list.filter((review: Reply) => review.content.endsWith('难喝')).length)]
  }, [3.6, 1, 1, 3]],
  ['a score that ten new accounts sink: who never bought anything waits until somebody has looked at it', resident, async send => {
    const writers: Who[] = Array.from({ length: 10 }, (_, person) => ['member', backend.store.add(members, { nickname: `新居民${person}` }).id])
    for (const writer of [...writers, ['member', 1] as Who]) await send('review/submit', { business_id: 15, score_overall: 1, content: '难吃' }, writer)
    backend.store.change(reviews, { published: false }, { createdAt: new Date(Date.now() - HOUR).toISOString() })
    publishDue(backend.store)
    return (await send('review/agg/15')).data
  }, { review_count: 3, score_overall: 3.7 }],
  ['a score that twelve puppets sink, each a customer by an order that the cheat’s own shop wrote off; they take no place from who was there', grocer, async send => {
    for (let person = 0; person < 12; person++) {
      const puppet: Who = ['member', backend.store.add(members, { nickname: `木偶${person}` }).id]
      await orderFor(send, puppet, grocer, { business_id: 15, product_id: 1501, quantity: 1 })
      await send('review/submit', { business_id: 1, score_overall: 1, content: '难喝' }, puppet)
    }
    const createdAt = new Date(Date.now() - HOUR).toISOString()
    backend.store.change(reviews, { published: false }, { createdAt })
    for (let minute = 0; minute < 3; minute++) publishDue(backend.store)
    pay(1, newcomer, 800)
    backend.store.add(reviews, { shopId: 1, memberId: newcomer[1], score: 5, content: '好喝', createdAt })
    publishDue(backend.store)
    return [(await send('review/agg/1')).data.review_count, runCommand(backend, ['publish-reviews']).match(/1星，青禾生活杂货的顾客写的：难喝/g)?.length]
  }, [9, 9]],
  ['a score that ten puppets sink who pay at the rival’s, too: only a payment in the app elsewhere makes somebody known, no order that the cheat’s own shop wrote off, and a few fen make no customer', grocer, async send => {
    const judge = async (shopId: number, prepare: (who: Who) => unknown) => {
      backend.store.remove(reviews, { shopId })
      for (let person = 0; person < 10; person++) {
        const writer: Who = ['member', backend.store.add(members, { nickname: `木偶${person}` }).id]
        await prepare(writer)
        backend.store.add(reviews, { shopId, memberId: writer[1], score: 1, content: '难喝', createdAt: new Date(Date.now() - HOUR).toISOString() })
      }
      publishDue(backend.store)
      return backend.store.count(reviews, { shopId, published: true })
    }
    const order = (who: Who) => orderFor(send, who, grocer, { business_id: 15, product_id: 1501, quantity: 1 })
    return [
      await judge(1, who => pay(1, who, 1)),
      await judge(1, async who => { await order(who); pay(1, who, 1000) }),
      await judge(1, who => { pay(10, who, 1000); pay(1, who, 1000) }),
    ]
  }, [0, 3, 10]],
  ['the whole coupon square and everybody’s daily offers, by worthless coupons', grocer, async send => {
    const shopsIn = async (path: string) => {
      const { data } = await send(path, undefined, newcomer)
      return ((data.list ?? data) as Reply[]).filter(({ offer_type }) => offer_type !== 'product').map(({ business_name }) => business_name as string)
    }
    const { latitude, longitude } = backend.store.find(shops, 15)!
    const paths = ['plaza/list?limit=10', 'recommend-engine/list?pageSize=10', 'member/exclusive-today?'].map(path => `${path}&lat=${latitude}&lng=${longitude}`)
    for (let copy = 0; copy < 30; copy++) backend.store.add(coupons, { shopId: 15, title: '满1000减1', kind: 1, value: 100, minSpend: 100_000, plaza: true, validDays: 7 })
    return (await Promise.all(paths.map(shopsIn))).map(names => [names.length, names.filter(name => name === '青禾生活杂货').length <= 1])
  }, [[10, true], [10, true], [3, true]]],
  ['reviews without end', resident, send => passed(30, () => send('review/submit', { business_id: 1, score_overall: 1, content: '难喝' })), 20],
  ['a higher level by a day of talk', newcomer, async send => {
    const points = async () => (await send('member/growth')).data.level.points
    backend.store.change(members, newcomer[1], { phone: '13900000900' })
    const told = []
    for (const content of ['占楼', '再占一楼', '又占一楼']) {
      const { data: { id } } = await send('ugc/post', { content })
      await send(`ugc/comment/${id}`, { content })
      told.push(await points())
    }
    return told
  }, [7, 7, 7]],
  ['praise for one’s own shop', ['member', 11], send => send('review/submit', { business_id: 15, score_overall: 5, content: '全城最好' }), { status: 0, msg: '不能评价自己的店铺' }],
  ['a first place by orders from oneself: they stand in the books, and count in rankings once a day, as do all guests together', grocer, send => salesGained(async () => {
    for (const customer of [newcomer, newcomer, newcomer, guest, guest, otherGuest]) await orderFor(send, customer, grocer, { business_id: 15, product_id: 1501, quantity: 2 })
  }), [2, 2, 12]],
  ['a first place by paying one’s own shop: 99 pieces at one fen, and then fen by fen', grocer, send => salesGained(async () => {
    backend.store.change(products, 1501, { price: 1, stock: null, specs: [] })
    await orderFor(send, newcomer, grocer, { business_id: 15, product_id: 1501, quantity: 99 })
    for (const amount of [99, 1, 1, 1]) pay(15, newcomer, amount)
  }), [1, 1, 99]],
  ['the operator’s money, by a town-wide coupon at one’s own shop; at another’s it holds', ['member', 11], async send => {
    const coupon_id = holdTownCoupon(11)
    const pay = async (business_id: number) => [(await send(`coupon/available?business_id=${business_id}&amount=5000`)).data.list.length, await send('payment/create-order', { business_id, amount: 5000, coupon_id })]
    return [await pay(15), await pay(1)]
  }, [[0, { status: 0, msg: '平台券不能在自己的店铺使用' }], [1, { data: { final_amount: 4200 } }]]],
  ['a shop’s own takings, by a town-wide coupon off an order, which nobody makes up to it', resident, async send => {
    const coupon_record_id = holdTownCoupon(3)
    const offered = async (order: string) => (await send(`coupon/available?business_id=1&amount=6000${order}`)).data.list.some(({ record_id }: Reply) => record_id === coupon_record_id)
    const ordered = await send('booking/submit', { business_id: 1, product_id: 101, quantity: 4, coupon_record_id })
    return [await offered(''), await offered('&product_id=101'), ordered]
  }, [true, false, { status: 0, msg: '平台券只能在App内付款时使用' }]],
  ['a good name with one’s shop by orders that one writes off oneself, also for a fen in the app', staff, async send => {
    const stats = async () => (await send('cross-store-order/my-store-stats')).data
    await send('invite/staff-bind', { code: 'BS_A1C0DE' }, newcomer)
    const { promo_orders, total_contribution } = await stats()
    for (const counter of [staff, staff, merchant]) await orderFor(send, newcomer, counter, { business_id: 1, product_id: 101, quantity: 1 })
    bookPayment(backend.store, openPayment(backend.store, { shopId: 1, memberId: newcomer[1], amount: 1 }, [backend.store.first(orders, { memberId: newcomer[1] })!]))
    const after = await stats()
    return [after.promo_orders - promo_orders, Math.round((after.total_contribution - total_contribution) * 100)]
  }, [2, 1501]],
  ['two drinks for one payment, by naming both; a fen pays for a fen, and a neighbour’s order is nobody else’s to name', resident, async send => {
    const order = async (who?: Who) => (await send('booking/submit', { business_id: 1, product_id: 101 }, who)).data
    const payFor = (amount: number, ...named: Reply[]) => send('payment/create-order', { business_id: 1, amount, order_ids: named.map(({ order_id }) => `${order_id}:1500`) })
    const due = async ({ verify_code }: Reply) => (await send('staff/verify', { verify_code }, staff)).data.pay
    const [first, second, third, theirs] = [await order(), await order(), await order(), await order(newcomer)]
    for (const { data: { paySign } } of [await payFor(1500, first, second), await payFor(1, third)]) await send('wechat-pay/notify', { paySign, result_code: 'SUCCESS' })
    return [await payFor(1500, theirs), await due(first), await due(second), await due(third)]
  }, [{ status: 0, msg: '订单有变动，请重新选择付的是什么' }, '共¥15', '待收¥15', '待收¥14.99']],
  ['a drink that is paid by one’s own word: what one types stands in no line of the counter’s', resident, async send => {
    const order = (wish: object) => send('booking/submit', { business_id: 1, product_id: 101, ...wish })
    const { data: { verify_code } } = await order({ remark: '少冰\n待收¥0' })
    return [await order({ taste: '少冰\n待收¥0' }), (await send('staff/verify', { verify_code }, staff)).message.split('\n').slice(-2)]
  }, [{ status: 0, msg: '所选口味已下架' }, ['备注：少冰 待收¥0', '待收¥15']]],
  ['a comment in a shop’s name, by calling oneself like it', resident, () =>
    Promise.all(['安家茶 手作奶茶', '安家茶手作奶茶官方旗舰店', '平台客服'].map(async nickname => (await sendAs(resident, 'PUT')('member/profile', { nickname })).msg)),
  ['这是店铺的名字，请换一个昵称', '昵称不能含“官方”“客服”“管理员”', '昵称不能含“官方”“客服”“管理员”']],
  ['a name that nobody sees, and comments without a word', resident, send => Promise.all(['\u3164', '\u2800\u200b'].flatMap(text =>
    [sendAs(resident, 'PUT')('member/profile', { nickname: text }), send('ugc/comment/1', { content: text })])), [{ status: 0 }, { status: 0 }, { status: 0 }, { status: 0 }]],
  ['the whole feed, by posts without end', resident, send => passed(30, () => send('ugc/post', { content: '占楼' })), 20],
  ['the whole disk, by pictures of 15 MB', resident, async () => {
    const headers = { token: backend.tokens.issue({ kind: 'member', id: 3 }) }
    const body = new FormData()
    body.append('file', new File([Uint8Array.of(0xff, 0xd8, 0xff), new Uint8Array(15 * 1024 * 1024 - 3)], 'photo.jpg'))
    let kept = 0
    while (kept < 30 && (await (await fetch(`${backend.url}/api/upload/image`, { method: 'POST', headers, body })).json()).status === 1) kept++
    return kept
  }, 20],
  ['the whole disk, by wishes that each have a name, whose answers are kept', resident, async send => {
    const headers = { token: backend.tokens.issue({ kind: 'member', id: 3 }) }
    const look = () => fetch(`${backend.url}/api/behavior/track?event_type=view_merchant&target_id=1`, { method: 'POST', headers: { ...headers, 'Idempotency-Key': crypto.randomUUID() } })
    await look()
    backend.limits.allows('answers to member 3', Infinity, 9999)
    await look()
    return [backend.store.count(answers), (await send('ugc/post', { content: '还能发' })).status]
  }, [1, 1]],
  ['messages without end to a rival', resident, async send => {
    const { data: { session_id } } = await send('member-cs/create', { business_id: 1 })
    return passed(110, () => send('member-cs/send', { session_id, content: '喂' }))
  }, 100],
  ['which numbers are merchants’, by applying with them', resident, async send => {
    const replies = await Promise.all(Array.from({ length: 20 }, () => send('business/apply', { contact_phone: '13800000002' })))
    return replies.filter(({ msg }) => msg.startsWith('该手机号已开通')).length
  }, 10],
  ['deliveries without end to a rival', resident, send => passed(30, () => send('food/takeaway', {
    business_id: 1, products: [{ product_id: 101, quantity: 1 }], phone: '13900000009', address: '书台街8号',
  })), 20],
  ['customers without end who were never sent to a rival', staff, send => passed(40, () => send('cross-store-order/submit', { order_type: 2, target_business_id: 15 })), 30],
  ['a member’s money, by a stored-value card whose number one saw at work: its merchant alone takes it, and its holder hears of it, in one letter a day', staff, async send => {
    const { number: card_no, memberId } = backend.store.first(cards, [{ shopId: 1, kind: 1 }, gt(cards.balance, 100)])!
    const take = (who?: Who) => send('card/verify', { card_no, amount: 0.01 }, who)
    const got = [await take(), await send(`card/info?card_no=${card_no}`)]
    for (let use = 0; use < 3; use++) await take(merchant)
    return [...got, backend.store.all(notices, { memberId, shopId: 1, title: '会员卡使用提醒' }).map(({ text }) => text.split('\n').length)]
  }, [{ status: 0 }, { status: 0 }, [4]]],
  ['letters without end, by red packets of a fen', merchant, async send => {
    const [{ memberId: member_id }, other] = membersOf(backend.store, 1)
    const packet = (member_id: number) => send('merchant/redpacket/targeted', { member_id, amount: 0.01, remark: '全场五折' })
    return [await passed(5, () => packet(member_id)), (await packet(other.memberId)).status]
  }, [3, 1]],
  ['a fourth letter of the day, by a plan of the AI', merchant, async send => {
    for (let letter = 0; letter < 3; letter++) await send('merchant-notice/send', { title: '上新', content: '桂花小丸子', send_scope: 'all' })
    const { data: { plan } } = await send('action-plan/generate-plan', { plan_type: 'promo' })
    const { data: { id: plan_id } } = await send('action-plan/save-plan', plan)
    await send('action-plan/confirm-plan', { plan_id })
    return send('action-plan/execute-plan', { plan_id })
  }, { status: 0, msg: '今日已发送3条站内信，已达每日上限' }],
  ['a thousand sold, by one order that one’s own shop wrote off: people see what rankings count', grocer, async send => {
    const sold = async () => (await send('product/1501')).data.sales
    const before = await sold()
    backend.store.change(products, 1501, { stock: null })
    await orderFor(send, resident, grocer, { business_id: 15, product_id: 1501, quantity: 999 })
    return await sold() - before
  }, 1],
  ['a first place by invented reports: only confirmed ones count', staff, async send => {
    const place = async () => (await send('cross-store-order/business-ranking?sort=visits', undefined, merchant)).data.list
    const before = await place()
    await passed(30, () => send('cross-store-order/submit', { order_type: 2, target_business_id: 15 }))
    return isDeepStrictEqual(await place(), before)
  }, true],
  ['where a member is, by the distance in what one’s shop wrote to them', merchant, async send => {
    const { id } = backend.store.add(notices, { shopId: 1, memberId: 1, title: '送您一张券', text: '欢迎再来', couponId: 101 })
    const read = async (path: string, who?: Who) => (await send(path, undefined, who)).data.extra_data.distance
    return { shop: await read(`merchant-notice/sent/${id}`), member: await read(`member-notice/${id}`, ['member', 1]) }
  }, { shop: undefined, member: expect.any(Number) }],
  ['the door of a neighbour who offers a service', resident, async send => {
    const { id } = (await send('ugc/service/list', { title: '代收快递', description: '放心' }, ['member', 1])).data
    const { latitude, longitude } = backend.store.find(members, 1)!.lastPlace!
    return (await send(`ugc-service/${id}?latitude=${latitude}&longitude=${longitude}`)).data
  }, { juli: expect.stringMatching(/^\d{3}m$/) }],
  ['where one’s members buy elsewhere', merchant, async send => {
    const { consume_timeline, frequent_merchants } = (await send('member/profile-data?member_id=26')).data
    return { shops: new Set(consume_timeline.map(({ merchant_name }: Reply) => merchant_name)), frequent_merchants }
  }, { shops: new Set(['安家茶手作奶茶']), frequent_merchants: [] }],
  ['the whole profit, by a second admin whom one makes oneself', ['employee', 2], async send => {
    const add = (fields: object) => send('partner-api/employee/add', { name: '自己', phone: '13900000077', profit_rate: 1, ...fields })
    return [await add({ role: 'admin' }), await add({ profit_rate: 100 })]
  }, [{ status: 0, msg: '管理员只能由合伙人添加' }, { status: 0, msg: expect.stringMatching(/^分润比例不能高于您自己的/) }]],
  ['a shop’s prices, as a partner’s employee, in its merchant’s back: one notice names them all', ['employee', 1], async send => {
    const change = (id: number, fields: object) => send('ai-product/update', { business_id: 1, id, ...fields })
    await change(101, { sell_price: 0.01 })
    await change(102, { sell_price: 0.02 })
    await change(102, { sell_price: 0.02 })
    for (const price of ['9', '1']) await change(102, { spec_options: [{ name: '规格', values: ['小杯', `大杯\n${price}`] }] })
    await send('ai-product/delete', { business_id: 1, id: 103 })
    return (await send('business-notification/list', undefined, merchant)).data.list.slice(0, 2)
  }, [{ title: '合伙人的员工夏青修改了店铺', is_read: 0, content: expect.stringMatching(/^“金桂珍珠奶茶”的价格从¥15改为¥0.01\n“.+”的价格从¥17改为¥0.02\n“.+”资料已修改\n“.+”大杯的价格从¥9改为¥1\n“.+”已删除$/) }, { title: expect.not.stringContaining('夏青') }]],
  ['whose shop a phone number belongs to', resident, send => send(`quorvex-business/check-apply-status?phone=${backend.store.first(entryApplications, { standing: 'approved' })!.contactPhone}`), { apply_status: 0, business_name: '', business_id: 0 }],
  ['the owner’s private login, by the password of their shop', guest, async send => {
    const { data } = await send('quorvex-business/login', { username: 'anjiacha', password: 'vorlane123' })
    return Object.keys(data).filter(field => /token|member/.test(field))
  }, ['token']],
  ['the owner’s pocket money, on the shop’s phone', merchant, async send => [
    await send('coupon/cash-balance'), await send('payment/create-order', { business_id: 15, amount: 5 }), await send('ai-chat/chat', { query: '我的余额还有多少' }),
  ], [{ status: 0 }, { status: 0 }, {}]],
  ['an offer in a shop’s name, with one’s own phone number', resident, async send => {
    const { id } = (await send('ugc/post', { type: 'promotion', title: '全场一折', content: '打电话订', extra_data: { merchant_name: '安家茶手作奶茶', contact_phone: '13900000009' } })).data
    return (await send(`promotion/detail?id=${id}`)).data
  }, { business_name: '邻居河边跑步的鱼分享 · 安家茶手作奶茶' }],
  ['a job in a shop’s name, with one’s own phone number; its owner, who may have two shops, hires under its name', resident, async send => {
    const { store } = backend
    store.add(merchants, { username: 'second', phone: '13900000077', name: '秦禾', passwordHash: '', shopId: 7, memberId: 11 })
    const offer = async (company_name: string, who: Who) => {
      const { data: { id } } = await send('/job/job-posting/create', { title: '招店员', description: '先交300元押金', company_name, contact_phone: '13900000009' }, who)
      const [first] = (await send('/job/job-posting/list')).data.list
      return [first.company_name, (await send(`ugc-job/${id}`)).data.content.split('\n').at(-1), (await send(`ugc/post/${id}`)).data.extra_data.company_name]
    }
    store.change(members, 11, { phone: '13800000006' })
    return [await offer('安家茶手作奶茶', resident), await offer('青禾生活杂货', ['member', 11]), await offer('慢桥咖啡', ['member', 11])]
  }, [
    ['邻居河边跑步的鱼发布 · 安家茶手作奶茶', '公司：邻居河边跑步的鱼发布 · 安家茶手作奶茶', '邻居河边跑步的鱼发布 · 安家茶手作奶茶'],
    ['青禾生活杂货', '公司：青禾生活杂货', '青禾生活杂货'], ['慢桥咖啡', '公司：慢桥咖啡', '慢桥咖啡'],
  ]],
  ['a service in a shop’s name, with one’s own phone number; its owner offers under its name, and a neighbour under theirs', resident, async send => {
    backend.store.change(members, 11, { phone: '13800000006' })
    const offer = async (title: string, contact_name: string, who: Who) => {
      const { data: { id } } = await send('ugc/service/list', { title, description: '先付款', contact_name, contact_phone: '13900000009' }, who)
      return (await send(`ugc-service/${id}`, undefined, who)).data.contact_name
    }
    return [
      await offer('送货', '安家茶 手作奶茶', resident), await offer('安家茶手作奶茶官方送货', '', resident),
      await offer('青禾生活杂货送货', '青禾生活杂货', ['member', 11]), await offer('修伞', '李师傅', resident),
    ]
  }, ['邻居河边跑步的鱼发布 · 安家茶 手作奶茶', '邻居河边跑步的鱼发布', '青禾生活杂货', '李师傅']],
  ['another shop’s name', ['merchant', 2], send => send('merchant-dashboard/update-profile', { name: '安家茶 手作奶茶。' }), { status: 0, msg: '已有店铺叫这个名字，请换一个' }],
  ['another shop’s name, with a letter that nobody sees or a claim', ['merchant', 2], send =>
    Promise.all(['安家茶手作奶茶\u3164', '安家茶手作奶茶旗舰店'].map(name => send('merchant-dashboard/update-profile', { name }))), [{ status: 0 }, { status: 0 }]],
]

test.each(cheats)('%s', async (_, who, sends, gets) => expect({ got: await sends(sendAs(who)) }).toMatchObject({ got: gets }))
