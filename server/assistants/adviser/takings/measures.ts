/** What a question counts in a shop's records: money, payments, people or pieces. */
import { and, eq, gte, lte, sql } from 'drizzle-orm'
import { products } from '../../../catalog/products/tables'
import { shopFigures } from '../../../sales/figures'
import { payments } from '../../../sales/payments/tables'
import { soldPieces } from '../../../sales/purchases/tables'
import type { Period } from '../../../tools/hearing/period'
import { type Asked, during, money } from '../ability'

type Days = { day: string; value: number }[]

export interface Measure {
  said: RegExp
  /** How much there was on each day. */
  on: (asked: Asked, from: string, to: string) => Days
  tell: (value: number) => string
  /** What these records leave out. */
  without: string
}

const COUNT = '(?:几|多少|好多|几多)'

/** How many pieces were sold on each day that had any. */
function piecesOn({ store, shop }: Asked, from: string, to: string): Days {
  const sold = new Map(store.db.select({ day: soldPieces.day, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces).innerJoin(products, eq(products.id, soldPieces.productId))
    .where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).groupBy(soldPieces.day).all().map(({ day, count }) => [day, count]))
  return shopFigures(store, shop.id, from, to, { withVisits: false }).days.map(({ day }) => ({ day, value: sold.get(day) ?? 0 }))
}

const figure = (name: 'takings' | 'sales' | 'visits') => ({ store, shop }: Asked, from: string, to: string): Days =>
  shopFigures(store, shop.id, from, to, { withVisits: name === 'visits' }).days.map(({ day, [name]: value }) => ({ day, value }))

export const measures = {
  pieces: { said: new RegExp(`${COUNT}(?:大|小)?[杯份碗件瓶盒袋斤支束条双串笼]`), on: piecesOn, tell: value => `在App里下单的有${value}份`, without: '在柜台直接付的不记买了什么。' },
  sales: { said: new RegExp(`${COUNT}张?[笔单]|单子?(?:量|数|多|少|变)|笔数|多少(?:次|交易|订单)|几次`), on: figure('sales'), tell: value => `${value}笔`, without: '' },
  people: { said: new RegExp(`${COUNT}多?个?位?(?:人|客|顾客)|(?:客人|顾客|来的?人|客流|人(?=[最多少]))(?:数|量|都|比|是|最|变|多|少)`), on: figure('visits'), tell: value => `${value}位客人`, without: '付现金的客人不在里面。' },
  money: { said: /^/, on: figure('takings'), tell: money, without: '' },
} satisfies Record<string, Measure>

/** Money, unless he counts something else. */
export const measureIn = (question: string): Measure => Object.values<Measure>(measures).find(({ said }) => said.test(question))!

export const totalIn = (asked: Asked, { on }: Measure, { from, to }: Pick<Period, 'from' | 'to'>): number => on(asked, from, to).reduce((sum, { value }) => sum + value, 0)

/** The payments of these days that came. */
export const paidIn = ({ shop }: Asked, { from, to }: Period) => and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), during(payments.paidAt, { from, to }))
