/** What a month or a year may come to, at the speed of the last weeks. */
import { dayAfter, dayOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import { money, type Records } from '../ability'
import { festivalIn } from '../advice/festivals'
import type { Asked } from '../question'
import { daysCalled, lengthOf } from './days'
import { paidOn } from './receipts'
import { judgeDay, prepare, tellUsual } from './usual'

/**
 * Both the length of the span looked back on and the number it is divided by, so the two can't
 * drift apart.
 */
const LATELY = 30
/**
 * To the nearest hundred yuan, since a guess shouldn't look exact: 123456 fen become 120000, which
 * is 1200元.
 */
const rounded = (fen: number) => money(Math.round(fen / 10_000) * 10_000)

/** All of the week, the year or the month, whatever of it is over. */
const spanOf = ({ said: { days } }: Asked): Days => days.find(({ name }) => ['本周', '今年'].includes(name))?.ahead ?? { ...monthAhead(), name: '本月' }
/**
 * The last day of the month without a table: 31 days after the 1st is in the next month whatever
 * the length, and the day before that month's 1st is the end. From February 1 it goes to early
 * March, then March 1, then February 28 or 29.
 */
const monthAhead = (): Days => { const { from } = daysCalled('本月'); return { name: '本月', from, to: dayAfter(`${dayAfter(from, 31).slice(0, 8)}01`, -1) } }

const sumOf = (asked: Asked, from: string, to: string) => paidOn(asked, { from, to }).takings

/** The sum that they hope for: their own, or the last month's. */
function goalOf(asked: Asked): number {
  const { said: { about, days } } = asked
  // The greatest number counts, so in "3天能到一万吗" the 3 loses to 10000. It is turned into fen, and a
  // question without numbers gives 0, which means no goal.
  const named = Math.max(0, ...(about.match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)) * 100
  const last = days.find(({ name }) => name === '上个月')
  // Last month's takings become the goal only if no number is named and the words speak of passing
  // or catching up with it.
  return named || !last || !/[超赶离]/.test(about) ? named : sumOf(asked, last.from, last.to)
}

/** What isn't in the records. */
export const withoutCosts = ({ said: { about } }: Asked): string => /[赚挣落存攒]|利润|房租/.test(about) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''

function foresee(asked: Asked): string {
  const { said: { about, days } } = asked
  const festival = days.find(({ name }) => festivalIn(name))
  if (festival && !/[前底]/.test(about)) return prepare(asked)
  const today = dayOf()
  // The 30 days end yesterday, because today isn't over. Days without takings count as well.
  const daily = sumOf(asked, dayAfter(today, -LATELY), dayAfter(today, -1)) / LATELY
  const speed = `近${LATELY}天平均每天${money(Math.round(daily))}`
  const goal = goalOf(asked)
  if (/目标/.test(about) && !goal && !/定/.test(about)) return '目标是多少？说个数我就能算，比如“这个月能到一万吗”。'
  if (goal && /一天|每天/.test(about) && !/[才到]/.test(about)) return judgeDay(asked, goal / 100)
  // The first span that begins after today. One such day is told by what is usual for it, a longer
  // one by its length times the daily average.
  const next = days.map(({ ahead }) => ahead).find(({ from }) => from > today)
  if (next && next.from === next.to) return `${next.name}：${tellUsual(asked, next)}过节和天气会让它变。`
  if (days[0]?.name === '今天') return foreseeToday(asked, goal)
  if (next || about.includes('明年')) return `${speed}。照这个速度，${next?.name ?? '明年'}大约${rounded(daily * (next ? lengthOf(next) : 365))}；过节和天气会让它变。${withoutCosts(asked)}`
  // Rounded up, as part of a day is still a day: 1000元 at 300 a day takes 4. With no takings there
  // is no speed to divide by.
  if (goal && /多久|什么时候|几天|哪天/.test(about)) return daily ? `${speed}，照这个速度收${money(goal)}要${Math.ceil(goal / daily)}天。` : `近${LATELY}天没有收款，算不出要多久。`
  return foreseeSpan(asked, goal, daily, speed)
}

function foreseeToday(asked: Asked, goal: number): string {
  const sum = sumOf(asked, dayOf(), dayOf())
  // Below 100元 a number is hardly a goal for a day, and more likely an hour or a count, so no
  // verdict is given.
  const verdict = goal < 10_000 ? '' : sum >= goal ? '到了，' : `还差${money(goal - sum)}，`
  return `${verdict}今天到现在收款${money(sum)}；${tellUsual(asked, { from: dayOf() })}`
}

/** From here to the end of the week, the month or the year. */
function foreseeSpan(asked: Asked, goal: number, daily: number, speed: string): string {
  const { said: { about } } = asked
  const { name, from, to } = spanOf(asked)
  const sofar = sumOf(asked, from, dayOf())
  // Days after today, so 0 on the last one. Today counts in `sofar` with what it has brought up to
  // now, and nothing is added for its remaining hours.
  const left = lengthOf({ from: dayOf(), to }) - 1
  const expected = sofar + daily * left
  const end = ({ 今年: '年底', 本周: '周日' } as Record<string, string>)[name] ?? '月底'
  const costs = withoutCosts(asked)
  if (/定/.test(about) && !goal) return `${name}可以定${rounded(expected * 1.1)}：照${speed}，${end}大约${rounded(expected)}，再多做一成。`
  // A number below 1000元 isn't taken for the goal of a month or a year, but a week may have one so
  // small.
  if (!goal || goal < 100_000 && name !== '本周') return `${name}到现在收款${money(sofar)}，${speed}。照这个速度，到${end}大约${rounded(expected)}${/还[能有]/.test(about) ? `，还能收${rounded(expected - sofar)}左右` : ''}。${costs}`
  if (goal <= sofar) return `已经到了：${name}收款${money(sofar)}。${costs}`
  // Left out on the last day, when there are no days to divide by. With a goal of 10000, 7000 so
  // far and 10 days left, it asks for 300 a day; at 250 a day the end comes to 9500, so the
  // verdict is "够不到".
  const aDay = left ? `，每天要收${money(Math.round((goal - sofar) / left))}` : ''
  return `${expected >= goal ? '够得到' : '照现在的速度够不到'}，还差${money(goal - sofar)}。${name}到现在收款${money(sofar)}，剩${left}天${aDay}；${speed}，${end}大约${rounded(expected)}。${costs}`
}

export const forecast = { forecast: { answer: foresee } } satisfies Records
