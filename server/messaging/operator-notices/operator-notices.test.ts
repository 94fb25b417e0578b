import { afterAll, beforeAll, expect, test } from 'vitest'
import { runCommand } from '../../core/commands'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0 }) })
afterAll(() => backend.close())

test('what the operator wrote shows to whom it went; to all, or again, it goes only when they mean it', () => {
  const tell = (...words: string[]) => runCommand(backend, ['tell', ...words])
  expect(tell('anjiacha', 'system', '国庆', '放假', '通知')).toBe('The operator wrote to 1 安家茶手作奶茶. Title: 国庆. Text: 放假 通知')
  expect(() => tell('anjiacha', 'system', '国庆', '放假', '通知')).toThrow('The same was written today already')
  expect(() => tell('all', 'activity', '周年庆', '满100减20')).toThrow(/all merchants .*Text: 满100减20\n.*"yes"/)
  expect(tell('all', 'system', '国庆', '放假', '通知', 'yes')).toMatch(/all merchants \(\d+\).*放假 通知$/)
})
