/** Rows put together by their time, their person or what they are of: on which day there was most, who came how often, what one day brings. */
import { dayOf } from '../../core/town-time'
import { dayWithWeekday } from './asks'
import { measureOf } from './beside'
import { countOf, type Measure, peopleOf, sumOf } from './measure'
import { headOf, listed } from './phrases'
import { isWithinLimit, limitText } from './steps'
import type { Told } from './tell'
import type { Understood } from './understood'
import { daysOf, type When, whenText } from './when'

interface Group<Row> { name: string; rows: Row[]; value: number }

function groupsOf<Row>({ grouping, table }: Understood<Row>, rows: Row[], measure: Measure<Row>, when?: When): Group<Row>[] {
  const { by, of } = grouping!
  const groups = new Map<string | number, { name: string; rows: Row[] }>()
  // A day without any is a day, too, once there were some.
  const first = rows.length && table.at ? dayOf(table.at(rows.at(-1)!)) : ''
  if (by === 'day' && when) for (const day of daysOf(when)) if (day >= first) groups.set(dayWithWeekday(day), { name: dayWithWeekday(day), rows: [] })
  for (const row of rows) {
    for (const name of [of(row)].flat()) {
      // Two of one name are two.
      const key = by === 'person' ? table.who!(row).id ?? name : name
      const known = groups.get(key)
      if (known) known.rows.push(row)
      else groups.set(key, { name, rows: [row] })
    }
  }
  return [...groups.values()].map(group => ({ ...group, value: measure.of(group.rows, when) }))
}

const LEAST = /[差低惨淡闲]|(?<!多)少|冷清|不好|没(?:什么)?[人生]/
const WORDS = { day: '天', month: '个月', hour: '个钟头', weekday: '天', person: '位' }

export function tellGroups<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, grouping, ranks, limits: [limit], said: { about } } = one
  const { by } = grouping!
  const measure = measureOf(by === 'person' || WORDS[by ?? 'person'] === '天' && /几天|多少天/.test(about) ? { ...one, asks: one.asks.filter(({ measure }) => measure?.value) } : one)
  const groups = groupsOf(one, rows, measure, when)
  const head = headOf(one, when)
  const tellOne = ({ name, value }: Group<Row>) => `${name}（${measure.tell(value)}）`
  if (!groups.length) return { text: `${head}一${table.unit[0]}也没有。`, rows }
  const word = WORDS[by ?? 'person'] ?? '种'
  if (limit) {
    const unit = measure.value?.unit ?? table.unit
    const found = groups.filter(({ value }) => isWithinLimit(value, limit, unit))
    return { text: `${whenText(when!)}${limitText(limit, unit[0])}的${found.length ? `有${found.length}${word}：${listed(found.map(tellOne))}` : `一${word}也没有`}。`, rows: found.flatMap(({ rows }) => rows) }
  }
  const isLeast = ranks.length ? ranks[0].isLeast : LEAST.test(about)
  const isList = !ranks.length && (by === 'person' || !grouping!.isTime || /每|各|分别|都/.test(about) || groups.length <= 3)
  // Today isn't over.
  const whole = by === 'day' && isLeast ? groups.filter(({ name }) => name !== dayWithWeekday(dayOf())) : groups
  const sorted = whole.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (isList) {
    const told = grouping!.isTime ? groups : sorted
    return { text: `${head}有${told.length}${word}：${listed(told.map(({ name, value }) => value === 1 && by === 'person' ? name : `${name}（${measure.tell(value)}）`))}。`, rows }
  }
  const [best, ...others] = sorted.slice(0, Math.max(3, ranks[0]?.count ?? 1))
  const many = ranks[0]?.count ?? 1
  const told = [best, ...others].slice(0, many).map(tellOne).join('、')
  const rest = many === 1 && others.length ? `，后面是${others.map(tellOne).join('、')}` : ''
  return { text: `${head}最${isLeast ? '少' : '多'}的是${told}${rest}。`, rows: best.rows }
}

/** "平均一天几笔", "一单平均多少" */
export function tellMean<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, said: { about }, asks } = one
  const asked = measureOf(one)
  const head = headOf(one, when)
  const isOfDays = when !== undefined && table.at !== undefined && !/[一每](?:单|笔|次|张|个?人|个?客|位)|客单价/.test(about)
  const days = isOfDays ? daysOf(when).length : 0
  if (isOfDays) return { text: `${head}平均每天${asked.tell(asked.of(rows, when) / days)}，${days}天一共${asked.tell(asked.of(rows, when))}。`, rows }
  const sum = asks.find(({ measure }) => measure?.value)?.measure ?? sumOf(table.values![0])
  const isOfPeople = /[一每]?(?:个?人|个?客|位)/.test(about) && table.who && !/[单笔]/.test(about)
  const by = isOfPeople ? peopleOf(table) : countOf(table)
  const count = by.of(rows)
  return { text: `${head}平均每${isOfPeople ? '位' : table.unit[0]}${sum.tell(count ? Math.round(sum.of(rows, when) / count) : 0)}，一共${by.tell(count)}。`, rows }
}
