/** Which times a question means, as one table knows them. */
import { dayAfter, dayOf } from '../../core/town-time'
import { type Period, toCome } from '../../tools/hearing/period'
import type { Said } from '../../tools/hearing/said'
import { isDaily, isMean } from './measure'
import { daysCalled } from './spans'
import type { Table } from './table'
import { isToCome, lately, today, untilNow, type When } from './when'

const EVER = '到现在'

/** What is meant where they name no days. */
interface Asked { /** Among many days. */ isLong: boolean; /** Of one person. */ isOfPerson: boolean }

function usualTime<Row>({ usual = lately(30) }: Table<Row>, said: Said, { isLong, isOfPerson }: Asked): When {
  const { isEver, isNow, hours, sides, wants, about } = said
  if (!usual.name) return usual
  if (isEver || isOfPerson && !isNow) return { ...untilNow(), name: EVER }
  if (isNow) return today()
  // Nobody asks on which day of a single one, or for the mean of it.
  // "晚上十点以后还有没有生意" asks of any day.
  const isOfAny = isLong || isMean(said) || /一天/.test(about) || sides.length > 0 || hours !== undefined && (wants.yesNo && !/了/.test(about) || isToCome({ ...today(), hours }))
  if (wants.expects) return lately(7)
  return isOfAny && usual.from === usual.to ? lately(30) : usual
}

/** "对比一下这两个月" */
const twice: Record<string, string[]> = { 近60天: ['本月', '上个月'], 近14天: ['本周', '上周'], 近2天: ['今天', '昨天'] }

/** Several are set beside each other. */
export function timesOf<Row>(table: Table<Row>, said: Said, days: Period[], asked: Asked): When[] {
  const { isLong } = asked
  const { hours, sides, weekdays, weekdaySides, wants } = said
  const [day] = days
  // "周六一般卖多少" asks of all Saturdays.
  const isOfAll = days.length === 1 && day.weekdays && (wants.usual || isLong || /^(?:周末|周.)$/.test(day.name) && hours !== undefined && wants.best)
  const own = isOfAll ? { name: day.name.replace(/[上这]个?/, ''), days: day.weekdays! } : weekdays
  const both = days.length === 1 && /对比|比较|变化/.test(said.about) ? twice[day.name] : undefined
  const known = both ? both.map(daysCalled) : isOfAll ? [] : days.map(day => table.isAhead && toCome(day) || day).map(({ name, from, to }) => ({ name, from, to }))
  const isTimed = table.at !== undefined || isDaily(table, said) || hours !== undefined || own !== undefined || sides.length + weekdaySides.length > 0
  // What a trait says has its own time: "今天取消的".
  const isOwned = said.days.length > 0 && !days.length
  const usual = () => isOwned ? untilNow() : usualTime(table, said, asked)
  const unnamed = isTimed ? [own && !weekdays ? lately(60) : usual()] : []
  const spans = known.length ? known : unnamed
  const [first] = spans
  // "昨天中午和前天晚上"
  if (sides.length && sides.length === spans.length) return spans.map((span, at) => ({ ...span, hours: sides[at], weekdays: own }))
  if (sides.length) return sides.map(side => ({ ...first, hours: side, weekdays: own }))
  if (weekdaySides.length) return weekdaySides.map(side => ({ ...first, hours, weekdays: side }))
  return spans.map(span => ({ ...span, hours, weekdays: own }))
}

/** For the mean of a day: today isn't over, and before the first record there was none. */
export function wholeDays<Row>({ since }: Table<Row>, when: When): When {
  const begun = since?.() ?? when.from
  return { ...when, from: begun > when.from && begun <= when.to ? begun : when.from, to: when.from < dayOf() && when.to >= dayOf() ? dayAfter(dayOf(), -1) : when.to }
}
