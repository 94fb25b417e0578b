/** What a call costs in the sample town and in one as big as a city, and how long a merchant of that city holds the others up. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { setTimeout } from 'node:timers/promises'
import { wakeAssistants } from '../server/assistants/wake'
import { products } from '../server/catalog/products/tables'
import { members } from '../server/identity/accounts/tables'
import { coupons } from '../server/promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../server/runtime/backend'
import { growTown } from './big-town'

const TIMES = 40

type Ask = (backend: RunningBackend, turn: number) => Promise<Response>

const call = (path: string, body?: (turn: number) => object): Ask => ({ url, tokens }, turn) => fetch(`${url}/api/${path}`, {
  method: body ? 'POST' : 'GET',
  headers: { 'Content-Type': 'application/json', token: tokens.issue({ kind: 'member', id: turn % 90 + 11 }) },
  body: body && JSON.stringify(body(turn)),
})

/** At the counter of the shop that has sold most. */
async function pay(backend: RunningBackend, turn: number) {
  const opened = await call('payment/create-order', () => ({ business_id: 1, amount: 1500 }))(backend, turn)
  const { data } = await opened.json() as { data: object }
  return call('wechat-pay/notify', () => data)(backend, turn)
}

const calls: Record<string, Ask> = {
  'a heartbeat': call('behavior/heartbeat', () => ({ current_page: 'pages/chat/chat' })),
  'a page view': call('behavior/track', () => ({ event_type: 'view_merchant', target_id: 3, target_type: 'merchant', business_id: 3 })),
  'a payment': pay,
  'a claim': call('coupon/receive', () => ({ coupon_id: 8 })),
  'shops nearby': call('business?page=1&pageSize=20&latitude=29.85&longitude=114.32'),
  'shops of a kind, by score': call('business?page=3&pageSize=20&category_id=17&sort=rating'),
  products: call('product?page=1&pageSize=20&business_type=4'),
  'a search for shops': call('business?keyword=%E5%A5%B6%E8%8C%B6&pageSize=20'),
  'a search for products': call('product?keyword=%E7%89%9B%E8%82%89%20%E9%9D%A2&pageSize=20'),
  'a question': call('ai-chat/chat', () => ({ query: '附近哪里有火锅' })),
}

const LONG = '谁，买的，多少？'.repeat(25)

/** What a merchant opens in their morning, a partner and a resident; the others in the town wait meanwhile. */
const morning: [what: string, kind: 'merchant' | 'partner' | 'member', path: string, body?: object][] = [
  ['his desk', 'merchant', 'quorvex-business/dashboard'],
  ['his members', 'merchant', 'merchant-dashboard/overview'],
  ['the list of his members', 'merchant', 'merchant-dashboard/members?page=1&pageSize=20'],
  ['the command center', 'merchant', 'command-center/business-summary'],
  ['the report on his shop', 'merchant', 'ai-business/full-report', {}],
  ['his customers in parts', 'merchant', 'rfm/dashboard'],
  ['what he was paid', 'merchant', 'merchant-payment/records?page=1&page_size=20'],
  ['his account book', 'merchant', 'quorvex-business/ledger/records?page=1&pageSize=20'],
  ['a notice to all members', 'merchant', 'merchant-notice/send', { title: '上新', content: '桂花小丸子', send_scope: 'all' }],
  ['a long talk with his adviser', 'merchant', 'agent/ask', { question: LONG, messages: Array(5).fill({ role: 'user', content: LONG }) }],
  ['a question about his customers', 'merchant', 'agent/ask', { question: '买过柠檬茶的会员有哪些，办卡了没有' }],
  ['who stays away', 'merchant', 'agent/ask', { question: '哪些客人可能再也不来了' }],
  ['what his coupons brought', 'merchant', 'agent/ask', { question: '发出去的券带来几多生意' }],
  ['what he is owed', 'merchant', 'agent/ask', { question: '怎么提现' }],
  ['why nobody takes his coupons', 'merchant', 'agent/ask', { question: '券建好了，为什么没有人来领' }],
  ['a question after somebody was named', 'merchant', 'agent/ask', {
    question: '每个人分开呢', messages: [{ role: 'user', content: '谁最常来' }, { role: 'assistant', content: '养猫的小满来得最多。' }, { role: 'user', content: '每个人分开呢' }],
  }],
  ['what the app wrote for him', 'merchant', 'subscription/cruise/today-stats?days=30'],
  ['a partner’s earnings', 'partner', 'partner-api/profit/detail?page=1&limit=20'],
  ['a question about cooking', 'member', 'ai-chat/chat', { query: '红烧鱼怎么做' }],
  ['a wish that thousands of shops meet', 'member', 'ai-chat/chat', { query: '想买点东西' }],
  ['a wish without something', 'member', 'ai-chat/chat', { query: '小宝对鸡蛋过敏，生日蛋糕怎么办' }],
  ['a question about their own things', 'member', 'ai-chat/chat', { query: '把我上周发的帖子删了吧' }],
  ['a question after a sale', 'member', 'ai-chat/chat', { query: '附近哪里有火锅' }],
]

export async function measureTowns() {
  // On the disk, where a call is confirmed only when it lies there.
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const start = (town: string) => startBackend({ port: 0, secret: 'bench', dataFolder: join(folder, town), prepare: wakeAssistants })
  const [small, grown] = [await start('small'), await start('big')]
  growTown(grown.store)
  await grown.close()
  const begun = performance.now()
  const big = await start('big')
  console.log(`The big town starts in ${Math.round(performance.now() - begun)} ms.`)
  console.table(await compareTowns(small, big))
  console.table(await merchantsMorning(big))
  await Promise.all([small.close(), big.close()])
  rmSync(folder, { recursive: true })
}

async function compareTowns(small: RunningBackend, big: RunningBackend) {
  for (const { store } of [small, big]) store.change(coupons, 8, { perMember: 1000 })
  const rows: Record<string, object> = {}
  for (const [name, ask] of Object.entries(calls)) {
    const times = { small: [] as number[], big: [] as number[] }
    for (let turn = 0; turn < TIMES; turn++) {
      for (const [town, backend] of [['small', small], ['big', big]] as const) {
        const start = performance.now()
        const reply = await (await ask(backend, turn)).json() as { status: number; msg: string }
        if (reply.status !== 1) throw new Error(`${name}: ${reply.msg}`)
        times[town].push(performance.now() - start)
      }
    }
    rows[name] = { 'sample town, ms': median(times.small), [`with ${big.store.count(members)} members, ms`]: median(times.big) }
  }
  return rows
}

/** Each is opened for the first time. */
async function merchantsMorning({ url, tokens, store }: RunningBackend) {
  const rows: Record<string, object> = {}
  store.change(products, 1, { sales: 1 })
  for (const [what, kind, path, body] of morning) {
    const headers = { 'Content-Type': 'application/json', token: tokens.issue({ kind, id: 1 }) }
    const held = monitorEventLoopDelay({ resolution: 1 })
    held.enable()
    // Only what comes after its first look is a delay to it.
    await setTimeout(20)
    const start = performance.now()
    const reply = await fetch(`${url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })
    const { msg } = await reply.json() as { msg: string }
    if (msg !== '操作成功') throw new Error(`${what}: ${msg}`)
    const answered = performance.now() - start
    held.disable()
    rows[what] = { 'answered, ms': Math.round(answered), 'others wait at most, ms': Math.round(held.max / 1e6) }
  }
  return rows
}

const median = (values: number[]) => Math.round(values.sort((a, b) => a - b)[Math.floor(values.length / 2)] * 10) / 10
