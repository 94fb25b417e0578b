/** Says what was asked: the number, the names or the yes first, then what shows it. */
import { clockOf, dayOf } from '../../core/town-time'
import { inWords } from '../../tools/hearing/numbers'
import { isNoun, isPerson, isRare } from '../../tools/hearing/words'
import { type Ask, dayText, tellAsk } from './asks'
import { sidesOf, tellSides } from './beside'
import { dailyOf, tellBusy, tellDays, tellGroups, tellMean, tellShare } from './groups'
import { amountIn, countOf, measureOf, sumOf, tellValue } from './measure'
import { isTimed } from './passed'
import { headOf, listed, noneOf, yes } from './phrases'
import { before, fairly, laterFirst } from './spans'
import { first, isWithinLimit, type Rank, type Step } from './steps'
import type { Value } from './table'
import { tellThings } from './things'
import { chosen, type Understood } from './understood'
import { isAhead, lately, type When, whenText } from './when'

const [FEW, MANY] = [4, 10]

export interface Told<Row> { text: string; /** Of whom it told: of those the next question may go on. */ rows: Row[]; /** All that were compared. */ all?: Row[]; /** Among whom the first were found. */ among?: Row[]; /** Of what they were told, or by what they were chosen. */ value?: Value<Row>; /** The day that was found. */ when?: When }

/** Something that they name and that isn't there: of all the others nobody asked. */
function unknownIn<Row>({ table, said, named, steps, base, left }: Understood<Row>): string | undefined {
  const isKnown = named.length > 0 || base !== undefined || steps.some(({ isPerson, what }) => isPerson && what)
  // 水果茶 is one thing.
  const [first, second = ''] = left
  if (table.named && !isKnown && second && said.about.includes(first + second) && isNoun(first) && isNoun(second)) return first + second
  const isThing = (word: string) => word.length > 1 && isRare(word) && isNoun(word)
  return isKnown ? undefined : table.named ?? table.text ? left.find(isThing) : table.people ? left.find(isPerson) : undefined
}

export function tell<Row>(one: Understood<Row>): Told<Row> {
  const unknown = unknownIn(one)
  if (unknown) return { text: `没有找到“${unknown}”，${one.table.called}里没有记。`, rows: [] }
  const { passed, asks, table } = one
  const value = asks.find(({ measure }) => measure?.value)?.measure?.value
  // What holds now holds this month, too.
  const missed = passed.flatMap(({ name: word }) => word && (value?.isTotal ?? !one.said.days.some(({ name, to }) => name === word && to >= dayOf())) ? word : [])
  const { text, ...told } = tellPlain(missed.length && !table.at || !isTimed(one) ? { ...one, whens: [] } : one)
  return { ...told, value: told.value ?? value, text: `${missed.length ? `${missed.join('、')}的分不出来，只有全部的：` : ''}${text}` }
}

const COUNTED = /(?:几|多少)[条个种张档]/

function tellPlain<Row>(one: Understood<Row>): Told<Row> {
  const { table, said: { wants }, whens, grouping, ranks, goals, named, asks, steps } = one
  const isNamedAlone = named.length === 1 && !asks.length && !ranks.length && !steps.length && !grouping && !wants.share
  // "开着哪几个" chooses among them.
  const isChosen = (wants.names || COUNTED.test(one.said.about)) && !named.length && steps.length > 0
  if (table.isThing && !isChosen || isNamedAlone && table.facts) return tellThings(one)
  const sides = wants.share && !wants.comparison && whens.length === 2 ? [] : sidesOf(one)
  if (sides.length === 2 && ranks.length && named.length < 2 && !table.at && /哪|谁/.test(one.said.about) && one.whens.length === 2) return tellChange(one, chosen(one), ranks[0], ...fairly(...laterFirst(whens)))
  if (sides.length > 1) return tellSides(one, sides)
  const when = whens.at(0)
  const since = table.since?.()
  if (since && when && when.to < since) return { text: `${whenText(when)}没有记录，最早的是${dayText(since)}的。`, rows: [] }
  const rows = chosen(one, when)
  const daily = dailyOf(one)
  if (daily && rows.length) return tellDays(one, rows, daily, when)
  if (when && isAhead(when) && !rows.length) return { text: `${headOf(one, when)}还没有。`, rows }
  // "上次去是哪天" asks of one.
  if (grouping && !ranks.some(({ isOfTime }) => isOfTime) && (grouping.by !== 'person' || table.at || goals.length || ranks.length && !ranks[0].value && !table.isOfPeople && !table.unit.includes('位'))) return tellGroups(one, rows, when)
  if (when?.hours?.part && table.at && /忙|冷清|闲|淡|旺/.test(one.said.about) && !ranks.length) return tellBusy(one, when)
  if (wants.share && !asks.some(({ measure }) => measure?.value?.unit === '%')) return tellShare(one, when)
  if (goals.length) return tellGoal(one, rows, when)
  if (wants.usual && !asks.some(({ fact }) => fact) && !(asks.some(({ measure }) => measure?.value?.isEach) && rows.length <= FEW)) return tellMean(one, rows, when)
  return ranks.length ? tellFirst(one, rows, when) : tellAll(one, rows, when)
}

