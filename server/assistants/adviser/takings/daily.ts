/** Days and months side by side: the best, the worst, those beyond a limit, what one brings on average. */
import { dayAfter, dayOf, monthOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { money, type Records } from '../ability'
import { type Asked, daysMeant, isAhead, lately, notYet, whenText } from '../question'
import { dayText, dayWithWeekday, lengthOf, tellCards } from './days'
import { type Measure, measureOf, measures } from './measures'
import { paidBy, paidOn, totalOf } from './receipts'

type ByDay = ReturnType<Measure['on']>

/** "周六和周日一共多少" wants both, and what they make together. */
export function tellSeveral(asked: Asked): string | undefined {
  const { said: { days: all, about } } = asked
  // "这礼拜的钱，礼拜一到现在" names one span, and what it lies in; "周末两天" is one, too.
  const holds = (one: Days, other: Days) => one.from <= other.from && other.to <= one.to
  // First goes a "近…" span as long as another one, since both were heard from the same words. Then
  // goes each that holds another, so the inner one stays. Of two equal spans the later in the list
  // is kept: without the test on `at`, they would drop each other.
  const named = all.filter((one, index) => !(/^近/.test(one.name) && all.some(other => other !== one && lengthOf(other) === lengthOf(one)))
    && !all.some((other, at) => at !== index && holds(one, other) && (at > index || !holds(other, one))))
  // What is left is a single span, and `undefined` hands the question on to `tellDaily`.
  if (named.length < 2) return undefined
  // A day that lies in two of them would be counted twice, and "月的15号" is a part of it.
  const overlap = named.some((one, index) => named.slice(index + 1).some(other => one.from <= other.to && other.from <= one.to))
  if (overlap || /·的·/.test(about)) return '没听准是哪几天。说成“12月1日到12月10日”这样，我再算。'
  const told = named.map(days => ({ name: whenText(asked, days), ...paidOn(asked, days) }))
  return `一共${money(totalOf(told).takings)}：${told.map(({ name, takings, sales }) => `${name}${money(takings)}（${sales}笔）`).join('，')}。`
}

const EACH = /[列排]|清单|走势|曲线|分别|各|按天|一天一天|每一天|逐日|每日|从.{1,4}到|连[跌涨]|每天的/
/**
 * Beats `EACH`: "每天里哪天最好" wants one day and no list.
 */
const SINGLE = /哪|最|破.{0,2}纪录|单日/
/**
 * "少" counts only without "多" before it, since "多少" asks how much and not which is least.
 */
const WORST = /[差低惨淡]|(?<!多)少|冷清|不好/
const IDLE = /没开张|一[单笔]都?没|没有?[单客]|没有?生意|没人来|一分钱|挂零|都没卖|没卖出/
/**
 * Serves three limits: a span this long still counts as few days, three times as many are the most
 * that a list spells out, and `tellBeyond` names no more than this.
 */
const MANY = 10
/** "最好的三天" */
const DAYS = new RegExp(`(?:最.的|哪)(${NUMBER})天`)
/** So many days are listed, where they name none. */
const WEEK = 7

/** Which days are set beside each other, and whether each of them is told. */
function daysWanted(asked: Asked): { days: Days; isList: boolean } {
  const { said: { days: named, about } } = asked
  // Ten days at most: from the 1st, ten days on is the 11th, which lies after the end only if that
  // is the 10th or earlier.
  const isFew = named.some(({ from, to }) => dayAfter(from, MANY) > to)
  const isList = (EACH.test(about) || isFew && about.includes('每天')) && !SINGLE.test(about)
  // A list with no span and no month named is kept to a week, where the usual 30 days would be
  // long to read.
  if (isList && !named.length && !/月/.test(about)) return { days: lately(WEEK), isList }
  const days = daysMeant(asked, '近30天')
  // "从周一开始每天多少".
  const isSince = days.from === days.to && /从|开始|以来/.test(about)
  // "从周一开始" is heard as Monday alone, so its end is moved to today and its name says so.
  return { days: isSince ? { ...days, name: `${days.name}到今天`, to: dayOf() } : days, isList }
}

/** On whole days: today isn't over, and speaks only for itself. */
function tellDaily(asked: Asked): string {
  const { shop, said: { about, wants } } = asked
  // "最好的三天" gives 3. Without such words "零" is read and gives 0, and only numbers above 1 are used
  // below.
  const most = numberOf(DAYS.exec(about)?.[1] ?? '零')
  const { days: span, isList } = daysWanted(asked)
  if (isAhead(span)) return notYet(span)
  const name = whenText(asked, span)
  const measure = measureOf(asked)
  const opened = dayOf(shop.createdAt)
  // Days before the shop was opened are cut off, and a span wholly before it is empty. They would
  // otherwise count as days without sales and pull the average down.
  const known = span.to < opened ? [] : measure.on(asked, { from: span.from < opened ? opened : span.from, to: span.to })
  // A shop may have been there long before its first payment.
  const all = span.from > opened ? known : known.slice(Math.max(0, known.findIndex(({ value }) => value)))
  if (!all.length) return `${name}没有记录。`
  if (measure === measures.money && !all.some(({ value }) => value)) return `${name}没有收款。`
  // Whole days only, for the average and for best and worst: a morning would nearly always look
  // like the worst day. `all` keeps today for lists and sums.
  const days = all.filter(({ day }) => day !== dayOf())
  if (!days.length) return `今天到现在${measure.tell(all[0].value)}。${measure.without}`
  if (span.from === span.to) return `${name}${measure.tell(all[0].value)}。${measure.without}`
  const beyond = tellBeyond(asked, name, measure, days)
  if (beyond) return beyond
  // Days with nothing count too: 300, 0 and 600 make 300 a day.
  const average = `平均每天${measure.tell(Math.round(days.reduce((sum, { value }) => sum + value, 0) / days.length))}`
  // Beyond 30 days only the average is told. Today stands in the list with its mark, though the
  // average leaves it out.
  if (isList) return `${name}${average}${all.length > MANY * 3 ? '' : `：${all.map(({ day, value }) => `${dayText(day)}${measure.tell(value)}`).join('、')}${days.length < all.length ? '（今天到现在）' : ''}`}。${measure.without}`
  const ordered = days.toSorted((a, b) => b.value - a.value)
  if (!SINGLE.test(about) && !wants.best) {
    // The sum runs over `all`, today included, so it can be more than the average times the whole
    // days.
    const sum = measure === measures.money ? `，一共${measure.tell(all.reduce((sum, { value }) => sum + value, 0))}` : ''
    return `${name}${average}${sum}，最多的一天${measure.tell(ordered[0].value)}。${measure.without}`
  }
  const isWorst = WORST.test(about)
  if (most > 1) {
    // There may be fewer days than were asked for, so the sentence counts `best` and doesn't
    // repeat `most`.
    const best = (isWorst ? ordered.toReversed() : ordered).slice(0, most)
    return `${name}最${isWorst ? '少' : '多'}的${best.length}天是${best.map(({ day, value }) => `${dayWithWeekday(day)}（${measure.tell(value)}）`).join('、')}，${average}。${measure.without}`
  }
  const { day, value } = ordered.at(isWorst ? -1 : 0)!
  const cards = measure === measures.money ? tellCards(asked, { from: day, to: day }) : ''
  return `${name}最${isWorst ? '少' : '多'}的是${dayWithWeekday(day)}（${measure.tell(value)}${cards}），${average}。${measure.without}`
}

/** "哪天超过五百", "一天卖不到300的有几天", "哪天没开张". */
function tellBeyond({ said }: Asked, name: string, measure: Measure, days: ByDay): string | undefined {
  const isIdle = IDLE.test(said.about)
  // A day without sales is treated as a limit of 0 from below. No value is less than 0, so
  // `!value` in the filter is what finds these days.
  const limit = isIdle ? { number: 0, isBelow: true } : said.limit
  if (!limit) return undefined
  // People name yuan and the records hold fen: 300 becomes 30000. Other measures are counted as
  // they are said.
  const least = limit.number * (measure === measures.money ? 100 : 1)
  // A day with nothing is below whatever the limit is, and a day that meets the limit exactly
  // counts as having reached it.
  const found = days.filter(({ value }) => limit.isBelow ? value < least || !value : value >= least)
  const what = isIdle ? '没有收款' : `${limit.isBelow ? '不到' : '超过'}${measure.tell(least)}`
  if (!found.length) return `${name}没有哪天${what}。`
  // Only the last ten are named, followed by "等", while the count in the sentence is of all that
  // were found.
  const told = found.slice(-MANY).map(({ day, value }) => `${dayWithWeekday(day)}${value ? measure.tell(value) : ''}`).join('、')
  return `${said.wants.yesNo ? '有，' : ''}${name}${what}的有${found.length}天：${told}${found.length > MANY ? '等' : ''}。`
}

const YEAR = 12

function tellMonthly(asked: Asked): string {
  const { shop, said: { days: [named], about, hours, weekdays, wants } } = asked
  const all = paidBy(asked, { from: dayOf(shop.createdAt), to: dayOf() }, 'month').map(({ part: month, takings }) => ({ month, sum: takings }))
  if (!all.length) return '还没有收款记录。'
  // The first day with a payment. 31 days from the start of the first month may run into the next
  // one, but the first month had takings, so the first day found lies in it.
  const begun = paidBy(asked, { from: `${all[0].month}-01`, to: dayAfter(`${all[0].month}-01`, 30) }, 'day')[0].part
  // Months are written "2024-03", so comparing them as text puts them in order of time. Of those
  // within the span, the last twelve are kept.
  const months = all.filter(({ month }) => !named || month >= named.from.slice(0, 7) && month <= named.to.slice(0, 7)).slice(-YEAR)
  if (!months.length) return `${named?.name ?? ''}没有收款记录，记录是从${Number(begun.slice(0, 4))}年${dayText(begun)}开始的。`
  // The first month and this one are only parts.
  const isPart = (month: string) => month === dayOf().slice(0, 7) || month === begun.slice(0, 7) && begun !== monthOf(begun)
  const whole = months.filter(({ month }) => !isPart(month))
  // Months that are only partly known would lower the average and look like the worst, so they
  // serve only where there is no whole one.
  const known = whole.length ? whole : months
  const partText = (month: string) => month === dayOf().slice(0, 7) ? '（到今天）' : isPart(month) ? `（从${dayText(begun)}起）` : ''
  const told = ({ month, sum }: typeof months[number]) => `${Number(month.slice(5))}月${money(sum)}${partText(month)}`
  const list = `${weekdays?.name ?? ''}${hours?.name ?? ''}${months.map(told).join('、')}。`
  // Averaged over `known`, though the list shows every month: whole months of 3000 and 5000 beside
  // a begun one of 800 make 4000.
  if (wants.usual || /大概|每个月[^各分]*多少/.test(about)) return `平均每个月${money(Math.round(known.reduce((sum, month) => sum + month.sum, 0) / known.length))}：${list}`
  if (known.length < 2) return /哪|[旺淡]|最/.test(about) ? `整月的记录只有${known.length}个，还比不出旺季淡季：${list}` : list
  const ordered = known.toSorted((a, b) => b.sum - a.sum)
  // "淡" before "旺" asks for both seasons, so it doesn't count as asking for the least. The list
  // that follows shows the rest.
  return `${/[差低惨]|(?<!多)少|淡(?!.*旺)/.test(about) ? `收得最少的是${told(ordered.at(-1)!)}` : `收得最多的是${told(ordered[0])}`}。${list}`
}

/**
 * Several spans are tried first, unless a single day is sought among them. When they come down to
 * one, `tellSeveral` gives `undefined` and `tellDaily` answers.
 */
export const daily = {
  daily: { answer: asked => (asked.said.days.length > 1 && !SINGLE.test(asked.said.about) ? tellSeveral(asked) : undefined) ?? tellDaily(asked) },
  monthly: { answer: tellMonthly },
} satisfies Records
