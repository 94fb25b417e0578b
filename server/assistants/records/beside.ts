/** Two things, two times or two parts beside each other: which has more and by how much, or what they make together. */
import { clockOf, dayOf } from '../../core/town-time'
import type { Said } from '../../tools/hearing/said'
import { chosen } from './chosen'
import { countOf, measureOf, sumOf } from './measure'
import { before, fairly, nowBeside } from './spans'
import type { Measure, Told, Understood } from './understood'
import { isAhead, type When, whenText } from './when'

interface Side<Row> { name: string; rows: Row[]; when?: When }

/** Whether they want to know which of them has more. */
export const compares = ({ about, wants }: Said): boolean => wants.comparison || wants.difference || wants.expects !== undefined || /还是|哪|谁|更|对比|相比/.test(about)

const isEach = ({ about }: Said) => /各|分别/.test(about)

/** "上个月珍珠奶茶和这个月柠檬茶" */
const hasOwnTimes = <Row>({ named, whens }: Understood<Row>) => named.length > 1 && whens.length === named.length

/** What of it stands beside each other; less than two where nothing does. */
export function sidesOf<Row>(one: Understood<Row>): Side<Row>[] {
  const { table, said: { wants }, whens, steps, named } = one
  const side = (name: string, own: Partial<Understood<Row>>, when = whens.at(0)): Side<Row> => ({ name, when, rows: chosen({ ...one, ...own }, when) })
  if (one.aims.length && one.aims.every(({ fact }) => fact)) return []
  if (named.length > 1) return named.map((other, at) => {
    // Of two who bear one name the first is meant.
    const rows = table.who && !table.at ? other.rows.slice(0, 1) : other.rows
    const when = hasOwnTimes(one) ? whens[at] : undefined
    return side(`${when ? whenText(when) : ''}${rows.length === 1 ? table.call(rows[0]) : other.called}`, { named: [{ ...other, rows }] }, when)
  })
  const apart = partsOf(one)
  if (apart.length > 1) return apart.map(step => side(step.what, { steps: steps.filter(other => other === step || !apart.includes(other)) }))
  // "中午还是晚上" are parts of the same days.
  const isOfParts = new Set(whens.map(({ from }) => from)).size === 1
  if (whens.length > 1) return whens.map(when => side(isOfParts ? when.hours?.name ?? when.weekdays?.name ?? '' : whenText(when), {}, when))
  const isCompared = (wants.comparison || wants.expects && table.isSum) && !wants.usual && !one.grouping
  return isCompared ? whens.flatMap(when => [when, otherTime(one, when)]).map(when => side(whenText(when), {}, when)) : []
}

/** What one time is compared with: now ("比去年好吗"), or what lies before it. */
const otherTime = <Row>({ said: { wants } }: Understood<Row>, when: When) => when.to < dayOf() && wants.comparison ? nowBeside(when) : before(when)

/** "微信多还是支付宝多", "领的多还是用的多" */
function partsOf<Row>({ said, steps }: Understood<Row>) {
  const kinds = steps.filter(({ trait, isNot }) => trait && !isNot)
  const isEither = kinds.length === 2 && /还是|哪个?多/.test(said.about) || isEach(said)
  return kinds.filter(({ trait }) => kinds.some(other => other.trait !== trait && (isEither || trait!.kind && other.trait!.kind === trait!.kind)))
}

