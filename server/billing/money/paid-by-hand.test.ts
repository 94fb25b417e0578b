import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { runCommand } from '../../core/commands'
import { DAY } from '../../core/town-time'
import { redpacketWallet } from '../../promotion/redpackets/wallet'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { faultsOfLedger } from './adds-up'
import { balanceOf, moveMoney, outside, type Wallet, walletOf } from './ledger'

let backend: RunningBackend
beforeEach(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  moveMoney(backend.store, { from: outside, to: walletOf('member', 5), amount: 5000, reason: 'redpacket' })
  moveMoney(backend.store, { from: walletOf('member', 5), to: walletOf('shop', 1), amount: 5000, reason: 'payment' })
  moveMoney(backend.store, { from: outside, to: redpacketWallet(1), amount: 5000, reason: 'charge' })
})
afterEach(() => backend.close())

const toBank = ['中国农业银行', '6228 4800', '1234 5678']

test.each<[string, note: string[], wallet: Wallet, takeBack: (answer: string) => string[]]>([
  ['a settlement', ['pay-shop', '1', '9'], walletOf('shop', 1), () => ['pay-shop', '1', '-9']],
  ['red packets', ['pay-redpackets', '1', '9'], redpacketWallet(1), () => ['pay-redpackets', '1', '-9']],
  ['an employee’s earnings', ['pay-employee', '13800000005', '9', '夏青', ...toBank], walletOf('employee', 1), answer => ['payout', /^提现 (\d+)，夏青.*¥9/.exec(answer)![1], 'refuse', '弄错了']],
  ['a partner’s earnings', ['pay-employee', '13800000004', '9', '方远', ...toBank], walletOf('partner', 1), answer => ['payout', /^提现 (\d+)，方远.*¥9/.exec(answer)![1], 'refuse', '弄错了']],
  ['a plan', ['plan', '3', '专业版'], walletOf('partner', 1), () => ['refund-plan', '3']],
])('%s that was noted is asked about before the same is noted again, and taken back; on a later day only after a question', (_, note, wallet, takeBack) => {
  const run = (...words: string[]) => runCommand(backend, words)
  const balance = () => balanceOf(backend.store, wallet)
  const before = balance()
  const answer = run(...note)
  const once = balance()
  expect(once).not.toBe(before)
  expect(() => run(...note)).toThrow(/今天已经记过：\d\d:\d\d ¥\d+。\n.*加上 yes/)
  expect(balance()).toBe(once)

  vi.useFakeTimers({ now: Date.now() + DAY, toFake: ['Date'] })
  expect(() => run(...takeBack(answer))).toThrow(/\d{4}-\d\d-\d\d .*\n.*加上 yes/)
  vi.useRealTimers()
  run(...takeBack(answer), 'yes')
  expect(balance()).toBe(before)
  expect(() => run(...takeBack(answer))).toThrow()
  run(...note)
  run(...note, 'yes')
  expect(balance() - before).toBe(2 * (once - before))
  expect(faultsOfLedger(backend.store)).toEqual([])
})

test.each<[string, before: string[], slip: string[], question: string]>([
  ['a sum to take back that nobody was paid', ['pay-shop', '1', '9'], ['pay-shop', '1', '-8'], '记过 ¥8，最近一次是'],
  ['a payment of today that a wrong number would take back', ['payout', '3', 'paid'], ['payout', '3', 'refuse', '弄错了'], '已经记为付款'],
  ['another bank account than last time', ['pay-employee', '13800000005', '9', '夏青', ...toBank], ['pay-employee', '13800000005', '8', '夏青', '中国农业银行', '622848001234567'], '上次的钱转到 夏青 中国农业银行 6228480012345678，这次写的是'],
  ['a second plan within the year', ['plan', '3', '专业版'], ['plan', '3', '基础版'], '已经有专业版'],
  ['a plan for a closed shop', ['close', '3', 'yes'], ['plan', '3', '基础版'], '已经关店'],
  ['a number at WeChat Pay that lost a digit', ['owed'], ['approve', '1', '160000012'], '有9位'],
])('%s is asked about', (_, before, slip, question) => {
  runCommand(backend, before)
  expect(() => runCommand(backend, slip)).toThrow(question)
  expect(runCommand(backend, [...slip, 'yes'])).toBeTruthy()
})

test('taking back a plan twice doesn’t take the one that was paid', () => {
  const run = (...words: string[]) => runCommand(backend, words)
  run('plan', '3', '专业版')
  run('plan', '3', '基础版', 'yes')
  run('refund-plan', '3')
  expect(() => run('refund-plan', '3')).toThrow(/已经收回过.*专业版（¥599）/)
  expect(run('refund-plan', '3', 'yes')).toContain('它现在没有套餐')
})
