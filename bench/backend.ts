/** What a call costs in the sample town and in one as big as a city, asked in turn. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { members } from '../server/accounts/tables'
import { type RunningBackend, startBackend } from '../server/backend'
import { coupons } from '../server/coupons/tables'
import { growTown } from './big-town'

const TIMES = 40

type Ask = (backend: RunningBackend, turn: number) => Promise<Response>

const call = (path: string, body?: (turn: number) => object): Ask => ({ url, tokens }, turn) => fetch(`${url}/api/${path}`, {
  method: body ? 'POST' : 'GET',
  headers: { 'Content-Type': 'application/json', token: tokens.issue({ kind: 'member', id: turn % 90 + 11 }) },
  body: body && JSON.stringify(body(turn)),
})

const calls: Record<string, Ask> = {
  'a heartbeat': call('behavior/heartbeat', () => ({ current_page: 'pages/chat/chat' })),
  'a page view': call('behavior/track', () => ({ event_type: 'view_merchant', target_id: 3, target_type: 'merchant', business_id: 3 })),
  'a claim': call('coupon/receive', () => ({ coupon_id: 8 })),
  'shops nearby': call('business?page=1&pageSize=20&latitude=29.85&longitude=114.32'),
  'shops of a kind, by score': call('business?page=3&pageSize=20&category_id=17&sort=rating'),
  products: call('product?page=1&pageSize=20&business_type=4'),
  'a search for shops': call('business?keyword=%E5%A5%B6%E8%8C%B6&pageSize=20'),
  'a search for products': call('product?keyword=%E7%89%9B%E8%82%89%20%E9%9D%A2&pageSize=20'),
  'a question': call('ai-chat/chat', () => ({ query: '附近哪里有火锅' })),
}

export async function compareTowns() {
  // On the disk, where a call is confirmed only when it lies there.
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const start = (town: string) => startBackend({ port: 0, secret: 'bench', dataFolder: join(folder, town) })
  const [small, big] = [await start('small'), await start('big')]
  growTown(big.store)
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
  await Promise.all([small.close(), big.close()])
  rmSync(folder, { recursive: true })
  return rows
}

const median = (values: number[]) => Math.round(values.sort((a, b) => a - b)[Math.floor(values.length / 2)] * 10) / 10
