/** What the shop was paid, at the counter and for cards, under all that was said: hours, days of the week, what is left out. Every sum of its takings comes from here. */
import { type SQL, sql } from 'drizzle-orm'
import { clockOf, dayAfter, startOf } from '../../../core/town-time'
import { cardMoves } from '../../../loyalty/cards/tables'
import { payments, received } from '../../../sales/payments/tables'
import type { Days } from '../../../tools/hearing/period'
import type { Asked } from '../question'

export interface Sum {
  /** In fen. */
  takings: number
  sales: number
  /** Those who are known. */
  people: number
}

const at = sql`datetime(at, '+8 hours')`
const minute = sql`(strftime('%H', ${at}) * 60 + strftime('%M', ${at}))`
const parts = {
  all: sql`0`, day: sql`date(${at})`, month: sql`strftime('%Y-%m', ${at})`, hour: sql`cast(strftime('%H', ${at}) as integer)`, weekday: sql`cast(strftime('%w', ${at}) as integer)`, method: sql`method`,
}

/** What they may leave out. */
const exceptions: [said: RegExp, rest: SQL][] = [[/卡|充/, sql`"isCard" = 0`], [/现金/, sql`method <> 'cash'`], [/微信/, sql`method <> 'wechat'`], [/支付宝/, sql`method <> 'alipay'`]]

function narrowedBy({ said: { hours, weekdays, without = '' } }: Asked): SQL {
  const conditions = [
    hours && sql`(${minute} >= ${hours.from} and ${minute} < ${hours.to} or ${minute} + 1440 < ${hours.to})`,
    weekdays && sql`strftime('%w', ${at}) + 0 in ${weekdays.days}`, exceptions.find(([said]) => said.test(without))?.[1],
  ].filter(condition => condition !== undefined)
  return conditions.length ? sql`where ${sql.join(conditions, sql` and `)}` : sql``
}

/** How it falls on parts of these days; without any there is no row. */
export function paidBy<Part extends string | number = string>(asked: Asked, { from, to }: Pick<Days, 'from' | 'to'>, part: keyof typeof parts): (Sum & { part: Part })[] {
  const { store, shop: { id } } = asked
  const during = (time: SQL) => sql`${time} >= ${startOf(from)} and ${time} < ${startOf(dayAfter(to, 1))}`
  const all = sql`select ${payments.paidAt} as at, ${payments.memberId} as who, ${payments.channel} as method, ${received} as paid, 0 as "isCard" from ${payments}
      where ${payments.shopId} = ${id} and ${payments.state} = 'success' and ${during(sql`${payments.paidAt}`)}
    union all select ${cardMoves.at}, ${cardMoves.memberId}, ${cardMoves.method}, ${cardMoves.paid}, 1 from ${cardMoves}
      where ${cardMoves.shopId} = ${id} and ${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0 and ${during(sql`${cardMoves.at}`)}`
  return store.db.all(sql`select ${parts[part]} as part, sum(paid) as takings, count(*) as sales, count(distinct who) as people from (${all}) ${narrowedBy(asked)} group by 1 order by 1`)
}

export const paidOn = (asked: Asked, days: Pick<Days, 'from' | 'to'>): Sum => paidBy(asked, days, 'all').at(0) ?? { takings: 0, sales: 0, people: 0 }

export const totalOf = (sums: Sum[]) => ({ takings: sums.reduce((all, { takings }) => all + takings, 0), sales: sums.reduce((all, { sales }) => all + sales, 0) })

export const averageOf = ({ takings, sales }: Pick<Sum, 'takings' | 'sales'>) => sales ? Math.round(takings / sales) : 0

/** The same question for a day that has come no further than today: beside a whole one today would look poor. */
export function soFar(asked: Asked): Asked {
  const [hour, minutes] = clockOf().split(':').map(Number)
  const { hours } = asked.said
  return asked.but({ hours: { name: '', at: 0, from: hours?.from ?? 0, to: Math.min(hours?.to ?? Infinity, hour * 60 + minutes + 1) } })
}
