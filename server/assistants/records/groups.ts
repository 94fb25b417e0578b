/** Rows put together by their time, their person or what they are of: on which day there was most, who came how often, what one day brings. */
import { dayAfter, dayOf, weekOf } from '../../core/town-time'
import { shareOf } from '../../loyalty/customers/standing'
import { dayText, dayWithWeekday, WEEKDAYS } from './aims'
import { isWithinLimit, limitText } from './bounds'
import { chosen } from './chosen'
import { countOf, measureOf } from './measure'
import { headOf, inOrder, listed, tellNone, yes } from './phrases'
import type { Measure, Told, Understood } from './understood'
import { daysOf, EVER, type When, whenText } from './when'

const onDay = (day: string): When => ({ name: dayText(day), from: day, to: day })

interface Group<Row> { name: string; rows: Row[]; value: number }

function groupsOf<Row>({ grouping, table }: Understood<Row>, rows: Row[], measure: Measure<Row>, when?: When): Group<Row>[] {
  const { by, of } = grouping!
  const groups = new Map<string | number, { name: string; rows: Row[] }>()
  // A day without any is a day, too, but for those before the first.
  const daysIn = (time: When, weekdays = time.weekdays) => {
    const first = rows.at(-1)
    const begun = table.since?.() ?? (time.from > EVER.from ? '' : dayOf(first && table.at!(first)))
    return daysOf({ ...time, weekdays, from: begun > time.from ? begun : time.from })
  }
  if (by === 'day' && when) for (const name of daysIn(when).map(dayWithWeekday)) groups.set(name, { name, rows: [] })
  // Today has only begun, and is none of the days that count.
  const days = by === 'weekday' && when && new Set(daysIn(when))
  const over = days ? rows.filter(row => days.has(dayOf(table.at!(row)))) : rows
  for (const row of over.length ? over : rows) {
    for (const name of [of(row)].flat()) {
      // Two of one name are two.
      const key = by === 'person' ? table.who!(row) ?? name : name
      const known = groups.get(key)
      if (known) known.rows.push(row)
      else groups.set(key, { name, rows: [row] })
    }
  }
  // Five Fridays bring more than four Sundays.
  const daysOfName = (name: string) => by === 'weekday' && when ? daysIn(when, { name, days: [WEEKDAYS.indexOf(name[1])] }).length : 1
  // Scores are no sum.
  return [...groups.values()].map(group => ({ ...group, value: measure.of(group.rows, when) / (measure.value?.isEach ? group.rows.length : Math.max(1, daysOfName(group.name))) }))
}

const LEAST = /[差低惨淡闲]|(?<!多)少|冷清|不好|没(?:什么)?[人生]|[都也]没/
const EACH = /每|各|分别|都(?!没)|列|趋势|走势/

export function tellGroups<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, grouping, ranks, goals: [goal], said: { about, wants } } = one
  const { by, isTime, unit } = grouping!
  // "几天" counts days, and "几个人" people: what each has is another thing.
  const isOfRows = goal && table.unit.includes(goal.unit || ' ')
  // Who comes on two Tuesdays is a customer of both.
  const isOfEachDay = table.isOfPeople && !ranks.some(({ value }) => value) && (by === 'weekday' || by === 'hour')
  const eachDay = isOfEachDay && { ...countOf(table), of: (all: Row[]) => all.length }
  const measure = eachDay || isOfRows && countOf(table) || measureOf({ ...one, said: { ...one.said, wants: { ...wants, usual: false } }, aims: one.aims.filter(({ measure }) => measure?.value) })
  const groups = groupsOf(one, rows, measure, when)
  const head = headOf(one, when, isTime && (table.isSum || measure.called === table.called) ? '' : undefined)
  const tellOne = ({ name, value }: Group<Row>) => `${name}（${by === 'weekday' ? `平均${measure.tell(Math.round(value * 10) / 10)}` : measure.tell(value)}）`
  if (goal) {
    const counted = measure.value?.unit ?? table.unit
    const found = groups.filter(({ value }) => isWithinLimit(value, goal, counted))
    const which = found.length ? `有${found.length}${unit}：${listed(found.map(tellOne))}` : `一${unit}也没有`
    return { text: `${yes(one, found.length > 0)}${isTime && when ? whenText(when) : head}${limitText(goal, counted[0])}的${which}。`, rows: found.flatMap(({ rows }) => rows) }
  }
  if (!rows.length) return tellNone(one, when)
  const isLeast = ranks.length ? ranks[0].isLeast : LEAST.test(about)
  if (!ranks.length && (!isTime || EACH.test(about) || groups.length <= 3)) {
    const told = isTime ? groups : groups.toSorted((a, b) => b.value - a.value)
    const alone = (group: Group<Row>) => group.value === 1 && !measure.value ? group.name : tellOne(group)
    return { text: `${yes(one, true)}${head}${isTime ? '：' : `有${told.length}${unit}：`}${listed(told.map(alone))}。`, rows }
  }
  // Today has only begun: it is no bad day yet, nor is a week of which only some days are counted a bad week.
  const isWhole = ({ name, rows: [row] }: Group<Row>) => {
    if (by !== 'week' || !row || !when) return name !== dayWithWeekday(dayOf())
    const monday = weekOf(dayOf(table.at!(row)))
    return monday >= when.from && dayAfter(monday, 6) < dayOf()
  }
  const whole = isLeast ? groups.filter(isWhole) : groups
  const sorted = (whole.length ? whole : groups).toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  const count = ranks.at(0)?.count ?? 1
  const others = count === 1 ? sorted.slice(1, 3) : []
  const ahead = wants.difference && others.length ? `，差${measure.tell(Math.abs(sorted[0].value - others[0].value))}` : ''
  const { least, most } = measure.value?.isEach ? measure.value : { least: '最少', most: '最多' }
  return {
    text: `${head}${isLeast ? least : most}的是${inOrder(sorted.slice(0, count).map(tellOne), others.map(tellOne))}${ahead}。`,
    rows: sorted[0].rows,
    all: rows,
    when: by === 'day' && count === 1 && sorted[0].rows.length ? onDay(dayOf(table.at!(sorted[0].rows[0]))) : undefined,
  }
}

