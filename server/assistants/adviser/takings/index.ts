/** What the shop was paid, and how large the sums are. */
import { and, desc, eq, gte, sql } from 'drizzle-orm'
import { products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { shopMembers } from '../../../loyalty/members/tables'
import { averageSale, shopFigures } from '../../../sales/figures'
import { payments, received } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { isAhead, type Period, periodsIn } from '../../../tools/hearing/period'
import { type Abilities, type Asked, money, within } from '../ability'
import { nameOf } from '../named'
import { isThere, limitIn, wantsYesOrNo, yesOrNo } from '../wanted'
import { channels, tellPlaces } from './channels'
import { compare, untilNow } from './compare'
import { daily, tellSeveral } from './daily'
import { before, changeText, dayText, dayWithWeekday, nowBeside, tellCards, tellGap, withoutToday } from './days'
import { forecast } from './forecast'
import { hours, tellPart } from './hours'
import { measureIn, measures, paidIn, totalIn } from './measures'
import { judge, tellUsual, usual } from './usual'

/** A day that has only begun says little by itself. */
const tellYesterday = ({ store, shop }: Asked) => `昨天全天${money(shopFigures(store, shop.id, dayAfter(dayOf(), -1), dayAfter(dayOf(), -1), { byDay: false }).takings)}。`

/** What came in is no profit. */
const tellCost = ({ question }: Asked) => /[赚挣落]|利润/.test(question) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''

const HOW = /怎么样|咋个?样|怎样|如何|好不好|[好淡差行]吗|好不$/

const tellDays = within('今天', (period, asked) => {
  const { store, shop, question } = asked
  const { name, from, to } = period
  const { takings, sales } = shopFigures(store, shop.id, from, to, { byDay: false })
  if (/外卖|堂食|送货|外送|线上/.test(question)) return tellPlaces(period, asked)
  const isToday = from === dayOf()
  if (!sales && !isToday) return `${name}没有收款记录。`
  if (HOW.test(question)) return from === to ? judge(asked) : `${name}收款${money(takings)}，共${sales}笔，${tellChange(asked, period, takings)}。`
  const limit = limitIn(question)
  const begin = limit ? yesOrNo(question, takings >= limit.number * 100 !== limit.isBelow) : /有|开张|进账/.test(question) ? isThere(question, sales) : ''
  const measure = measureIn(question)
  const sums = measure === measures.sales ? `${sales}笔，收款${money(takings)}` : `收款${money(takings)}，共${sales}笔`
  const counted = measure === measures.people || measure === measures.pieces ? `${measure.tell(totalIn(asked, measure, period))}，${measure.without}` : ''
  // Who counts his payments misses what cards brought.
  return `${begin}${name}${counted}${sums}${tellCards(store, shop, from, to)}。${isToday && !counted ? tellYesterday(asked) : ''}`
})

/** "周三一般卖多少". */
function tellWeekday(asked: Asked): string | undefined {
  const [day] = periodsIn(asked.question)
  return day?.from === day?.to && /^周/.test(day?.name ?? '') && /一般|平时|通常|平均|往常/.test(asked.question) ? tellUsual(asked, { from: dayAfter(day.from, 7) }) : undefined
}

/** "比11月的头24天多5%"; today beside yesterday at the same time. */
function tellChange(asked: Asked, period: Period, takings: number): string {
  if (period.from === dayOf()) return `比昨天这个时候${changeText(takings, untilNow(asked, dayAfter(dayOf(), -1)).sum)}`
  const [later, earlier, unfinished] = withoutToday(period, before(period))
  const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(asked.store, asked.shop.id, from, to, { byDay: false }))
  return then.sales && !tellGap(asked, earlier) ? `${unfinished && '不算今天，'}比${earlier.name}${changeText(now.takings, then.takings)}` : `${earlier.name.replace(/的头.*/, '')}没有完整的记录可比`
}

const summarize = within('近30天', (period, asked) => {
  const { store, shop } = asked
  const { takings: sum, sales, newMembers, members, days } = shopFigures(store, shop.id, period.from, period.to)
  const best = days.toSorted((a, b) => b.takings - a.takings)[0]
  const [hot] = store.all(products, { shopId: shop.id, deletedAt: null }, { order: '-sales', limit: 1 })
  return `${period.name}${period.from === dayOf() ? '到现在' : ''}收款${money(sum)}，共${sales}笔，${tellChange(asked, period, sum)}。`
    + `${days.length > 1 ? `最好的是${dayWithWeekday(best.day)}（${money(best.takings)}）；` : ''}${hot ? `卖得最好的是${hot.name}；` : ''}新增${newMembers}位会员，一共${members}位。`
})

