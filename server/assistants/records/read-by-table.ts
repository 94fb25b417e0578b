/** Reads a question by the words of one table: whom and what it means, which of them, and what it wants to know. */
import { keptWith } from '../../core/kept-with'
import type { Limit } from '../../tools/hearing/limits'
import { type Period, TAKEN } from '../../tools/hearing/period'
import { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { isNoun, personIn } from '../../tools/hearing/words'
import { aimsIn, byPerson, groupingIn } from './aims'
import { type Bound, boundsIn, limitedBy } from './bounds'
import { speaksOfStanding } from './chosen'
import { isDaily, nearest, sumOf } from './measure'
import { leftOut, writtenIn } from './others'
import { passedOver, unknownIn } from './passed'
import { first, ranksIn } from './ranks'
import type { PersonId, Table } from './table'
import { timesOf, wholeDays } from './times'
import { traitsIn } from './traits'
import type { Before, Grouping, Rank, Step, Understood } from './understood'
import { EVER, type When } from './when'

/** Every table is asked about the same thousands. */
const keep = keptWith<Set<PersonId>>()

/** "老徐昨天付了多少": of whatever has its person, those of this one, or of whom was just told. */
function ofPeople<Row>({ who, people, isSum }: Table<Row>, { about }: Said, reading: Reading, { people: before, whom }: Before<Row>): Step<Row>[] {
  if (!who) return []
  const named = people?.(about) ?? []
  const ids = before && !named.length ? keep(before, '', () => new Set(before)) : new Set(named.flatMap(({ rows }) => rows))
  if (!ids.size) return []
  for (const { at, called } of named) reading.mark(at, at + called.length)
  const names = named.map(({ name, called }) => name ?? called).filter(Boolean).join('和') || (named.length ? '' : whom ?? '')
  const isPayer = isSum && names !== '' && !named.some(({ name }) => name !== undefined)
  return [{ at: named.at(0)?.at ?? 0, isPerson: true, whom: names, what: `${names}${isPayer ? '付的' : ''}`, narrow: rows => rows.filter(row => ids.has(who(row))) }]
}

/** By what the rows are put together, unless a mean or a fact is asked of them. */
function groupedBy<Row>(table: Table<Row>, { about, wants }: Said, isOfSome: boolean): Grouping<Row> | undefined {
  const isMean = wants.usual && !/哪|几点|什么时候/.test(about)
  const isOfFact = (isOfSome || !wants.best) && table.facts?.some(({ said }) => said.test(about))
  return isMean || isOfFact ? undefined : groupingIn(table, about)
}

/** Of single sums, not of what they make together: "有没有超过五百的单子". */
const ofRows = ({ about }: Said, { end }: Limit) => /^(?:元|块钱?)?(?:以[上下])?的/.test(about.slice(end)) || /[几一哪][笔单]|单子|一次/.test(about)

const WHY = /怎么|为什么|咋/
const SHARE = /占[了比]?|几成|百分之?|率/
/** "都叫什么名字" */
const CALLED = /都?叫(?:什么|啥)(?:名字)?/
/** "有没有人说…" */
const ANYBODY = /有(?:没有)?(?:客?人|顾客)/
/** Whatever is asked of a thing that is told whole. */
const HOW_IT_STANDS = /套餐|打?电话|[开关]门|放假|春节|提前|提早|满|门槛|优惠|能用|自动|音量|公里|范围|什么|啥|多少|几|谁|哪|多[大久远]|怎么|为什么|时候|[开关停断通批出][着了过错]*|正常|结果|到期|过期|有效|还[有剩]|余额|账户|花|用|送|买|钱|写|说|内容|叫|在/
/** Said of anything that is set beside another. */
const MORE = /变?[多少高低好差快慢涨跌升降增减强弱掉][了些点]?/
const SUM = /加起来|[加算合]在?一起|总共|合计|总计|合起来/

/** Which times are meant: those of whom was told have theirs already. */
function whensOf<Row>(table: Table<Row>, said: Said, free: Period[], { rows, when }: Before<Row>, { ranks, grouping, ...asked }: Pick<Understood<Row>, 'ranks'> & { grouping?: Grouping<Row>; isLong: boolean; isOfPerson: boolean }): When[] {
  const namesNone = !said.days.length && !said.hours && !said.weekdays && !said.sides.length
  const own = () => timesOf(table, said, free, asked)
  // "比前天多还是少" sets beside it the time that was told.
  if (when && when.from !== EVER.from && free.length === 1 && said.wants.comparison && said.days.length === 1) return [when, ...own()]
  if (!namesNone || !when && !rows) return own()
  if (!when || !(table.at ?? rows ?? table.values?.some(({ during }) => during))) return []
  // "哪天最忙" is asked of more than one day, "一般几点最忙" too, "几点最忙" of all hours, and the last one may have been at any time.
  if (grouping?.isTime && (grouping.by !== 'hour' || said.wants.usual) && when.from === when.to || ranks.some(({ isOfTime }) => isOfTime)) return own()
  const { beside, ...same } = grouping?.by === 'hour' ? { ...when, hours: undefined } : when
  const { comparison, difference, expects } = said.wants
  return beside && (comparison || difference || expects) ? [same, beside] : [same]
}

/** "糖度" is told by "三分糖". */
const speaksOf = (text: string, words: string[]) => words.some(word => text.includes(word) || Array.from(word).some(sign => isNoun(sign) && text.includes(sign)))

/** So much all that is known of one thing explains of whatever is asked of it. */
const WHOLE = 0.7

export function readByTable<Row>(table: Table<Row>, whole: Said, before: Before<Row> = {}): Understood<Row> {
  const { rows: base } = before
  const untold = table.untold ? Array.from(whole.about.matchAll(new RegExp(table.untold, 'g')), ([words]) => words) : []
  const said = { ...whole, about: untold.reduce((rest, words) => rest.replace(words, TAKEN.repeat(words.length)), whole.about) }
  const reading = new Reading(said.about)
  const own = table.named?.(said.about) ?? []
  for (const { at, called } of own) reading.mark(at, at + called.length)
  const named = own.length ? own : before.named ?? []
  const people = ofPeople(table, said, reading, before)

  // Who reads first takes the words.
  const bounds = boundsIn(table, said, reading)
  const ranks = ranksIn(table, said, reading)
  const { steps: traits, free } = traitsIn(table, said, reading)
  const { asks, isMissed: isUncounted } = aimsIn(table, said, reading)

  const isElsewhere = table.elsewhere !== undefined && reading.copy().take(table.elsewhere) !== undefined
  // "来过十次以上的": of what happened it is counted who did it so often.
  const isOften = Boolean(table.at && table.who && said.limit?.isTimes && !table.values?.some(({ unit }) => unit.includes('次')))
  const grouping = groupedBy(table, said, base !== undefined) ?? (isOften ? byPerson(table) : undefined)
  const known = [
    grouping?.words, table.said, ...ranks.map(({ value }) => value?.said),
    said.wants.share && SHARE, said.wants.sum && SUM, named.length > 1 && /加/, table.isThing && table.whole && HOW_IT_STANDS, (said.sides.length > 0 || said.wants.comparison || said.wants.difference || said.wants.expects || WHY.test(said.about)) && MORE, said.wants.names && CALLED, table.who && ANYBODY,
  ]
  for (const words of known) if (words) reading.cover(words)
  // "卖得怎么样"
  const general = isUncounted || asks.some(({ measure }) => measure) || ranks.length || grouping ? undefined : nearest(table.values ?? [], said.about, 0, said.about.length)
  if (general) reading.cover(general.said)
  const isOfKnown = table.isThing || base !== undefined || named.length > 0 || /怎么样|如何/.test(said.about)
  if (general && !asks.length && !traits.length && !table.at && isOfKnown) asks.push({ at: 0, measure: sumOf(general) })
  const written = writtenIn(table, reading, traits.length > 0)

  const isOfDays = isDaily(table, said)
  const isLong = isOfDays || grouping?.isTime === true || said.wants.share || traits.length > 0
  const whens = whensOf(table, said, free, before, { ranks, grouping, isLong, isOfPerson: people.some(({ what }) => what !== '') })
  const isOfEach = ({ limit }: Bound<Row>) => !grouping?.isTime && !isOften && (!table.isSum || ofRows(said, limit))
  const limited = bounds.flatMap(bound => bound.value && isOfEach(bound) ? [limitedBy(bound.limit, bound.value, whens.at(0))] : [])
  // "前五名里有谁没办卡" chooses first.
  const isChoice = ({ at, count }: Rank<Row>) => count > 1 && traits.some(step => step.at > at)
  const few = ranks.filter(isChoice).map((rank): Step<Row> => ({
    at: rank.at, what: `${rank.isLeast ? rank.value?.least : rank.value?.most}的${rank.count}${table.unit[0]}`, narrow: rows => first(rows, rank, whens.at(0)),
  }))
  const except = said.without ? leftOut(table, said.without) : undefined
  // "按用掉的比例算，哪张最好"
  const asked = asks.find(({ measure }) => measure?.value)?.measure?.value
  const left = reading.left()
  const unknown = named.length || base || people.length ? undefined : unknownIn({ table, said, left })
  const besides = reading.copy()
  if (unknown) besides.mark(said.about.indexOf(unknown), said.about.indexOf(unknown) + unknown.length)
  // "有没有压着卖不动的" wants no count of all there are.
  const isIdle = said.wants.yesNo && !table.at && !table.isThing && !named.length && !traits.length && !asks.length && !ranks.length && !people.length && !written.length && !base
  const isCompared = whens.length > 1 || said.wants.comparison || said.wants.expects !== undefined
  // "是堂食还是外卖" needs two to choose between.
  const lacksChoice = /还是/.test(said.about) && !table.isThing && !isCompared && !said.sides.length && named.length < 2 && traits.length < 2
  // "上次是什么时候做的" asks of those that were told what nobody noted.
  const asksNothing = (base ?? before.named) !== undefined && !said.wants.names && ![own, asks, ranks, traits, people, written].some(found => found.length) && !grouping
  // Of one thing all is told, where that speaks of what else they ask.
  const meant = named.length ? named.flatMap(({ rows }) => rows) : base ?? []
  const isOfOne = meant.length === 1 && !ranks.length && !traits.length && !grouping && !asks.some(({ measure }) => measure?.value?.during)
  const isOfWhole = isOfOne && table.whole !== undefined && (left.length ? speaksOf(table.whole(meant[0]), left) : !asks.length)
  const [least, isMissed] = isOfWhole ? [WHOLE, false] : [0, isUncounted && !(table.isThing && table.whole)]
  const namesAny = table.said.test(said.about) || grouping !== undefined || base !== undefined
    || [ranks, named, people].some(found => found.length) || traits.some(({ trait }) => trait?.isName)
  return {
    table, said, base, named, aims: asks, grouping, untold, isOfWhole,
    explained: Math.max(reading.explained(), least), left, unknown, besides: Math.max(besides.explained(), least),
    isNamed: named.length > 0 || table.said.test(said.about),
    isOfAll: !table.at && !table.isThing && !namesAny && !left.length && !personIn(said.about),
    isVague: !isOfWhole && (isIdle || lacksChoice || asksNothing),
    isOfStanding: !base && speaksOfStanding(table, said.about, traits, whens),
    isDefinite: /那[个条张位笔次封]/.test(said.about) || written.length > 0 && /(?:没有?|吗)$/.test(said.about),
    // "总觉得冷清" looks for no payment.
    ranks: ranks.filter(rank => !isChoice(rank) && (grouping || rank.value?.unit !== '')).map(rank => rank.isOfTime ? rank : { ...rank, value: rank.value ?? asked }),
    whens: whens.map(when => isOfDays ? wholeDays(table, when) : when),
    goals: bounds.filter(bound => !bound.value || !isOfEach(bound)).map(({ limit }) => limit),
    steps: [...except ? [except] : [], ...people, ...[...traits, ...written, ...limited, ...few].sort((a, b) => a.at - b.at)],
    passed: passedOver({ table, said, named, grouping, untold, aims: asks, ranks, steps: [...traits, ...limited], whens, free, leavesOut: except !== undefined, isMissed, isElsewhere }),
  }
}