/** "今天收到一千没有" */
function tellGoal<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const measure = measureOf(one)
  const [limit] = one.goals
  const unit = measure.value?.unit ?? one.table.unit
  const sum = measure.of(rows, when)
  const isSo = isWithinLimit(sum, { ...limit, isIncluded: limit.isIncluded || !limit.isBelow }, unit)
  const short = limit.isBelow || isSo ? '' : `，差${measure.tell(limit.number * (unit.startsWith('元') ? 100 : 1) - sum)}`
  return { text: `${isSo ? limit.isBelow ? '是的' : '到了' : '没有'}，${headOf(one, when, measure.called === one.table.called ? '' : undefined)}${measure.called}${measure.tell(sum)}${short}。`, rows }
}

/** What each of them has, in brackets. */
function withValues<Row>({ table }: Understood<Row>, rows: Row[], values: (Value<Row> | undefined)[], asks: Ask<Row>[], when?: When): string[] {
  const known = values.filter(value => value !== undefined).map(value => ({ value, of: amountIn(value, when) }))
  return rows.map(row => {
    const told = [...new Set([...known.map(({ value, of }) => tellValue(value, of(row), row)), ...asks.map(ask => tellAsk(ask, row, when, known.length > 0))])].filter(one => !table.call(row).includes(one))
    return `${table.call(row)}${told.length ? `（${told.join('，')}）` : ''}`
  })
}

/** "前三名里哪个最久没来" chooses twice. */
function tellFirst<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const { table, said, steps } = one
  if (one.ranks[0].isChange) return tellChange(one, all, one.ranks[0], when ?? lately(30))
  if (said.wants.yesNo && one.ranks.length === 2) return tellBoth(one, all, when)
  const ranks = one.ranks.map(rank => ({ ...rank, value: rank.value ?? (rank.isOfTime ? undefined : table.values?.[0]) })).sort((a, b) => b.count - a.count)
  const last = ranks.at(-1)!
  const among = ranks.slice(0, -1).reduce((rows, rank) => first(rows, rank, when), all)
  const rows = first(among, last, when)
  if (!rows.length) return { text: `${noneOf(one, when)}。`, rows }
  const asks = one.asks.filter(({ measure }) => !measure || measure.value && measure.value !== last.value)
  const names = withValues(one, rows.slice(0, MANY), [last.value], asks, when)
  const next = last.value && last.count === 1 && !last.place && rows.length === 1 && !said.wants.yesNo ? first(among, { ...last, count: 3 }, when).slice(1, 3) : []
  const rest = next.length ? `，后面是${withValues(one, next, [last.value], [], when).join('、')}` : ''
  const former = ranks.slice(0, -1).map(rank => `${rank.isLeast ? rank.value?.least : rank.value?.most}的${rank.count}${table.unit[0]}里，`).join('')
  const best = last.value ? last.isLeast ? last.value.least : last.value.most : last.isLeast ? '最早' : '最近'
  const most = last.place ? best.replace('最', `第${inWords(last.place)}`) : best
  if (last.isOfTime) return { text: `${one.grouping?.isTime ? `${dayText(dayOf(table.at!(rows[0])))}${clockOf(table.at!(rows[0]))}，` : ''}${most}的是${names.join('、')}。`, rows }
  return { text: `${steps.every(({ isPerson }) => isPerson) ? steps.map(({ what }) => what).join('') : `${headOf(one)}里，`}${when ? whenText(when) : ''}${former}${most}的是${names.join('、')}${rest}。`, rows, among: all, value: last.value }
}

