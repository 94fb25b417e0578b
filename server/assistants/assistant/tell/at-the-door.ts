/** Whether somebody who comes at a certain time finds the shop open: by its hours, by what it told of that day, and by its last orders. */
import { openingHours } from '../../../../src/shared/opening-hours'
import type { Shop } from '../../../catalog/shops/tables'
import { dayOf } from '../../../core/town-time'
import { hoursIn } from '../../../tools/hearing/hours'
import { daysIn } from '../../../tools/hearing/period'
import type { Said } from '../../../tools/hearing/said'
import type { Line } from '../find/lines'
import { isOpenAt } from '../find/open'
import { clock, hoursWords } from './shop-words'

/** When they come; without a minute any time of that day. */
export interface Visit { day: string; minute?: number; /** As they said it. */ name: string }

export interface Door {
  is?: 'open' | 'closed'
  /** Why, in a few words: "13:00就关门了". */
  words: string
  /** Few write of such days, and what holds on others says nothing of them. */
  isFeast?: true
}

const DAY = 24 * 60

export function visitIn({ hours, sides, days: [day], isNow }: Said, now: Date): Visit | undefined {
  const named = hours ?? sides.at(-1)
  const ahead = day?.ahead.from >= dayOf(now) ? day.ahead : undefined
  if (named) return { day: ahead?.from ?? dayOf(now), minute: named.part ? undefined : (ahead ? named.at : nextAt(named, now)) % DAY, name: named.name }
  if (ahead) return { day: ahead.from, name: ahead.name }
  return isNow ? { day: dayOf(now), minute: now.getHours() * 60 + now.getMinutes(), name: '现在' } : undefined
}

/** At noon "十点" is ten in the evening. */
const nextAt = ({ at, name }: { at: number; name: string }, now: Date) => at < DAY / 2 && at < now.getHours() * 60 + now.getMinutes() && !/早|上午|晨/.test(name) ? at + DAY / 2 : at

const RESTS = /休息|歇业|停业|放假|不营业|不开门|关门一天/
const OPENS = /开门|营业|开张/
const LAST = /停止[点接]单|停止接待|最后[^，]{0,3}[点下接]单/
/** Then a shop may keep other hours than usual, and few write of it. */
const FESTIVE = /逢年过节|元旦|春节|过年|除夕|(?:大年|正月)?初[一二三四五六七八](?!的?(?:[学数英物化语]|上|下))|国庆|五一|劳动节|端午|中秋|清明/

export const isFestive = (text: string) => FESTIVE.test(text)

const isOn = (day: string, { text, days }: Line) => days ? days.from <= day && day <= days.to
  : daysIn(text).days.some(({ ahead, weekdays }) => weekdays?.includes(new Date(`${day}T12:00`).getDay()) ?? (ahead.from <= day && day <= ahead.to))

/** What was told of that day comes before what holds every day. */
export function doorAt(shop: Shop, lines: Line[], visit: Visit, now: Date): Door {
  const { day, minute } = visit
  if (!shop.open) {
    const news = lines.find(({ from, text }) => from === 'post' && OPENS.test(text))
    return { words: `${hoursWords(shop, now)}${news ? `。店家${Number(news.day!.slice(5, 7))}月${Number(news.day!.slice(8))}日说：“${news.text}”` : ''}` }
  }
  const change = lines.find(line => (RESTS.test(line.text) || line.days && OPENS.test(line.text)) && isOn(day, line))
  if (change && RESTS.test(change.text)) return { is: 'closed', words: `店家说了：“${change.text}”` }
  const opens = change && hoursIn(change.text).all.at(-1)?.at
  if (opens !== undefined) return { is: minute === undefined || minute >= opens ? 'open' : 'closed', words: `店家说了：“${change!.text}”` }
  const hours = openingHours(shop.hours ?? '')
  const habit = hours ? undefined : lines.filter(({ text }) => /[出收]摊|卖完/.test(text)).toSorted((a, b) => b.text.length - a.text.length).at(0)
  if (!hours) return { words: habit ? `写着“${habit.text}”` : hoursWords(shop, now) }
  if (isFestive(visit.name)) return { isFeast: true, words: `${visit.name}开不开店里没写，平时${shop.hours}` }
  const rest = lines.find(({ text, from }) => from === 'intro' && RESTS.test(text) && daysIn(text).days.length)
  if (minute === undefined) return { is: 'open', words: `${rest ? `写着“${rest.text}”，平时` : '每天'}${shop.hours}` }
  if (minute === hours.closes || !isOpenAt(shop, now, { name: visit.name, at: minute })) {
    const isOver = minuteAfter(minute, hours.closes) < minuteAfter(hours.opens, minute)
    return { is: 'closed', words: isOver ? `${clock(hours.closes)}就关门了` : `${clock(hours.opens)}才开门` }
  }
  const last = lines.find(({ text }) => LAST.test(text))
  const until = last && hoursIn(last.text).all.at(0)?.at
  const isLate = until !== undefined && minuteAfter(minute, hours.opens) > minuteAfter(until % DAY, hours.opens)
  return isLate ? { is: 'closed', words: `${last!.text}，${clock(hours.closes)}关门` } : { is: 'open', words: `每天${shop.hours}` }
}

const minuteAfter = (minute: number, other: number) => (minute - other + DAY) % DAY
