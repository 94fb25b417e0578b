/** What a question wants to know of the rows that it means: how many, how much, some of what they have, or on which day or by whom. */
import { DAY, dayOf, monthOf, weekOf } from '../../core/town-time'
import { DAY_END, partsOfDay } from '../../tools/hearing/hours'
import type { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { countOf, nearest, peopleOf, sumOf } from './measure'
import type { Table } from './table'
import type { Aim, Grouping, Measure } from './understood'
import type { When } from './when'

/** "差几张", "贵多少" ask for no more than a comparison. */
const DIFFERENCE = /(?:[多少差高低贵大][出了]?|相差|便宜)(?:多少|几[个位张笔单条份杯次回天元块]?)(?:钱|人)?/
const QUANTITY = /(?:多少|(?<!哪)几(?![点号时]|月|成|倍|年))(?:多)?([个位张笔单条封款样种份杯件次回趟天块元瓶盒包只])?(?:[新老熟]的?)?(人|客|会员(?!卡)|顾客|钱)?/

const NEAR = 6

/** "卖了几杯", "几个人", "收了多少钱" */
function measureOf<Row>(table: Table<Row>, { about }: Said, [words, unit, whom]: RegExpExecArray, at: number): Measure<Row> | undefined {
  const { values = [], who, isSum } = table
  const isMoney = whom === '钱' && !unit || unit === '元' || unit === '块'
  const isOfPeople = unit === '位' || whom !== undefined && !isMoney
  const fitting = values.filter(value => isOfPeople ? /[位人]/.test(value.unit) : isMoney ? value.unit.startsWith('元') : !unit || value.unit.includes(unit))
  // "拉的人到现在一共消费了多少" asks for nothing that was brought.
  const near = nearest(fitting, about, at, at + words.length, unit || isMoney ? Infinity : NEAR)
  if (isOfPeople && !near) return table.unit.includes('位') ? countOf(table) : who && peopleOf(table)
  if (table.isThing) return near && sumOf(near)
  if (near && !(unit && !isOfPeople && table.unit.includes(unit) && about.slice(0, at).search(near.said) < 0)) return sumOf(near)
  if (isMoney) return fitting.length ? sumOf(fitting[0]) : undefined
  if (!unit && isSum) return sumOf(values[0])
  if (!unit) return nearest([table], about, at, at + words.length, NEAR) && countOf(table)
  if (table.unit.includes(unit) || unit === '个') return countOf(table)
  return fitting.length ? sumOf(fitting[0]) : undefined
}

/** All that is asked, in its order. */
export function aimsIn<Row>(table: Table<Row>, said: Said, reading: Reading): { asks: Aim<Row>[]; isMissed: boolean } {
  const asks: Aim<Row>[] = []
  let isMissed = false
  if (said.wants.difference && !table.isThing) reading.take(DIFFERENCE)
  for (const fact of table.facts ?? []) {
    const match = reading.take(fact.said)
    if (!match) continue
    reading.cover(fact.said)
    asks.push({ at: match.index, fact })
  }
  for (let match = reading.take(QUANTITY); match; match = reading.take(QUANTITY)) {
    const measure = measureOf(table, said, match, match.index)
    if (measure?.value) reading.cover(measure.value.said)
    if (measure) asks.push({ at: match.index, measure })
    // "平均一单多少" asks for the mean.
    else isMissed ||= match[1] !== undefined || !said.wants.usual
  }
  // "用回来几成"
  for (const value of table.values ?? []) {
    const match = value.unit === '%' && reading.take(value.said)
    if (match) asks.push({ at: match.index, measure: sumOf(value) })
  }
  return { asks: asks.sort((a, b) => a.at - b.at), isMissed }
}

export const WEEKDAYS = '日一二三四五六'
const YEARS: Record<number, string> = { [-1]: '去年', 0: '', 1: '明年' }
/** "12月19日", "明年3月6日" */
export function dayText(day: string): string {
  const [year, now] = [day, dayOf()].map(one => Number(one.slice(0, 4)))
  return `${YEARS[year - now] ?? `${year}年`}${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`
}
/** 到1月10日，还有18天 */
export function untilText(time: string): string {
  const days = Math.round((Date.parse(dayOf(time)) - Date.parse(dayOf())) / DAY)
  return `到${dayText(dayOf(time))}${days > 0 ? `，还有${days}天` : days ? '，已经过了' : '，就是今天'}`
}
export const weekdayOf = (day: string) => `周${WEEKDAYS[new Date(`${day}T12:00`).getDay()]}`
export const dayWithWeekday = (day: string) => `${dayText(day)}${weekdayOf(day)}`

function partOfDay(time: Date): string {
  const minute = time.getHours() * 60
  return partsOfDay.find(({ from, to }) => minute >= from && minute < to || minute + DAY_END < to)!.name
}

const times: { said: RegExp; by: Grouping<never>['by']; unit: string; of: (time: Date) => string }[] = [
  { said: /(?:每个?|各个?|哪一?个?)(?:星期|礼拜|周)(?![几一二三四五六日天末·])/, by: 'week', unit: '周', of: time => `${dayText(weekOf(dayOf(time)))}那周` },
  { said: /(?:平时|平常|一般|通常)[^，]{0,3}哪[几一]?天|哪一?个?(?:星期|礼拜|周)几?(?!·)|(?:星期|礼拜|周)几/, by: 'weekday', unit: '天', of: time => `周${WEEKDAYS[time.getDay()]}` },
  { said: /哪一?个?月|几月|每个?月|各个?月|按月/, by: 'month', unit: '个月', of: time => `${Number(monthOf(dayOf(time)).slice(5, 7))}月` },
  { said: /哪[一几]?天|几号|哪日|哪个?·|日子|几天(?!没|内|前|来)|(?<=最[^，]{1,4}的?[那前]?[两三四五六七八九十\d]+)天|多少天(?!没|内|前|来)|每一?天(?!平均|大概)|逐日|按天|趋势|走势/, by: 'day', unit: '天', of: time => dayWithWeekday(dayOf(time)) },
  { said: /几点(?!关|开门)|哪个?(?:钟头|小时|钟点|时[候段间])|每个?(?:钟头|小时|钟点)/, by: 'hour', unit: '个时段', of: time => `${time.getHours()}点到${time.getHours() + 1}点` },
  { said: /哪一?段|早中晚|什么时候|啥时候/, by: 'hour', unit: '个时段', of: partOfDay },
]

/** "几点人最多" asks for something that has its time. */
export const wantsDay = ({ about }: Said): boolean => /哪[一几]?天|几点|哪一?个?月|周几|星期几|礼拜几|[么啥]时候|几时/.test(about)

const WHO = /谁|各(?=花|付|充|买)|(?:客人|顾客|人)都?有哪些|哪[几些]?个?[个位](?:人|客人|顾客|会员)?(?!月)|哪些?(?:人|客人|顾客|会员)/

export const byPerson = <Row>({ nameOf }: Table<Row>): Grouping<Row> => ({ by: 'person', unit: '位', of: row => nameOf!(row), words: WHO })

export function groupingIn<Row>(table: Table<Row>, about: string): Grouping<Row> | undefined {
  const { at, who, parts = [], hasNoHours, moments } = table
  const part = parts.find(({ said }) => said.test(about))
  if (part) return { of: part.of, unit: part.unit ?? '种', words: part.said }
  const time = at && times.find(({ said, by }) => !(hasNoHours && by === 'hour') && said.test(about))
  // Thousands of rows lie in few hours.
  const hours = new Map<string, string>()
  const called = (moment: string, hour = moment.slice(0, 13)) => {
    if (!hours.has(hour)) hours.set(hour, time!.of(new Date(moment)))
    return hours.get(hour)!
  }
  if (time) return { ...time, words: time.said, isTime: true, of: row => [...new Set((time.by === 'hour' && moments?.(row) || [at(row)]).map(moment => called(moment)))] }
  return who && WHO.test(about) ? byPerson(table) : undefined
}

/** What was asked of one row. */
export function tellAim<Row>({ measure, fact }: Aim<Row>, row: Row, when?: When, isSentence = false): string {
  if (fact) return fact.of(row, when)
  return `${isSentence ? measure!.called : ''}${measure!.tell(measure!.of([row], when), row)}`
}
