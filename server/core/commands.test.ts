import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shops } from '../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../runtime/backend'
import { beginCommand, runCommand } from './commands'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(async () => {
  vi.useRealTimers()
  await backend.close()
})

test.each([
  [['tell', '3', 'system', '‘明天', '停电’', '8点到12点'], true],
  [['tell', '3', 'system', '明天停电', '‘8点到12点’'], true],
  [['tell', '3', 'system', '“开业”活动', '明天开始'], false],
  [['community-reject', 'post', '1', '2', '广告'], true],
  [['freeze', '1', '38', '刷红包'], true],
])('what would go out wrongly is asked about: %j', (words, isAsked) => {
  if (isAsked) expect(() => runCommand(backend, words)).toThrow('加上 yes')
  else expect(runCommand(backend, words)).toContain('“开业”活动')
})

test.each([['pay-shop', '1', '1', '0'], ['close', '1', '2', 'yes'], ['new-password', 'employee', '138', '0000', '0005'], ['owed', '1']])('a number with a space in it is taken for no other: %s %s', (...words) => {
  expect(() => runCommand(backend, words)).toThrow(/多写了“.*应该这样写/)
})

test('a "yes" answers only what the same command has asked within the last minutes', () => {
  const close = (...words: string[]) => () => beginCommand(backend, ['close', ...words])
  const isClosed = (id: number) => backend.store.find(shops, id)!.closed
  // The arrow key brings the last command back: its number is changed, and the "yes" still stands there.
  expect(close('3')).toThrow('加上 yes')
  expect(close('4', 'yes')).toThrow(/^关掉 4 /)
  expect([3, 4].map(isClosed)).toEqual([false, false])
  expect(close('3', 'yes')()).toContain('关了')
  expect(close('4', 'yes')()).toContain('关了')
  for (const id of ['3', '4']) runCommand(backend, ['reopen', id])
  expect(close('3', 'yes')).toThrow('加上 yes')

  vi.useFakeTimers({ now: Date.now() + 11 * 60_000, toFake: ['Date'] })
  expect(close('3', 'yes')).toThrow('加上 yes')
  expect(close('3', 'yes')()).toContain('关了')
})
