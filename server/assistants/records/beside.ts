/** Two things, two times or two parts beside each other: which has more and by how much, or what they make together. */
import { clockOf, dayOf } from '../../core/town-time'
import type { Said } from '../../tools/hearing/said'
import { type Measure, measureOf, sumOf } from './measure'
import { before, fairly, nowBeside } from './spans'
import type { Told } from './tell'
import { chosen, type Understood } from './understood'
import { isAhead, type When, whenText } from './when'

export interface Side<Row> { name: string; rows: Row[]; when?: When }

/** Whether they want to know which of them has more. */
export const compares = ({ about, wants }: Said): boolean => wants.comparison || wants.difference || wants.expects !== undefined || /还是|哪|谁|更|对比|相比/.test(about)

const isEach = ({ about }: Said) => /各|分别/.test(about)

/** "上个月珍珠奶茶和这个月柠檬茶" */
const hasOwnTimes = <Row>({ named, whens }: Understood<Row>) => named.length > 1 && whens.length === named.length

/** What of it stands beside each other; less than two where nothing does. */
export function sidesOf<Row>(one: Understood<Row>): Side<Row>[] {
  const { table, said, whens, steps, named, base, ranks } = one
  const side = (name: string, own: Partial<Understood<Row>>, when = whens.at(0)): Side<Row> => ({ name, when, rows: chosen({ ...one, ...own }, when) })
  // Of two who bear one name the first is meant.
  const own = (rows: Row[]) => table.who ? rows.slice(0, 1) : rows.filter((row, at) => rows.findIndex(other => table.call(other) === table.call(row)) === at)
  if (named.length > 1) return named.map((other, at) => {
    const name = other.rows.length > 1 && own(other.rows).length > 1 ? other.called : table.call(other.rows[0])
    const when = hasOwnTimes(one) ? whens[at] : undefined
    return side(`${when ? whenText(when) : ''}${name}`, { named: [{ ...other, rows: own(other.rows) }] }, when)
  })
  if (base?.length === 2 && said.wants.difference && !ranks.length) return base.map(row => side(table.call(row), { base: [row] }))
  const apart = partsOf(one)
  if (apart.length > 1) return apart.map(step => side(step.what, { steps: steps.filter(other => other === step || !apart.includes(other)) }))
  // "中午还是晚上" are parts of the same days.
  const isOfParts = new Set(whens.map(({ from }) => from)).size === 1
  if (whens.length > 1) return whens.map(when => side(isOfParts ? when.hours?.name ?? when.weekdays?.name ?? '' : whenText(when), {}, when))
  if (whens.length === 1 && (said.wants.comparison || said.wants.expects && table.isSum) && !said.wants.usual && !one.grouping) {
    const [when] = whens
    return [when, otherTime(one, when)].map(when => side(whenText(when), {}, when))
  }
  return []
}

/** What one time is compared with: now ("比去年好吗"), or what lies before it. */
function otherTime<Row>({ said: { about, wants } }: Understood<Row>, when: When): When {
  const isOver = when.to < dayOf() && wants.comparison && !/比(?:之前|以前|前)/.test(about)
  return isOver ? nowBeside(when) : before(when)
}

/** "微信多还是支付宝多", "领的多还是用的多" */
function partsOf<Row>({ said, steps }: Understood<Row>) {
  const kinds = steps.filter(({ trait, isNot }) => trait && !isNot)
  const isEither = kinds.length === 2 && /还是|哪个?多/.test(said.about) || isEach(said)
  return kinds.filter(({ trait }) => kinds.some(other => other.trait !== trait && (isEither || trait!.kind && other.trait!.kind === trait!.kind)))
}

const opposites: [more: string, less: string][] = [['多', '少'], ['贵', '便宜'], ['高', '低'], ['大', '小'], ['厚', '薄'], ['勤', '少'], ['久', '短'], ['好', '差']]
/** 贵 or 便宜, as they put it. */
function wordsFor({ about }: Said): { more: string; less: string; isLeast: boolean } {
  const asked = about.replace(/相?差(?=了?(?:多|几))|多少|最好是/g, '')
  const [more, less] = opposites.find(pair => pair.some(word => asked.includes(word))) ?? opposites[0]
  return { more, less, isLeast: asked.includes(less) }
}

const changeText = (now: number, then: number) => then ? `（${Math.abs(Math.round((now / then - 1) * 100))}%）` : ''