export function tellSides<Row>(one: Understood<Row>, all: Side<Row>[]): Told<Row> {
  const { table, said, steps, whens, named } = one
  // "来了几个新会员，比上个月多吗" asks how many, not how often they came.
  const asked = !one.aims.length && !table.at && /几[个位]/.test(said.about) ? countOf(table) : measureOf(one)
  // Two things are one each: "柠檬茶跟橙橙茶哪个点的人多" asks how much of them was sold.
  const measure = named.length > 1 && !asked.value && table.values && !table.at ? sumOf(table.values[0]) : asked
  const ahead = all.find(({ when }) => when && isAhead(when) && !table.isAhead)
  const other = all.find(side => side !== ahead)
  if (ahead && other) return { text: `${ahead.name}还没到，到时候再比。${other.name}${measure.called}${measure.tell(measure.of(other.rows, other.when))}。`, rows: other.rows }
  const isOfOwnTimes = hasOwnTimes(one)
  const isOfTimes = !isOfOwnTimes && new Set(all.map(({ when }) => when?.from)).size > 1
  const isOfParts = whens.length > 1 && !isOfTimes && !isOfOwnTimes
  const [sides, unfinished] = isOfTimes && all.length === 2 && compares(said) ? timely(one, all) : [all, '']
  const things = sides.map(({ name, rows, when }) => ({ name, rows, value: measure.of(rows, when) }))
  const about = [...named.map(({ rows, called }) => rows.length === 1 ? table.call(rows[0]) : called), ...steps.map(({ what }) => what)].join('、')
  const time = isOfTimes || isOfOwnTimes || !whens.length ? '' : whenText(isOfParts ? { ...whens[0], hours: undefined, weekdays: undefined } : whens[0])
  const context = `${time}${isOfTimes || isOfParts ? about : ''}`
  const list = `${things.map(({ name, value, rows }) => `${name}${measure.tell(value, rows[0])}`).join('，')}。`
  const rows = things.flatMap(one => one.rows)
  if (isEach(said)) return { rows, text: `${context}${list}` }
  const isSum = said.wants.sum && !said.wants.comparison || !compares(said) && (isOfTimes || isOfParts)
  if (isSum) return { rows, text: `${context}一共${measure.tell(things.reduce((sum, { value }) => sum + value, 0))}：${list}` }
  if (!compares(said)) return { rows, text: `${context}${list}` }
  const agrees = (said.wants.expects === 'more') === things[0].value > things[1].value ? '是的，' : '没有，'
  return {
    text: `${isOfTimes && said.wants.expects ? agrees : ''}${context}${compare(said, things, measure, isOfTimes)}：${list}${unfinished}`,
    rows: things.toSorted((a, b) => b.value - a.value)[0].rows, all: rows,
  }
}

interface Thing { name: string; value: number }

/** The verdict, before the numbers that show it. */
function compare<Row>(said: Said, things: Thing[], measure: Measure<Row>, isOfTimes: boolean): string {
  const { about, wants } = said
  const [one, other] = things
  // 贵 or 便宜; whatever is no price or score there is more or less of.
  const [more, less] = (measure.value?.isEach ? [measure.value.most, measure.value.least] : ['多', '少']).map(word => word.replace(/.*最/, ''))
  const isLeast = about.replaceAll('多少', '').includes(less)
  const [best, next] = things.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (things.length > 2) return `${best.name}最${isLeast ? less : more}`
  if (best.value === next.value) return '一样多'
  // "珍珠奶茶比柠檬茶多几杯" asks of the first that they name.
  const isOfFirst = isOfTimes || wants.comparison && !/哪|谁/.test(about)
  const [told, beside] = isOfFirst ? [one, other] : [best, next]
  const isMore = told.value > beside.value
  const part = (isOfTimes || /几成|百分之/.test(about)) && beside.value ? `（${Math.abs(Math.round((told.value / beside.value - 1) * 100))}%）` : ''
  const change = `${measure.tell(Math.abs(one.value - other.value))}${part}`
  if (isOfTimes) return `${one.name}比${other.name}${isMore ? '多' : '少'}${change}`
  return `${told.name}${isMore ? more : less}${change}`
}

/** The newer one first; one that isn't over beside as much of the other. */
function timely<Row>(one: Understood<Row>, sides: Side<Row>[]): [sides: Side<Row>[], told: string] {
  const [now, then, told] = fairly(sides[0].when!, sides[1].when!)
  const side = (when: When, name = whenText(when)): Side<Row> => ({ when, name, rows: chosen(one, when) })
  if (now.from !== dayOf() || then.from !== then.to || now.hours || one.table.hasNoHours) return [[side(now), side(then)], told]
  const [hour, minute] = clockOf().split(':').map(Number)
  const hours = { name: '', at: 0, from: 0, to: hour * 60 + minute + 1 }
  return [[side({ ...now, hours }, `${now.name}到现在`), side({ ...then, hours }, `${then.name}这个时候`)], '']
}
