/** Whether to open later, to close earlier or to rest for a day, and which of two days: by what the last weeks brought just then. */
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { type Hours, hoursIn } from '../../../tools/hearing/hours'
import type { Days } from '../../../tools/hearing/period'
import { dayText, weekdayOf } from '../../records/asks'
import { money } from '../ability'
import { lately, type Question } from '../question'
import { paidByWeekday, paidOn } from '../tables/takings'

const OPENS = /(?:再|才|推迟|晚[点些一半两]).{0,3}开/
const CLOSES = /关门|打烊|收[摊工]|早关/
const ASKS = /能不能|可不可以|行不行|要不要|好不好|值|会不会少|划|该不该|少[赚收卖]?(?:多少|几多|好多)|还是/
/** Less than this is hardly missed. */
const LITTLE = 5
const WEEKS = 4

/** What would be lost between these hours, of a month. */
function judgeHours(asked: Question, name: string, from: number, to: number): string {
  const days = lately(30)
  const bare = asked.but({ days: [], sides: [], hours: undefined })
  const { takings, sales } = paidOn(bare.but({ hours: { name, from, to, at: from } }), days)
  const share = shareOf(takings, paidOn(bare, days).takings)
  return `${share < LITTLE ? '可以，少不了多少' : share < 2 * LITTLE ? '会少一点，看你累不累' : '不划算，会少不少'}：${name}${days.name}收了${money(takings)}（${sales}笔），占${share ? `${share}%` : '不到1%'}。`
}

/** What each day of the week brings, on average of whole weeks. */
export function weekly(asked: Question): (day: string) => { takings: number; sales: number } {
  const sums = paidByWeekday(asked.but({ days: [], hours: undefined, weekdays: undefined }), { from: dayAfter(dayOf(), -7 * WEEKS), to: dayAfter(dayOf(), -1) })
  return day => {
    const { takings, sales } = sums[new Date(`${day}T12:00`).getDay()]
    return { takings: Math.round(takings / WEEKS / 100) * 100, sales: Math.round(sales / WEEKS) }
  }
}

/** "放礼拜六还是礼拜天": help is for the busier day, rest for the quieter one. */
function chooseDay(asked: Question, days: string[]): string {
  const usual = weekly(asked)
  const [busy, quiet] = days.map(day => ({ name: weekdayOf(day), ...usual(day) })).sort((a, b) => b.sales - a.sales)
  const [chosen, other] = /休|歇|关|活动|打折|券|热闹/.test(asked.words) ? [quiet, busy] : [busy, quiet]
  return `${chosen.name}：近${WEEKS}周平均一天${chosen.sales}笔，收${money(chosen.takings)}；${other.name}${other.sales}笔，收${money(other.takings)}。`
}

/** "请白天的还是晚上的" */
function chooseHours(asked: Question, sides: Hours[]): string {
  const [busy, quiet] = sides.map(hours => ({ name: hours.name, ...paidOn(asked.but({ days: [], sides: [], hours }), lately(30)) })).sort((a, b) => b.sales - a.sales)
  return `${busy.name}：近30天${busy.sales}笔，${quiet.name}${quiet.sales}笔。`
}

/** "元旦三天要不要开门", "周一要不要休息" */
function judgeDays(asked: Question, { from, to }: Pick<Days, 'from' | 'to'>): string {
  const usual = weekly(asked)
  const all = Array.from({ length: Math.min(7, Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1) }, (_, at) => dayAfter(from, at))
  const sum = all.reduce((sum, day) => sum + usual(day).takings, 0)
  const average = Math.round(Array.from({ length: 7 }, (_, at) => usual(dayAfter(from, at)).takings).reduce((sum, one) => sum + one, 0) / 7)
  const isQuiet = sum / all.length < average * 0.8
  const told = all.length > 1 ? `${dayText(from)}到${dayText(all.at(-1)!)}，照平时的${weekdayOf(from)}到${weekdayOf(all.at(-1)!)}一共收${money(sum)}` : `平时${weekdayOf(from)}收${money(sum)}`
  return `${isQuiet ? '可以休息，那是比较淡的时候' : '建议开门'}：${told}，一周平均每天${money(Math.round(average / 100) * 100)}。过节会不会更旺，去年有记录的话问我。要休息，提前一周写在“店铺简介”里。`
}

