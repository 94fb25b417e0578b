/** Days and months side by side: the best, the worst, those beyond a limit, what one brings on average. */
import { and, eq, sql } from 'drizzle-orm'
import { dayAfter, dayOf, monthOf } from '../../../core/town-time'
import { shopFigures } from '../../../sales/figures'
import { payments, received } from '../../../sales/payments/tables'
import { type Period, periodIn, periodsIn } from '../../../tools/hearing/period'
import { type Abilities, type Asked, money } from '../ability'
import { limitIn, wantsYesOrNo } from '../wanted'
import { dayText, dayWithWeekday, tellCards } from './days'
import { type Measure, measureIn, measures } from './measures'

/** "周六和周日一共多少" wants both, and what they make together. */
export function tellSeveral({ store, shop, question }: Asked): string | undefined {
  // "周末两天" is one span.
  const all = periodsIn(question.replace(/(?<=周末|假期|周日)[这那]?两天/, ''))
  // "这礼拜的钱，礼拜一到现在" names one span, and what it lies in.
  const holds = (one: Period, other: Period) => one.from <= other.from && other.to <= one.to
  const named = all.filter((one, index) => !all.some((other, at) => at !== index && holds(one, other) && (at > index || !holds(other, one))))
  if (named.length < 2) return undefined
  // A day that lies in two of them would be counted twice, and "月的15号" is a part of it.
  if (/[月周期拜年]的/.test(question) || named.some((one, index) => named.slice(index + 1).some(other => one.from <= other.to && other.from <= one.to))) return '没听准是哪几天。说成“12月1日到12月10日”这样，我再算。'
  const told = named.map(({ name, from, to }) => ({ name, ...shopFigures(store, shop.id, from, to, { byDay: false }) }))
  return `一共${money(told.reduce((all, { takings }) => all + takings, 0))}：${told.map(({ name, takings, sales }) => `${name}${money(takings)}（${sales}笔）`).join('，')}。`
}

const EACH = /[列排]|清单|走势|曲线|分别|各|按天|一天一天|每一天|逐日|每日|从.{1,4}到|连[跌涨]|每天的/
const WORST = /[差低惨淡]|(?<!多)少|冷清|不好/
const SINGLE = /哪|最(?!近)|破.{0,2}纪录|单日/
const IDLE = /没开张|没有?生意|没人来|一分钱|挂零|都没卖|没卖出/
const EVER = /历史|从来|纪录|一年下来|开店以来/
const MANY = 10
/** So many days are listed, where he names none. */
const WEEK = 7

/** On whole days: today isn't over, and speaks only for itself. */
function tellDaily(asked: Asked): string {
  const { store, shop, question } = asked
  const opened = dayOf(shop.createdAt)
  const isFew = periodsIn(question).some(({ from, to }) => dayAfter(from, MANY) > to)
  const isList = (EACH.test(question) || isFew && /每天/.test(question)) && !SINGLE.test(question)
  const named = periodIn(EVER.test(question) ? `${question} 累计` : question, { usual: '近30天', opened })
  const { name, from, to } = isList && named.name === '近30天' && !/30|月/.test(question) ? { name: `近${WEEK}天`, from: dayAfter(dayOf(), 1 - WEEK), to: dayOf() }
    // "从周一开始每天多少".
    : named.from === named.to && /从|开始|以来/.test(question) ? { ...named, name: `${named.name}到今天`, to: dayOf() } : named
  if (from > dayOf()) return `${name}还没到，到时候再问我。`
  const measure = measureIn(question)
  const known = measure.on(asked, from < opened ? opened : from, to)
  // A shop may have been there long before its first payment.
  const all = from > opened ? known : known.slice(Math.max(0, known.findIndex(({ value }) => value)))
  if (!all.length) return `${name}没有记录。`
  if (measure === measures.money && !all.some(({ value }) => value)) return `${name}没有收款。`
  const days = all.filter(({ day }) => day !== dayOf())
  if (!days.length) return `今天到现在${measure.tell(all[0].value)}。${measure.without}`
  if (from === to) return `${name}${measure.tell(all[0].value)}。${measure.without}`
  const told = ({ day, value }: typeof days[number]) => `${dayWithWeekday(day)}（${measure.tell(value)}${measure === measures.money ? tellCards(store, shop, day, day) : ''}）`
  const beyond = tellBeyond(question, name, measure, days)
  if (beyond) return beyond
  const average = `平均每天${measure.tell(Math.round(days.reduce((sum, { value }) => sum + value, 0) / days.length))}`
  if (isList) return `${name}${average}${all.length > MANY * 3 ? '' : `：${all.map(({ day, value }) => `${dayText(day)}${measure.tell(value)}`).join('、')}${days.length < all.length ? '（今天到现在）' : ''}`}。${measure.without}`
  const [best, ...others] = days.toSorted((a, b) => b.value - a.value)
  const worst = others.at(-1) ?? best
  const sum = measure === measures.money ? `，一共${measure.tell(all.reduce((sum, { value }) => sum + value, 0))}` : ''
  if (!SINGLE.test(question)) return `${name}${average}${sum}，最多的一天${measure.tell(best.value)}。${measure.without}`
  return WORST.test(question) ? `${name}最少的是${told(worst)}，${average}。${measure.without}` : `${name}最多的是${told(best)}，${average}。${measure.without}`
}

