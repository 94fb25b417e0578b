/** Says what was asked: the number, the names or the yes first, then what shows it. */
import { shareOf } from '../../loyalty/customers/standing'
import { type Ask, tellAsk } from './asks'
import { sidesOf, tellSides } from './beside'
import { tellGroups, tellMean } from './groups'
import { amountIn, countOf, type Measure, sumOf, tellValue } from './measure'
import { headOf, listed, yes } from './phrases'
import type { Rank, Step } from './steps'
import type { Value } from './table'
import { chosen, type Understood } from './understood'
import { isAhead, type When, whenText } from './when'

const [FEW, MANY] = [4, 10]

export interface Told<Row> { text: string; /** Of whom it told. */ rows: Row[] }

export function tell<Row>(one: Understood<Row>): Told<Row> {
  const { table, said: { wants }, whens, grouping, ranks } = one
  const sides = sidesOf(one)
  if (sides.length > 1) return tellSides(one, sides)
  const when = whens.at(0)
  const rows = chosen(one, when)
  if (when && isAhead(when) && !rows.length) return { text: `${headOf(one, when)}还没有。`, rows }
  if (grouping && (grouping.isTime || table.at)) return tellGroups(one, rows, when)
  if (wants.share) return tellShare(one, when)
  if (wants.usual) return tellMean(one, rows, when)
  const { told = rows, text } = ranks.length ? tellFirst(one, rows, when) : tellAll(one, rows, when)
  return { text: `${text}${table.note ?? ''}`, rows: told }
}

/** Which part those are that are named last: "微信收的占几成". */
function tellShare<Row>(one: Understood<Row>, when?: When): Told<Row> {
  const { table, steps, asks } = one
  const isOfTime = !steps.length && when !== undefined
  const whole = isOfTime ? { ...when, hours: undefined, weekdays: when.hours ? when.weekdays : undefined } : when
  const measure = asks.find(({ measure }) => measure)?.measure ?? (table.isSum ? sumOf(table.values![0]) : countOf(table))
  const rows = chosen(one, when)
  const all = chosen(isOfTime ? one : { ...one, steps: steps.slice(0, -1) }, whole)
  const [part, sum] = [measure.of(rows, when), measure.of(all, whole)]
  return { text: `占${shareOf(part, sum)}%：${headOf(one, when)}${measure.tell(part)}，${headOf({ table, steps: isOfTime ? steps : steps.slice(0, -1) }, whole)}一共${measure.tell(sum)}。`, rows }
}

interface Words<Row> { text: string; told?: Row[] }

/** What each of them has, in brackets; two of one name are told apart. */
function withValues<Row>({ table }: Understood<Row>, rows: Row[], values: (Value<Row> | undefined)[], asks: Ask<Row>[], when?: When): string[] {
  const known = values.filter(value => value !== undefined).map(value => ({ value, of: amountIn(value, when) }))
  return rows.map(row => {
    const told = [...new Set([...known.map(({ value, of }) => tellValue(value, of(row), row)), ...asks.map(ask => tellAsk(ask, row, when))])]
    return `${table.call(row)}${told.length ? `（${told.join('，')}）` : ''}`
  })
}

const first = <Row>(rows: Row[], { isLeast, count, value }: Rank<Row>, when?: When): Row[] => {
  if (!value) return rows.slice(0, count)
  const of = amountIn(value, when)
  const sorted = rows.toSorted((a, b) => (of(b) - of(a)) * (isLeast ? -1 : 1))
  const last = sorted.at(count - 1)
  // Who has as much as the last of them belongs to them.
  return last === undefined ? sorted : sorted.filter((row, index) => index < count || of(row) === of(last))
}

