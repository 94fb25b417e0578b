import { beforeEach, expect, test } from 'vitest'
import { fenToYuan } from '../../../src/shared/format'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { runCommand } from '../../core/commands'
import type { Store } from '../../core/store'
import { employees, partners } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { withdrawals } from '../withdrawals/tables'
import { takeBackProfit } from './share'
import { addUpAll } from './sums'
import { earnings, earningSums } from './tables'

let backend: RunningBackend
beforeEach(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  return () => backend.close()
})

const ask = async (kind: 'partner' | 'employee', path: string, body?: object, id = 1) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })).json()
}
const account = { account_holder: '方远', bank_account: '6222 0000 1234 5678', bank_name: '中国工商银行', bank_branch: '' }
const apply = (amount: number) => ask('partner', 'partner-api/withdraw/apply', { amount, account_type: 'bank', account_info: account })
const balances = () => [balanceOf(backend.store, walletOf('partner', 1)), balanceOf(backend.store, walletOf('employee', 1))]

/** Balances are what the entries brought, less what was withdrawn. */
function expectToAgree(store: Store) {
  const sum = (numbers: number[]) => numbers.reduce((all, number) => all + number, 0)
  const withdrawn = (ownerKind: 'partner' | 'employee') => sum(store.all(withdrawals, { ownerKind, ownerId: 1 }).map(({ state, amount }) => state === 'rejected' ? 0 : amount))
  expect(balances()).toEqual([
    sum(store.all(earnings, { partnerId: 1 }).map(({ partnerShare }) => partnerShare)) - withdrawn('partner'),
    sum(store.all(earnings, { employeeId: 1 }).map(({ employeeShare }) => employeeShare)) - withdrawn('employee'),
  ])
  expect(faultsOfLedger(store)).toEqual([])
  // What is kept as a sum is the sum of all entries.
  const sums = () => store.all(earningSums).map(({ id: _, referenceId: __, ...sum }) => JSON.stringify(sum)).sort()
  const kept = sums()
  addUpAll(store)
  expect(sums()).toEqual(kept)
}

test('a plan and a paid order bring partner and employee their shares at the rate of that day, and a refund takes them back once', async () => {
  const { store } = backend
  expectToAgree(store)
  const before = balances()
  runCommand(backend, ['plan', 'anjiacha', '专业版', 'yes'])
  expect(balances()).toEqual([before[0] + 20521, before[1] + 8795])
  const { data: { list: [plan], summary } } = await ask('partner', 'partner-api/profit/detail?page=1&limit=20')
  expect(plan).toMatchObject({
    plan_name: '专业版', source_type: 'employee', amount: '599.00', breakdown: { totalDeduct: '12.70' }, netIncome: '586.30', partnerShare: '293.15', finalPartnerShare: '205.21',
    employee: { name: '夏青', rate: '30%', share: '87.95' },
  })

  expect(summary).toMatchObject({ total_count: 7, total_amount: '4293.00' })

  store.change(employees, 1, { profitRate: 0.125 })
  runCommand(backend, ['pay', 'anjiacha', '1000'])
  const { data } = await ask('employee', 'profit/employee/details?type=transaction&page=1&page_size=1')
  expect(data.list).toMatchObject([{ merchant_name: '安家茶手作奶茶', profit_amount: '1.22', base_amount: '20.00', business_name: '安家茶手作奶茶', employee_amount: '1.22' }])
  expect((await ask('employee', 'profit/employee/summary')).data).toMatchObject({ my_rate: 12.5, tax_summary: { employee_rates: '30%、12.5%' } })
  expect((await ask('partner', 'partner-api/profit/detail')).data.summary.total_count).toBe(summary.total_count)

  expect(runCommand(backend, ['refund-plan', 'anjiacha'])).toContain('分成也收回了')
  takeBackProfit(store, 'subscription', store.first(earnings, { kind: 'subscription' }, '-id')!.referenceId)
  expect(balances()).toEqual([before[0] + 856, before[1] + 122])
  expectToAgree(store)
})

test('the partner’s lines add up to what they earned, month by month', async () => {
  const months = [...new Set(backend.store.all(earnings).map(({ month }) => month))]
  const shares = await Promise.all(['', ...months].map(async month => {
    const { data } = await ask('partner', `partner-api/profit/detail?limit=100&month=${month}`)
    const lines = data.list.map(({ finalPartnerShare }: { finalPartnerShare: string }) => Number(finalPartnerShare)).reduce((sum: number, share: number) => sum + share, 0)
    expect(lines).toBeCloseTo(Number(data.summary.final_partner_share))
    expect(data.hasMore).toBe(false)
    return lines as number
  }))
  expect(shares[0]).toBeGreaterThan(0)
  expect(shares.slice(1).reduce((sum, share) => sum + share, 0)).toBeCloseTo(shares[0])
})