/** "哪天超过五百", "一天卖不到300的有几天", "哪天没开张". */
function tellBeyond(question: string, name: string, measure: Measure, days: ReturnType<Measure['on']>): string | undefined {
  const limit = IDLE.test(question) ? { number: 0, isBelow: true } : limitIn(question)
  if (!limit) return undefined
  const least = limit.number * (measure === measures.money ? 100 : 1)
  const found = days.filter(({ value }) => limit.isBelow ? value < least || !value : value >= least)
  const what = IDLE.test(question) ? '没有收款' : `${limit.isBelow ? '不到' : '超过'}${measure.tell(least)}`
  return found.length ? `${wantsYesOrNo(question) ? '有，' : ''}${name}${what}的有${found.length}天：${found.slice(-MANY).map(({ day, value }) => `${dayText(day)}${value ? measure.tell(value) : ''}`).join('、')}${found.length > MANY ? '等' : ''}。`
    : `${name}没有哪天${what}。`
}

function tellMonthly({ store, shop, question }: Asked): string {
  const all = store.db.select({ month: sql<string>`strftime('%Y-%m', ${payments.paidAt}, '+8 hours')`, sum: sql<number>`sum(${received})`, first: sql<string>`min(${payments.paidAt})` }).from(payments)
    .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'))).groupBy(sql`1`).orderBy(sql`1`).all()
  if (!all.length) return '还没有收款记录。'
  const begun = dayOf(all[0].first)
  const [period] = periodsIn(question.replace(/上半年/, '1月到6月').replace(/下半年/, '7月到12月'))
  const named = period && all.filter(({ month }) => `${month}-31` >= period.from && month <= period.to)
  if (named && !named.length) return `${period.name}没有收款记录，记录是从${Number(begun.slice(0, 4))}年${dayText(begun)}开始的。`
  const months = (named ?? all).slice(-12)
  // The first month and this one are only parts.
  const isPart = (month: string) => month === dayOf().slice(0, 7) || month === begun.slice(0, 7) && begun !== monthOf(begun)
  const whole = months.filter(({ month }) => !isPart(month))
  const known = whole.length ? whole : months
  const told = ({ month, sum }: typeof months[number]) => `${Number(month.slice(5))}月${money(sum)}${month === dayOf().slice(0, 7) ? '（到今天）' : isPart(month) ? `（从${dayText(begun)}起）` : ''}`
  const ordered = known.toSorted((a, b) => b.sum - a.sum)
  const list = `${months.map(told).join('、')}。`
  if (/平均|大概|一般|每个月[^各分]*多少/.test(question)) return `平均每个月${money(Math.round(known.reduce((sum, month) => sum + month.sum, 0) / known.length))}：${list}`
  if (known.length < 2 && /哪|[旺淡]|最(?!近)/.test(question)) return `整月的记录只有${known.length}个，还比不出旺季淡季：${list}`
  if (known.length < 2) return list
  return `${/[差低惨]|(?<!多)少|淡(?!.*旺)/.test(question) ? `收得最少的是${told(ordered.at(-1)!)}` : `收得最多的是${told(ordered[0])}`}。${list}`
}

export const daily = {
  daily: {
    answer: asked => periodsIn(asked.question).length > 1 && !SINGLE.test(asked.question) ? tellSeveral(asked) ?? tellDaily(asked) : tellDaily(asked),
  },
  monthly: {
    answer: tellMonthly,
  },
} satisfies Abilities
