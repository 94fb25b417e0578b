/** What such a day usually brings: whether one was good, and what to prepare for one. */
import { and, eq, inArray, sql } from 'drizzle-orm'
import { comingDays, lastFestival } from '../../../core/calendar'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { soldPieces } from '../../../sales/purchases/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { money, type Records } from '../ability'
import { festivalIn } from '../advice/festivals'
import { type Asked, isAhead, today, whenText } from '../question'
import { compare, tellReason } from './compare'
import { daily } from './daily'
import { dayText, dayWithWeekday, tellCards, weekdayOf } from './days'
import { hours } from './hours'
import { paidOn, soFar, totalOf } from './receipts'

const WEEKS = 4
/**
 * The amount may stand on either side, "三百块一天" or "一天才三百块", so it is found in the first or the
 * second group. After "一天" the unit is required, or other counts would pass for money.
 */
const A_DAY = new RegExp(`(${NUMBER})[元块]?(?:钱)?一天|一天(?:才|就|只)?(${NUMBER})[元块]`)

/** Beside the same weekday of the weeks before; a day that isn't over, up to the same time. */
export function judge(asked: Asked): string {
  // The name before is used further down for the sums, so the earlier question is taken out as
  // earlier.
  const { said: { about, wants, days }, before: earlier } = asked
  const sum = A_DAY.exec(about)
  if (sum) return judgeDay(asked, numberOf(sum[1] ?? sum[2]))
  // "为什么订单变少了" speaks of no single day.
  if (wants.day) return daily.daily.answer(asked)
  // Without a day of its own, the question is taken to go on about the first day of the previous
  // one.
  const named = days.at(0) ?? earlier?.said.days.at(0)
  // Words of a trend with no day to hold on to ask for spans to be compared, not for a verdict on
  // today.
  if (!named && /变|越来越|最近|更|[多少]了还是/.test(about)) return compare(asked)
  const day = named ?? today()
  if (day.from !== day.to) return compare(asked)
  if (isAhead(day)) return `${day.name}还没到，${tellUsual(asked, day)}`
  const isToday = day.from === dayOf()
  // This narrowed question serves today and the earlier weeks alike, so all of them stop at the
  // same minute.
  const there = isToday ? soFar(asked) : asked
  const own = paidOn(there, day)
  // Goes back 7, 14, 21 and 28 days, so that a Saturday is measured by Saturdays.
  const before = totalOf(Array.from({ length: WEEKS }, (_, week) => dayAfter(day.from, -7 * (week + 1))).map(date => paidOn(there, { from: date, to: date })))
  // Divides by four even when some of those days had no payments; an empty day lowers the usual.
  const usual = { takings: before.takings / WEEKS, sales: before.sales / WEEKS }
  // 12000 fen against a usual 10000 gives 20, and 7500 gives -25. Without earlier takings the
  // change is set to 0, to avoid dividing by zero.
  const change = usual.takings ? Math.round((own.takings / usual.takings - 1) * 100) : 0
  const date = isToday ? '到现在' : day.name.includes('月') ? '' : `（${dayText(day.from)}）`
  // A reason is given when the change is at least 10% and goes the way they think. Who asks why it
  // was more gets none if it was less.
  const isAsked = Math.abs(change) > 9 && wants.why && (wants.finds === 'more') === change > 0
  return `${whenText(asked, day)}${date}收款${money(own.takings)}，共${own.sales}笔${isToday ? '' : tellCards(asked, day)}；前${WEEKS}个${whenText(asked, { ...day, name: weekdayOf(day.from) })}${isToday ? '到这个钟点' : ''}平均${money(Math.round(usual.takings))}：${verdictOn(change)}。`
    + (isAsked ? tellReason(own, usual) : '') + (/系统|坏|漏|没记|不止|对[吗不]/.test(about) ? '系统没有坏，到账一笔记一笔。' : '')
}

/**
 * Up to 9% either way passes as usual. The sign is turned for the text, so -25 reads as 25% less.
 */
const verdictOn = (change: number) => Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `不算差，比平时多${change}%` : `确实比平时少${-change}%`

const LATELY = 30
function meanOf(asked: Asked) {
  // Ends yesterday, as today isn't over and would lower the mean.
  const { takings, sales } = paidOn(asked, { from: dayAfter(dayOf(), -LATELY), to: dayAfter(dayOf(), -1) })
  return { takings: Math.round(takings / LATELY), sales: Math.round(sales / LATELY) }
}

