import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: any } // eslint-disable-line @typescript-eslint/no-explicit-any
async function ask(path: string, body?: object, merchant = 2): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: merchant }) }
  return (await fetch(`${backend.url}/api/quorvex-business/ext/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })).json() as Promise<Reply>
}

test('an authorisation is good once and for its shop; a disconnected service isn’t synchronised', async () => {
  const platformName = 'keqiyun'
  const { data: { authUrl } } = await ask('auth-url', { platformName, redirectUrl: '' })
  expect(await (await fetch(authUrl)).text()).toContain('代替')
  expect((await fetch(authUrl, { method: 'POST' })).status).toBe(200)
  expect((await fetch(authUrl, { method: 'POST' })).status).toBe(410)
  expect((await ask('connections')).data).toMatchObject([{ platform_name: platformName, status: 'authorized', total_synced_trades: 0 }])
  await ask('sync', { platformName })
  expect((await ask(`connections/${platformName}`)).data).toMatchObject({ connection: { total_synced_trades: expect.any(Number) }, recentLogs: { list: { length: 4 } } })
  await ask('disconnect', { platformName })
  expect(await ask('sync', { platformName })).toMatchObject({ status: 0, msg: '连接已解除，请重新授权' })
  expect((await ask('sync-log')).data.total).toBe(4)
})

test('a service in trouble leaves its errors in the log, and no figure moves', async () => {
  const before = (await ask('connections/eleme', undefined, 1)).data.connection
  await ask('sync', { platformName: 'eleme' }, 1)
  expect((await ask('connections/eleme', undefined, 1)).data.connection).toEqual(before)
  expect((await ask('sync-log?status=failed', undefined, 1)).data.list[0]).toMatchObject({ platform_name: 'eleme', error_message: '平台暂时没有响应' })
})
