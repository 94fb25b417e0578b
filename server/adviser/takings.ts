/** What the shop was paid: how much, by whom, and what it may come to. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { averageSale, shopFigures } from '../figures'
import { NUMBER, numberOf } from '../hearing/numbers'
import { endOfMonth, type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { products } from '../products/tables'
import { dayAfter, dayOf, monthOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { compared, tellUsual } from './compare'
import { before, changeText, daysOf, dayText, dayWithWeekday, nowBeside, tellCards } from './days'
import { hours, tellPart } from './hours'

/**
 * Tells one period's takings in a sentence, for tellTakings and for tellSeveral when only one span
 * is left. With no sales, today still gets its amount and count of zero, while another period is
 * said to have no record.
 */
function tellDays({ name, from, to }: Period, { store, shop }: Asked): string {
  const { takings, sales } = shopFigures(store, shop.id, from, to, { byDay: false })
  // Who counts his payments misses what cards brought.
  return sales || name === '今天' ? `${name}收款${money(takings)}，共${sales}笔${tellCards(store, shop, from, to)}。` : `${name}没有收款记录。`
}
const tellTakings = within('今天', tellDays)

/** "周六和周日一共多少" wants both, and what they make together. */
function tellSeveral(asked: Asked): string | undefined {
  const { store, shop, question } = asked
  const all = periodsIn(question)
  // Undefined, here and further down, means "not my kind of question": the `??` chain in
  // `takings.answer` then tries the next way of telling.
  if (all.length < 2) return undefined
  // "这礼拜的钱，礼拜一到现在" names one span, and what it lies in.
  const holds = (one: Period, other: Period) => one.from <= other.from && other.to <= one.to
  // Drops a period that contains another, so the narrower one stays. With the 1st to 7th and the
  // 1st to 3rd named, the first holds the second and goes. Two equal spans hold each other; then
  // the `at > index` test drops the earlier and keeps the last, so they don't wipe each other out.
  const named = all.filter((one, index) => !all.some((other, at) => at !== index && holds(one, other) && (at > index || !holds(other, one))))
  if (named.length === 1) return tellDays(named[0], asked)
  // A day that lies in two of them would be counted twice, and "月的15号" is a part of it.
  if (/[月周期拜年]的/.test(question) || named.some((one, index) => named.slice(index + 1).some(other => one.from <= other.to && other.from <= one.to))) return '没听准是哪几天。说成“12月1日到12月10日”这样，我再算。'
  // From here no two spans share a day, so their takings can be added up. This must stay below the
  // overlap check.
  const told = named.map(({ name, from, to }) => ({ name, ...shopFigures(store, shop.id, from, to, { byDay: false }) }))
  // Adds in fen and formats only at the end: 30000 and 20000 are told as money(50000), followed by
  // each period's own share.
  return `一共${money(told.reduce((all, { takings }) => all + takings, 0))}：${told.map(({ name, takings, sales }) => `${name}${money(takings)}（${sales}笔）`).join('，')}。`
}

/** A day that has only begun says little by itself. */
const tellYesterday = ({ store, shop }: Asked) => `昨天全天${money(shopFigures(store, shop.id, dayAfter(dayOf(), -1), dayAfter(dayOf(), -1), { byDay: false }).takings)}。`

/** What came in is no profit. */
const tellCost = ({ question }: Asked) => /[赚挣落]|利润/.test(question) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''

/** "周三一般卖多少". */
function tellWeekday(asked: Asked): string | undefined {
  // Only the first period named counts. With none, `day` is undefined; the two ends then compare
  // as equal, but the empty name fails the test for 周 and the answer is undefined.
  const [day] = periodsIn(asked.question)
  // Needs a single day named as a weekday and a word such as 一般 or 平均. Seven days on is the same
  // weekday, so the date passed to tellUsual still stands for the day that was asked about.
  return day?.from === day?.to && /^周/.test(day?.name ?? '') && /一般|平时|通常|平均|往常/.test(asked.question) ? tellUsual(asked, { from: dayAfter(day.from, 7) }) : undefined
}

/**
 * The abilities spread in first give way to any of the same name written below them.
 */
