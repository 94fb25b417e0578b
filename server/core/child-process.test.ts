import { expect, test } from 'vitest'
import { inChild } from './child-process'

const isRunning = (pid: number) => {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

test('a child does one job after the other, outlives a failed one, is replaced when it broke, and ends when idle', async () => {
  const ask = inChild<string, { job: string; by: number }>(new URL('child-process.fixture.ts', import.meta.url), 300)
  const order: string[] = []
  const [first, , last] = await Promise.allSettled(['slow', 'fail', 'quick'].map(job => ask(job).finally(() => order.push(job))))
  expect(order).toEqual(['slow', 'fail', 'quick'])
  const child = first.status === 'fulfilled' ? first.value.by : 0
  expect(last).toMatchObject({ value: { job: 'quick', by: child } })

  await expect(ask('end')).rejects.toThrow('ended: 3')
  const { by } = await ask('after it')
  expect(by).not.toBe(child)
  await expect.poll(() => isRunning(by)).toBe(false)
  expect((await ask('once more')).job).toBe('once more')
})
