/** Whether to be open or to rest at some time, and which day suits what: by what the last weeks brought just then. */
import { dayAfter, dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { type Hours, hoursIn } from '../../../tools/hearing/hours'
import { weekdayOf } from '../../records/asks'
import { lately } from '../../records/when'
import { money } from '../ability'
import { tellFigures } from '../figures'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { paidByWeekday, paidOn } from '../tables/takings'

const WEEKS = 4
const HOUR = 60
const NOON = 12 * HOUR
const NIGHT = 29 * HOUR

type Span = Pick<Hours, 'name' | 'from' | 'to'>

/** What is said where little, some or much came in then. */
type Verdicts = [little: string, some: string, much: string]
const CLOSED: Verdicts = ['可以，少不了多少', '会少一点，看你累不累', '不划算，会少不少']
const OPEN: Verdicts = ['不太值得开', '可开可不开，看你累不累', '值得开着']

function judgeHours(asked: Question, verdicts: Verdicts, { name, from, to }: Span): string {
  const bare = asked.but({ days: [], sides: [], hours: undefined })
  const { takings, sales } = paidOn(bare.but({ hours: { name, from, to, at: from } }), lately(30))
  const share = shareOf(takings, paidOn(bare, lately(30)).takings)
  const verdict = verdicts[share < 5 ? 0 : share < 10 ? 1 : 2]
  return sales ? `${verdict}：近30天${name}收了${money(takings)}（${sales}笔），占${share || '不到1'}%。`
    : `近30天${name}一笔也没有收过。那时候店关着的话，有没有人来没有记录：先开一周试试，收的比多花的电费和工夫多，就留下。`
}

/** The hours that they name, else the one beside the door. */
const beside = (verdicts: Verdicts, isMorning: boolean) => (asked: Question): string => {
  const { hours, sides } = asked.said
  const { all } = hoursIn(asked.shop.hours ?? '')
  const clocks = (hours ? [hours] : sides).filter(({ part }) => !part)
  // Who speaks of closing at ten means the evening.
  const [first, last] = clocks.map(clock => isMorning || clock.from >= NOON ? clock : { ...clock, from: clock.from + NOON }).sort((a, b) => a.from - b.from)
  const span = (name: string, from: number, to: number) => judgeHours(asked, verdicts, { name, from, to })
  if (isMorning) return first ? span(`${first.name}以前`, 0, first.from) : span('刚开门的一小时', 0, (all.at(0)?.from ?? 9 * HOUR) + HOUR)
  if (!first) return span('关门前的一小时', (all.at(-1)?.to ?? 22 * HOUR) - HOUR, NIGHT)
  const name = first.name.replace(/以?后$/, '')
  return last ? span(`${name}到${last.name}`, first.from, last.from) : span(`${name}以后`, first.from, NIGHT)
}

interface Day { name: string; takings: number; sales: number }

const weekday = (at: number) => `周${'日一二三四五六'[at]}`

/** What each day of the week brings on average, the quietest first. */
function week(asked: Question): Day[] {
  const sums = paidByWeekday(asked.but({ days: [], hours: undefined, weekdays: undefined }), { from: dayAfter(dayOf(), -7 * WEEKS), to: dayAfter(dayOf(), -1) })
  return sums.map(({ takings, sales }, at) => ({ name: weekday(at), takings: Math.round(takings / WEEKS / 100) * 100, sales: Math.round(sales / WEEKS) })).sort((a, b) => a.takings - b.takings)
}

/** The days of the week that they name: "周六还是周日", "周末", "初二". */
function daysIn({ said: { days, weekdays } }: Question): string[] {
  const named = weekdays?.days.map(weekday) ?? []
  return [...new Set([...named, ...days.flatMap(({ ahead: { from, to } }) => [weekdayOf(from), weekdayOf(to)])])]
}

const tellDay = ({ name, takings, sales }: Day) => `${name}平均${sales}笔，收${money(takings)}`

/** Out of the days or hours that they name, else of all days: rest is for the quietest, help for the busiest. */
const choose = (isForRest: boolean) => (asked: Question): string => {
  const { sides } = asked.said
  if (sides.length > 1) return tellFigures(asked.instead(`近30天${sides.map(({ name }) => name).join('还是')}收得${isForRest ? '少' : '多'}`)).text
  const named = daysIn(asked)
  const all = week(asked).filter(({ name }) => named.length < 2 || named.includes(name))
  const [chosen, other] = isForRest ? [all[0], all.at(-1)!] : [all.at(-1)!, all[0]]
  return `${chosen.name}：近${WEEKS}周${tellDay(chosen).slice(2)}；${tellDay(other)}。`
}

/** "周一休息行不行", "周一怎么老是没人" */
function placeOf(asked: Question): { day: Day; place: number; average: number; told: string } | undefined {
  const all = week(asked)
  const place = all.findIndex(({ name }) => name === daysIn(asked)[0])
  if (place < 0) return undefined
  const average = all.reduce((sum, { takings }) => sum + takings, 0) / all.length
  return { day: all[place], place, average, told: `近${WEEKS}周${tellDay(all[place])}，在一周里从少到多排第${place + 1}；每天平均${money(Math.round(average / 100) * 100)}。` }
}

function rest(asked: Question): string {
  const found = placeOf(asked)
  return found ? `${found.day.takings < found.average * 0.8 ? CLOSED[0] : CLOSED[2]}：${found.told}` : choose(true)(asked)
}

function whyQuiet(asked: Question): string | undefined {
  const found = placeOf(asked)
  return found && `为什么没有记录，多半是大家的习惯。${found.told}那天适合做会员日，或者轮休。`
}

const HOLIDAY = '看客人在不在：街坊回来过节、走亲戚要买的，除夕上午和初二以后都值得开；靠学生和上班族的，就跟着他们放。去年同一天收了多少可以问我。开不开都提前一周贴出来。'

/** By the questions that name them. */
export const ofTimes = {
  晚点开门行不行: beside(CLOSED, true), 早点关门会少赚多少: beside(CLOSED, false), 晚上九点以后值不值得开: beside(OPEN, false), 晚上值不值得多开一个小时: beside(OPEN, false),
  中午关两个小时行不行: asked => judgeHours(asked, CLOSED, asked.said.hours ?? { name: '中午十二点到两点', from: NOON, to: NOON + 2 * HOUR }),
  哪天休息划算: choose(true), 周一休息行不行: rest, 请人帮忙放周六还是周日: choose(false), 活动放在哪天搞好: choose(true), 周一怎么老是没人: whyQuiet, 过节开不开门: HOLIDAY,
} satisfies Record<string, Telling>
