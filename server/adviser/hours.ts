/** When the shop is busy: by hours, by parts of the day, by weekdays. */
import { and, eq, gte, lt, sql } from 'drizzle-orm'
import { NUMBER, numberOf } from '../hearing/numbers'
import { type Period, periodIn, periodsIn } from '../hearing/period'
import { payments, received } from '../payments/tables'
import { dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money } from './ability'

/**
 * A function and not a constant, so a server that runs for days still reads the present date.
 * Today and the 59 days before make 60, the number that the averages below divide by; change them
 * together.
 */
const LATELY = (): Period => ({ name: '近两个月', from: dayAfter(dayOf(), -59), to: dayOf() })

/** How the payments of some days fall on some part of their time. */
function byTime({ store, shop }: Asked, part: ReturnType<typeof sql<number>>, { from, to }: Period = LATELY()): { part: number; sum: number; count: number }[] {
  // One row for each part that had payments, in no promised order: callers have to sort and must
  // expect gaps.
  return store.db.select({ part, sum: sql<number>`sum(${received})`, count: sql<number>`count(*)` }).from(payments)
    .where(and(eq(payments.shopId, shop.id), eq(payments.state, 'success'), gte(payments.paidAt, startOf(from)), lt(payments.paidAt, startOf(dayAfter(to, 1))))).groupBy(sql`1`).all()
}

/**
 * The end hour is excluded. Late night runs to 29, which is 5 o'clock the next morning. The order
 * matters where find takes the first match: a question with both "晚" and "半夜" is answered for the
 * evening.
 */
const parts: [name: string, said: RegExp, from: number, to: number][] = [
  ['早上', /早上|上午|今早|早晨/, 5, 11], ['中午', /中午/, 11, 14], ['下午', /下午/, 14, 17], ['晚上', /晚/, 17, 22], ['深夜', /深夜|半夜/, 22, 29],
]
/**
 * Shifts UTC to the shop's time, then makes a number of the text, so that "09" can be compared as
 * 9.
 */
const hourOf = sql<number>`cast(strftime('%H', ${payments.paidAt}, '+8 hours') as integer)`

const partsOf = (hours: ReturnType<typeof byTime>) => parts.map(([name, said, from, to]) => {
  // Hours after midnight are lifted by 24: 3 becomes 27, below 29, and falls into late night. The
  // other parts end at 22 or earlier, so a lifted hour can't fall into them.
  const own = hours.filter(({ part }) => part >= from && part < to || part + 24 < to)
  return { name, said, sum: own.reduce((all, { sum }) => all + sum, 0), count: own.reduce((all, { count }) => all + count, 0) }
})