/** So many days before it are the usual ones. */
const USUAL = 28

/** "昨天比平时好吗" */
export function tellBesideUsual<Row>(one: Understood<Row>, rows: Row[], when: When): Told<Row> {
  const { table, said } = one
  const measure = measureOf({ ...one, said: { ...said, wants: { ...said.wants, usual: false } } })
  const since = table.since?.() ?? ''
  const first = dayAfter(when.from, -USUAL)
  const days = { name: '', from: since > first ? since : first, to: dayAfter(when.from, -1) }
  const [own, usual] = [measure.of(rows, when) / daysOf(when).length, Math.round(measure.of(chosen({ ...one, base: undefined }, days), days) / Math.max(1, daysOf(days).length))]
  const verdict = own === usual ? '和平时一样' : `比平时${own > usual ? '多' : '少'}${measure.tell(Math.abs(own - usual))}`
  return { text: `${whenText(when)}${verdict}：${whenText(when)}${measure.tell(own)}，前${USUAL}天平均一天${measure.tell(usual)}。`, rows }
}

/** "平均一天几笔", "一单平均多少" */
export function tellMean<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table } = one
  const measure = measureOf(one)
  const mean = measure.of(rows, when)
  const head = headOf(one, when, measure.called === table.called || table.isSum && measure.value === table.values![0] ? '' : undefined)
  const days = when ? daysOf(when).length : 1
  const whole = measure.by === '天' ? `${days}天一共${measure.tell(mean * days)}` : `一共${countOf(table).tell(countOf(table).of(rows))}`
  return { text: `${head}平均每${measure.by ?? table.unit[0]}${measure.called}${measure.tell(mean)}，${whole}。`, rows }
}

/**
 * "微信收的占几成", "中午忙不忙": what is named last is the part, else the hours or days of the week are.
 * Of two times the shorter one is: "这个礼拜占这个月的多少".
 */
export function tellShare<Row>(one: Understood<Row>, when?: When): Told<Row> {
  const { steps, table, whens, named, base } = one
  const part = whens.length === 2 ? undefined : steps.findLast(({ at }) => at >= 0)
  const longer = whens.at(1) ?? (when && { ...when, hours: undefined, weekdays: when.hours ? when.weekdays : undefined })
  const whole = part ? part.when ?? when : longer
  const rest = steps.filter(step => step !== part)
  // "消费满五百的会员占几成" counts them.
  const measure = one.aims.some(({ measure }) => measure?.value) || table.isSum ? measureOf(one) : countOf(table)
  // "橙橙茶占几成" is a part of all there are.
  const isOfNamed = !part && whens.length < 2 && (base ?? named).length > 0
  const others = { ...one, steps: rest, ...isOfNamed && { base: undefined, named: [] } }
  const rows = chosen(one, when)
  const [own, sum] = [measure.of(rows, when), measure.of(chosen(others, whole), whole)]
  return { text: `占${shareOf(own, sum)}%：${headOf(one, when, '')}${measure.tell(own)}，${headOf({ ...one, steps: rest }, whole, '')}一共${measure.tell(sum)}。`, rows }
}
