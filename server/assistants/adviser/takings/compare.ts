/** How days did beside others. */
import { and, eq, gte, lt, sql } from 'drizzle-orm'
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { averageSale, type Figures, shopFigures } from '../../../sales/figures'
import { payments, received } from '../../../sales/payments/tables'
import { type Period, periodsIn } from '../../../tools/hearing/period'
import { type Asked, money } from '../ability'
import { expectedChange, findsMore, wantsReasons } from '../wanted'
import { asLongAs, before, changeText, nowBeside, tellCards, tellGap, withoutToday } from './days'
import { measureIn, measures, totalIn } from './measures'

/** What is compared with what, the newer one first. */
function sidesOf({ question, before: earlierQuestion = '' }: Asked): [later: Period, earlier: Period] {
  // "这两个礼拜天" are the last two that there were, and "这两个月" this one and the last.
  const [twice] = periodsIn(/两个?((?:周|星期|礼拜)[一二三四五六日天])/.exec(question)?.[1] ?? '')
  if (twice) return [twice, before(twice)]
  const both = /(?<!前)两个?(月|周|星期|礼拜)/.exec(question)
  const said = periodsIn(both ? `本${both[1]}` : question)
  // "为什么" alone asks of the days before.
  const own = said.length ? said : periodsIn(earlierQuestion).slice(0, 1)
  if (/同比|去年.{0,2}(?:同期|这时候|这个时候)/.test(question)) {
    const later = own.find(({ name }) => !name.includes('年')) ?? periodsIn('本月')[0]
    return [later, { name: '去年同期', from: dayAfter(later.from, -365), to: dayAfter(later.to, -365) }]
  }
  // "比前天多还是少" after a question about yesterday compares these two.
  const named = own.length === 1 && !both ? [...own, ...periodsIn(earlierQuestion).filter(({ from }) => from !== own[0].from)] : own
  const [first = { name: '近7天', from: dayAfter(dayOf(), -6), to: dayOf() }, second = first.to < dayOf() && /比|跟|和|不如/.test(question) ? nowBeside(first) : before(first)] = named
  // "11月和12月" and "昨天和今天" are told with the newer one first.
  return first.from < second.from ? [second, asLongAs(second, first)] : [first, asLongAs(first, second)]
}

export function compare(asked: Asked): string {
  const { store, shop, question } = asked
  const [later, earlier, unfinished] = withoutToday(...sidesOf(asked))
  const figuresIn = ({ from, to }: Period) => shopFigures(store, shop.id, from, to, { byDay: false })
  const then = figuresIn(earlier)
  if (later.from > dayOf()) return `${later.name}还没到，到时候再比。${earlier.name}收款${money(then.takings)}。`
  if (!then.sales) return `${earlier.name.replace(/的头.*/, '')}没有收款记录，没法比。${later.name}收款${money(figuresIn(later).takings)}。`
  const measure = measureIn(question)
  const isToday = later.from === dayOf()
  if (isToday && earlier.from === earlier.to && measure !== measures.pieces) {
    const [now, soFar] = [later, earlier].map(({ from }) => untilNow(asked, from))
    const by = measure === measures.money ? 'sum' : measure === measures.people ? 'people' : 'count'
    const tell = (day: typeof now) => by === 'people' ? measure.tell(day.people) : `${money(day.sum)}（${day.count}笔）`
    return `${agrees(question, now[by] - soFar[by])}今天到现在比${earlier.name}这个时候${changeText(now[by], soFar[by])}：${tell(now)}对${tell(soFar)}。${earlier.name}全天${money(then.takings)}。`
  }
  const now = figuresIn(later)
  const [laterName, earlierName] = isToday ? [`${later.name}到现在`, `${earlier.name}全天`] : [later.name, earlier.name]
  if (measure !== measures.money) {
    const [count, before] = [later, earlier].map(days => totalIn(asked, measure, days))
    return `${agrees(question, count - before)}${laterName}比${earlierName}${changeText(count, before)}：${measure.tell(count)}对${measure.tell(before)}。${unfinished}${measure.without}`
  }
  const cards = tellCards(store, shop, later.from, later.to)
  const change = now.takings - then.takings
  const isOpposite = wantsReasons(question) && change && findsMore(question) !== change > 0
  return `${isOpposite ? `其实没有变${change > 0 ? '差' : '好'}：` : agrees(question, change)}${laterName}比${earlierName}${changeText(now.takings, then.takings)}：${money(now.takings)}（${now.sales}笔）对${money(then.takings)}（${then.sales}笔）${/多少|几多|差/.test(question) ? `，相差${money(Math.abs(change))}` : ''}。`
    + tellGap(asked, earlier) + (wantsReasons(question) && !isOpposite ? tellReason(now, then) : '') + (cards ? `${later.name}${cards.slice(1)}，不算它要少一些。` : '') + unfinished
}

/** "下降了吗" wants a yes or no first. */
function agrees(question: string, change: number): string {
  const expected = expectedChange(question)
  return expected && change ? Math.sign(change) === expected ? '是的，' : '没有，' : ''
}

/** Fewer sales, or smaller ones: more the records don't know. */
export function tellReason(now: Pick<Figures, 'takings' | 'sales'>, then: Pick<Figures, 'takings' | 'sales'>): string {
  const [each, eachBefore] = [averageSale(now), averageSale(then)]
  if (!each || !eachBefore) return ''
  const [bySales, bySize] = [now.sales / then.sales, each / eachBefore]
  const isSales = Math.abs(Math.log(bySales)) > Math.abs(Math.log(bySize))
  return `主要是${isSales ? `笔数${bySales < 1 ? '少' : '多'}了` : `每笔${bySize < 1 ? '小' : '大'}了：平均${money(each)}，原来${money(eachBefore)}`}。再往里的原因，天气、假期和附近的活动你更清楚。`
}

/** What a day had brought by this time. */
export const untilNow = ({ store, shop }: Asked, date: string) => store.db.select({ sum: sql<number>`coalesce(sum(${received}), 0)`, count: sql<number>`count(*)`, people: sql<number>`count(distinct ${payments.memberId})` }).from(payments)
  .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(date)), lt(payments.paidAt, new Date(Date.parse(startOf(date)) + Date.now() - Date.parse(startOf(dayOf()))).toISOString()))).get()!