/** "前三名里哪个最久没来" chooses twice. */
function tellFirst<Row>(one: Understood<Row>, all: Row[], when?: When): Words<Row> {
  const { table, said, steps } = one
  const ranks = one.ranks.map(rank => ({ ...rank, value: rank.value ?? table.values?.[0] })).sort((a, b) => b.count - a.count)
  const last = ranks.at(-1)!
  const among = ranks.slice(0, -1).reduce((rows, rank) => first(rows, rank, when), all)
  const told = first(among, last, when)
  const asks = one.asks.filter(({ measure }) => measure?.value !== last.value || !measure)
  const whose = steps.length ? `${headOf(one)}里，` : ''
  if (!told.length) return { text: `${headOf(one, when)}一${table.unit[0]}也没有。`, told }
  const next = last.count === 1 && told.length === 1 ? first(among, { ...last, count: 3 }, when).slice(1, 3) : []
  const names = withValues(one, told.slice(0, MANY), [last.value], asks, when)
  const rest = next.length && !said.wants.yesNo ? `，后面是${withValues(one, next, [last.value], [], when).join('、')}` : ''
  const most = last.value ? `${when ? whenText(when) : ''}${last.isLeast ? last.value.least : last.value.most}` : '最近'
  return { text: `${whose}${most}的是${names.join('、')}${rest}。`, told }
}

const isFound = <Row>(measure: Measure<Row> | undefined) => measure !== undefined && !measure.value

/** How many, who, or what they have. */
function tellAll<Row>(one: Understood<Row>, rows: Row[], when?: When): Words<Row> {
  const { table, said: { wants }, asks, named, steps, base } = one
  const isOfFew = named.length > 0 || base !== undefined
  const last = steps.at(-1)
  if (isOfFew && last?.trait && wants.yesNo && !asks.length) return tellWhether(one, last, when)
  if (!rows.length) return { text: `${yes(one, false)}${headOf(one, when)}一${table.unit[0]}也没有。` }
  const usual: Ask<Row>[] = asks.length ? asks : table.isSum && !steps.some(({ limited }) => limited) ? [{ at: 0, measure: sumOf(table.values![0]) }] : []
  const sums = usual.filter(({ measure }) => measure?.value && (!measure.value.isEach || rows.length === 1))
  const each = usual.filter(ask => !sums.includes(ask) && !isFound(ask.measure))
  if (rows.length <= (named.length ? MANY : 1) && usual.some(ask => !isFound(ask.measure))) return { text: `${rows.map(row => `${table.call(row)}${when ? whenText(when) : ''}${usual.map(ask => tellAsk(ask, row, when, true)).join('，')}`).join('；')}。` }
  const count = `${rows.length}${table.unit[0]}`
  if (sums.length && !each.length) {
    const told = sums.map(({ measure }) => `${measure!.called}${measure!.tell(measure!.of(rows, when))}`).join('，')
    return { text: `${headOf(one, when, sums[0].measure!.called === table.called ? '' : undefined)}${told}，共${count}${table.more?.(rows) ?? ''}。` }
  }
  const isList = wants.names || rows.length <= FEW || each.length > 0
  return { text: `${yes(one, true)}${headOf(one, when)}有${count}${isList ? `：${listed(withValues(one, rows.slice(0, MANY + 1), steps.map(({ limited }) => limited), each, when))}` : ''}。` }
}

/** "他们办卡了没有" */
function tellWhether<Row>(one: Understood<Row>, last: Step<Row>, when?: When): Words<Row> {
  const { table, steps } = one
  const all = chosen({ ...one, steps: steps.filter(step => step !== last) }, when)
  const so = last.narrow(all)
  const names = (some: Row[]) => listed(some.map(table.call), FEW)
  if (all.length === 1) return { text: `${so.length ? '是的' : '没有'}，${names(all)}${so.length ? '' : '没'}${last.what}。`, told: all }
  if (so.length === all.length || !so.length) return { text: `${so.length ? '都' : '都没'}${last.what}：${names(all)}。`, told: all }
  return { text: `${so.length}${table.unit[0]}${last.what}：${names(so)}；${all.length - so.length}${table.unit[0]}没有：${names(all.filter(row => !so.includes(row)))}。`, told: so }
}
