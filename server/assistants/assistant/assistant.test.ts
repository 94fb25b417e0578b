/*
 * Starts one real backend, puts questions to it over HTTP and checks the wording of the streamed
 * answers. Questions go through a helper that collects a whole stream into its events, their
 * kinds, the joined text and the last event. Where a test needs a state that the routes don't
 * give, it writes to the backend's store or issues a login token itself. The backend and its store
 * are shared by all tests, which run in order, so rows, sessions and question counts left by one
 * are still there for the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { monthDayText } from '../../../src/shared/format'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../../sales/orders/tables'

let backend: RunningBackend
// Port 0 lets the system choose a free port, so every address must be built from backend.url. With
// guestQuestions at 2, the third question of a guest is the first one refused.
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test', settings: { answerPace: 0, guestQuestions: 2 } }) })
afterAll(() => backend.close())

/**
 * The fields of data are optional because one shape serves each kind of event.
 */
interface Event { type: string; data: { content?: string; message?: string; session_id?: string; model?: string; cards?: { type: string; name: string }[] } }

/**
 * An empty token spreads to nothing, so the request goes out without an Authorization header. The
 * status isn't checked here; callers see a refusal only in what they read.
 */
const post = (path: string, body: object, token = '') => fetch(backend.url + path, {
  method: 'POST', headers: { 'Content-Type': 'application/json', ...token && { Authorization: `Bearer ${token}` } }, body: JSON.stringify(body),
})

async function ask(body: object, token = '') {
  // text() resolves once the stream has ended, so the tests see the order of the events but not
  // their timing.
  const text = await (await post('/api/ai-chat/chat/stream', body, token)).text()
  expect(text).toMatch(/\n$/)
  // slice(6) cuts off "data: ", which is six characters long. Lines that start otherwise are
  // passed over.
  const events = text.split('\n').filter(line => line.startsWith('data: ')).map(line => JSON.parse(line.slice(6)) as Event)
  // A Set keeps the order of first appearance: delta, delta, card, done becomes delta, card, done.
  // A stream without events fails here, at the last one.
  return { events, types: [...new Set(events.map(({ type }) => type))], text: events.map(({ data }) => data.content ?? '').join(''), end: events.at(-1)!.data }
}

test('an answer is written piece by piece, and the next question goes on with it', async () => {
  const token = backend.tokens.issue({ kind: 'member', id: 1 })
  const first = await ask({ query: '哪里有火锅' }, token)
  expect(first.types).toEqual(['delta', 'card', 'suggestions', 'done'])
  expect(first.events.find(({ type }) => type === 'card')?.data.cards?.[0]).toMatchObject({ type: 'search_shop', name: '淦河岸老火锅' })
  expect(first.end.model).toContain('规则')

  // This question names no shop, so the number can only be told by way of the session.
  const next = await ask({ query: '电话多少', session_id: first.end.session_id }, token)
  expect(next.text).toContain('0715-5550103')
  expect(next.end.session_id).toBe(first.end.session_id)
})

test('a guest’s conversation goes on when they log in, a resident’s with nobody else', async () => {
  const tokenOf = (id: number) => backend.tokens.issue({ kind: 'member', id })
  const { end: { session_id } } = await ask({ query: '哪里有火锅', device_id: 'c' })
  expect((await ask({ query: '电话多少', session_id }, tokenOf(1))).text).toContain('0715-5550103')
  // By now member 1 has gone on with the session. Neither another member nor the guest's own
  // device gets back into it: both must receive a new session id. Device c asks as a guest twice
  // in this test, which just fits the limit of 2.
  for (const token of [tokenOf(2), '']) {
    const other = await ask({ query: '电话多少', session_id, device_id: 'c' }, token)
    expect(other.text).not.toContain('0715-5550103')
    expect(other.end.session_id).not.toBe(session_id)
  }
})

