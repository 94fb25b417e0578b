/** Two things, two times or two parts beside each other: which has more and by how much, or what they make together. */
import { clockOf, dayOf } from '../../core/town-time'
import { countOf, type Measure, nearest, sumOf } from './measure'
import { before, fairly, nowBeside } from './spans'
import type { Told } from './tell'
import { chosen, type Understood } from './understood'
import { type When, whenText } from './when'

interface Side<Row> { name: string; rows: Row[]; when?: When }

const COMPARES = /还是|哪|谁|更|对比|相比/
const isCompared = ({ said: { about, wants } }: Pick<Understood<never>, 'said'>) => wants.comparison || wants.difference || wants.expects !== undefined || COMPARES.test(about)

/** What they want to know of each side: what they ask for, or what they look for most of. */
export function measureOf<Row>({ asks, ranks, table, said: { about } }: Understood<Row>): Measure<Row> {
  const asked = asks.find(({ measure }) => measure)?.measure
  const value = ranks.find(({ value }) => value)?.value ?? (table.at ? undefined : nearest(table.values ?? [], about, 0, 0))
  return asked ?? (value ? sumOf(value) : table.isSum ? sumOf(table.values![0]) : countOf(table))
}

/** What of it stands beside each other; less than two where nothing does. */
export function sidesOf<Row>(one: Understood<Row>): Side<Row>[] {
  const { said: { about, wants }, whens, steps, named } = one
  const side = (name: string, own: Partial<Understood<Row>>, when = whens.at(0)): Side<Row> => ({ name, when, rows: chosen({ ...one, ...own }, when) })
  const isEither = isCompared(one) || wants.sum || /各|分别/.test(about)
  if (named.length > 1) return named.map(other => side(one.table.call(other.rows[0]), { named: [other] }))
  const kinds = steps.filter(({ trait, isNot }) => trait && !isNot)
  const apart = kinds.filter(step => kinds.some(other => other !== step && (other.trait!.kind ? other.trait!.kind === step.trait!.kind : isEither && kinds.length === 2 && /还是|各|哪个?多/.test(about))))
  if (apart.length > 1) return apart.map(step => side(step.what, { steps: steps.filter(other => other === step || !apart.includes(other)) }))
  if (whens.length > 1) return whens.map(when => side(whenText(when), {}, when))
  if (whens.length === 1 && wants.comparison && !wants.usual && !one.grouping) {
    const [when] = whens
    const other = when.to < dayOf() && !/比(?:之前|以前|前)/.test(about) ? nowBeside(when) : before(when)
    return [when, other].map(when => side(whenText(when), {}, when))
  }
  return []
}

const percent = (now: number, then: number) => then ? `${Math.abs(Math.round((now / then - 1) * 100))}%` : ''

export function tellSides<Row>(one: Understood<Row>, all: Side<Row>[]): Told<Row> {
  const { said: { about, wants }, steps, whens } = one
  const measure = measureOf(one)
  const isOfTimes = whens.length > 1 || new Set(all.map(({ when }) => when?.from)).size > 1
  const [sides, unfinished] = isOfTimes && all.length === 2 && isCompared(one) ? timely(one, all) : [all, '']
  const things = sides.map(({ name, rows, when }) => ({ name, rows, value: measure.of(rows, when) }))
  const what = isOfTimes ? steps.map(({ what }) => what).join('、') : whens.length ? whenText(whens[0]) : ''
  const list = `${things.map(({ name, value, rows }) => `${name}${measure.tell(value, rows[0])}`).join('，')}。${one.table.note ?? ''}`
  const rows = things.flatMap(({ rows }) => rows)
  if (wants.sum && !wants.comparison || !isCompared(one) && isOfTimes) return { text: `${what}一共${measure.tell(things.reduce((sum, { value }) => sum + value, 0))}：${list}`, rows }
  if (!isCompared(one)) return { text: `${what}${list}`, rows }
  const [one1, other] = things
  if (/几倍|多少倍/.test(about) && other.value) return { text: `${Math.round(one1.value / other.value * 10) / 10}倍：${list}`, rows }
  const isLeast = /[少差低]/.test(about.replace(/多少|相差|差[多几]/g, ''))
  const [best, next] = things.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (best.value === next.value && things.length === 2) return { text: `${what}一样多：${list}`, rows }
  const change = measure.tell(Math.abs(best.value - next.value))
  if (isOfTimes && things.length === 2) {
    const isMore = one1.value > other.value
    const agrees = wants.expects ? (wants.expects === 'more') === isMore ? '是的，' : '没有，' : ''
    return { text: `${agrees}${what}${one1.name}比${other.name}${isMore ? '多' : '少'}${change}（${percent(one1.value, other.value)}）：${list}${unfinished}`, rows: best.rows }
  }
  return { text: `${what}${best.name}${things.length > 2 ? '最' : ''}${isLeast ? '少' : '多'}${things.length === 2 ? `，${isLeast ? '少' : '多'}${change}` : ''}：${list}`, rows: best.rows }
}

/** The newer one first; one that isn't over beside as much of the other. */
function timely<Row>(one: Understood<Row>, sides: Side<Row>[]): [sides: Side<Row>[], told: string] {
  const [later, earlier] = sides.map(({ when }) => when!).sort((a, b) => a.from < b.from ? 1 : -1)
  const side = (when: When): Side<Row> => ({ when, name: whenText(when), rows: chosen(one, when) })
  if (later.from === dayOf() && earlier.from === earlier.to && !later.hours && !one.table.hasNoHours) {
    const [hour, minute] = clockOf().split(':').map(Number)
    const hours = { name: '', at: 0, from: 0, to: hour * 60 + minute + 1 }
    return [[side({ ...later, hours, name: `${later.name}到现在` }), side({ ...earlier, hours, name: `${earlier.name}这个时候` })], '']
  }
  const [now, then, told] = fairly(later, earlier)
  return [[side(now), side(then)], told]
}
