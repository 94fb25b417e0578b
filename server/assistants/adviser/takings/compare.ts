/** How days did beside others. */
import { dayAfter, dayOf } from '../../../core/town-time'
import type { Days } from '../../../tools/hearing/period'
import { money } from '../ability'
import { type Asked, lately, whenText } from '../question'
import { tellBeside } from '../records/beside'
import { asLongAs, before, changeText, countDays, daysCalled, lengthOf, nowBeside, tellCards, tellGap, withoutToday } from './days'
import { measureOf, measures, totalIn } from './measures'
import { averageOf, paidBy, paidOn, soFar, type Sum } from './receipts'

/**
 * A fixed number of days, taken from both ends, so the span of last year is as long as the one it
 * is set beside.
 */
const YEAR = 365
/** "去年这个时候": of the year that they name only the same days are meant. "昨天这个时候" is an hour of a day. */
const SAME_DAYS = /同比|同期/
const SAME_TIME = /这个?时候/

/** What is compared with what, the newer one first. */
function sidesOf({ said, before: earlier }: Asked): [later: Days, earlier: Days] {
  // "为什么" alone asks of the days before.
  const own: Days[] = said.days.length ? said.days : earlier?.said.days.slice(0, 1) ?? []
  // True if a span that is already over is named and isn't a year. It keeps "昨天这个时候" out of the
  // branch for last year, while "去年这个时候" goes in, finds no span but the year, and so sets this
  // month beside the same days 365 days earlier.
  const namesDay = own.some(({ name, to }) => to < dayOf() && !name.includes('年'))
  if (SAME_DAYS.test(said.about) || SAME_TIME.test(said.about) && !namesDay) {
    const later = own.find(({ name }) => !name.includes('年')) ?? daysCalled('本月')
    return [later, { name: '去年同期', from: dayAfter(later.from, -YEAR), to: dayAfter(later.to, -YEAR) }]
  }
  // "这两个礼拜天" are the last two that there were, and "这两个月" this one and the last.
  const twice = ({ 近60天: '本月', 近14天: '本周' } as Record<string, string>)[own[0]?.name]
  // "两" or one of the two spans above means a pair of equals: "近14天" becomes this week and,
  // through `before`, the week before it.
  if (own.length === 1 && (twice || said.about.includes('两'))) {
    const later = twice ? daysCalled(twice) : own[0]
    return [later, before(later)]
  }
  // "比前天多还是少" after a question about yesterday compares these two.
  const named = own.length === 1 ? [...own, ...(earlier?.said.days ?? []).filter(({ from }) => from !== own[0].from)] : own
  // With nothing named, the last 7 days stand beside those before. A single span that is over and
  // is to be compared is the older side: "比去年好吗" sets this year beside last year. Otherwise it is
  // the newer one, and `before` finds its partner.
  const [first = lately(7), second = first.to < dayOf() && (said.wants.comparison || /和/.test(said.about)) ? nowBeside(first) : before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  return first.from < second.from ? [second, asLongAs(second, first)] : [first, asLongAs(first, second)]
}

/** What each of these days of the week brings on average. */
function compareWeekdays(asked: Asked): string {
  // The span must be one without weekdays of its own, since the weekdays are what is compared. If
  // none is named, 60 days give each weekday eight or nine turns.
  const days = asked.said.days.find(({ weekdays }) => !weekdays) ?? lately(60)
  const things = asked.said.weekdaySides.map(weekdays => {
    const own = asked.but({ weekdays })
    // Divided by how often the weekday occurs in the span, not by the days that had sales: four
    // Saturdays with 2000元 in all make 500 each, even if one of them brought nothing.
    return { name: weekdays.name, value: Math.round(paidOn(own, days).takings / countDays(own, days)) }
  })
  return `${days.name}平均一天${tellBeside(asked, things, money)}`
}

export function compare(asked: Asked): string {
  if (asked.said.weekdaySides.length) return compareWeekdays(asked)
  const { said: { wants } } = asked
  // `unfinished` is the sentence that says today was left out, or empty. A span that is only today
  // comes back unchanged, which is why today can still turn up below.
  const [later, earlier, unfinished] = withoutToday(...sidesOf(asked))
  const then = paidOn(asked, earlier)
  if (later.from > dayOf()) return `${later.name}还没到，到时候再比。${whenText(asked, earlier)}收款${money(then.takings)}。`
  // Without earlier sales there is nothing to divide by. "的头3天" is cut from the name, so that it
  // says "上周没有收款记录" and not "上周的头3天".
  if (!then.sales) return `${whenText(asked, earlier).replace(/的头.*/, '')}没有收款记录，没法比。${whenText(asked, later)}收款${money(paidOn(asked, later).takings)}。`
  const measure = measureOf(asked)
  const isToday = later.from === dayOf()
  // Today beside one other day is fair only up to the same hour, so it has its own telling. If the
  // other side is longer, or pieces are counted, it goes on below, where the names say "到现在" and
  // "全天".
  if (isToday && earlier.from === earlier.to && measure !== measures.pieces) return compareToday(asked, earlier)
  const [laterName, earlierName] = isToday ? [`${whenText(asked, later)}到现在`, `${whenText(asked, earlier)}全天`] : [whenText(asked, later), whenText(asked, earlier)]
  if (measure !== measures.money) {
    // Within this block `before` is a number and hides the imported function of that name.
    const [count, before] = [later, earlier].map(days => totalIn(asked, measure, days))
    return `${agrees(asked, count - before)}${laterName}比${earlierName}${changeText(count, before)}：${measure.tell(count)}对${measure.tell(before)}。${unfinished}${measure.without}`
  }
  const now = paidOn(asked, later)
  const change = now.takings - then.takings
  // Who asks why takes a rise or a fall for granted. Whatever isn't `more` is read as a fall:
  // asked why it is less when the change is +200, `false !== true` holds, and the answer opens
  // with "其实没有变差".
  const isOpposite = wants.why && change !== 0 && (wants.finds === 'more') !== change > 0
  const opening = isOpposite ? `其实没有变${change > 0 ? '差' : '好'}：` : agrees(asked, change)
  const cards = tellCards(asked, later)
  // The reason is left out when the question had the direction wrong, since it would explain
  // something else. `slice(1)` drops the comma with which `tellCards` begins, because here its
  // text follows a name.
  return `${opening}${laterName}比${earlierName}${changeText(now.takings, then.takings)}${change ? `，${change > 0 ? '多' : '少'}${money(Math.abs(change))}` : ''}：${money(now.takings)}（${now.sales}笔）对${money(then.takings)}（${then.sales}笔）。`
    + tellWeekday(asked, later, earlier) + tellGap(asked, earlier) + (wants.why && !isOpposite ? tellReason(now, then) : '') + (cards && `${later.name}${cards.slice(1)}，不算它要少一些。`) + unfinished
}

/** "主要少在礼拜几": on which day of the week the change was greatest. */
function tellWeekday(asked: Asked, later: Days, earlier: Days): string {
  // A span shorter than a week lacks some weekdays, and their absence would pass for a loss.
  if (lengthOf(later) < 7 || !/(?:星期|礼拜|周)几|哪一?天/.test(asked.said.about)) return ''
  const [now, then] = [later, earlier].map(days => new Map(paidBy<number>(asked, days, 'weekday').map(({ part, takings }) => [part, takings])))
  const isMore = paidOn(asked, later).takings > paidOn(asked, earlier).takings
  // A weekday without takings counts as 0. The order follows the total: if that grew, Monday from
  // 100 to 300 comes before Tuesday from 200 to 250. Day 0 is Sunday, as in the string of names
  // below.
  const changes = [0, 1, 2, 3, 4, 5, 6].map(day => ({ day, change: (now.get(day) ?? 0) - (then.get(day) ?? 0) })).sort((a, b) => isMore ? b.change - a.change : a.change - b.change)
  const [{ day, change }] = changes
  return `${isMore ? '多' : '少'}得最多的是周${'日一二三四五六'[day]}，${money(then.get(day) ?? 0)}到${money(now.get(day) ?? 0)}，${isMore ? '多' : '少'}${money(Math.abs(change))}。`
}

/** Up to the same time of the other day. */
function compareToday(asked: Asked, earlier: Days): string {
  // Both days go through `soFar`, so the same hours are set side by side. The sum of the whole day
  // at the end uses the plain question.
  const [now, then] = [{ from: dayOf(), to: dayOf() }, earlier].map(days => paidOn(soFar(asked), days))
  const by = ({ money: 'takings', sales: 'sales', people: 'people', pieces: 'sales' } as const)[asked.said.counts]
  const tell = (day: Sum) => by === 'people' ? measures.people.tell(day.people) : `${money(day.takings)}（${day.sales}笔）`
  return `${agrees(asked, now[by] - then[by])}${whenText(asked, { ...earlier, name: '今天' })}到现在比${earlier.name}这个时候${changeText(now[by], then[by])}：${tell(now)}对${tell(then)}${by === 'people' ? '' : tellCards(soFar(asked), earlier)}。${whenText(asked, earlier)}全天${money(paidOn(asked, earlier).takings)}。`
}

/** "下降了吗" wants a yes or no first. */
function agrees({ said: { wants: { expects } } }: Asked, change: number): string {
  // Asked "涨了吗" with a change of -50, `true === false` fails and gives "没有，". No change, or no
  // expectation, gives no yes or no at all.
  return expects && change ? (expects === 'more') === change > 0 ? '是的，' : '没有，' : ''
}

/** Fewer sales, or smaller ones: more the records don't know. */
export function tellReason(now: Pick<Sum, 'takings' | 'sales'>, then: Pick<Sum, 'takings' | 'sales'>): string {
  const [each, eachBefore] = [averageOf(now), averageOf(then)]
  if (!each || !eachBefore) return ''
  // Takings are sales times their average size, so these two ratios together make up the whole
  // change. An average of 0 on either side has returned before this.
  const [bySales, bySize] = [now.sales / then.sales, each / eachBefore]
  // Logarithms weigh a fall and a rise alike. Sales from 20 to 10 give 0.5, and an average from 20
  // to 30 gives 1.5: both lie 0.5 from 1, but halving is the stronger change (0.69 against 0.41),
  // so the number of sales is named.
  const isSales = Math.abs(Math.log(bySales)) > Math.abs(Math.log(bySize))
  return `主要是${isSales ? `笔数${bySales < 1 ? '少' : '多'}了` : `每笔${bySize < 1 ? '小' : '大'}了：平均${money(each)}，原来${money(eachBefore)}`}。再往里的原因，天气、假期和附近的活动你更清楚。`
}
