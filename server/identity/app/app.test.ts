import { afterAll, beforeAll, expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { tables } from '../../runtime/folders'
import { offerRelease } from './releases'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

test.each([['1.9.3', true], ['1.10', false], ['1.10.1', false], ['2.0', false]])('version 1.10 is news to %s: %s', async (installed, isNews) => {
  offerRelease(backend, '1.10')
  const reply = await fetch(`${backend.url}/api/quorvex/check-version?current_version=${installed}`)
  expect(await reply.json()).toMatchObject({ data: { version: '1.10', needUpdate: isNews } })
})

test('of what residents do only a shop’s looks are counted, and their questions are nowhere', async () => {
  const { store, tokens, url } = backend
  const track = (event: object) => fetch(`${url}/api/behavior/track`, {
    method: 'POST', headers: { 'Content-Type': 'application/json', token: tokens.issue({ kind: 'member', id: 1 }) }, body: JSON.stringify(event),
  })
  const looks = () => store.find(shops, 1)!.viewCount
  const before = looks()
  await track({ event_type: 'view_merchant', target_id: 1 })
  await track({ event_type: 'ai_chat', target_name: '我得了带状疱疹' })
  expect(looks()).toBe(before + 1)
  expect(JSON.stringify(tables.map(table => store.all(table)))).not.toContain('带状疱疹')
})
