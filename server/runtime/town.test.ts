import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { balanceOf, walletOf } from '../billing/money/ledger'
import { members } from '../identity/accounts/tables'
import { conversations } from '../messaging/messages/tables'
import { orders } from '../sales/orders/tables'
import { openTown } from './town'

const folder = mkdtempSync(join(tmpdir(), 'town-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a town of an earlier version is brought forward once, and what has no place is kept with a word', () => {
  const at = '2026-11-01T08:00:00.000Z'
  writeFileSync(join(folder, 'town.json'), JSON.stringify({
    members: [{ id: 41, nickname: '老街坊', avatar: '', createdAt: at }],
    bookings: [{
      id: 7, number: '1', verifyCode: '12345678', shopId: 3, memberId: 41, type: 4,
      items: [{ productId: 1, name: '面', choices: [], price: 700, quantity: 1 }], total: 700, remark: '', state: 'booked', createdAt: at,
    }],
    conversations: [{ id: 1, memberId: 41, shopId: 3, member: { readTo: 2 }, shop: { readTo: 1, deletedTo: 1 }, createdAt: at }],
    cashMoves: [{ id: 1, memberId: 41, amount: 800, balance: 800, note: '红包', at }, { id: 2, memberId: 41, amount: -350, balance: 450, note: '抵扣', at }],
    horses: [{ id: 1, name: '小白' }],
  }))
  const word = vi.spyOn(console, 'warn').mockImplementation(() => {})
  openTown(folder).close()

  const town = openTown(folder)
  expect(town.all(members).map(({ nickname }) => nickname)).toEqual(['老街坊'])
  expect(town.find(orders, 7)).toMatchObject({ lines: [{ name: '面' }], total: 700 })
  expect(town.all(conversations)).toMatchObject([{ memberReadTo: 2, shopReadTo: 1, shopDeletedTo: 1 }])
  expect(balanceOf(town, walletOf('member', 41))).toBe(450)
  town.close()
  expect(word.mock.calls.flat()).toEqual([expect.stringContaining('1 records')])
  expect(JSON.parse(readFileSync(join(folder, 'town.left.json'), 'utf8'))).toEqual({ horses: [{ id: 1, name: '小白' }] })
  expect(readdirSync(folder)).toContain('town.earlier.json')
})
