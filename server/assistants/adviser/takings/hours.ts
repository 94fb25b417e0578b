/** When the shop is busy: by hours, by parts of the day, by weekdays. */
import { and, eq, gte, sql } from 'drizzle-orm'
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { payments, received } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Period, periodIn, periodsIn } from '../../../tools/hearing/period'
import { type Abilities, type Asked, money } from '../ability'
import { wantsYesOrNo, yesOrNo } from '../wanted'
import { changeText, daysOf } from './days'
import { paidIn } from './measures'

const LONG = 60

/** The last two months, or as long as it has been paid: a shop of ten days isn't measured by sixty. */
function lately({ store, shop }: Asked): Period {
  const from = dayAfter(dayOf(), 1 - LONG)
  const first = store.db.select({ at: sql<string | null>`min(${payments.paidAt})` }).from(payments).where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)))).get()?.at
  const begun = first ? dayOf(first) : from
  return begun > dayAfter(from, 6) ? { name: `近${daysOf({ from: begun, to: dayOf() })}天`, from: begun, to: dayOf() } : { name: '近两个月', from: begun, to: dayOf() }
}

interface Part { part: number; sum: number; count: number }

/** How the payments of some days fall on some part of their time. */
function byTime(asked: Asked, part: ReturnType<typeof sql<number>>, period: Period): Part[] {
  return asked.store.db.select({ part, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
    .where(paidIn(asked, period)).groupBy(sql`1`).all()
}

const parts: [name: string, said: RegExp, from: number, to: number][] = [
  ['早上', /早[上晨饭餐市高]|早点(?![关回开来下走])|上午|今早|清早|一早/, 5, 11], ['中午', /中[午餐饭]|午饭|饭点/, 11, 14], ['下午', /下午|放学/, 14, 17], ['晚上', /晚(?!点)|下班(?:那|时|高峰)/, 17, 22], ['深夜', /深夜|半夜|夜[里宵]|零点/, 22, 29],
]
const hourOf = sql<number>`cast(strftime('%H', ${payments.paidAt}, '+8 hours') as integer)`

const totalOf = (rows: Omit<Part, 'part'>[]) => ({ sum: rows.reduce((all, { sum }) => all + sum, 0), count: rows.reduce((all, { count }) => all + count, 0) })

/** The night goes on after midnight. */
const hoursWithin = (hours: Part[], from: number, to: number) => hours.filter(({ part }) => part >= from && part < to || part + 24 < to)

const partsOf = (hours: Part[]) => parts.map(([name, said, from, to]) => ({ name, said, ...totalOf(hoursWithin(hours, from, to)) }))

/** "十点以后还有人吗" asks for one side of an hour. */
function afterHour({ question: said }: Asked, hours: Part[], period: Period): string {
  // "要不要开到十一点" asks for the last hour before it.
  const question = said.replace(new RegExp(`[开到留]到(?:晚上)?(${NUMBER})点`), (_, hour: string) => `晚上${numberOf(hour) - 1}点以后`)
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(以?后|过后|之后|以?前|之前|再开|才开|开门)`).exec(question)
  // Of the time before it opens nothing is known.
  if (!found || found[2] === '开门') return ''
  const named = numberOf(found[1])
  const isAfter = found[2].includes('后')
  const hour = named < 12 && (isAfter && /晚|夜|下午|关|打烊/.test(question) || named < 6) ? named + 12 : named
  const { sum, count } = totalOf(hours.filter(({ part }) => isAfter ? part >= hour || part < 5 : part < hour && part >= 5))
  const all = totalOf(hours).count
  const share = shareOf(count, all)
  return `${hour}点以${isAfter ? '后' : '前'}平均每天收${money(Math.round(sum / daysOf(period)))}，占${share}%（${period.name}${all}笔里的${count}笔），${share < 5 ? '关着也少不了多少' : share < 12 ? '不多，开不开看你累不累' : '不算少，值得开着'}。`
}

/** "要不要早点关门": from which hour on next to nothing comes in. */
function lateHours({ question }: Asked, hours: Part[], period: Period): string {
  if (!/关门|早关|打烊|收摊|收工|几点[关走]|开到几点|早点?回|几点(?:以后|过后|之后)/.test(question)) return ''
  const { sum } = totalOf(hours)
  const after = (hour: number) => totalOf(hours.filter(({ part }) => part >= hour || part < 5)).sum
  const late = [18, 19, 20, 21, 22, 23].find(hour => after(hour) < sum * 0.08)
  return late ? `${late}点以前别关，那之前还有生意；${late}点以后平均每天只收${money(Math.round(after(late) / daysOf(period)))}，那时关不可惜。` : '晚上一直有生意，早关不划算。'
}

/** "早上该几点开门": from which hour on there is something to do. */
function earlyHours({ question, shop }: Asked, hours: Part[], period: Period): string {
  if (!/开门/.test(question)) return ''
  const { count } = totalOf(hours)
  const first = hours.filter(({ part, count: own }) => part >= 5 && shareOf(own, count) >= 2).toSorted((a, b) => a.part - b.part).at(0)
  // Before it opens nobody can pay.
  const unknown = first && first.part <= Number.parseFloat(shop.hours ?? '0') ? `现在${shop.hours!.split('-')[0]}开门，更早有没有人来，要先早开半小时试一周才知道` : '更早几乎没有'
  return first ? `${first.part}点起有生意：${first.part}点到${first.part + 1}点平均每天收${money(Math.round(first.sum / daysOf(period)))}，${unknown}。` : ''
}

/** "晚上七点到九点" means those two hours, "九点到现在" and "八点以后" all since. */
function hoursIn(question: string): [from: number, to: number] | undefined {
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(?:(?:到|至|-)(?:(${NUMBER})点|现在)|以?后|之后)`).exec(question)
  if (!found) return undefined
  const from = numberOf(found[1])
  const isLate = /晚|下午|夜/.test(question) && from < 12 || from > 0 && from < 6
  if (!found[2]) return [isLate ? from + 12 : from, 24]
  const [begin, end] = [from, numberOf(found[2])].map(hour => isLate ? hour + 12 : hour)
  // "晚上十一点到一点" goes on after midnight.
  return [begin, end < begin ? end + 12 : end]
}

/** "晚上几点最忙" asks for an hour of that part. */
function hourWithin(question: string, hours: Part[], name: string, period: Period): string {
  const [, , from, to] = parts.find(([own]) => own === name)!
  const own = hoursWithin(hours, from, to).sort((a, b) => b.count - a.count)
  const isQuiet = QUIET.test(question)
  const found = isQuiet ? own.at(-1) : own.at(0)
  return found ? `${name}${found.part}点到${found.part + 1}点人最${isQuiet ? '少' : '多'}，${period.name}${found.count}笔，收款${money(found.sum)}。` : ''
}

/** "中午忙不忙", "早上九点到十点有生意吗": that part of the day; "中午还是晚上" are two. */
function namedParts({ question }: Asked, hours: Part[], period: Period): string {
  const all = totalOf(hours)
  const daily = (sum: number) => period.from === period.to ? money(sum) : `平均每天${money(Math.round(sum / daysOf(period)))}`
  const hour = new RegExp(`(${NUMBER})点`).exec(question)?.[1]
  const begun = hour && numberOf(hour) + (/晚|下午/.test(question) && numberOf(hour) < 12 || numberOf(hour) < 6 ? 12 : 0)
  const span = hoursIn(question) ?? (begun && [begun, begun + 1])
  if (span) {
    const { sum, count } = totalOf(hoursWithin(hours, span[0], span[1]))
    return `${yesOrNo(question, count > 0, ['有', '没有'])}${period.name}${span[0]}点到${span[1] > 24 ? span[1] - 24 : span[1]}点${daily(sum)}，${count}笔，占${shareOf(count, all.count)}%。`
  }
  const named = partsOf(hours).filter(({ said }) => said.test(question))
  if (!named.length) return ''
  if (named.length < 2 && /什么时候|啥时候|几点|哪个?[点时钟]/.test(question)) return hourWithin(question, hours, named[0].name, period)
  const [best, ...others] = named.toSorted((a, b) => b.sum - a.sum)
  const told = ({ name, sum, count }: typeof best) => `${name}${daily(sum)}（${count}笔，占${shareOf(count, all.count)}%）`
  if (others.length) return `${best.name}好：${period.name}${named.map(told).join('，')}。`
  const busiest = partsOf(hours).toSorted((a, b) => b.count - a.count)
  const place = busiest.findIndex(({ name }) => name === best.name)
  return `${place ? place < 2 ? `${best.name}还行` : `${best.name}不忙` : `${best.name}最忙`}：${period.name}${told(best)}${place ? `；最忙的是${told(busiest[0])}` : ''}。`
}

function byHour(asked: Asked, period = lately(asked)): string {
  const { shop } = asked
  const hours = byTime(asked, hourOf, period)
  if (!hours.length) return `${period.name}还没有收款，看不出什么时候忙。`
  const some = afterHour(asked, hours, period) || lateHours(asked, hours, period) || earlyHours(asked, hours, period) || namedParts(asked, hours, period)
  if (some) return some
  if (/每个?(?:小时|钟头|钟点|点)/.test(asked.question)) return `${period.name}每个钟点：${hours.toSorted((a, b) => a.part - b.part).map(({ part, sum, count }) => `${part}点${count}笔${money(sum)}`).join('，')}。`
  const day = partsOf(hours).filter(({ count }) => count).sort((a, b) => b.count - a.count)
  const busiest = hours.toSorted((a, b) => b.count - a.count)[0]
  const most = `${day[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多`
  const [opens, closes] = (shop.hours ?? '05:00-29:00').split('-').map(Number.parseFloat)
  const quiet = period.from === period.to ? undefined : hours.filter(({ part }) => part > opens && part < closes).sort((a, b) => a.count - b.count).at(0)
  const least = quiet ? `${quiet.part}点到${quiet.part + 1}点人最少` : ''
  return `${period.name}${(QUIET.test(asked.question) ? [least, most] : [most, least]).filter(Boolean).join('；')}。${day.map(({ name, sum, count }) => `${name}${count}笔${money(sum)}`).join('、')}。`
}

/** He looks for a time to rest, to clean or to learn to drive. */
const QUIET = /[闲空淡差]|损失|冷清|人少|没[什有]?么?(?:人|生意)|最少|休息|歇|轮休|调休|关门|打扫|卫生|拖地|备料|进货|保养|学车|出去|吃饭|走开|影响|耽误|请假/

/** "昨晚收入" asks for a part of one day. */
export function tellPart(asked: Asked): string | undefined {
  if (/一般|平时|通常|往常/.test(asked.question) && (hoursIn(asked.question) || parts.some(([, said]) => said.test(asked.question)))) return byHour(asked)
  const { name, from, to } = periodIn(asked.question.replace(new RegExp(`(?:${NUMBER})点`, 'g'), ''), { usual: '今天', opened: '' })
  const hours = from === to ? hoursIn(asked.question) : undefined
  if (hours) {
    const { sum, count } = totalOf(byTime(asked, hourOf, { name, from, to }).filter(({ part }) => part >= hours[0] && part < hours[1]))
    return `${name}${hours[0]}点${hours[1] >= 24 ? '以后' : `到${hours[1]}点`}收款${money(sum)}，共${count}笔。`
  }
  const part = from === to && !asked.question.includes('到现在') ? partsOf(byTime(asked, hourOf, { name, from, to })).find(({ said }) => said.test(asked.question)) : undefined
  return part && `${name}${part.name}收款${money(part.sum)}，共${part.count}笔。`
}

const WEEKDAYS = '日一二三四五六'

function byWeekday(asked: Asked): string {
  const { question } = asked
  const period = lately(asked)
  const days = byTime(asked, sql<number>`cast(strftime('%w', ${payments.paidAt}, '+8 hours') as integer)`, period).sort((a, b) => b.sum - a.sum)
  if (!days.length) return `${period.name}还没有收款，看不出哪天忙。`
  const isWeekend = ({ part }: Part) => part === 0 || part === 6
  // How many of each day of the week there were.
  const there = Array.from({ length: daysOf(period) }, (_, ago) => new Date(dayAfter(period.to, -ago)).getUTCDay())
  const average = (own: Part[]) => Math.round(totalOf(own).sum / there.filter(weekday => own.some(({ part }) => part === weekday)).length)
  const name = ({ part }: Part) => `周${WEEKDAYS[part]}`
  const [weekend, workdays] = [average(days.filter(isWeekend)) || 0, average(days.filter(day => !isWeekend(day))) || 0]
  const beside = `周末平均每天${money(weekend)}，平时每天${money(workdays)}`
  if (/周末|工作日|平时|平常|到周五/.test(question)) return `${wantsYesOrNo(question) && /忙|多|好/.test(question) ? weekend > workdays ? '是的，' : '没有，' : ''}周末比平时${changeText(weekend, workdays)}：${beside}。`
  const named = days.findIndex(({ part }) => new RegExp(`(?:周|星期|礼拜)[${WEEKDAYS[part]}${part ? '' : '天'}]`).test(question))
  if (named >= 0) return `${name(days[named])}平均每天收${money(average([days[named]]))}，在一周里从多到少排第${named + 1}；最多的是${name(days[0])}，最少的是${name(days.at(-1)!)}。`
  return `一周里${QUIET.test(question) ? `${name(days.at(-1)!)}收得最少，${name(days[0])}最多` : `${name(days[0])}收得最多，${name(days.at(-1)!)}最少`}。${beside}。`
}

export const hours = {
  busyTimes: {
    answer(asked) {
      const { question } = asked
      // Who asks for a day of the week wants no hours, and the other way round.
      if (/(?<![上这本])(?:周|星期|礼拜)|哪[一两三几]?天|平时|工作日/.test(question) && !/几点|时候|时段/.test(question)) return byWeekday(asked)
      const day = periodsIn(question).find(({ from, to }) => from === to && to <= dayOf())
      // What he decides on for today goes by other days.
      const isKnown = day && !/要不要|该不该|能不能|可以/.test(question) && byTime(asked, hourOf, day).length > 0
      return byHour(asked, isKnown ? day : undefined)
    },
  },
} satisfies Abilities
