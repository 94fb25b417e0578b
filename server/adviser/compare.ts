/** How days did beside others, and what such a day usually brings. */
import { and, eq, gte, lt, sql } from 'drizzle-orm'
import { shopFigures, sumOf } from '../figures'
import { type Period, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { before, changeText, daysOf, dayText, dayWithWeekday, nowBeside, tellCards, weekdayOf } from './days'

/**
 * Settles on two periods, puts the newer first and tells the change from the older to the newer.
 * judge also hands over to it when the question names more than one day.
 */
function compare(asked: Asked): string {
  const { store, shop, question, before: earlierQuestion = '' } = asked
  // "这两个礼拜天" are the last two that there were.
  const [twice] = periodsIn(/两个?((?:周|星期|礼拜)[一二三四五六日天])/.exec(question)?.[1] ?? '')
  // The second entry is the same weekday seven days earlier: if the first falls on the 14th, the
  // other is the 7th.
  const own = twice ? [twice, { name: `上一个${twice.name}`, from: dayAfter(twice.from, -7), to: dayAfter(twice.to, -7) }] : periodsIn(question)
  // "比前天多还是少" after a question about yesterday compares these two.
  const named = own.length === 1 ? [...own, ...periodsIn(earlierQuestion).filter(({ from }) => from !== own[0].from)] : own
  // Without any named period it takes seven days, today and the six before. The second default can
  // read first because destructuring goes from left to right; nowBeside is used when first is
  // already over and the question has a comparing word, otherwise before.
  const [first = { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() }, second = first.to < dayOf() && /比|跟|和|不如/.test(question) ? nowBeside(first) : before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  const [later, earlier] = first.from < second.from ? [second, first] : [first, second]
  // A period that hasn't begun has no takings, so a comparison would show a false drop. The older
  // period's takings are told instead.
  if (later.from > dayOf()) return `${later.name}还没到，到时候再比。${earlier.name}收款${money(shopFigures(store, shop.id, earlier.from, earlier.to, { byDay: false }).takings)}。`
  // The same time of day makes sense only between today and one single day, hence both conditions
  // on the dates.
  if (later.from === dayOf() && earlier.from === earlier.to && /这个?(?:时候|点|钟点|时间)|这会儿/.test(question)) {
    // untilNow adds the time that has passed since today's start to the start of each date. At
    // 15:00 both days are therefore counted up to 15:00.
    const [now, then] = [later, earlier].map(({ from }) => untilNow(asked, from))
    return `今天到现在比${earlier.name}这个时候${changeText(now.sum, then.sum)}：${money(now.sum)}（${now.count}笔）对${money(then.sum)}（${then.count}笔）。`
  }
  const figuresIn = ({ from, to }: Pick<Period, 'from' | 'to'>) => shopFigures(store, shop.id, from, to, { byDay: false })
  const [length, lengthBefore] = [daysOf(later), daysOf(earlier)]
  // A week that has only begun is compared with as many days.
  const isPart = length > 1 && length < lengthBefore
  // With 3 days against 7, the older period is cut to its first day plus 2, again 3 days. A single
  // day isn't cut this way, since isPart needs a length above 1.
  const [now, then] = [figuresIn(later), figuresIn(isPart ? { from: earlier.from, to: dayAfter(earlier.from, length - 1) } : earlier)]
  // Today is set against the whole of the other day here, so the answer has to say that today
  // isn't over.
  const isToday = length === 1 && later.to === dayOf()
  // tellCards gives text to be hung on a sentence, as judge does. Below it follows the period's
  // name instead, so its first character is cut off; an empty text adds nothing.
  const cards = tellCards(store, shop, later.from, later.to)
  return `${later.name}${isToday ? '到现在' : ''}比${earlier.name}${isPart ? `的头${length}天` : isToday ? '全天' : ''}${changeText(now.takings, then.takings)}：${money(now.takings)}（${now.sales}笔）对${money(then.takings)}（${then.sales}笔）。`
    + (cards ? `${later.name}${cards.slice(1)}，不算它要少一些。` : '') + (isToday ? '今天还没过完。' : '')
}

/**
 * How many earlier days of the same weekday make up the usual. It is the divisor as well as the
 * number told in the answers, so all of them change together.
 */
const WEEKS = 4

/** What a day had brought by this time. */
const untilNow = ({ store, shop }: Asked, date: string) => store.db.select({ sum: sql<number>`coalesce(sum(${received}), 0)`, count: sql<number>`count(*)` }).from(payments)
  .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(date)), lt(payments.paidAt, new Date(Date.parse(startOf(date)) + Date.now() - Date.parse(startOf(dayOf()))).toISOString()))).get()!