/** "三百块一天算少吗". */
export function judgeDay(asked: Asked, yuan: number): string {
  const usual = meanOf(asked).takings
  // The amount comes in yuan and the mean in fen. With a mean of 40000, 300 yuan becomes 30000 and
  // the change -25.
  const change = usual ? Math.round((yuan * 100 / usual - 1) * 100) : 0
  const verdict = Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `算多，高出${change}%` : `算少，低了${-change}%`
  return `近${LATELY}天平均每天${money(usual)}，一天${yuan}元${verdict}。`
}

/** The last days of the same weekday. */
function alike(day: string): string[] {
  // Counts the whole weeks to a day that lies ahead, so that no date still to come is taken for a
  // past one. Ten days ahead gives 1, and the first day looked at is 14 days before it, four days
  // ago. For today or a past day it is 0.
  const weeksAhead = Math.floor(Math.max(0, (Date.parse(day) - Date.parse(dayOf())) / DAY / 7))
  return Array.from({ length: WEEKS }, (_, week) => dayAfter(day, -7 * (week + 1 + weeksAhead)))
}

/** What such a day usually brings, for who has to prepare for it. */
export function tellUsual(asked: Asked, { from }: Pick<Days, 'from'>): string {
  const { takings, sales } = totalOf(alike(from).map(day => paidOn(asked, { from: day, to: day })))
  return `前${WEEKS}个${whenText(asked, { name: weekdayOf(from), from, to: from })}平均${Math.round(sales / WEEKS)}笔，收款${money(Math.round(takings / WEEKS))}。`
}

/** "周六", "周末" and "圣诞节" are the next ones; a month or a year is no day to prepare for. */
function dayAhead({ said: { days, about } }: Asked): { day?: string; festival?: string } {
  // Takes the first day or span that starts today or later. Names that begin with "本" or end in a
  // year, a month or "内" are passed over.
  const ahead = days.map(({ ahead }) => ahead).find(({ name, from }) => from >= dayOf() && !/^本|[年月]$|内$/.test(name))
  const named = festivalIn(ahead?.name ?? about)
  const festival = comingDays().find(({ name }) => name === named)
  // A festival that isn't among the coming days is returned without a date, and prepare then
  // answers from the daily mean.
  if (named) return { day: festival?.day, festival: named }
  // Who names no day is taken to prepare for tomorrow.
  return { day: ahead?.from ?? dayAfter(dayOf(), 1) }
}

export function prepare(asked: Asked): string {
  const { store, goods } = asked
  const { day, festival } = dayAhead(asked)
  const more = '先在平时的量上加一两成，留些料随时能补。'
  if (!day) return `${festival}卖多少没有单独的记录。近${LATELY}天平均每天${meanOf(asked).sales}笔，收款${money(meanOf(asked).takings)}。${more}`
  const product = goods?.rows[0]
  // The sum over no rows is null in SQL, so coalesce makes it 0. An aggregate without grouping
  // gives one row, which is why the result can be read directly. It is the total of the four days,
  // not their average.
  const sold = product && store.db.select({ count: sql<number>`coalesce(sum(${soldPieces.quantity}), 0)` }).from(soldPieces).where(and(eq(soldPieces.productId, product.id), inArray(soldPieces.day, alike(day)))).get()!.count
  const usually = `${tellUsual(asked, { from: day })}${product ? `其中在App里下单的${product.name}一共${sold}份，柜台直接付的不记买了什么。` : ''}`
  if (!festival) return `${dayWithWeekday(day)}可以照平时备：${usually}天气会差多少，记录里看不出来，先备八成，留一成料随时能补。`
  const last = lastFestival(festival)
  // The last festival is a single date, so its takings are told as they are and not averaged.
  const { takings, sales } = paidOn(asked, { from: last, to: last })
  const before = sales ? `上一个${festival}收款${money(takings)}，共${sales}笔；` : `上一个${festival}没有记录，要多备多少只能估；`
  return `${festival}是${dayWithWeekday(day)}。${before}平时${usually}${more}`
}

export const usual = {
  // Beside the usual they compare a day, or the weekend.
  compare: {
    // Parts of the day and weekends beside workdays go to busyTimes, which knows how to set them
    // side by side. Of the rest, a question about the usual is judged and any other is compared.
    answer(asked) {
      const { about, days, weekdays, wants, sides } = asked.said
      if (sides.length) return hours.busyTimes.answer(asked)
      const isOfWeek = weekdays !== undefined || days.some(({ weekdays }) => weekdays)
      if (/工作日|平时|平常/.test(about) && isOfWeek || wants.usual && (isOfWeek || about.includes('工作日'))) return hours.busyTimes.answer(asked)
      return wants.usual ? judge(asked) : compare(asked)
    },
  },
  judge: { answer: judge },
  prepare: { answer: prepare },
} satisfies Records
