/** Says how many there are, who, what they have, or whether it is so. */
import { tellAim } from './aims'
import { chosen, isOfPerson } from './chosen'
import { countOf, sumOf } from './measure'
import { headOf, listed, noneOf, tellNone, timeText, withTold, withValues, yes } from './phrases'
import { tellThings } from './things'
import { denied } from './traits'
import type { Aim, Step, Told, Understood } from './understood'
import { type When, whenText } from './when'

const [FEW, MANY] = [4, 10]

/** "哪几次", "哪笔" */
const WHICH = /哪[几些一]?(\p{Script=Han})/u
const ALL = /(?<!为)什么(?!时)|哪些/

const isSum = <Row>({ measure }: Aim<Row>) => measure?.value !== undefined

/** They want to hear which, not only how many. */
function asksWhich<Row>({ table, said: { wants, about } }: Understood<Row>): boolean {
  const [, unit] = WHICH.exec(about) ?? []
  return wants.names || ALL.test(about) || unit !== undefined && table.unit.includes(unit)
}

export function tellAll<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, said: { wants }, named, steps, base } = one
  const last = steps.findLast(({ trait }) => trait)
  const isOfFew = named.length > 0 || base !== undefined || one.isDefinite
  // "小满好久没来了吧"
  const isOfOne = steps.some(isOfPerson) && !wants.names && !asksWhich(one)
  if (last && (wants.yesNo || isOfOne) && !one.aims.length && isOfFew) return tellWhether(one, last, when)
  if (!rows.length) return tellNone(one, when, moreOf(one, rows, when))

  const isOfSum = table.isSum && !asksWhich(one) && !steps.some(({ limited }) => limited)
  // "昨天几单" hears the sum, too.
  const main: Aim<Row>[] = isOfSum && one.aims.every(({ measure }) => measure && !measure.value) ? [{ at: Infinity, measure: sumOf(table.values![0]) }] : []
  const asks = [...one.aims, ...main]
  const own = asks.filter(ask => ask.fact ?? isSum(ask))
  if (!own.length) return rows.length === 1 && named.length && !asks.length ? tellNamed(one, rows) : tellList(one, rows, asks, when)

  const areSums = own.every(({ measure }) => measure && !measure.value!.isEach)
  if (!table.at && !(wants.sum && rows.length > 1 && areSums) && rows.length <= (isOfFew ? FEW : 1)) return tellEach(one, rows, own, when)
  if (rows.length === 1 && own.every(({ fact }) => fact)) return tellFacts(one, rows, own, when)
  if (areSums) return tellSums(one, rows, own, { when, isCounted: own.length < asks.length })
  const [{ measure: score }] = own
  if (!score || own.length > 1 || rows.length <= FEW) return tellList(one, rows, asks, when)
  return { text: `${headOf(one, when)}平均${score.tell(score.of(rows, when) / rows.length)}，共${countOf(table).tell(countOf(table).of(rows))}。`, rows }
}

const moreOf = <Row>({ table, steps }: Understood<Row>, rows: Row[], when?: When): string => table.more?.(rows, steps.length ? undefined : when) ?? ''

/** "老徐花了多少，上次哪天来的": what each of a few has. */
function tellEach<Row>(one: Understood<Row>, rows: Row[], asks: Aim<Row>[], when?: When): Told<Row> {
  const { table, steps } = one
  const own = steps.filter(step => !isOfPerson(step)).map(({ what }) => what)
  const tellOne = (row: Row) => {
    const told = asks.map(ask => tellAim(ask, row, when, true)).filter(told => !table.call(row).endsWith(told))
    if (asks.some(({ fact }) => fact && fact.of === table.whole)) return withTold(table.call(row), told.join('，'))
    return told.length + own.length ? `${table.call(row)}${timeText({ ...one, aims: asks }, when)}${(told.length ? told : own).join('，')}` : tellThings({ ...one, aims: [] }, [row]).text.replace(/。$/, '')
  }
  return { text: `${rows.map(tellOne).join('；')}。`, rows }
}

