/** What a question counts in a shop's records: money, payments, people or pieces. */
import { and, eq, gte, lte, sql } from 'drizzle-orm'
import { products } from '../../../catalog/products/tables'
import { dayAfter } from '../../../core/town-time'
import { soldPieces } from '../../../sales/purchases/tables'
import type { Days } from '../../../tools/hearing/period'
import type { Said } from '../../../tools/hearing/said'
import { money } from '../ability'
import type { Asked } from '../question'
import { comingsOn } from '../records/comings'
import { paidBy } from './receipts'

/**
 * One entry for each day that is meant, zeros included, in order of the date.
 */
type ByDay = { day: string; value: number }[]

/**
 * Lets callers add up and word a figure without knowing what is counted.
 */
export interface Measure {
  /** How much there was on each day. */
  on: (asked: Asked, days: Pick<Days, 'from' | 'to'>) => ByDay
  /**
   * Money takes fen here; the other measures take a plain count.
   */
  tell: (value: number) => string
  /** What these records leave out. */
  without: string
}

/** Each day of these that is meant, also one without any. */
function filled({ said: { weekdays } }: Asked, { from, to }: Pick<Days, 'from' | 'to'>, known: Map<string, number>): ByDay {
  const days: string[] = []
  // Dates written as year, month and day sort as text the way they do in the calendar, so
  // comparing the strings is enough. Both ends are included.
  for (let day = from; day <= to; day = dayAfter(day, 1)) days.push(day)
  // Noon keeps the date on its own weekday in local time. The weekday limit has to be applied
  // here, because the query for pieces doesn't know it.
  return days.filter(day => !weekdays || weekdays.days.includes(new Date(`${day}T12:00`).getDay())).map(day => ({ day, value: known.get(day) ?? 0 }))
}

/** How many pieces were sold on each day that had any. */
function piecesOn(asked: Asked, days: Pick<Days, 'from' | 'to'>): ByDay {
  const { store, shop } = asked
  // Sold pieces are tied to the shop through their product, hence the join. They are kept by day,
  // so hours that were asked for don't narrow them.
  const rows = store.db.select({ day: soldPieces.day, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces).innerJoin(products, eq(products.id, soldPieces.productId))
    .where(and(eq(products.shopId, shop.id), gte(soldPieces.day, days.from), lte(soldPieces.day, days.to))).groupBy(soldPieces.day).all()
  return filled(asked, days, new Map(rows.map(({ day, count }) => [day, count])))
}

function peopleOn(asked: Asked, days: Pick<Days, 'from' | 'to'>): ByDay {
  const counts = new Map<string, number>()
  // Adds one for each entry of comingsOn under its day; filled then supplies the days without any.
  for (const { day } of comingsOn(asked, days)) counts.set(day, (counts.get(day) ?? 0) + 1)
  return filled(asked, days, counts)
}

/**
 * Builds the same reader for money and for payments, differing in the column it picks. The day of
 * paidBy is written like the keys that filled looks up.
 */
const paid = (name: 'takings' | 'sales') => (asked: Asked, days: Pick<Days, 'from' | 'to'>) => filled(asked, days, new Map(paidBy(asked, days, 'day').map(row => [row.part, row[name]])))

/**
 * Callers compare a measure with these objects by identity, so measureOf must hand out the entries
 * themselves and not copies.
 */
export const measures: Record<Said['counts'], Measure> = {
  pieces: { on: piecesOn, tell: value => `在App里下单的有${value}份`, without: '在柜台直接付的不记买了什么。' },
  sales: { on: paid('sales'), tell: value => `${value}笔`, without: '' },
  people: { on: peopleOn, tell: value => `${value}位客人`, without: '付现金的客人不在里面。' },
  money: { on: paid('takings'), tell: money, without: '' },
}

/** Money, unless they count something else. */
export const measureOf = ({ said }: Asked): Measure => measures[said.counts]

/**
 * Adds up the daily figures, so the weekday limit applied in filled holds for the total too.
 */
export const totalIn = (asked: Asked, { on }: Measure, days: Pick<Days, 'from' | 'to'>): number => on(asked, days).reduce((sum, { value }) => sum + value, 0)