/** "哪款涨得快", "谁最近买得少了" */
function tellChange<Row>({ table }: Understood<Row>, all: Row[], { isLeast, count, value = table.values!.find(({ during }) => during) }: Rank<Row>, when: When, then = before(when), remark = ''): Told<Row> {
  const [now, earlier] = [when, then].map(one => amountIn(value!, one))
  const changed = all.map(row => ({ row, change: (now(row) - earlier(row)) * (isLeast ? -1 : 1) })).filter(({ change }) => change > 0).sort((a, b) => b.change - a.change).slice(0, count)
  const told = changed.map(({ row }) => `${table.call(row)}（${tellValue(value!, earlier(row), row)}到${tellValue(value!, now(row), row)}）`)
  return { text: `${whenText(when)}和${whenText(then).replace('再往', '')}比，${told.length ? `${isLeast ? '跌' : '涨'}得最多的是${told.join('、')}` : `没有哪${table.unit[0]}${isLeast ? '少' : '多'}了`}。${remark}`, rows: changed.map(({ row }) => row), value }
}

/** "库存最多的是不是卖得最好的" */
function tellBoth<Row>(one: Understood<Row>, all: Row[], when?: When): Told<Row> {
  const both = one.ranks.map(rank => ({ ...rank, rows: first(all, rank, when) }))
  const isSame = both[0].rows.some(row => both[1].rows.includes(row))
  return { text: `${isSame ? '是' : '不是'}，${both.map(({ value, isLeast, rows }) => `${isLeast ? value?.least : value?.most}的是${withValues(one, rows, [value], [], when).join('、')}`).join('，')}。`, rows: both[0].rows }
}

/** "哪几次", "哪笔" */
const WHICH = /哪[几些一]?(\p{Script=Han})/u
const ALL = /什么(?!时)|哪些/
/** "昨天预订的人都来取了吗" */
const ALL_DID = /都[^，]{0,8}[了过](?:吗|么|没有?)?$/