/** "保洁几点来": of one the answer comes first. */
function tellFacts<Row>({ table }: Understood<Row>, [row]: Row[], asks: Aim<Row>[], when?: When): Told<Row> {
  const told = asks.map(ask => tellAim(ask, row, when)).filter(told => !table.call(row).includes(told))
  return { text: `${(asks.some(({ fact }) => fact?.of === table.whole) ? [table.call(row), told.join('，')] : [told.join('，'), table.call(row)]).filter(Boolean).join('：')}。`, rows: [row] }
}

/** "昨天几笔，一共多少" */
function tellSums<Row>(one: Understood<Row>, rows: Row[], sums: Aim<Row>[], { when, isCounted }: { when?: When; isCounted: boolean }): Told<Row> {
  const { table, base } = one
  const told = sums.map(({ measure }) => `${measure!.called}${measure!.tell(measure!.of(rows, when))}`).join('，')
  const isMain = table.isSum && sums[0].measure!.value === table.values![0]
  const more = isMain ? moreOf(one, rows, when) : ''
  const head = headOf(one, base ? undefined : when, table.isSum ? '' : undefined)
  const count = countOf(table).tell(countOf(table).of(rows))
  if (isCounted) return { text: `${head}${table.isSum ? '' : '有'}${count}，${told}${more}。`, rows }
  return { text: `${yes(one, true)}${head}${told}${table.isSum && !isMain || !table.at && !one.steps.length ? '' : `，共${count}`}${more}。`, rows }
}

/** "我有鸡汤馆的券吗": it is there, and can't be used any more. */
function tellNamed<Row>(one: Understood<Row>, [row]: Row[]): Told<Row> {
  const isGone = one.isOfStanding && !one.table.stands!(row)
  const what = one.steps.filter(({ trait, isNot }) => trait && !isNot && !trait.isName).map(({ what }) => what).join('，')
  return { text: `${yes(one, !isGone, '没有了')}${one.table.call(row)}${what}。`, rows: [row] }
}

/** "有几位", "有哪些" */
function tellList<Row>(one: Understood<Row>, rows: Row[], asks: Aim<Row>[], when?: When): Told<Row> {
  const { table, steps } = one
  const own = asks.filter(ask => ask.fact ?? isSum(ask))
  const count = countOf(table)
  const counted = asks.find(({ measure }) => measure && !measure.value)?.measure ?? count
  const whom = counted.tell(1) === count.tell(1) ? '' : `${counted.tell(counted.of(rows))}${table.people ? '客人' : ''}，`
  const isListed = asksWhich(one) || rows.length <= FEW || own.length > 0
  // Nobody leaves out two of twelve.
  const most = rows.length > MANY * 1.5 ? MANY : rows.length
  const values = table.isSum ? table.values!.slice(0, 1) : steps.map(({ limited }) => limited)
  const list = isListed ? `：${listed(withValues(one, rows.slice(0, most + 1), values, own, when), most)}` : ''
  // "帖子审核过了吗" asks of each, not whether there are any.
  const isThere = own.some(({ fact }) => fact) ? '' : yes(one, true)
  return { text: `${isThere}${whom}${headOf(one, when)}有${count.tell(count.of(rows))}${list}。`, rows }
}

/** "他们办卡了没有" */
function tellWhether<Row>(one: Understood<Row>, last: Step<Row>, when?: When): Told<Row> {
  const { table: { call, unit }, steps } = one
  const all = chosen({ ...one, steps: steps.filter(step => step !== last) }, when)
  if (!all.length) return { text: `没有，${noneOf(one, when)}。`, rows: all }
  const so = last.narrow(all, when)
  const names = (some: Row[]) => listed(some.map(call), FEW)
  const isNot = `${last.when ? whenText(last.when) : ''}${last.isNot ? last.trait!.called : denied(last.trait!)}`
  const what = so.length ? last.what : isNot
  const no = /^[不没停]/.test(isNot) ? '' : '没有，'
  if (all.length === 1) return { text: `${last.isOpposite ? '' : so.length ? '是的，' : no}${names(all)}${what}。`, rows: all }
  if (so.length === all.length || !so.length) return { text: `都${what}：${names(all)}。`, rows: all }
  const rest = all.filter(row => !so.includes(row))
  return { text: `${so.length}${unit[0]}${last.what}：${names(so)}；${rest.length}${unit[0]}${isNot}：${names(rest)}。`, rows: so }
}