test('many questions at once keep nobody else waiting', async () => {
  const token = backend.tokens.issue({ kind: 'member', id: 1 })
  // Six characters repeated 30 times make a question of 180.
  const question = { query: '满到份中午 '.repeat(30) }
  // Over open connections they all come in the same moment.
  const askMany = () => Promise.all(Array.from({ length: 40 }, () => ask(question, token)))
  await askMany()
  // The processor's time: other work on the machine makes no difference.
  const spent = () => process.cpuUsage().user
  // Read after the first round, so that round isn't measured. cpuUsage counts in microseconds.
  const begun = spent()
  let [last, longest] = [begun, 0]
  // The timer fires only when the event loop is free. The processor time between two ticks is
  // therefore the longest stretch in which nobody else would have been served.
  const watch = setInterval(() => {
    longest = Math.max(longest, spent() - last)
    last = spent()
  }, 1)
  await askMany()
  clearInterval(watch)
  // The bound is a share, so it holds on slow and fast machines alike: if the round takes 900 ms
  // of processor time, no stretch may reach 300 ms.
  expect(longest).toBeLessThan((spent() - begun) / 3)
})

test('guests meet the daily limit with and without a guest login, members don’t', async () => {
  // This row has a guestDevice, and its token is of kind member like anybody's: a token alone must
  // not lift the limit.
  const guest = backend.store.add(members, { nickname: '游客', guestDevice: 'phone' })
  const tokenOf = (id: number) => backend.tokens.issue({ kind: 'member', id })
  const thirdAnswer = async (device: string, token?: string) => {
    for (let asked = 0; asked < 2; asked++) expect((await ask({ query: '你好', device_id: device }, token)).end.message).toBeUndefined()
    return (await ask({ query: '你好', device_id: device }, token)).end.message
  }
  expect(await thirdAnswer('a')).toContain('已达上限')
  expect(await thirdAnswer('b', tokenOf(guest.id))).toContain('已达上限')
  // The same device b was refused just before; the login of member 1 still gets three answers.
  expect(await thirdAnswer('b', tokenOf(1))).toBeUndefined()
  // Help is never refused.
  expect((await ask({ query: '我不想活了', device_id: 'a' })).text).toContain('12356')
})

// toMatchObject compares arrays by length too, so an empty list here means that nothing was found.
// The object whose toString is 1 can't be turned into text, as String() throws on it, and still
// the reply must have status 1.
test.each([
  [{ raw: '1', type: 'merchant', merchantId: '1' }, { merchants: [{ name: '安家茶手作奶茶' }] }],
  [{ raw: 'product_1_101', type: 'product', merchantId: '1', productId: '101' }, { products: [{ name: '金桂珍珠奶茶' }] }],
  [{ raw: 'product_1_1', type: 'product', merchantId: '1', productId: '1' }, { products: [], ai_reply: expect.stringContaining('没找到') }],
  [{ raw: 'merchant_x', type: 'merchant', merchantId: 'x' }, { merchants: [], ai_reply: expect.stringContaining('没找到') }],
  [{ raw: { toString: 1 }, type: 'url' }, { merchants: [] }],
  [{ raw: 6901234, type: 'unknown' }, { merchants: [], ai_reply: expect.stringContaining('6901234') }],
])('a scanned code %j', async (scan, reply) => {
  // scan_id stays null, so the ids reach the backend only inside the JSON text of scan_info.
  const answer = await post('/api/ai-chat/scan', { query: '[扫码]', scan_type: scan.type, scan_id: null, scan_info: JSON.stringify(scan) })
  expect(await answer.json()).toMatchObject({ status: 1, ...reply })
})

