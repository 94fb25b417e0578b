import { expect, test, vi } from 'vitest'
import { NETWORK_RETURNED } from '@/platform/app'
import { on } from '@/platform/events'
import { apiGet } from './client'

test('once the town answers again after an outage, what waits for the network goes on', async () => {
  vi.useFakeTimers()
  const heard = vi.fn()
  on(NETWORK_RETURNED, heard)
  const answers = (status: number) => vi.stubGlobal('fetch', async () => status ? new Response('{"status":1}', { status }) : Promise.reject(new TypeError('refused')))
  answers(0)
  await expect(apiGet('/api/category')).rejects.toBe('网络错误')
  for (const [status, times] of [[0, 0], [503, 0], [200, 1], [200, 1]]) {
    answers(status)
    await vi.advanceTimersByTimeAsync(20_000)
    expect(heard).toHaveBeenCalledTimes(times)
  }
})