/** How many, who, or what they have. */
function tellAll<Row>(one: Understood<Row>, rows: Row[], when?: When): Told<Row> {
  const { table, said: { wants }, named, steps, base } = one
  const last = steps.findLast(({ trait }) => trait)
  const isOfFew = named.length > 0 || base !== undefined || one.isDefinite
  const others = { ...one, steps: steps.filter(step => step !== last) }
  if (last && wants.yesNo && !one.asks.length && (isOfFew || ALL_DID.test(one.said.about) && chosen(others, when).length > 0)) return tellWhether(one, last, when)
  if (!rows.length) return { text: tellNone(one, when), rows }
  // "有几个后来买过东西" of four who all did.
  if (base && base.length > 1 && rows.length === base.length && last && !one.asks.some(({ measure }) => measure?.value)) return { text: `${countOf(table).tell(countOf(table).of(rows))}都${last.what}。`, rows }
  const isListed = wants.names || ALL.test(one.said.about) || WHICH.exec(one.said.about)?.slice(1).some(unit => table.unit.includes(unit)) === true
  const isOfSum = table.isSum && !isListed && !steps.some(({ limited }) => limited)
  // "券用得怎么样" asks for what they have at all.
  const isGeneral = !one.asks.length && !table.at && /怎么样|如何|情况/.test(one.said.about)
  if (isGeneral && table.values) return { text: `${headOf(one, when)}${table.values.slice(0, 2).map(sumOf).map(({ called, of, tell }) => `${called}${tell(of(rows, when))}`).join('，')}，共${countOf(table).tell(rows.length)}。`, rows }
  const main: Ask<Row> | undefined = isOfSum ? { at: Infinity, measure: sumOf(table.values![0]) } : undefined
  // "昨天几单" hears the sum, too.
  const asks = main && one.asks.every(({ measure }) => measure && !measure.value) ? [...one.asks, main] : one.asks
  const own = asks.filter(({ measure }) => !measure || measure.value)
  const isTogether = wants.sum && rows.length > 1 && own.every(({ measure }) => measure?.value && !measure.value.isEach)
  if (own.length && !table.at && !isTogether && rows.length <= (isOfFew ? FEW : 1)) return { text: `${rows.map(row => `${table.call(row)}${when ? whenText(when) : ''}${own.map(ask => tellAsk(ask, row, when, true)).filter(told => !table.call(row).endsWith(told)).join('，')}`).join('；')}。`, rows }
  // "保洁几点来": of one the answer comes first.
  if (own.length && rows.length === 1 && own.every(({ fact }) => fact)) return { text: `${[own.map(ask => tellAsk(ask, rows[0], when)).filter(told => !table.call(rows[0]).includes(told)).join('，'), table.call(rows[0])].filter(Boolean).join('：')}。`, rows }
  const counted = asks.find(({ measure }) => measure && !measure.value)?.measure ?? countOf(table)
  const isOfOthers = counted.tell(1) !== countOf(table).tell(1)
  const count = countOf(table).tell(countOf(table).of(rows))
  const whom = isOfOthers ? `${counted.tell(counted.of(rows))}${table.people ? '客人' : ''}，` : ''
  const sums = own.filter(({ measure }) => measure && !measure.value!.isEach)
  const isCounted = own.length < asks.length
  if (sums.length && sums.length === own.length) {
    const told = sums.map(({ measure }) => `${measure!.called}${measure!.tell(measure!.of(rows, when))}`)
    const isMain = table.isSum && sums[0].measure!.value === table.values![0]
    const head = headOf(one, base ? undefined : when, table.isSum ? '' : undefined)
    if (isCounted) return { text: `${head}${table.isSum ? '' : '有'}${count}，${told.join('，')}${isMain ? table.more?.(rows) ?? '' : ''}。`, rows }
    return { text: `${yes(one, true)}${head}${told.join('，')}${table.isSum && !isMain ? '' : `，共${count}`}${isMain ? table.more?.(rows) ?? '' : ''}。`, rows }
  }
  const [score] = own.length === 1 && own[0].measure?.value?.isEach && rows.length > FEW ? own : []
  if (score?.measure) return { text: `${headOf(one, when)}平均${score.measure.tell(score.measure.of(rows, when) / rows.length)}，共${count}。`, rows, value: score.measure.value }
  const isList = isListed || rows.length <= FEW || own.length > 0
  return { text: `${yes(one, true)}${whom}${headOf(one, when)}有${count}${isList ? `：${listed(withValues(one, rows.slice(0, MANY + 1), table.isSum ? table.values!.slice(0, 1) : steps.map(({ limited }) => limited), own, when))}` : ''}。`, rows }
}

/** "前五名里有谁没办卡": of none it isn't so, which is true of all. */
function tellNone<Row>(one: Understood<Row>, when?: When): string {
  const { steps } = one
  const last = steps.at(-1)
  const others = { ...one, steps: steps.slice(0, -1) }
  const isOfAll = last?.isNot && others.steps.length > 0 && chosen(others, when).length > 0
  return isOfAll ? `${yes(one, false)}${headOf(others, when, '')}都${last.trait!.called}。` : `${yes(one, false)}${noneOf(one, when)}。`
}

/** "他们办卡了没有" */
function tellWhether<Row>(one: Understood<Row>, last: Step<Row>, when?: When): Told<Row> {
  const { table, steps } = one
  const all = chosen({ ...one, steps: steps.filter(step => step !== last) }, when)
  const so = last.narrow(all, when)
  const names = (some: Row[]) => listed(some.map(table.call), FEW)
  const isNot = last.isNot ? last.trait!.called : last.trait!.not ?? `没${last.trait!.called.replace('了', '')}`
  const no = /^[不没停]/.test(isNot) ? '' : '没有，'
  if (all.length === 1) return { text: `${last.isOpposite ? '' : so.length ? '是的，' : no}${names(all)}${so.length ? last.what : isNot}。`, rows: all }
  if (so.length === all.length || !so.length) return { text: `都${so.length ? last.what : isNot}：${names(all)}。`, rows: all }
  return { text: `${so.length}${table.unit[0]}${last.what}：${names(so)}；${all.length - so.length}${table.unit[0]}没有：${names(all.filter(row => !so.includes(row)))}。`, rows: so }
}