test('a withdrawal takes its sum at once, only once and never more than there is; a refused one gives it back', async () => {
  const { store } = backend
  const [balance] = balances()
  expect((await apply(99.99)).msg).toBe('提现金额最低100元')
  expect((await apply(100.005)).msg).toBe('金额有误')
  expect((await apply((balance + 1) / 100)).msg).toBe('余额不足')
  expect((await ask('employee', 'partner-api/withdraw/apply', { amount: 100, account_info: account })).status).not.toBe(1)
  const replies = await Promise.all([apply(balance / 100), apply(balance / 100)])
  expect(replies.map(({ status }) => status).sort()).toEqual([0, 1])
  expect(balances()[0]).toBe(0)

  // What was withdrawn already is owed.
  runCommand(backend, ['refund-plan', 'anjiacha', 'yes'])
  expect(balances()[0]).toBeLessThan(0)
  expectToAgree(store)

  const { id } = store.first(withdrawals, { ownerKind: 'partner' }, '-id')!
  runCommand(backend, ['payout', String(id), 'begin'])
  expect(runCommand(backend, ['withdrawals'])).toMatch(RegExp(`^${id} `, 'm'))
  expect(() => runCommand(backend, ['payout', String(id), 'paid', '17'])).toThrow('多写了“17”')
  runCommand(backend, ['payout', String(id), 'refuse', '户名不符'])
  expect(() => runCommand(backend, ['payout', String(id), 'paid'])).toThrow('拒绝过')
  const { data } = await ask('partner', 'profit/withdraw/records?page=1&pageSize=20')
  expect(data.list[0]).toMatchObject({ status: 3, reject_reason: '户名不符', account_info: '中国工商银行（尾号5678）' })
  expect(JSON.stringify(data)).not.toContain('62220000')
  expectToAgree(store)
})

test('the operator pays an employee what they have earned, never more, and it stands in their records', async () => {
  const [, balance] = balances()
  const pay = (sum: number) => runCommand(backend, ['pay-employee', '13800000005', String(sum), '夏青', '中国农业银行', '6228 4800 1234 5678'])
  expect(() => pay((balance + 1) / 100)).toThrow(`夏青（13800000005）最多还能拿 ¥${yuanWords(balance)}。`)
  expect(() => pay(-1)).toThrow()
  pay(120.5)
  expect(balances()[1]).toBe(balance - 12050)
  const { data } = await ask('employee', 'profit/withdraw/records-employee?page=1&pageSize=20')
  expect(data.list[0]).toMatchObject({ status: 2, amount: '120.50', account_info: '中国农业银行（尾号5678）' })
  expectToAgree(backend.store)
})

test('a partner who quits logs in no more, nor do their employees; nobody earns on, and what is left is paid whatever the sum', async () => {
  const quit = (...words: string[]) => runCommand(backend, ['quit-partner', '13800000004', ...words])
  const before = balances()
  expect(() => quit()).toThrow(/方远 退出以后/)
  expect(await ask('partner', 'partner-api/dashboard')).toMatchObject({ status: 1 })
  expect(quit('yes')).toMatch(/town -- withdrawals\n.*town -- pay-employee/)
  for (const [kind, path] of [['partner', 'partner-api/dashboard'], ['employee', 'employee/profile']] as const) expect(await ask(kind, path)).toMatchObject({ code: 401, msg: '账号已停用' })
  runCommand(backend, ['plan', 'anjiacha', '专业版', 'yes'])
  expect(balances()).toEqual(before)
  expect(runCommand(backend, ['pay-employee'])).toMatch(/方远.*¥.*\n.*夏青.*¥/)
  expect(runCommand(backend, ['pay-employee', '13800000004'])).toContain(`¥${yuanWords(before[0])}`)
  runCommand(backend, ['pay-employee', '13800000004', fenToYuan(before[0] - 1230), '方远', '中国工商银行', '6222000012345678'])
  runCommand(backend, ['pay-employee', '13800000004', '12.3', '方远', '中国工商银行', '6222000012345678', 'yes'])
  expect(balances()).toEqual([0, before[1]])

  expect(runCommand(backend, ['reopen-partner', '13800000004'])).toContain('方远 又是')
  expect(await ask('partner', 'partner-api/dashboard')).toMatchObject({ status: 1 })
  quit('yes')

  // Another partner takes on whoever worked for them.
  const { id } = backend.store.add(partners, { name: '简宁', phone: '13800000098', passwordHash: '' })
  const phone = '13800000005'
  const { data: { initial_password: password } } = await ask('partner', 'partner-api/employee/add', { name: '夏青', phone, profit_rate: 10 }, id)
  expect(await ask('partner', 'employee/login', { phone, password })).toMatchObject({ status: 1 })
})
