/** Whether to open later, to close earlier or to rest for a day, and which day suits what: by what the last weeks brought just then. */
import type { Shop } from '../../../catalog/shops/tables'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { shareOf } from '../../../loyalty/customers/standing'
import { type Hours, hoursIn } from '../../../tools/hearing/hours'
import type { Days } from '../../../tools/hearing/period'
import { dayText, weekdayOf } from '../../records/asks'
import { money } from '../ability'
import type { Telling } from '../fixed'
import { lately, type Question } from '../question'
import { paidByWeekday, paidOn } from '../tables/takings'

/**
 * The span that weekly reads and its divisor are both built from this number, so the averages stay
 * right if it changes. restOn also multiplies by it, counting a month as four weeks.
 */
const WEEKS = 4
const HOUR = 60
const NOON = 12 * HOUR
/**
 * Times of day are minutes from midnight: noon is 720, and this is 1740, five hours past the next
 * midnight. A span up to it therefore runs beyond the end of the calendar day.
 */
const NIGHT = 29 * HOUR

/**
 * Takes the start of the first span and the end of the last, so a break at midday is ignored and
 * the spans must come in order. Where none is found, 9:00 (540) and 22:00 (1320) stand in.
 */
const openOf = ({ hours }: Shop) => { const all = hoursIn(hours ?? '').all; return { opens: all.at(0)?.from ?? 9 * HOUR, closes: all.at(-1)?.to ?? 22 * HOUR } }
/** "十点", and no part of a day. */
const clocksIn = ({ said: { hours, sides } }: Question) => (hours ? [hours] : sides).filter(({ part }) => !part)
/** Who speaks of closing at ten means the evening. */
const inEvening = (hours: Hours): Hours => hours.from < NOON ? { ...hours, from: hours.from + NOON } : hours

/** What is said where little, some or much came in then. */
type Verdicts = [little: string, some: string, much: string]
/**
 * Both lists are read by the same index in judgeHours, so their order must stay little, some,
 * much. The advice runs opposite ways: little taken speaks for closing here, and against opening
 * below.
 */
const CLOSED: Verdicts = ['可以，少不了多少', '会少一点，看你累不累', '不划算，会少不少']
const OPEN: Verdicts = ['不太值得开', '可开可不开，看你累不累', '值得开着']

/**
 * Weighs what the span brought against everything taken on the same days. A share of 4 gives the
 * first verdict, 5 already the second, and 10 the third.
 */
function judgeHours(asked: Question, verdicts: Verdicts, name: string, from: number, to: number): string {
  const { said: { days: [day] } } = asked
  // Today and days to come have no full takings yet, so only a day that began before today is
  // judged by itself; otherwise the last 30 days count.
  const days = day && day.from < dayOf() ? day : lately(30)
  // Hours and sides are cleared before the whole is summed, or the span would be compared with
  // itself.
  const bare = asked.but({ days: [], sides: [], hours: undefined })
  const { takings, sales } = paidOn(bare.but({ hours: { name, from, to, at: from } }), days)
  const share = shareOf(takings, paidOn(bare, days).takings)
  return `${verdicts[share < 5 ? 0 : share < 10 ? 1 : 2]}：${name}${days.name}收了${money(takings)}（${sales}笔），占${share ? `${share}%` : '不到1%'}。`
}

/** "下午两点到五点没什么人" may be no quieter than the rest. */
export function judgeQuiet(asked: Question): string {
  const { said: { hours } } = asked
  if (!hours) return ''
  const { opens, closes } = openOf(asked.shop)
  const bare = asked.but({ days: [], sides: [], weekdays: undefined })
  const [then, all] = [bare, bare.but({ hours: undefined })].map(one => paidOn(one, lately(30)).takings)
  // What the span would bring if takings were spread evenly over the opening time. Open from 9:00
  // to 22:00 is 780 minutes; of 7800 taken, three hours would bring 1800, so less than 1440 counts
  // as quiet. The minimum of an hour keeps the divisor above zero when closing is not later than
  // opening.
  const usual = all * (hours.to - hours.from) / Math.max(HOUR, closes - opens)
  return `${then < usual * 0.8 ? '那段是淡' : '那段其实不算淡'}：近30天${hours.name}收了${money(then)}，占${shareOf(then, all)}%。`
}

