import { expect, test } from 'vitest'
import { DAY } from '../../core/town-time'
import { openTown } from '../../runtime/town'
import { membersOf } from '../members/membership'
import type { ShopMember } from '../members/tables'
import { churnRisk, countScores, daysInStage, type Scores, scoresOf, segmentOf, stageOf, usualSpending } from './standing'

const now = Date.parse('2026-12-23T04:00:00Z')
const ago = (days: number) => new Date(now - days * DAY).toISOString()
const member = (joined: number, last: number | undefined, purchases = 0, spent = 0): ShopMember =>
  ({ id: 1, memberId: 1, shopId: 1, joinedAt: ago(joined), lastPurchaseAt: last === undefined ? undefined : ago(last), purchases, spent })

test.each<[string, ShopMember, stage: string, segment: string]>([
  ['joined yesterday', member(1, undefined), 'new', '一般发展'],
  ['a regular', member(300, 3, 20, 90000), 'loyal', '重要价值'],
  ['comes now and then', member(300, 20, 3, 2000), 'active', '一般发展'],
  ['spent much, then stayed away', member(300, 61, 8, 90000), 'dormant', '重要保持'],
  ['was there once, long ago', member(300, 181, 1, 2000), 'lost', '一般挽留'],
])('%s', (_, who, stage, segment) => {
  expect(stageOf(who, now)).toBe(stage)
  expect(segmentOf(scoresOf(who, 30000, now))).toBe(segment)
})

test.each<[string, ShopMember, bought: number[], days: number]>([
  ['a regular, since his tenth purchase', member(300, 3, 10), [3, 20, 40, 60, 80, 100, 120, 140, 160, 180], 3],
  ['who slept and came back today', member(100, 0, 1), [0], 0],
  ['who sleeps', member(300, 70, 2), [70, 90], 10],
  ['who is no longer new', member(50, 5, 1), [5], 20],
])('how long: %s', (_, who, bought, days) => {
  expect(daysInStage(who, bought.map(ago), bought.map(ago), now)).toBe(days)
})

test('who slept came back also when they only took a gift', () => expect(daysInStage(member(100, 0), [], [ago(0)], now)).toBe(0))

test('the database gives a shop’s members the scores that each of them has', () => {
  const store = openTown()
  const usual = usualSpending(store, 1)
  const listed = (all: Scores[]) => all.map(({ recency, frequency, money }) => `${recency}${frequency}${money}`).sort()
  const counted = countScores(store, 1, usual).flatMap(({ count, ...scores }) => Array<Scores>(count).fill(scores))
  expect(listed(counted)).toEqual(listed(membersOf(store, 1).map(member => scoresOf(member, usual))))
})

test('who sleeps is at risk', () => {
  expect([0, 30, 59, 60, 200].map(days => churnRisk(member(300, days), now))).toEqual([0, 40, 70, 70, 100])
})