test('what a merchant changes is told from the next question on', async () => {
  const merchant = backend.tokens.issue({ kind: 'merchant', id: 1 })
  const resident = backend.tokens.issue({ kind: 'member', id: 1 })
  const tell = async (query: string) => (await ask({ query }, resident)).text
  // Shows that the drink is told of at first; without this, its absence further down would prove
  // nothing.
  expect(await tell('安家茶有柠檬茶吗')).toContain('手打柠檬茶14元')

  await post('/api/ai-product/toggle-status', { id: 105, status: 0 }, merchant)
  await post('/api/ai-product/create-v2', { name: '红豆双皮奶', sell_price: 13 }, merchant)
  // The notice is dated from the current day, so that it speaks of tomorrow whenever the test
  // runs.
  await post('/api/merchant-dashboard/update-profile', { name: '安家茶手作奶茶', address: '咸宁市咸安区淦河大道118号', business_hours: '10:00-20:00', description: `${monthDayText(dayAfter(dayOf(), 1))}休息。桂花奶茶` }, merchant)
  await post('/job/job-posting/create', { title: '招晚班店员', description: '包一顿饭', company_name: '安家茶手作奶茶', salary_min: '2800' }, resident)
  // Its search profile still names the drink among its best.
  expect(await tell('安家茶有柠檬茶吗')).not.toContain('手打柠檬茶')
  expect(await tell('哪里有双皮奶')).toContain('安家茶手作奶茶，红豆双皮奶13元')
  expect(await tell('安家茶明天开门吗')).toMatch(/写着“.*休息”/)
  expect(await tell('安家茶几点开门')).toContain('10:00-20:00')
  // Must come before the new coupon is made: the answer turns from one already claimed to one that
  // can be claimed.
  expect(await tell('安家茶有什么优惠')).toContain('奶茶见面券你已经领过了')
  await post('/api/merchant-coupon', { title: '暖饮券', discount_type: 1, discount_value: 5, valid_type: 2, valid_days: 7, is_plaza: 1 }, merchant)
  expect(await tell('安家茶有什么优惠')).toContain('现在能领暖饮券')
  expect(await tell('安家茶几分')).toMatch(/平均[\d.]+分/)
  // What a neighbour offers in its name isn't the shop's word.
  expect(await tell('安家茶招人吗')).not.toContain('招晚班店员')
  expect((await ask({ query: '哪里在招人' }, backend.tokens.issue({ kind: 'member', id: 3 }))).text).toMatch(/邻居小安发布 · 安家茶手作奶茶，2800元\/月起/)
})

test('who has a card of a shop that closed for good hears how to reach it', async () => {
  const resident = backend.tokens.issue({ kind: 'member', id: 1 })
  const shop = backend.store.first(shops, { name: '松竹推拿' })!
  backend.store.change(shops, shop.id, { closed: true })
  const held = await ask({ query: '我的推拿卡还有多少钱' }, resident)
  expect(held.text).toMatch(/^松竹推拿（已停业）的推拿储值卡：余额/)
  expect((await ask({ query: '他们电话多少', session_id: held.end.session_id }, resident)).text).toContain(shop.phone)
  expect((await ask({ query: '松竹推拿电话多少' }, resident)).text).toMatch(new RegExp(`已停业.*${shop.phone}`))
  // The next tests share this store, and the last one asks about this same shop.
  backend.store.change(shops, shop.id, { closed: false })
})

test('who asks for a day hears of that day’s bookings alone', async () => {
  const resident = backend.tokens.issue({ kind: 'member', id: 1 })
  await post('/api/food/booking', { business_id: 3, booking_date: dayAfter(dayOf(), 1), booking_time: '18:00', people: 2 }, resident)
  expect((await ask({ query: '我明天有什么预约' }, resident)).text).toMatch(/^12月24日.*淦河岸老火锅/)
})

test('a missed appointment isn’t still to come, and whoever names it hears of it', async () => {
  // A new member has no other bookings that could slip into the answers.
  const { id: memberId } = backend.store.add(members, { nickname: '错过的' })
  const resident = backend.tokens.issue({ kind: 'member', id: memberId })
  const line = { productId: 2501, name: '推拿', choices: [], price: 9800, quantity: 1 }
  const book = (day: string, number: string) => backend.store.add(orders, { shopId: 25, memberId, type: 2, day, time: '10:00', total: 9800, lines: [line], number, verifyCode: number })
  const missed = dayAfter(dayOf(), -8)
  book(missed, '90000001')
  expect((await ask({ query: '我还有什么预约' }, resident)).text).toMatch(/^预约一个也没有，上一个是/)
  expect((await ask({ query: '我松竹推拿的预约是哪天' }, resident)).text).toContain(monthDayText(missed))
  // Added only now, because the first question needs a member with nothing still to come.
  book(dayAfter(dayOf(), 3), '90000002')
  const { text } = await ask({ query: '我还有什么预约' }, resident)
  expect(text).toContain('松竹推拿')
  expect(text).not.toContain(monthDayText(missed))
})
