import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { DAY } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import { visits } from '../../sales/purchases/tables'
import { reviews } from './tables'

let backend: RunningBackend
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'Date'] })
  backend = await startBackend({ port: 0, secret: 'test' })
})
afterEach(async () => {
  vi.useRealTimers()
  await backend.close()
})

async function ask(path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: 1 }) }
  const response = await fetch(`${backend.url}/api/review/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<{ status: number; data: { list: { content: string; status_text?: string }[]; review_count: number } }>
}
const listed = async (path: string) => (await ask(path)).data.list.map(({ content }) => content)

test('the operator takes back what was published, for good: no older one of its writer comes in its place', async () => {
  const find = (words: string) => /^review (\d+)/m.exec(runCommand(backend, ['community', words]))![1]
  const write = async (content: string) => {
    vi.advanceTimersByTime(1000)
    await ask('submit', { business_id: 10, score_overall: 1, content })
    vi.advanceTimersByTime(5 * 60_000)
  }
  const before = await listed('business/10')
  for (const content of ['老板是骗子', '老板真是骗子']) await write(content)
  expect(await listed('business/10')).toEqual(['老板真是骗子', ...before])
  runCommand(backend, ['community-reject', 'review', find('真是骗子'), '辱骂他人'])
  expect(await listed('business/10')).toEqual(before)
  expect((await ask('list?member_id=1')).data.list[0]).toMatchObject({ status_text: '未通过', reject_reason: '辱骂他人' })

  // One that waits leaves everything as it is, and doesn't appear by itself.
  await write('加 微信 领红包')
  runCommand(backend, ['community-reject', 'review', find('领红包'), '广告'])
  vi.advanceTimersByTime(60 * 60_000)
  expect(runCommand(backend, ['publish-reviews'])).not.toContain('领红包')
  expect(await listed('business/10')).toEqual(before)
  runCommand(backend, ['community-approve', 'review', find('真是骗子')])
  expect(await listed('business/10')).toEqual(['老板真是骗子', ...before])
})

test('a review appears by itself after a short while, unless a word of it has to be looked at; its writer sees it at once', async () => {
  const before = (await ask('agg/10')).data.review_count
  for (const content of ['汤很鲜', '加 微信 领红包']) expect(await ask('submit', { business_id: 10, score_overall: 5, content })).toMatchObject({ status: 1 })
  expect(await listed('business/10')).not.toContain('汤很鲜')
  expect((await ask('list?member_id=1')).data.list.slice(0, 2)).toMatchObject([{ content: '加 微信 领红包', status_text: '审核中' }, { content: '汤很鲜', status_text: '审核中' }])

  vi.advanceTimersByTime(5 * 60_000)
  expect(await listed('business/10')).toContain('汤很鲜')
  expect(await listed('business/10')).not.toContain('加 微信 领红包')
  expect((await ask('agg/10')).data.review_count).toBe(before + 1)
  expect((await ask('list?member_id=1')).data.list[1]).toMatchObject({ content: '汤很鲜', status_text: '' })

  const [, number] = /^(\d+) .+，5星，\d+家店的顾客写的：加 微信 领红包$/m.exec(runCommand(backend, ['publish-reviews']))!
  expect(() => runCommand(backend, ['publish-reviews', number, 'all'])).toThrow('没有等待公开的评价“all”')
  expect(await listed('business/10')).not.toContain('加 微信 领红包')
  runCommand(backend, ['publish-reviews', number])
  expect(await listed('business/10')).toContain('加 微信 领红包')
})

test('a new shop’s first ten customers are read: who has bought elsewhere at once, of the others three a week', () => {
  const { store } = backend
  const SHOP = 30
  store.remove(reviews, { shopId: SHOP })
  const spend = (shopId: number, memberId: number) => bookPayment(store, openPayment(store, { shopId, memberId, amount: 1000 }))
  for (let person = 0; person < 10; person++) {
    const memberId = store.add(members, { nickname: `第${person + 1}位` }).id
    spend(SHOP, memberId)
    if (person % 2) spend(10, memberId)
    store.add(reviews, { shopId: SHOP, memberId, score: 5, content: `第${person + 1}条` })
  }
  const published = () => store.count(reviews, { shopId: SHOP, published: true })
  vi.advanceTimersByTime(5 * 60_000)
  expect(published()).toBe(8)
  const waiting = runCommand(backend, ['publish-reviews']).match(/^\d+(?= 毛球宠物洗护，5星，毛球宠物洗护的顾客写的：)/gm)!
  // Who has been elsewhere since is known now.
  spend(10, store.find(reviews, Number(waiting[0]))!.memberId)
  vi.advanceTimersByTime(60_000)
  expect(published()).toBe(9)
  vi.setSystemTime(Date.now() + 7 * DAY)
  vi.advanceTimersByTime(60_000)
  expect(published()).toBe(10)
})

test('customers of a new shop are read in turn, whatever a rival’s people write of it; who is known to several shops waits for nobody, also where nobody pays in the app', () => {
  const { store } = backend
  const SHOP = 30
  store.remove(reviews, { shopId: SHOP })
  store.remove(payments, { state: 'success' })
  const write = (people: number, content: string, shopIds: number[]) => {
    for (let person = 0; person < people; person++) {
      const memberId = store.add(members, { nickname: content }).id
      for (const shopId of shopIds) store.add(visits, { shopId, memberId, day: '2026-12-01', gotAt: new Date().toISOString(), bought: [], purchases: 1, spent: 1000 })
      store.add(reviews, { shopId: SHOP, memberId, score: 5, content })
    }
  }
  write(20, '对手', [15])
  write(5, '顾客', [SHOP])
  write(5, '熟客', [SHOP, 10, 7])
  const readAfter = (days: number) => {
    vi.setSystemTime(Date.now() + days * DAY)
    vi.advanceTimersByTime(5 * 60_000)
    return ['熟客', '顾客', '对手'].map(content => store.count(reviews, { shopId: SHOP, content, published: true }))
  }
  expect([readAfter(0), readAfter(7), readAfter(1)]).toEqual([[5, 3, 0], [5, 5, 1], [5, 5, 1]])
})

test('the operator deletes a review for good, with its photos, and is told what is read in its place', async () => {
  const { store } = backend
  const body = new FormData()
  body.append('file', new File([Uint8Array.of(0xff, 0xd8, 0xff)], 'photo.jpg'))
  const headers = { token: backend.tokens.issue({ kind: 'member', id: 1 }) }
  const { data: { url } } = await (await fetch(`${backend.url}/api/upload/image`, { method: 'POST', headers, body })).json()
  const write = (content: string, images?: string[]) => ask('submit', { business_id: 10, score_overall: 1, content, images })
  await write('汤是凉的')
  await write('汤还是凉的', [url])
  vi.advanceTimersByTime(5 * 60_000)
  const [later, earlier] = store.all(reviews, { memberId: 1, shopId: 10 }, { order: '-id' })
  const { score, reviewCount } = store.find(shops, 10)!
  expect(() => runCommand(backend, ['community-delete', 'review', String(later.id)])).toThrow(new RegExp(`汤还是凉的.*\\n.*大家会看到他以前写的那条，review ${earlier.id}：`))
  expect((await fetch(backend.url + url)).status).toBe(200)
  for (const { id } of [earlier, later]) runCommand(backend, ['community-delete', 'review', String(id), 'yes'])
  expect([store.has(reviews, { id: [earlier.id, later.id] }), (await fetch(backend.url + url)).status]).toEqual([false, 404])
  expect(store.find(shops, 10)).not.toMatchObject({ score, reviewCount })
})