/** "这个月少赚多少" */
const tellMonth = (asked: Question, day: string) => `一个月少收大约${money(weekly(asked)(day).takings * 4)}，成本没算。`

/** Before it opens nobody can pay: only the first hour tells something. */
function tryEarlier(asked: Question, now: Hours): string {
  const { takings, sales } = paidOn(asked.but({ days: [], sides: [], hours: { ...now, to: now.from + 60 } }), lately(30))
  return `先试一周再定：更早有没有人来，没有记录。现在刚开门的一小时，近30天收了${money(takings)}（${sales}笔）。早开要多花的电费和工夫，比这个数多就不划算。`
}

export function judgeOpening(asked: Question): string | undefined {
  const { words, said: { days, sides, hours = sides.find(({ part }) => !part) } } = asked
  const weekdays = days.filter(({ weekdays }) => weekdays?.length === 1)
  if (weekdays.length === 2 && /(?:放|请|排|选|搞|休|歇|关|帮|活动).*还是/.test(words)) return chooseDay(asked, weekdays.map(({ ahead }) => ahead.from))
  const earlier = sides.length === 2 && /开门|营业/.test(words) && ASKS.test(words) ? sides.toSorted((a, b) => a.from - b.from) : []
  if (earlier.length && sides.at(-1) === earlier[0]) return tryEarlier(asked, earlier[1])
  // "周末两天哪天搞活动"
  const weekend = days.find(({ weekdays }) => weekdays?.length === 2)
  if (weekend && /哪一?天.{0,4}(?:搞|做|请|放|休|歇|关)/.test(words)) return chooseDay(asked, [weekend.ahead.from, weekend.ahead.to])
  if (sides.length === 2 && /[请放排选].*还是/.test(words)) return chooseHours(asked, sides)
  // "要不要加个早餐，反正九点半才开门" asks of something else.
  const clause = /少[赚收卖]?(?:多少|几多|好多)/.test(words) ? words : words.split(/[，,]/).filter(part => ASKS.test(part)).join('，')
  if (!clause) return undefined
  if (sides.length === 2 && sides.every(({ part }) => !part) && CLOSES.test(clause)) {
    const [early, late] = sides.toSorted((a, b) => a.from - b.from)
    return judgeHours(asked, `${early.name}到${late.name}`, early.from, late.from).replace(/^可以/, `${early.name}关就行`).replace(/^不划算/, `${late.name}关`)
  }
  if (hours && OPENS.test(clause)) return judgeHours(asked, `${hours.name}以前`, 0, hours.from)
  if (hours?.part && /关|歇|(?<!退)休/.test(clause)) return judgeHours(asked, hours.name, hours.from, hours.to)
  if (hours && CLOSES.test(clause) && !/以?后|过后/.test(hours.name)) return judgeHours(asked, `${hours.name}以后`, hours.from, 29 * 60)
  if (hours || !/休息|歇|开门|开不开|关门/.test(clause)) return undefined
  // "周一休息的话，这个月少赚多少" is of one day of each week.
  const weekday = asked.said.weekdays?.days.length === 1 && Array.from({ length: 7 }, (_, at) => dayAfter(dayOf(), at)).find(day => new Date(`${day}T12:00`).getDay() === asked.said.weekdays!.days[0])
  return weekday ? `${judgeDays(asked, { from: weekday, to: weekday })}${tellMonth(asked, weekday)}` : days[0] && judgeDays(asked, days[0].ahead)
}

/** "晚上值不值得多开一个小时": nobody can pay while it is closed, but the last hour tells whether they still come. */
export function judgeLonger(asked: Question): string {
  const closes = hoursIn(asked.shop.hours ?? '').all.at(-1)?.to ?? 22 * 60
  const { takings, sales } = paidOn(asked.but({ days: [], sides: [], hours: { name: '', from: closes - 60, to: closes, at: closes } }), lately(30))
  return `${sales < 30 ? '不太值得' : '可以先试一周'}：现在关门前的一小时，近30天收了${money(takings)}（${sales}笔），再晚有没有人来，没有记录。多开要花的电费和工夫，比这个数多就不划算。`
}
