import { afterAll, beforeAll, expect, test } from 'vitest'
import { runCommand } from '../../core/commands'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0 }) })
afterAll(() => backend.close())

test('what the operator wrote shows to whom it went; to all, or again, it goes only when they mean it', () => {
  const tell = (...words: string[]) => runCommand(backend, ['tell', ...words])
  expect(tell('anjiacha', 'system', '国庆', '放假', '通知')).toBe('已发给 1 安家茶手作奶茶：\n标题：国庆\n正文：放假 通知')
  expect(() => tell('anjiacha', 'system', '国庆', '放假', '通知')).toThrow('收到过同样的信')
  expect(() => tell('all', 'activity', '周年庆', '满100减20')).toThrow(/所有商户（.*正文：满100减20\n.*加上 yes/s)
  expect(tell('all', 'system', '国庆', '放假', '通知', 'yes')).toMatch(/所有商户（\d+家店）.*放假 通知$/s)
})