/** While it is closed nobody can pay: only the hour beside it tells something. */
function tryLonger(asked: Question, name: string, from: number): string {
  const { takings, sales } = paidOn(asked.but({ days: [], sides: [], hours: { name, from, to: from + HOUR, at: from } }), lately(30))
  // The verdict goes by the number of sales, not the money: fewer than 30 in 30 days is less than
  // one a day.
  return `${sales < 30 ? '不太值得' : '可以先试一周'}：现在${name}的一小时，近30天收了${money(takings)}（${sales}笔），再多开有没有人来，没有记录。要多花的电费和工夫，比这个数多就不划算。`
}

function openLater(asked: Question): string {
  // An hour before the present opening is really a question about opening earlier. With opening at
  // 540, eight o'clock (480) goes to tryLonger, while ten o'clock (600) sums all from midnight up
  // to 600. Without an hour, the first hour after opening is judged.
  const { opens } = openOf(asked.shop)
  const hour = clocksIn(asked).at(-1)
  return hour && hour.from < opens ? tryLonger(asked, '刚开门', opens) : judgeHours(asked, CLOSED, hour ? `${hour.name}以前` : '刚开门的一小时', 0, hour?.from ?? opens + HOUR)
}

const closeSooner = (verdicts: Verdicts) => (asked: Question): string => {
  const { closes } = openOf(asked.shop)
  // Sorted after the shift to the evening, so the two ends are right in whatever order they were
  // said. "十点" becomes 600 + 720 = 1320.
  const [early, late] = clocksIn(asked).map(inEvening).sort((a, b) => a.from - b.from)
  if (!early) return judgeHours(asked, verdicts, '关门前的一小时', closes - HOUR, NIGHT)
  // Closing at or after the present time gives up no takings that could be summed, so the last
  // hour before closing is the guide.
  if (early.from >= closes) return tryLonger(asked, '关门前', closes - HOUR)
  // The ending is cut because "以后" is added again below, which would double it.
  const name = early.name.replace(/以?后$/, '')
  return late ? judgeHours(asked, verdicts, `${name}到${late.name}`, early.from, late.from) : judgeHours(asked, verdicts, `${name}以后`, early.from, NIGHT)
}

function pause(asked: Question): string {
  const { name, from, to } = asked.said.hours ?? { name: '中午十二点到两点', from: NOON, to: NOON + 2 * HOUR }
  return judgeHours(asked, CLOSED, name, from, to)
}

/** What each day of the week brings, on average of whole weeks. */
export function weekly(asked: Question): (day: string) => { takings: number; sales: number } {
  // Runs from 28 days ago to yesterday, so each weekday occurs four times and today's unfinished
  // takings do not pull its average down.
  const sums = paidByWeekday(asked.but({ days: [], hours: undefined, weekdays: undefined }), { from: dayAfter(dayOf(), -7 * WEEKS), to: dayAfter(dayOf(), -1) })
  return day => {
    // Noon without a zone is read as local time. A bare date would be read as UTC, and west of it
    // getDay would give the day before.
    const { takings, sales } = sums[new Date(`${day}T12:00`).getDay()]
    // Takings are rounded to whole yuan: 123450 fen over four weeks is 30862.5, told as 30900.
    return { takings: Math.round(takings / WEEKS / 100) * 100, sales: Math.round(sales / WEEKS) }
  }
}
const nextWeek = () => Array.from({ length: 7 }, (_, at) => dayAfter(dayOf(), at))

/** Out of the days that they name, else of all: rest is for the quietest, help for the busiest. */
const chooseDay = (isForRest: boolean) => (asked: Question): string => {
  const usual = weekly(asked)
  const weekend = asked.said.days.find(({ weekdays }) => weekdays?.length === 2)?.ahead
  const named = weekend ? [weekend.from, weekend.to] : asked.said.days.filter(({ weekdays }) => weekdays?.length === 1).map(({ ahead }) => ahead.from)
  // One named day leaves nothing to compare, so then all seven are ranked. Sorted by sales, the
  // quietest is first and the busiest last, which the next line relies on.
  const all = (named.length > 1 ? named : nextWeek()).map(day => ({ name: weekdayOf(day), ...usual(day) })).sort((a, b) => a.sales - b.sales)
  const [chosen, other] = isForRest ? [all[0], all.at(-1)!] : [all.at(-1)!, all[0]]
  return `${chosen.name}：近${WEEKS}周平均一天${chosen.sales}笔，收${money(chosen.takings)}；${other.name}${other.sales}笔，收${money(other.takings)}。`
}

