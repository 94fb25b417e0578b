/** What the shop was paid, and how large the sums are. */
import { products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { membersOf } from '../../../loyalty/members/membership'
import { orders } from '../../../sales/orders/tables'
import { dueOf } from '../../../sales/purchases/pairs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records } from '../ability'
import { type Asked, daysMeant, isAhead, notYet, whenText } from '../question'
import { tellBeside } from '../records/beside'
import { joinedOn } from '../records/members'
import { whether } from '../yes-no'
import { channels, tellPlaces } from './channels'
import { compare } from './compare'
import { daily, tellSeveral } from './daily'
import { before, changeText, dayWithWeekday, nowBeside, tellCards, tellGap, withoutToday } from './days'
import { forecast, withoutCosts } from './forecast'
import { hours } from './hours'
import { measureOf, measures, totalIn } from './measures'
import { tellPart } from './part'
import { averageOf, paidBy, paidOn, soFar } from './receipts'
import { judge, tellUsual, usual } from './usual'

const HOW = /怎么样|咋个?样|怎样|如何|好不好|[好淡差行]吗|好不$/

/**
 * Tells the sums of the days meant, today if none is named. Judgements go on to judge or
 * tellChange; a limit or a yes-no question puts its verdict in front of the figures.
 */
function tellDays(asked: Asked): string {
  const { said: { about, limit } } = asked
  const days = daysMeant(asked, '今天')
  if (/外卖|堂食|送货|外送|线上/.test(about)) return tellPlaces(days, asked)
  const { takings, sales } = paidOn(asked, days)
  const when = whenText(asked, days)
  const isToday = days.from === dayOf()
  // Written-off orders are looked up only when there were no payments, so the two are never told
  // side by side.
  const atCounter = sales ? '' : tellCounter(asked, days)
  // Today goes on even at zero, because the answer still sets it beside yesterday.
  if (!sales && !isToday) return `${when}没有收款记录。${atCounter}`
  if (HOW.test(about)) return days.from === days.to ? judge(asked) : `${when}收款${money(takings)}，共${sales}笔，${tellChange(asked, days, takings)}。`
  // The limit is in yuan and takings in fen. The comparison runs before the !==, which turns it
  // round for "below": 250 yuan against "below 300" is false !== true, so yes. Exactly 300 isn't
  // below.
  const isSo = limit ? takings >= limit.number * 100 !== limit.isBelow : sales > 0
  const begin = limit ? whether(asked, isSo) : /有|开张|进账/.test(about) ? whether(asked, isSo, ['有', '没有']) : ''
  const measure = measureOf(asked)
  // What they count comes first, and the other figure follows it.
  const sums = measure === measures.sales ? `${sales}笔，收款${money(takings)}` : `收款${money(takings)}，共${sales}笔`
  // Customers and pieces are known in part only, so their number goes together with what the
  // records leave out.
  const counted = measure === measures.people || measure === measures.pieces ? `${measure.tell(totalIn(asked, measure, days))}，${measure.without}` : ''
  // Who counts their payments misses what cards brought; a day that has only begun says little by itself.
  return `${begin}${when}${counted}${sums}${tellCards(asked, days)}。${atCounter}${isToday && !counted ? tellYesterday(asked) : ''}`
}

/** Where nobody pays in the app, the orders that were written off are all that is known. */
function tellCounter({ store, shop: { id: shopId } }: Asked, days: Days): string {
  // An order counts on the day it was written off, not on the day it was placed.
  const done = store.all(orders, [{ shopId, state: 'done' }, during(orders.doneAt, days)])
  return done.length ? `${days.name}核销了${done.length}个预订，一共${money(done.reduce((sum, order) => sum + dueOf(order), 0))}，是到店付的。` : ''
}

function tellYesterday(asked: Asked): string {
  const day = dayAfter(dayOf(), -1)
  // Where hours were named, paidOn narrows yesterday to them as well, so the label for the whole
  // day is dropped.
  return `${whenText(asked, { name: '昨天', from: day, to: day })}${asked.said.hours ? '' : '全天'}${money(paidOn(asked, { from: day, to: day }).takings)}。`
}

/** "比11月的头24天多5%"; today beside yesterday at the same time. */
function tellChange(asked: Asked, days: Days, takings: number): string {
  const yesterday = dayAfter(dayOf(), -1)
  // The clock limit from soFar is laid on yesterday alone; today's sum can't reach past the
  // present anyway.
  if (days.from === dayOf()) return `比昨天这个时候${changeText(takings, paidOn(soFar(asked), { from: yesterday, to: yesterday }).takings)}`
  // Today is unfinished and would pull a longer span down, so both spans go through withoutToday
  // first.
  const [later, earlier, unfinished] = withoutToday(days, before(days))
  // Summed again rather than taken from the parameter, since the span may have changed just
  // before.
  const [now, then] = [later, earlier].map(span => paidOn(asked, span))
  // A percentage needs payments in the earlier span and no gap in its records; otherwise the reply
  // says there is nothing complete to compare with.
  return then.sales && !tellGap(asked, earlier) ? `${unfinished && '不算今天，'}比${earlier.name}${changeText(now.takings, then.takings)}` : `${earlier.name.replace(/的头.*/, '')}没有完整的记录可比`
}

/**
 * A report in one go: takings, change, best day, best product and members. The best day and the
 * product drop out when there is nothing to name.
 */
function summarize(asked: Asked): string {
  const { store, shop } = asked
  const days = daysMeant(asked, '近30天')
  if (isAhead(days)) return notYet(days)
  const { takings, sales } = paidOn(asked, days)
  // A best day makes sense among several days only, and may be missing when none of them had a
  // payment.
  const best = days.from === days.to ? undefined : paidBy(asked, days, 'day').sort((a, b) => b.takings - a.takings).at(0)
  const [hot] = store.all(products, { shopId: shop.id, deletedAt: null }, { order: '-sales', limit: 1 })
  return `${whenText(asked, days)}${days.from === dayOf() ? '到现在' : ''}收款${money(takings)}，共${sales}笔，${tellChange(asked, days, takings)}。`
    + `${best ? `最好的是${dayWithWeekday(best.part)}（${money(best.takings)}）；` : ''}${hot?.sales ? `卖得最好的是${hot.name}；` : ''}新增${joinedOn(asked, days).length}位会员，一共${membersOf(store, shop.id).length}位。`
}

/**
 * Finds the amount they hope for, as in "有20吗" or "超过20", and captures the number for numberOf.
 */
const HOPED = new RegExp(`(?:[有到过]|超过)(${NUMBER})`)

function tellAverage(asked: Asked): string {
  const { store, shop, said: { about, wants, weekdays, days: named } } = asked
  // "每个周末平均收多少" asks for no single payment.
  if (weekdays || /每天|每个?[·月周]|一天/.test(about)) return daily[/每个?月/.test(about) ? 'monthly' : 'daily'].answer(asked)
  const days = daysMeant(asked, '近30天')
  // A question that sets members against other customers isn't meant here, so the lookahead lets
  // it pass.
  if (/会员(?!.*散客)/.test(about)) {
    const all = membersOf(store, shop.id)
    return all.length ? `一位会员到现在平均花了${money(Math.round(all.reduce((sum, { spent }) => sum + spent, 0) / all.length))}。` : '还没有会员。'
  }
  // "比上个月高了没" names only what this month is compared with.
  if (named.length && /每[个位]?(?:客人|顾客|人)/.test(about)) {
    // People are counted once over the whole span, so someone who pays 10 and then 20 yuan counts
    // as one customer with 30.
    const { takings, people } = paidOn(asked, days)
    // Payments without a known payer can leave people at zero, and the division must not run then.
    return people ? `${whenText(asked, days)}平均每位客人付了${money(Math.round(takings / people))}，一共${people}位。付现金的客人不在里面。` : `${whenText(asked, days)}还没有收款。`
  }
  // Two named spans are taken as they stand. If a comparison names just one that is over, it
  // becomes the earlier side and the present the later one. Otherwise the span is set beside the
  // one before it.
  const [later, earlier] = named.length > 1 ? named : wants.comparison && days.to < dayOf() ? [nowBeside(days), days] : [days, before(days)]
  // "微信付款的客人平均花多少"
  const way = ([['微信', 'wechat'], ['支付宝', 'alipay']] as const).find(([said]) => about.includes(said))
  // A way of paying that wasn't used has no row, so zeros stand in for it.
  const [now, then] = [later, earlier].map(span => way ? paidBy(asked, span, 'method').find(({ part }) => part === way[1]) ?? { takings: 0, sales: 0 } : paidOn(asked, span))
  if (!now.sales) return `${whenText(asked, later)}还没有收款。`
  const each = averageOf(now)
  // With no earlier payments averageOf gives 0 and this difference means nothing; it is shown only
  // after then.sales is checked.
  const change = each - averageOf(then)
  const hoped = HOPED.exec(about)
  // The hoped amount is in yuan, the average in fen: "有20吗" is tested against 2000, and exactly
  // 2000 is a yes.
  const begin = hoped ? whether(asked, each >= numberOf(hoped[1]) * 100, ['有', '没有']) : ''
  const beside = (wants.comparison || /高|低|涨|跌|变/.test(about)) && then.sales ? `；${earlier.name}是${money(averageOf(then))}，${change ? `${change > 0 ? '高了' : '低了'}${money(Math.abs(change))}` : '没有变'}` : ''
  return `${measureOf(asked) === measures.pieces ? measures.pieces.without : ''}${begin}${whenText(asked, later)}${way?.[0] ?? ''}平均每笔收款${money(each)}，共${now.sales}笔${beside}。`
}

/** Of what is still to come they want a guess; of several days what they make together. */
function tellTakings(asked: Asked): string {
  const { said: { days, wants, about, hours: named, weekdays, weekdaySides, sides } } = asked
  // This comes before all else, as days still to come have no payments and would be told as empty.
  if (days.some(isAhead) || /能[到收卖做]/.test(about)) return forecast.forecast.answer(asked)
  if (wants.comparison && days.length > 1 || weekdaySides.length || days.length === 2 && /这个?时候/.test(about)) return compare(asked)
  // "昨天下午跟晚上一共收了多少"
  if (sides.length) {
    const span = daysMeant(asked, '今天')
    // Each side becomes the hours of a question of its own, with the list of sides emptied, so
    // paidOn narrows to one side at a time.
    return `${span.name}${tellBeside(asked, sides.map(side => ({ name: side.name, value: paidOn(asked.but({ hours: side, sides: [] }), span).takings })), money)}`
  }
  if (wants.share && (named || weekdays)) return tellPart(asked)
  // "会员卡" speaks of the card and not of the members, so it isn't sent to the channels.
  if (/会员(?!卡)|散客/.test(about)) return channels.channels.answer(asked)
  // "周三一般卖多少", "晚上一般多少"
  if (wants.usual && days.length === 1 && days[0].weekdays?.length === 1) return tellUsual(asked, { from: dayAfter(days[0].from, 7) })
  if (wants.usual && weekdays && !named) return daily.daily.answer(asked)
  // A part of the day without a date is answered from the last two months, where its average and
  // its place among the parts are known.
  if (wants.usual && named && !days.length) return hours.busyTimes.answer(asked)
  // tellSeveral takes the question first; tellDays steps in when it gives null or undefined.
  return `${tellSeveral(asked) ?? tellDays(asked)}${withoutCosts(asked)}`
}

/**
 * Later entries win over earlier ones of the same name, so the three below must stay after the
 * spreads.
 */
export const takings = {
  ...usual, ...daily, ...hours, ...forecast, ...channels,
  takings: { answer: tellTakings },
  summary: { answer: summarize },
  average: { answer: tellAverage },
} satisfies Records