const tellAverage = within('近30天', (period, asked) => {
  const { store, shop, question } = asked
  if (/会员(?!.*散客)/.test(question)) {
    const { spent, count } = store.db.select({ spent: sql<number>`coalesce(sum(${shopMembers.spent}), 0)`, count: sql<number>`count(*)` }).from(shopMembers).where(and(eq(shopMembers.shopId, shop.id), sql`${shopMembers.leftAt} is null`)).get()!
    return count ? `一位会员到现在平均花了${money(Math.round(spent / count))}。` : '还没有会员。'
  }
  // "比上个月高了没" names only what this month is compared with.
  const [later, earlier] = /[比跟]/.test(question) && period.to < dayOf() ? [nowBeside(period), period] : [period, before(period)]
  const [now, then] = [later, earlier].map(({ from, to }) => shopFigures(store, shop.id, from, to, { byDay: false }))
  if (!now.sales) return `${later.name}还没有收款。`
  const each = averageSale(now)
  const change = each - averageSale(then)
  const hoped = new RegExp(`(?:[有到过]|超过)(${NUMBER})`).exec(question)
  return `${measureIn(question) === measures.pieces ? measures.pieces.without : ''}${hoped ? yesOrNo(question, each >= numberOf(hoped[1]) * 100, ['有', '没有']) : ''}${later.name}平均每笔收款${money(each)}，共${now.sales}笔`
    + `${/比|高|低|涨|跌|变/.test(question) && then.sales ? `；${earlier.name}是${money(averageSale(then))}，${change ? `${change > 0 ? '高了' : '低了'}${money(Math.abs(change))}` : '没有变'}` : ''}。`
})

const FEW = 3

const tellBiggest = within('近30天', (period, asked) => {
  const { store, question } = asked
  const limit = limitIn(question)
  const isLeast = /最[小少低]/.test(question)
  const listed = new RegExp(`(${NUMBER})[单笔]`).exec(question.replace(/[最第那]大?的?一[单笔]/g, ''))
  const all = store.db.select({ sum: sql<number>`${received}`, at: payments.paidAt, memberId: payments.memberId }).from(payments)
    .where(and(paidIn(asked, period), gte(received, limit ? limit.number * 100 : 1))).orderBy(isLeast ? sql`${received}` : desc(sql`${received}`)).limit(limit ? -1 : listed ? Math.min(10, numberOf(listed[1])) : 1).all()
  const tell = ({ sum, at, memberId }: typeof all[number]) => `${money(sum)}（${dayText(dayOf(at!))}，${memberId ? nameOf(store, { memberId }) : '没登录的客人'}付的）`
  if (limit) return all.length ? `${isThere(question, 1)}${period.name}${limit.number}元以上的有${all.length}笔：${all.slice(0, FEW).map(tell).join('、')}${all.length > FEW ? '等' : ''}。` : `${wantsYesOrNo(question) ? '没有，' : ''}${period.name}没有到${limit.number}元的单子。`
  return all.length ? `${period.name}最${isLeast ? '小' : '大'}的${all.length > 1 ? `${all.length}笔` : '一笔'}是${all.map(tell).join('、')}。` : `${period.name}还没有收款。`
})

export const takings = {
  ...usual,
  ...daily,
  ...hours,
  ...forecast,
  ...channels,
  takings: {
    // Of what is still to come he wants a guess.
    answer: asked => periodsIn(asked.question).some(period => isAhead(period)) || /能[到收卖做]/.test(asked.question) ? forecast.forecast.answer(asked)
      : /比|相差/.test(asked.question) && periodsIn(asked.question).length > 1 ? compare(asked) : `${tellWeekday(asked) ?? tellPart(asked) ?? tellSeveral(asked) ?? tellDays(asked)}${tellCost(asked)}`,
  },
  summary: {
    answer: summarize,
  },
  average: {
    answer: tellAverage,
  },
  biggest: {
    answer: tellBiggest,
  },
} satisfies Abilities