/** "请白天的还是晚上的" */
function chooseTime(asked: Question): string {
  const { said: { sides } } = asked
  if (sides.length < 2) return chooseDay(false)(asked)
  // Sorted by sales, busiest first; if more than two are named, the rest are not told.
  const [busy, quiet] = sides.map(hours => ({ name: hours.name, ...paidOn(asked.but({ days: [], sides: [], hours }), lately(30)) })).sort((a, b) => b.sales - a.sales)
  return `${busy.name}：近30天${busy.sales}笔，${quiet.name}${quiet.sales}笔。`
}

function judgeDays(asked: Question, { from, to }: Pick<Days, 'from' | 'to'>): string {
  const usual = weekly(asked)
  // Both ends count, hence the 1: Monday to Wednesday is a difference of 2 and gives 3 days.
  // Beyond seven the weekdays would just repeat.
  const all = Array.from({ length: Math.min(7, Math.round((Date.parse(to) - Date.parse(from)) / DAY) + 1) }, (_, at) => dayAfter(from, at))
  const sum = all.reduce((sum, day) => sum + usual(day).takings, 0)
  const average = Math.round(nextWeek().reduce((sum, day) => sum + usual(day).takings, 0) / 7)
  // Compares per day, so long and short rests are measured alike: two days bringing 1500 together
  // are 750 each, below 800 where the average is 1000.
  const isQuiet = sum / all.length < average * 0.8
  const told = all.length > 1 ? `${dayText(from)}到${dayText(all.at(-1)!)}，照平时的${weekdayOf(from)}到${weekdayOf(all.at(-1)!)}一共收${money(sum)}` : `平时${weekdayOf(from)}收${money(sum)}`
  return `${isQuiet ? '可以休息，那是比较淡的时候' : '建议开门'}：${told}，一周平均每天${money(Math.round(average / 100) * 100)}。`
}

/** One day of each week, or the next. */
function restOn(asked: Question): string {
  const { said: { weekdays, days: [day] } } = asked
  // Finds the next date, from today on, that falls on a named weekday; if several are named, the
  // soonest is judged.
  const weekday = weekdays && nextWeek().find(one => weekdays.days.includes(new Date(`${one}T12:00`).getDay()))
  if (weekday) return `${judgeDays(asked, { from: weekday, to: weekday })}一个月少收大约${money(weekly(asked)(weekday).takings * WEEKS)}，成本没算。`
  return day ? judgeDays(asked, day.ahead) : chooseDay(true)(asked)
}

function openOnHoliday(asked: Question): string {
  const { said: { days: [day] } } = asked
  // judgeDays knows the ordinary weekday average alone, so the answer points to last year's
  // records for the effect of the holiday.
  return day ? `${judgeDays(asked, day.ahead)}过节会不会更旺，去年有记录的话问我。要休息，提前一周写在“店铺简介”里。`
    : '看客人在不在：街坊回来过节、走亲戚要买的，除夕上午和初二以后都值得开；靠学生和上班族的，就跟着他们放。去年同一天收了多少可以问我。开不开都提前一周贴出来。'
}

/** By the questions that name them. */
export const opening = {
  晚点开门行不行: openLater, 早点关门会少赚多少: closeSooner(CLOSED), 晚上九点以后值不值得开: closeSooner(OPEN), 中午关两个小时行不行: pause,
  晚上值不值得多开一个小时: asked => tryLonger(asked, '关门前', openOf(asked.shop).closes - HOUR),
  哪天休息划算: chooseDay(true), 周一休息行不行: restOn, 过节开不开门: openOnHoliday, 请人帮忙放周六还是周日: chooseTime, 活动放在哪天搞好: chooseDay(true),
} satisfies Record<string, Telling>
