/** Whoever asks a thousand things waits for them alone. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { createApp, type RunningBackend, startBackend } from '../runtime/backend'
import { area } from './area'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

test.each([['OPTIONS', '/api/rows'], ['GET', '/api/rows'], ['POST', '/api/rows'], ['GET', '/a/file']])('%s %s by the thousand: others are answered first, and what is too much is refused', async (method, path) => {
  const app = createApp(backend, [area({}, { 'GET /api/rows': () => [], 'POST /api/rows': () => [] })])
  let [answered, refused] = [0, 0]
  const ask = async (remoteAddress: string) => {
    const reply = await app.request(path, { method, body: method === 'POST' ? '{}' : undefined }, { incoming: { socket: { remoteAddress } } })
    if ((await reply.text()).includes('现在使用的人较多')) refused++
    else answered++
  }
  const thousand = Promise.all(Array.from({ length: 1100 }, () => ask('203.0.113.1')))
  await ask('203.0.113.2')
  expect(answered).toBeLessThan(10)
  await thousand
  expect(refused).toBeGreaterThan(90)
})