/** Beside the same weekday of the weeks before; a day that isn't over, up to the same time. */
function judge(asked: Asked): string {
  const { store, shop, question, before: earlier = '' } = asked
  // The earlier question is read too, so a follow-up that names no day keeps the day that was
  // spoken of. Without any it is today.
  const [day = { name: '今天', from: dayOf(), to: dayOf() }] = periodsIn(`${question} ${earlier}`)
  if (/哪一?天/.test(question)) return compared.daily.answer(asked)
  if (day.from !== day.to) return compare(asked)
  if (day.from > dayOf()) return `${day.name}还没到，${tellUsual(asked, day)}`
  const isToday = day.from === dayOf()
  // Used for the judged day and for the earlier ones alike, so that both sides are measured the
  // same way: up to this time of day if it is today, else whole days.
  const on = (date: string) => {
    if (isToday) return untilNow(asked, date)
    const { takings: sum, sales: count } = shopFigures(store, shop.id, date, date, { byDay: false })
    return { sum, count }
  }
  const own = on(day.from)
  // Weeks 0 to 3 give 7, 14, 21 and 28 days back. The divisor is fixed, so a day without takings
  // counts as 0: 100, 0, 100 and 200 make 100.
  const usual = Array.from({ length: WEEKS }, (_, week) => on(dayAfter(day.from, -7 * (week + 1))).sum).reduce((all, sum) => all + sum, 0) / WEEKS
  // 8000 against a usual 10000 gives -20. A usual of 0 can't be divided by, so the change is then
  // set to 0.
  const change = usual ? Math.round((own.sum / usual - 1) * 100) : 0
  // Changes from -9 to 9 percent count as about the same. The minus sign turns -20 into "少20%".
  const verdict = Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `不算差，比平时多${change}%` : `确实比平时少${-change}%`
  return `${day.name}${isToday ? '到现在' : day.name.includes('月') ? '' : `（${dayText(day.from)}）`}收款${money(own.sum)}，共${own.count}笔${isToday ? '' : tellCards(store, shop, day.from, day.to)}；前${WEEKS}个${weekdayOf(day.from)}${isToday ? '到这个钟点' : ''}平均${money(Math.round(usual))}：${verdict}。`
    + (isToday ? '系统没有坏，到账一笔记一笔。' : change < -9 ? '原因记录里看不出来，天气、假期和附近的活动你更清楚。' : '')
}

/** What such a day usually brings, for who has to prepare for it. */
export function tellUsual({ store, shop }: Asked, { from }: Pick<Period, 'from'>): string {
  // For a day further ahead it goes back more weeks, so that none of the days read is still to
  // come. Ten days ahead gives floor(10 / 7) = 1 extra week, so the nearest is 14 days before it,
  // 4 days ago.
  const before = Array.from({ length: WEEKS }, (_, week) => dayAfter(from, -7 * (week + 1 + Math.floor(Math.max(0, (Date.parse(from) - Date.parse(dayOf())) / DAY / 7)))))
  const figures = before.map(day => shopFigures(store, shop.id, day, day, { byDay: false }))
  // Divides by WEEKS even if some of these days brought nothing, as judge does, so both speak of
  // the same usual.
  const mean = (name: 'sales' | 'takings') => Math.round(figures.reduce((all, day) => all + day[name], 0) / WEEKS)
  return `前${WEEKS}个${weekdayOf(from)}平均${mean('sales')}笔，收款${money(mean('takings'))}。`
}

