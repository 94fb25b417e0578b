/** Rows put together by their time, their person or what they are of: on which day there was most, who came how often, what one day brings. */
import { dayOf, endOfMonth, monthOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { partsOfDay } from '../../tools/hearing/hours'
import { dayText, dayWithWeekday, type Grouping } from './asks'
import { isWithinLimit, limitText } from './bounds'
import { countOf, type Measure, measureOf } from './measure'
import { headOf, listed, noneOf, yes } from './phrases'
import type { Told } from './tell'
import { chosen, type Understood } from './understood'
import { daysOf, lately, type When, whenText } from './when'

const onDay = (day: string): When => ({ name: dayText(day), from: day, to: day })
/** The day or month that was found: of it they may ask on. */
const foundIn = (by: Grouping<never>['by'], day: string): When | undefined =>
  by === 'day' ? onDay(day) : by === 'month' ? { name: `${Number(day.slice(5, 7))}月`, from: monthOf(day), to: endOfMonth(monthOf(day)) } : undefined

interface Group<Row> { name: string; rows: Row[]; value: number }

function groupsOf<Row>({ grouping, table }: Understood<Row>, rows: Row[], measure: Measure<Row>, when?: When): Group<Row>[] {
  const { by, of } = grouping!
  const groups = new Map<string | number, { name: string; rows: Row[] }>()
  const since = table.since?.() ?? ''
  // A day without any is a day, too.
  if (by === 'day' && when) for (const day of daysOf(when)) if (day >= since) groups.set(dayWithWeekday(day), { name: dayWithWeekday(day), rows: [] })
  for (const row of rows) {
    for (const name of [of(row)].flat()) {
      // Two of one name are two.
      const key = by === 'person' ? table.who!(row) ?? name : name
      const known = groups.get(key)
      if (known) known.rows.push(row)
      else groups.set(key, { name, rows: [row] })
    }
  }
  // Scores are no sum.
  const share = (rows: Row[]) => measure.value?.isEach ? rows.length : 1
  return [...groups.values()].map(group => ({ ...group, value: measure.of(group.rows, when) / share(group.rows) }))
}

const LEAST = /[差低惨淡闲]|(?<!多)少|冷清|不好|没(?:什么)?[人生]/
/** "哪几天一单都没有" */
const NOTHING = /一[单笔个位分][^，]{0,2}[都也]?没|没开张/
const EACH = /每|各|分别|都|列/
const WORDS = { day: '天', week: '周', month: '个月', hour: '个时段', weekday: '天', person: '位' }

export function tellGroups<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, grouping, ranks, goals: [goal], said: { about } } = one
  const { by, isTime } = grouping!
  const word = by ? WORDS[by] : grouping!.unit ?? '种'
  // "几天" counts days, and "几个人" people: what each has is another thing.
  const measure = measureOf({ ...one, said: { ...one.said, wants: { ...one.said.wants, usual: false } }, asks: one.asks.filter(({ measure }) => measure?.value) })
  const groups = groupsOf(one, rows, measure, when)
  const head = headOf(one, when, isTime && (table.isSum || measure.called === table.called) ? '' : undefined)
  const tellOne = ({ name, value }: Group<Row>) => `${name}（${measure.tell(value)}）`
  if (by === 'day' && NOTHING.test(about)) {
    const found = groups.filter(({ rows }) => !rows.length)
    return { text: `${yes(one, found.length > 0)}${when ? whenText(when) : ''}${found.length ? `有${found.length}天没有：${listed(found.map(({ name }) => name))}` : '每天都有'}。`, rows: [] }
  }
  if (goal) {
    const unit = measure.value?.unit ?? table.unit
    const found = groups.filter(({ value }) => isWithinLimit(value, goal, unit))
    const time = when ? whenText(when) : ''
    const which = found.length ? `有${found.length}${word}：${listed(found.map(tellOne))}` : `一${word}也没有`
    return { text: `${yes(one, found.length > 0)}${isTime ? time : head}${limitText(goal, unit[0])}的${which}。`, rows: found.flatMap(({ rows }) => rows) }
  }
  if (!rows.length) return { text: `${noneOf(one, when)}。`, rows }
  if (rows.length === 1 && isTime && !EACH.test(about)) return { text: `${[grouping!.of(rows[0])].flat().join('')}。`, rows }
  const isLeast = ranks.length ? ranks[0].isLeast : LEAST.test(about)
  // Today has only begun: it is no bad day yet.
  const whole = isLeast && by === 'day' && groups.length > 1 ? groups.filter(({ name }) => name !== dayWithWeekday(dayOf())) : groups
  const sorted = whole.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (!ranks.length && (!isTime || EACH.test(about) || groups.length <= 3)) {
    const told = isTime ? groups : sorted
    const alone = (group: Group<Row>) => group.value === 1 && !measure.value ? group.name : tellOne(group)
    return { text: `${yes(one, true)}${head}${isTime ? '：' : `有${told.length}${word}：`}${listed(told.map(alone))}。`, rows }
  }
  const count = ranks.at(0)?.count ?? 1
  const others = count === 1 ? sorted.slice(1, 3) : []
  const ahead = one.said.wants.difference && others.length ? `，差${measure.tell(Math.abs(sorted[0].value - sorted.at(/比最/.test(about) ? -1 : 1)!.value))}` : ''
  const { least, most: best } = measure.value?.isEach ? measure.value : { least: '最少', most: '最多' }
  const most = isLeast ? least : best
  return {
    text: `${head}${most}的是${sorted.slice(0, count).map(tellOne).join('、')}${others.length ? `，后面是${others.map(tellOne).join('、')}` : ''}${ahead}。`,
    rows: sorted[0].rows,
    all: rows,
    when: count === 1 && table.at && sorted[0].rows.length ? foundIn(by, dayOf(table.at(sorted[0].rows[0]))) : undefined,
  }
}

