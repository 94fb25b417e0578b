/** Says what was understood: which kind of answer it is. */
import { dayOf } from '../../core/town-time'
import { dayText } from './aims'
import { sidesOf, tellSides } from './beside'
import { chosen } from './chosen'
import { tellBesideUsual, tellGroups, tellMean, tellShare } from './groups'
import { isMean } from './measure'
import { isTimed, leftWords } from './passed'
import { listed, tellNone, withTold } from './phrases'
import type { Table, Value } from './table'
import { tellAll } from './tell-all'
import { tellFirst } from './tell-first'
import { tellThings } from './things'
import type { Told, Understood } from './understood'
import { isAhead, whenText } from './when'

const FEW = 4

/** What they named and this table can't tell apart; what holds now holds this month, too. */
function missedIn<Row>({ aims: asks, passed, said: { days } }: Understood<Row>): string[] {
  const isTotal = asks.find(({ measure }) => measure?.value)?.measure?.value?.isTotal
  const isNow = (word: string) => days.some(({ name, to }) => name === word && to >= dayOf())
  return passed.flatMap(({ name }) => name && (isTotal ?? !isNow(name)) ? name : [])
}

/** So much of the rest must be understood where somebody or something isn't there. */
const MOSTLY = 0.7
/** "有温泉路小周、爱吃小周，是哪位？" */
const likeIn = <Row>({ like, who }: Table<Row>, name: string) => { const others = like?.(name) ?? []; return others.length ? `；有${listed(others, FEW)}，是${who ? '哪位' : '哪个'}` : '' }

export function tell<Row>(one: Understood<Row>): Told<Row> {
  const { table } = one
  if (one.unknown && one.besides >= MOSTLY) return { text: `没有找到“${one.unknown}”，${table.called}里没有记${likeIn(table, one.unknown)}。`, rows: [] }
  const missed = missedIn(one)
  const isOfNoTime = missed.length > 0 && !table.at || !isTimed(one)
  const whens = isOfNoTime ? [] : one.whens
  const isPair = whens.length === 2 && whens[0].from !== whens[1].from
  const told = { when: isPair ? { ...whens[0], beside: whens[1] } : whens.length === 1 ? whens[0] : undefined, ...tellPlain({ ...one, whens }) }
  const left = one.isDefinite ? [] : leftWords(one)
  if (one.isOfWhole && told.rows.length === 1) return { ...told, text: `${withTold(table.call(told.rows[0]), table.whole!(told.rows[0]))}。` }
  const apart = [...missed, ...one.untold]
  const marks = [
    apart.length > 0 && `${apart.join('、')}的分不出来，只有全部的：`,
    left.length > 0 && `${left.map(word => `“${word}”`).join('')}没算进去，其余的是：`,
  ]
  return { ...told, text: `${marks.filter(Boolean).join('')}${told.text}` }
}

/** "昨天比平时好还是差" */
const BESIDE_USUAL = /[比跟和]平[时常日]|比一般/

/** A setting, or the one row that they name without asking anything of it, is told by what it has. */
function isOfThing<Row>({ table, said: { wants }, named, aims: asks, ranks, steps, grouping }: Understood<Row>): boolean {
  const isNamedAlone = (named.length === 1 || named.length > 1 && !table.values) && !asks.length && !ranks.length && !steps.length && !grouping && !wants.share
  return table.isThing === true || isNamedAlone && (table.whole ?? table.facts) !== undefined
}

/** "哪天收得最多", "哪张券用得多"; who is first among people needs no groups. */
function isOfGroups<Row>({ table, grouping, ranks, goals }: Understood<Row>): boolean {
  // "上次去是哪天" asks of one.
  if (!grouping || ranks.some(({ isOfTime }) => isOfTime)) return false
  return grouping.by !== 'person' || table.at !== undefined || goals.length > 0 || ranks.length > 0 && !ranks[0].value && !table.unit.includes('位')
}

function tellPlain<Row>(one: Understood<Row>): Told<Row> {
  const { table, said: { about, wants }, whens, ranks, aims: asks } = one
  if (isOfThing(one)) return tellThings(one)
  const isShareOfTime = wants.share && !wants.comparison && whens.length === 2
  const sides = isShareOfTime ? [] : sidesOf(one)
  const since = table.since?.()
  const early = since && [...sides, { when: whens.at(0) }].find(({ when }) => when && when.to < since)?.when
  if (early) return { text: `${whenText(early)}没有记录，最早的是${dayText(since)}的。`, rows: [] }
  if (sides.length > 1) return tellSides(one, sides)

  const when = whens.at(0)
  const rows = chosen(one, when)
  if (when && isAhead(when) && !rows.length) return tellNone(one, when)
  if (isOfGroups(one)) return tellGroups(one, rows, when)
  const isOf = (is: (value: Value<Row>) => unknown) => asks.some(({ measure }) => measure?.value && is(measure.value))
  const isOfBusyHours = when?.hours?.part && table.at && /忙|冷清|闲|淡|旺/.test(about) && !ranks.length
  if (isOfBusyHours || wants.share && !isOf(({ unit }) => unit === '%')) return tellShare(one, when)
  if (when?.from && when.to <= dayOf() && table.at && BESIDE_USUAL.test(about)) return tellBesideUsual(one, rows, when)
  const isOfFewEach = isOf(({ isEach }) => isEach) && rows.length <= FEW
  if (isMean(one.said) && !asks.some(({ fact }) => fact) && !isOfFewEach) return tellMean(one, rows, when)
  return ranks.length ? tellFirst(one, rows, when) : tellAll(one, rows, when)
}