export const compared = {
  compare: {
    answer: compare,
  },
  judge: {
    answer: judge,
  },
  prepare: {
    answer(asked) {
      // Days already past are dropped, since one can't prepare for them; with none left it is
      // tomorrow.
      const [day = { name: '明天', from: dayAfter(dayOf(), 1) }] = periodsIn(asked.question).filter(({ from }) => from >= dayOf())
      return `${day.name}可以照平时备：${tellUsual(asked, day)}天气和过节会差多少，记录里看不出来，先备八成，留一成料随时能补。`
    },
  },
  daily: {
    answer: within('近30天', ({ name, from, to }, { store, shop, question }) => {
      // 30 days is what within falls back on. Unless the question speaks of 30 or of a month, it
      // is narrowed to 7 days, "to" and the six before it.
      const span = name === '近30天' && !/30|月/.test(question) ? { name: '近7天', from: dayAfter(to, -6) } : { name, from }
      const { days } = shopFigures(store, shop.id, span.from, to, { withVisits: false })
      // Today isn't over.
      const whole = days.filter(({ day }) => day !== dayOf())
      // Today is the one day that was filtered out, so if nothing is left, days[0] is today.
      // Returning here also keeps the averages below from dividing by 0.
      if (!whole.length) return `今天到现在收款${money(days[0].takings)}。`
      if (/[杯份件单笔桌]|个(?:客|人|头)/.test(question)) return `${span.name}平均每天${Math.round(sumOf(whole, 'sales') / whole.length)}笔收款，最多的一天${Math.max(...whole.map(({ sales }) => sales))}笔。一笔可能买了几份，在柜台付的不记买了什么。`
      // toSorted leaves whole as it is. With one finished day others is empty, and the part about
      // the worst day is left out.
      const [best, ...others] = whole.toSorted((a, b) => b.takings - a.takings)
      // Longer spans would make an unreadable list, so the days are told one by one up to 10.
      // whole is shorter than days just when today is among them, and then the last entry gets its
      // remark.
      const each = days.length <= 10 ? `${days.map(({ day, takings }) => `${dayText(day)}${money(takings)}`).join('、')}${whole.length < days.length ? '（今天到现在）' : ''}。` : ''
      return `${span.name}平均每天收款${money(Math.round(sumOf(whole, 'takings') / whole.length))}，最好的是${dayWithWeekday(best.day)}（${money(best.takings)}${tellCards(store, shop, best.day, best.day)}）${others.length ? `，最少的是${dayWithWeekday(others.at(-1)!.day)}（${money(others.at(-1)!.takings)}）` : ''}。${each}`
    }),
  },
  monthly: {
    answer({ store, shop }) {
      // The 8 hours turn UTC into the shop's time before the month is cut out: a payment at 20:30
      // UTC on 31 May belongs to June. Months without payments have no row, so the last 12 rows
      // can reach back more than a year.
      const months = store.db.select({ month: sql<string>`strftime('%Y-%m', ${payments.paidAt}, '+8 hours')`, sum: sql<number>`sum(${received})` }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'))).groupBy(sql`1`).orderBy(sql`1`).all().slice(-12)
      if (!months.length) return '还没有收款记录。'
      const told = ({ month, sum }: typeof months[number]) => `${Number(month.slice(5))}月${money(sum)}`
      // The comparison is strict, so of two equal months the earlier one is named.
      const best = months.reduce((best, month) => month.sum > best.sum ? month : best)
      return `收得最多的是${told(best)}。${months.map(told).join('、')}${months.at(-1)!.month === dayOf().slice(0, 7) ? '（到今天）' : ''}。`
    },
  },
} satisfies Abilities
