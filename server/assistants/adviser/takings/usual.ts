/** What such a day usually brings: whether one was good, and what to prepare for one. */
import { and, eq, inArray, sql } from 'drizzle-orm'
import { comingDays, lastFestival } from '../../../core/calendar'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { shopFigures } from '../../../sales/figures'
import { soldPieces } from '../../../sales/purchases/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Period, periodsIn } from '../../../tools/hearing/period'
import { type Abilities, type Asked, money } from '../ability'
import { festivalIn } from '../advice/festivals'
import { productsNamed } from '../named'
import { findsMore, wantsReasons } from '../wanted'
import { compare, tellReason, untilNow } from './compare'
import { daily } from './daily'
import { dayText, dayWithWeekday, tellCards, weekdayOf } from './days'
import { hours } from './hours'

const WEEKS = 4

/** Beside the same weekday of the weeks before; a day that isn't over, up to the same time. */
export function judge(asked: Asked): string {
  const { store, shop, question, before: earlier = '' } = asked
  const [named] = periodsIn(`${question} ${earlier}`)
  const sum = new RegExp(`(${NUMBER})[元块]?(?:钱)?一天|一天(?:才|就|只)?(${NUMBER})[元块]`).exec(question)
  if (sum) return judgeDay(asked, numberOf(sum[1] ?? sum[2]))
  // "为什么订单变少了" speaks of no single day.
  if (/哪一?天/.test(question)) return daily.daily.answer(asked)
  if (!named && /变|越来越|最近|更|[多少]了还是/.test(question)) return compare(asked)
  const day = named ?? { name: '今天', from: dayOf(), to: dayOf() }
  if (day.from !== day.to) return compare(asked)
  if (day.from > dayOf()) return `${day.name}还没到，${tellUsual(asked, day)}`
  const isToday = day.from === dayOf()
  const on = (date: string) => {
    if (isToday) return untilNow(asked, date)
    const { takings: sum, sales: count } = shopFigures(store, shop.id, date, date, { byDay: false })
    return { sum, count }
  }
  const own = on(day.from)
  const before = Array.from({ length: WEEKS }, (_, week) => on(dayAfter(day.from, -7 * (week + 1))))
  const usual = before.reduce((all, { sum }) => all + sum, 0) / WEEKS
  const change = usual ? Math.round((own.sum / usual - 1) * 100) : 0
  const verdict = Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `不算差，比平时多${change}%` : `确实比平时少${-change}%`
  return `${day.name}${isToday ? '到现在' : day.name.includes('月') ? '' : `（${dayText(day.from)}）`}收款${money(own.sum)}，共${own.count}笔${isToday ? '' : tellCards(store, shop, day.from, day.to)}；前${WEEKS}个${weekdayOf(day.from)}${isToday ? '到这个钟点' : ''}平均${money(Math.round(usual))}：${verdict}。`
    + (Math.abs(change) > 9 && wantsReasons(question) && findsMore(question) === change > 0 ? tellReason({ takings: own.sum, sales: own.count }, { takings: usual, sales: before.reduce((all, { count }) => all + count, 0) / WEEKS }) : '')
    + (/系统|坏|漏|没记|不止|对[吗不]/.test(question) ? '系统没有坏，到账一笔记一笔。' : '')
}

const LATELY = 30
const meanOf = ({ store, shop }: Asked) => {
  const { takings, sales } = shopFigures(store, shop.id, dayAfter(dayOf(), -LATELY), dayAfter(dayOf(), -1), { byDay: false })
  return { takings: Math.round(takings / LATELY), sales: Math.round(sales / LATELY) }
}
const tellMean = (asked: Asked) => `近${LATELY}天平均每天${meanOf(asked).sales}笔，收款${money(meanOf(asked).takings)}。`

/** "三百块一天算少吗". */
export function judgeDay(asked: Asked, yuan: number): string {
  const usual = meanOf(asked).takings
  const change = usual ? Math.round((yuan * 100 / usual - 1) * 100) : 0
  return `近${LATELY}天平均每天${money(usual)}，一天${yuan}元${Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `算多，高出${change}%` : `算少，低了${-change}%`}。`
}

/** The last days of the same weekday. */
const alike = (day: string) => Array.from({ length: WEEKS }, (_, week) => dayAfter(day, -7 * (week + 1 + Math.floor(Math.max(0, (Date.parse(day) - Date.parse(dayOf())) / DAY / 7)))))

/** What such a day usually brings, for who has to prepare for it. */
export function tellUsual({ store, shop }: Asked, { from }: Pick<Period, 'from'>): string {
  const figures = alike(from).map(day => shopFigures(store, shop.id, day, day, { byDay: false }))
  const mean = (name: 'sales' | 'takings') => Math.round(figures.reduce((all, day) => all + day[name], 0) / WEEKS)
  return `前${WEEKS}个${weekdayOf(from)}平均${mean('sales')}笔，收款${money(mean('takings'))}。`
}

/** "周六", "周末" and "圣诞节" are the next ones. */
function comingDay(question: string): { day: string; festival?: string } | undefined {
  const named = festivalIn(question)
  const festival = comingDays().find(({ name }) => name === named)
  if (named) return festival && { day: festival.day, festival: festival.name }
  const [period] = periodsIn(question).filter(({ name }) => !/^[近本]|[年月]$/.test(name))
  if (!period) return { day: dayAfter(dayOf(), 1) }
  return { day: period.from < dayOf() ? dayAfter(period.from, 7 * Math.ceil((Date.parse(dayOf()) - Date.parse(period.from)) / DAY / 7)) : period.from }
}

export function prepare(asked: Asked): string {
  const { store, shop, question } = asked
  const coming = comingDay(question)
  if (!coming) return `${festivalIn(question)}卖多少没有单独的记录。${tellMean(asked)}先在平时的量上加一两成，留些料随时能补。`
  const { day, festival } = coming
  const product = productsNamed(store, shop, question)?.rows[0]
  const sold = product && store.db.select({ count: sql<number>`coalesce(sum(${soldPieces.quantity}), 0)` }).from(soldPieces).where(and(eq(soldPieces.productId, product.id), inArray(soldPieces.day, alike(day)))).get()!.count
  const usually = `${tellUsual(asked, { from: day })}${product ? `其中在App里下单的${product.name}一共${sold}份，柜台直接付的不记买了什么。` : ''}`
  if (!festival) return `${dayWithWeekday(day)}可以照平时备：${usually}天气会差多少，记录里看不出来，先备八成，留一成料随时能补。`
  const last = lastFestival(festival)
  const { takings, sales } = shopFigures(store, shop.id, last, last, { byDay: false })
  return `${festival}是${dayWithWeekday(day)}。${sales ? `上一个${festival}收款${money(takings)}，共${sales}笔；` : `上一个${festival}没有记录，要多备多少只能估；`}平时${usually}先在平时的量上加一两成，留些料随时能补。`
}

const USUAL = /平时|平常|往常|往日/

export const usual = {
  compare: {
    // Beside the usual he compares a day, or the weekend.
    answer: asked => !USUAL.test(asked.question) ? compare(asked) : /周末|工作日/.test(asked.question) ? hours.busyTimes.answer(asked) : judge(asked),
  },
  judge: {
    answer: judge,
  },
  prepare: {
    answer: prepare,
  },
} satisfies Abilities