/** "十点以后还有人吗" asks for one side of an hour. */
function afterHour({ question }: Asked, hours: ReturnType<typeof byTime>): string {
  // The hour is read from group 1 and the side from group 2, so NUMBER must not bring a capturing
  // group of its own.
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(以?后|过后|之后|以?前|之前|再开|才开|开门)`).exec(question)
  if (!found) return ''
  const named = numberOf(found[1])
  // Words about opening later, such as "再开", ask what comes in before that hour, so they count as
  // the earlier side.
  const isAfter = found[2].includes('后')
  // "晚上十点以后" becomes 22 and "三点以前" 15, since hours below 6 are taken as afternoon, while "九点以前"
  // stays 9.
  const hour = named < 12 && (isAfter && /晚|夜|下午|关|打烊/.test(question) || named < 6) ? named + 12 : named
  // The business day turns at 5 in the morning. After 22 therefore means 22, 23 and 0 to 4, and
  // those night hours don't count as before the morning.
  const isIn = ({ part }: { part: number }) => isAfter ? part >= hour || part < 5 : part < hour && part >= 5
  const all = hours.reduce((sum, { count }) => sum + count, 0)
  const count = hours.filter(isIn).reduce((sum, { count }) => sum + count, 0)
  const daily = Math.round(hours.filter(isIn).reduce((all, { sum }) => all + sum, 0) / 60)
  // The share goes by the number of payments, not by money: 12 of 400 make 3 percent. byHour calls
  // this only when there are rows, so the divisor isn't 0.
  const share = Math.round(count / all * 100)
  return `${hour}点以${isAfter ? '后' : '前'}平均每天收${money(daily)}，占${share}%（近两个月${all}笔里的${count}笔），${share < 5 ? '关着也少不了多少' : share < 12 ? '不多，开不开看你累不累' : '不算少，值得开着'}。`
}

/** "要不要早点关门": from which hour on next to nothing comes in. */
function lateHours({ question }: Asked, hours: ReturnType<typeof byTime>): string {
  // An empty answer tells byHour that closing time wasn't asked about, and it goes on.
  if (!/关门|早关|打烊|收摊|收工|几点[关走]|早点?回/.test(question)) return ''
  const all = hours.reduce((sum, hour) => sum + hour.sum, 0)
  const after = (hour: number) => hours.filter(({ part }) => part >= hour || part < 5).reduce((sum, hour) => sum + hour.sum, 0)
  // Finds the first evening hour from which less than 8 percent of all takings are still to come.
  // With 100000 in all, 9000 from 20 on and 7000 from 21 on, it is 21. If even 23 brings more,
  // late is undefined.
  const late = [18, 19, 20, 21, 22, 23].find(hour => after(hour) < all * 0.08)
  return late ? `${late}点以前别关，那之前还有生意；${late}点以后平均每天只收${money(Math.round(after(late) / 60))}，那时关不可惜。` : '晚上一直有生意，早关不划算。'
}

function byHour(asked: Asked, period = LATELY()): string {
  const hours = byTime(asked, hourOf, period)
  // Narrow questions about one side of an hour or about closing come first, and their answer
  // replaces the general one.
  const side = hours.length ? afterHour(asked, hours) || lateHours(asked, hours) : ''
  if (side) return side
  if (/每个?(?:小时|钟头|钟点|点)/.test(asked.question)) return `${period.name}每个钟点：${hours.toSorted((a, b) => a.part - b.part).map(({ part, sum, count }) => `${part}点${count}笔${money(sum)}`).join('，')}。`
  if (!hours.length) return `${period.name}还没有收款，看不出什么时候忙。`
  // Parts without a payment are dropped, so the quietest one named is a part that had at least
  // some business.
  const day = partsOf(hours).filter(({ count }) => count).sort((a, b) => b.count - a.count)
  // Looked for among all hours on its own, not just within the busiest part of the day.
  const busiest = hours.toSorted((a, b) => b.count - a.count)[0]
  return `${period.name}${day[0].name}最忙，${busiest.part}点到${busiest.part + 1}点人最多；${day.length > 1 ? `${day.at(-1)!.name}最闲。` : ''}${day.map(({ name, sum, count }) => `${name}${count}笔${money(sum)}`).join('、')}。`
}

/** "晚上七点到九点" means those two hours. */
function hoursIn(question: string): [from: number, to: number] | undefined {
  const found = new RegExp(`(${NUMBER})点(?:钟|半)?(?:到|至|-)(${NUMBER})点`).exec(question)
  if (!found) return undefined
  const [from, to] = found.slice(1).map(numberOf)
  // && binds before ||: a word for late lifts hours below 12, and hours below 6 are lifted without
  // such a word.
  const isLate = /晚|下午|夜/.test(question) && from < 12 || from < 6
  // "晚上七点到九点" gives 19 and 21. An end smaller than its beginning has passed noon: "十一点到两点" gives
  // 11 and 14.
  return isLate ? [from + 12, to + 12] : [from, to < from ? to + 12 : to]
}

/** "昨晚收入" asks for a part of one day. */
export function tellPart(asked: Asked): string | undefined {
  // Clock hours are cut out first, so that periodIn reads just the words for the day; without any,
  // it is today.
  const { name, from, to } = periodIn(asked.question.replace(new RegExp(`(?:${NUMBER})点`, 'g'), ''), { usual: '今天', opened: '' })
  const hours = hoursIn(asked.question)
  if (hours) {
    // The end hour is excluded: from 19 to 21 adds up the payments made in hours 19 and 20.
    const within = byTime(asked, hourOf, { name, from, to }).filter(({ part }) => part >= hours[0] && part < hours[1])
    return `${name}${hours[0]}点到${hours[1]}点收款${money(within.reduce((all, { sum }) => all + sum, 0))}，共${within.reduce((all, { count }) => all + count, 0)}笔。`
  }
  // A part of the day is told for one single day. Otherwise, or if no part is named, the result is
  // undefined and the caller has to answer in another way.
  const part = from === to ? partsOf(byTime(asked, hourOf, { name, from, to })).find(({ said }) => said.test(asked.question)) : undefined
  return part && `${name}${part.name}收款${money(part.sum)}，共${part.count}笔。`
}

/** "雇个早班四千一个月，养得起不": what that part of the day brings in a month. */
function tellWage(asked: Asked): string | undefined {
  const named = new RegExp(NUMBER, 'g')
  // "一个月" is removed first so that its number isn't read as one. The largest number left is the
  // wage, "四千" giving 4000; the 0 keeps Math.max from returning -Infinity when there is none.
  const wage = Math.max(0, ...(asked.question.replace(/一?个月/g, '').match(named) ?? []).map(numberOf))
  // The first character of a part's name is enough, so "早班" finds the morning although its pattern
  // doesn't match.
  const part = partsOf(byTime(asked, hourOf)).find(({ name, said }) => said.test(asked.question) || asked.question.includes(name[0]))
  // Small numbers, such as hours, are not taken for a wage. Undefined sends busyTimes on to its
  // other answers.
  if (wage < 500 || !part || !/[雇请招养]|工资|班/.test(asked.question)) return undefined
  // The rows cover about two months, so half of them is one month.
  const month = Math.round(part.sum / 2)
  // month is in fen and the wage in yuan, hence the 100. For a wage of 4000, more than 12000 yuan
  // a month is enough and more than 4000 just barely.
  return `${month > 3 * wage * 100 ? '养得起' : month > wage * 100 ? '很勉强，料钱还没减' : '养不起'}：${part.name}一个月大约收${money(month)}（${Math.round(part.count / 2)}笔），工资要${wage}元。`
}

function byWeekday(asked: Asked): string {
  // SQLite numbers the weekdays from 0 for Sunday, the same order as the characters that name
  // picks from.
  const days = byTime(asked, sql<number>`cast(strftime('%w', ${payments.paidAt}, '+8 hours') as integer)`).sort((a, b) => b.sum - a.sum)
  if (!days.length) return ''
  const isWeekend = ({ part }: { part: number }) => part === 0 || part === 6
  // 60 * all / 7 is how many such days fall into the 60: about 17 for the 2 days of a weekend,
  // about 43 for the other 5.
  const average = (own: typeof days, all: number) => money(Math.round(own.reduce((sum, day) => sum + day.sum, 0) / (60 * all / 7)))
  const name = ({ part }: { part: number }) => `周${'日一二三四五六'[part]}`
  return `一周里${name(days[0])}收得最多，${name(days.at(-1)!)}最少。周末平均每天${average(days.filter(isWeekend), 2)}，平时每天${average(days.filter(day => !isWeekend(day)), 5)}。`
}

export const hours = {
  busyTimes: {
    answer(asked) {
      // Comes first because a question about a wage also has words like "早" or "晚", which would
      // otherwise get the hours.
      const wage = tellWage(asked)
      if (wage) return wage
      // One finished day that is named gets its own hours instead of those of the last two months.
      const day = periodsIn(asked.question).find(({ from, to }) => from === to && to < dayOf())
      if (day) return byHour(asked, day)
      // Who asks for a day of the week wants no hours, and the other way round.
      if (/周|星期|礼拜|哪一?天|平时/.test(asked.question)) return byWeekday(asked)
      // Without a word for the time of day both answers are joined; byWeekday gives an empty text
      // when there are no payments, so nothing is hung on then.
      return /[几半]?点|时段|时候|早|晚|中午|下午|上午|钟/.test(asked.question) ? byHour(asked) : `${byHour(asked)}${byWeekday(asked)}`
    },
  },
} satisfies Abilities