export function tellSides<Row>(one: Understood<Row>, all: Side<Row>[]): Told<Row> {
  const { table, said, steps, whens } = one
  const asked = measureOf(one)
  // Two things are one each: "柠檬茶跟橙橙茶哪个点的人多" asks how much of them was sold.
  const measure = one.named.length > 1 && !asked.value && table.values && !table.at ? sumOf(table.values[0]) : asked
  const ahead = all.find(({ when }) => when && isAhead(when) && !table.isAhead)
  if (ahead && all.length === 2) {
    const [other] = all.filter(side => side !== ahead)
    return { text: `${ahead.name}还没到，到时候再比。${other.name}${measure.called}${measure.tell(measure.of(other.rows, other.when))}。`, rows: other.rows }
  }
  const isOfTimes = !hasOwnTimes(one) && new Set(all.map(({ when }) => when?.from)).size > 1
  const [sides, unfinished] = isOfTimes && all.length === 2 && compares(said) ? timely(one, all) : [all, '']
  const things = sides.map(({ name, rows, when }) => ({ name, rows, when, value: measure.of(rows, when) }))
  const isOfParts = whens.length > 1 && !isOfTimes && !hasOwnTimes(one)
  const about = [...one.named.map(({ rows, called }) => rows.length > 1 ? called : table.call(rows[0])), ...steps.map(({ what }) => what)].join('、')
  const context = `${isOfTimes || hasOwnTimes(one) || !whens.length ? '' : whenText(isOfParts ? { ...whens[0], hours: undefined, weekdays: undefined } : whens[0])}${isOfTimes || isOfParts ? about : ''}`
  const list = `${things.map(({ name, value, rows }) => `${name}${measure.tell(value, rows[0])}`).join('，')}。`
  const told = { rows: things.flatMap(({ rows }) => rows), when: isOfTimes ? whens.at(0) : undefined }
  const isSum = said.wants.sum && !said.wants.comparison || !compares(said) && (isOfTimes || isOfParts)
  if (isSum && !isEach(said)) return { ...told, text: `${context}一共${measure.tell(things.reduce((sum, { value }) => sum + value, 0))}：${list}` }
  if (!compares(said) || isEach(said)) return { ...told, text: `${context}${list}` }
  const agrees = said.wants.expects && things.length === 2 ? (said.wants.expects === 'more') === things[0].value > things[1].value ? '是的，' : '没有，' : ''
  const why = said.wants.why && isOfTimes ? table.why?.(things[0].rows, things[1].rows) ?? '' : ''
  return {
    ...told,
    text: `${isOfTimes ? agrees : ''}${context}${compare(said, things, measure, isOfTimes)}：${list}${unfinished}${why}`,
    rows: things.toSorted((a, b) => b.value - a.value)[0].rows,
  }
}

interface Thing { name: string; value: number }

/** The verdict, before the numbers that show it. */
function compare<Row>(said: Said, things: Thing[], measure: Measure<Row>, isOfTimes: boolean): string {
  const { about, wants } = said
  const [one, other] = things
  const { more, less, isLeast } = wordsFor(said)
  if (/几倍|多少倍/.test(about) && other.value) return `${Math.round(one.value / other.value * 10) / 10}倍`
  const [best, next] = things.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (best.value === next.value && things.length === 2) return '一样多'
  if (things.length > 2) return `${best.name}最${isLeast ? less : more}`
  const change = measure.tell(Math.abs(best.value - next.value))
  const isMore = one.value > other.value
  if (isOfTimes) return `${one.name}比${other.name}${isMore ? '多' : '少'}${change}${changeText(one.value, other.value)}`
  // "珍珠奶茶比柠檬茶多几杯" asks of the first that they name.
  if (wants.comparison && !/哪|谁/.test(about)) return `${one.name}${isMore ? more : less}${change}${/几成|百分之/.test(about) ? changeText(one.value, other.value) : ''}`
  const word = isLeast ? less : more
  const part = /几成|百分之/.test(about) ? changeText(best.value, next.value) : ''
  return `${best.name}${word}${/[好差]/.test(word) ? `，${word === '好' ? '多' : '少'}` : ''}${change}${part}`
}

/** The newer one first; one that isn't over beside as much of the other. */
function timely<Row>(one: Understood<Row>, sides: Side<Row>[]): [sides: Side<Row>[], told: string] {
  const [later, earlier] = sides.map(({ when }) => when!).sort((a, b) => a.from < b.from ? 1 : -1)
  const side = (when: When, name = whenText(when)): Side<Row> => ({ when, name, rows: chosen(one, when) })
  if (later.from === earlier.from) return [sides, '']
  if (later.from === dayOf() && earlier.from === earlier.to && !later.hours && !one.table.hasNoHours) {
    const [hour, minute] = clockOf().split(':').map(Number)
    const hours = { name: '', at: 0, from: 0, to: hour * 60 + minute + 1 }
    return [[side({ ...later, hours }, `${later.name}到现在`), side({ ...earlier, hours }, `${earlier.name}这个时候`)], '']
  }
  const [now, then, told] = fairly(later, earlier)
  return [[side(now), side(then)], told]
}