const DAY = /哪一?天|[一每]天最|最\p{Script=Han}的?[那一]?天/u
/** "珍珠奶茶哪天卖得最多": what they have on each day, where the rows have no time of their own. */
export const dailyOf = <Row>(one: Understood<Row>): Measure<Row> | undefined => {
  const measure = measureOf(one)
  return !one.table.at && !one.asks.some(({ fact }) => fact) && DAY.test(one.said.about) && measure.value?.during ? measure : undefined
}

export function tellDays<Row>(one: Understood<Row>, rows: Row[], measure: Measure<Row>, when = lately(30)): Told<Row> {
  const isLeast = one.ranks.at(0)?.isLeast ?? LEAST.test(one.said.about)
  const days = daysOf(when).map(day => ({ day, value: measure.of(rows, onDay(day)) })).sort((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  const [first, ...others] = days.slice(0, 3).map(({ day, value }) => `${dayWithWeekday(day)}（${measure.tell(value)}）`)
  return { text: `${headOf(one, when)}最${isLeast ? '少' : '多'}的是${first}${others.length ? `，后面是${others.join('、')}` : ''}。`, rows, value: measure.value, when: onDay(days[0].day) }
}

/** "平均一天几笔", "一单平均多少" */
export function tellMean<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table } = one
  const measure = measureOf(one)
  const mean = measure.of(rows, when)
  const head = headOf(one, when, measure.called === table.called || table.isSum && measure.value === table.values![0] ? '' : undefined)
  const days = when && daysOf(when).length
  const whole = measure.by === '天' ? `${days}天一共${measure.tell(mean * (days ?? 1))}` : `一共${countOf(table).tell(countOf(table).of(rows))}`
  return { text: `${head}平均每${measure.by ?? table.unit[0]}${measure.called}${measure.tell(mean)}，${whole}。`, rows, value: measure.value }
}

/** "中午忙不忙": beside the other parts of the day. */
export function tellBusy<Row>(one: Understood<Row>, when: When): Told<Row> {
  const measure = countOf(one.table)
  const parts = partsOfDay.map(part => ({ name: part.name, count: measure.of(chosen(one, { ...when, hours: { ...part, at: part.from } })) })).sort((a, b) => b.count - a.count)
  const place = parts.findIndex(({ name }) => name === when.hours!.part)
  const whole = parts.reduce((sum, { count }) => sum + count, 0)
  const tellOne = ({ name, count }: typeof parts[number]) => `${name}${measure.tell(count)}（占${shareOf(count, whole)}%）`
  return { text: `${when.hours!.part}${['最忙', '还行'][place] ?? '不忙'}：${when.name}${tellOne(parts[place])}${place ? `，最忙的是${tellOne(parts[0])}` : ''}。`, rows: chosen(one, when) }
}

/** "这个礼拜占这个月的多少": the shorter of two times is the part. */
function tellShareOfTime<Row>(one: Understood<Row>, [when, whole]: When[]): Told<Row> {
  const measure = measureOf(one)
  const [rows, all] = [when, whole].map(time => chosen(one, time))
  const [own, sum] = [measure.of(rows, when), measure.of(all, whole)]
  return { text: `占${shareOf(own, sum)}%：${headOf(one, when, '')}${measure.tell(own)}，${headOf(one, whole, '')}${measure.tell(sum)}。`, rows }
}

/** What is named last is the part: "微信收的占几成"; else the hours or days of the week are. */
export function tellShare<Row>(one: Understood<Row>, when?: When): Told<Row> {
  const { steps, table, whens } = one
  if (whens.length === 2) return tellShareOfTime(one, whens)
  const part = steps.findLast(({ at }) => at >= 0)
  const whole = part?.when ?? (part ?? !when) ? part?.when ?? when : { ...when, hours: undefined, weekdays: when.hours ? when.weekdays : undefined }
  const rest = steps.filter(step => step !== part)
  // "消费满五百的会员占几成" counts them.
  const measure = one.asks.some(({ measure }) => measure?.value) || table.isSum ? measureOf(one) : countOf(table)
  const rows = chosen(one, when)
  // "橙橙茶占几成" is a part of all there are.
  const others = part || !(one.base ?? one.named.length) ? { ...one, steps: rest } : { ...one, steps: rest, base: undefined, named: [] }
  const [own, sum] = [measure.of(rows, when), measure.of(chosen(others, whole), whole)]
  return { text: `占${shareOf(own, sum)}%：${headOf(one, when, '')}${measure.tell(own)}，${headOf({ ...one, steps: rest }, whole, '')}一共${measure.tell(sum)}。`, rows }
}