export const takings = {
  ...compared,
  ...hours,
  takings: {
    // Goes from the most special reading to the plainest: a usual weekday, a part of the day,
    // several periods, then one period. Yesterday is added only to the last of these, and only if
    // the period begins today. The remark on costs can follow whichever was chosen.
    answer: asked => `${tellWeekday(asked) ?? tellPart(asked) ?? tellSeveral(asked) ?? `${tellTakings(asked)}${periodIn(asked.question, { usual: '今天', opened: '' }).from === dayOf() ? tellYesterday(asked) : ''}`}${tellCost(asked)}`,
  },
  channels: {
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      // Keyed by the channel as payments store it. There is no fallback, so a new channel needs
      // its name here.
      const names = { wechat: '微信', alipay: '支付宝', cash: '现金' }
      // Counts successful payments from the start of the first day up to, but not including, the
      // start of the day after the last, so the last day counts whole. The `2` in the order is the
      // second selected column, the sum: moving the columns would change the sorting.
      const sums = store.db.select({ channel: payments.channel, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).groupBy(payments.channel).orderBy(desc(sql`2`)).all()
      return sums.length ? `${name}${sums.map(({ channel, sum, count }) => `${names[channel]}${money(sum)}（${count}笔）`).join('，')}。柜台上直接收的现金App里不记。` : `${name}还没有收款。`
    }),
  },
  summary: {
    answer: within('近30天', (period, asked) => {
      const { store, shop } = asked
      // `byDay` is not switched off here as it is elsewhere, because the best day is picked from
      // `days`.
      const { takings: sum, sales, newMembers, members, days } = shopFigures(store, shop.id, period.from, period.to)
      // Sorts a copy, highest first; of two equal days the one listed first wins. `best` is
      // undefined for an empty list, so it is read below only when there is more than one day.
      const best = days.toSorted((a, b) => b.takings - a.takings)[0]
      const earlier = before(period)
      const then = shopFigures(store, shop.id, earlier.from, earlier.to, { byDay: false })
      // Gives no product if the shop has none left that isn't deleted; the sentence about it is
      // then dropped.
      const [hot] = store.all(products, { shopId: shop.id, deletedAt: null }, { order: '-sales', limit: 1 })
      return `${period.name}收款${money(sum)}，共${sales}笔，比${earlier.name}${changeText(sum, then.takings)}。`
        + `${days.length > 1 ? `最好的是${dayWithWeekday(best.day)}（${money(best.takings)}）；` : ''}${hot ? `卖得最好的是${hot.name}；` : ''}新增${newMembers}位会员，一共${members}位。`
    }),
  },
  forecast: {
    // Reckons in fen from this month's takings and the recent daily average. A sum named as a goal
    // is answered first, then a question about next month, and otherwise the end of this month is
    // estimated.
    answer: asked => {
      const { store, shop, question } = asked
      const [today, first] = [dayOf(), monthOf(dayOf())]
      const sofar = shopFigures(store, shop.id, first, today, { byDay: false }).takings
      // Thirty whole days ending yesterday. Today is left out because a day that has only begun
      // would pull the average down. Days without sales count too, since the sum is divided by 30
      // regardless.
      const daily = shopFigures(store, shop.id, dayAfter(today, -30), dayAfter(today, -1), { byDay: false }).takings / 30
      // The days still to come this month: today is taken off again, because its takings are
      // already in `sofar`.
      const left = daysOf({ name: '', from: today, to: endOfMonth(today) }) - 1
      // Takes the largest number in the question, so 50000 wins over 3. The leading 0 covers a
      // question without numbers, where Math.max would otherwise give -Infinity.
      const named = Math.max(0, ...(question.match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf))
      // Smaller numbers are not taken for a goal. 年 is excluded because the reckoning reaches only
      // to the end of this month, and a year such as 2025 would itself pass for a sum.
      if (named >= 1000 && !/年/.test(question)) {
        // The goal is spoken in yuan and the takings are in fen: 50000 becomes 5000000, and with
        // 3000000 taken 2000000 is missing.
        const missing = named * 100 - sofar
        // The estimate is rounded to whole hundreds of yuan, but the verdict uses the exact one.
        // With 3000000 so far, 123456 a day and 10 days left it is 4234560, shown as 4230000,
        // which falls short of a goal of 5000000.
        return missing <= 0 ? `已经到了：本月收款${money(sofar)}。` : `还差${money(missing)}。本月到现在收款${money(sofar)}，剩${left}天，照近30天平均每天${money(Math.round(daily))}，月底大约${money(Math.round((sofar + daily * left) / 10000) * 10000)}，${sofar + daily * left >= named * 100 ? '够得到' : '还够不到'}。`
      }
      // Next month is reckoned as 30 days whatever its length: 123456 a day makes 3703680, shown
      // as 3700000.
      if (/下个?月/.test(question)) return `近30天平均每天${money(Math.round(daily))}。照这个速度，下个月大约${money(Math.round(daily * 30 / 10000) * 10000)}；过节和天气会让它变。${tellCost(asked)}`
      // On the last day of the month `left` is 0, and the estimate is just the takings so far,
      // rounded.
      return `本月到现在收款${money(sofar)}，近30天平均每天${money(Math.round(daily))}。照这个速度，到月底大约${money(Math.round((sofar + daily * left) / 10000) * 10000)}。${tellCost(asked)}`
    },
  },
  average: {
    answer: within('近30天', (period, { store, shop, question }) => {
      // "比上个月高了没" names only what this month is compared with.
      const [later, earlier] = /[比跟]/.test(question) && period.to < dayOf() ? [nowBeside(period), period] : [period, before(period)]
      const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(store, shop.id, from, to, { byDay: false }))
      // Without a sale there is no average to tell, so this stands before the division by sales
      // matters.
      if (!now.sales) return `${later.name}还没有收款。`
      const change = averageSale(now) - averageSale(then)
      // The comparison is added only if the question asks for one and the earlier period had
      // sales. Averages of 5000 and 4500 fen are told as 500 higher.
      return `${later.name}平均每笔收款${money(averageSale(now))}，共${now.sales}笔${/比|高|低|涨|跌|变/.test(question) && then.sales ? `；${earlier.name}是${money(averageSale(then))}，${change > 0 ? '高了' : '低了'}${money(Math.abs(change))}` : ''}。`
    }),
  },
  biggest: {
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      // Sorts by the same `received` expression that it selects, and by the same day limits as
      // `channels`, so both answers speak of the same payments.
      const [most] = store.db.select({ sum: sql<number>`${received}`, at: payments.paidAt }).from(payments)
        .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).orderBy(desc(sql`${received}`)).limit(1).all()
      // `at` can't be null here: the limits on paidAt in the query already leave out rows without
      // a date.
      return most ? `${name}最大的一笔是${money(most.sum)}，${dayText(dayOf(most.at!))}收的。` : `${name}还没有收款。`
    }),
  },
} satisfies Abilities
