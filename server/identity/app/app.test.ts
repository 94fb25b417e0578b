import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { offerRelease } from './releases'
import { events } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

test.each([['1.9.3', true], ['1.10', false], ['1.10.1', false], ['2.0', false]])('version 1.10 is news to %s: %s', async (installed, isNews) => {
  offerRelease(backend, '1.10')
  const reply = await fetch(`${backend.url}/api/quorvex/check-version?current_version=${installed}`)
  expect(await reply.json()).toMatchObject({ data: { version: '1.10', needUpdate: isNews } })
})

test('of what phones report only the newest is kept, in few words', async () => {
  const { store } = backend
  for (const id of [1, 200_000]) store.add(events, { id, type: 'view' })
  await fetch(`${backend.url}/api/behavior/track`, { method: 'POST', body: JSON.stringify({ event_type: 'click', target_name: '长'.repeat(5000) }) })
  expect(store.all(events)).toMatchObject([{ id: 200_000 }, { id: 200_001, name: '长'.repeat(100) }])
})
