import { expect, test } from 'vitest'
import { runCommand } from '../../core/commands'
import { claims, coupons } from '../../promotion/coupons/tables'
import { startBackend } from '../../runtime/backend'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { faultsOfLedger } from '../money/adds-up'
import { yuanWords } from '../money/amounts'
import { moveMoney, outside, walletOf } from '../money/ledger'
import { owedTo } from './owed'

const SHOP = 1

test('a shop has to get what its customers took from their pocket money and the operator’s coupons took off, once', async () => {
  const backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  const before = owedTo(store, SHOP)
  moveMoney(store, { from: outside, to: walletOf('member', 5), amount: 500, reason: 'redpacket' })
  const claim = store.add(claims, { couponId: store.add(coupons, { title: '全城券', kind: 3, value: 800 }).id, memberId: 5, code: 'one' })
  bookPayment(store, openPayment(store, { shopId: SHOP, memberId: 5, amount: 10000, claimId: claim.id, discount: 800, fromBalance: 500 }))
  const owed = before + 1300
  expect(runCommand(backend, ['owed'])).toContain(`1 安家茶手作奶茶 ¥${yuanWords(owed)}，还没有收款账户`)

  expect(() => runCommand(backend, ['pay-shop', 'anjiacha', String((owed + 1) / 100)])).toThrow(`最多还能拿 ¥${yuanWords(owed)}。`)
  runCommand(backend, ['pay-shop', 'anjiacha', String(owed / 100)])
  expect(runCommand(backend, ['owed'])).not.toContain('安家茶')
  expect(faultsOfLedger(store)).toEqual([])
  await backend.close()
})
