/** What one sentence says by itself: what is looked for, under which conditions, or which fact is asked. */
import type { Sentence } from '../hearing/listener'
import { isNoun } from '../hearing/words'
import { type Notices, town, type TownWish } from './abilities/town'
import { amenities, type Amenity, budgetIn, type Fact, facts, type Order, orders, peopleIn } from './conditions'
import { deeds, vocabulary } from './needs'
import { timeIn, type TimeOfDay } from './time-words'
import { asks, wantedIn, type Wishes } from './wanted'

/** What somebody looks for. */
export interface Search extends Wishes {
  among: 'shops' | 'offers' | 'posts'
  /** The question itself: it chooses among things that answer alike. */
  text: string
  /** Words that no table knows. */
  strange: string[]
  /** Words side by side that the town's records may know as a name, the longest first: 磨菜刀, 菜刀. */
  names: string[]
  notices?: Notices
  amenities: Amenity[]
  order?: Order
  /** The most that it may cost, in yuan. */
  budget?: number
  open?: 'now' | TimeOfDay
  /** How many come. */
  people?: number
  /** What is asked about it besides: "附近的花店电话多少". */
  fact?: Fact
  /** What else it should have or allow, as he put it: "不放香菜". */
  demands: string[]
  /** All that he says besides naming it: a shop's own words may answer it. */
  details: string[]
  /** Another district than the one where the asker is. */
  district?: string
}

export const factIn = (words: string[]): Fact | undefined => facts.in(words)[0]?.means

const NOW = /现在|这会儿|这个点|此刻|还开|开着|没关门|还开门/

export function searchIn(text: string, sentence: Sentence, wish?: TownWish): Search {
  const { words, clauses, strange, names, telling, unexplained } = sentence
  const conditions = amenities.in(words)
  const asked = clauses.filter(clause => LOOKS.test(clause.join('')))
  const unknown = asked.length < clauses.length && !asked.some(clause => clause.some(word => vocabulary.of(word) || (deeds.get(word) ?? '买') !== '买' || amenities.get(word))) ? asked.flat().filter(word => word.length > 1 && unexplained.includes(word)) : []
  // "下个月要结婚，想找个地方化妆" looks for no wedding.
  const meant: Wishes = unknown.length ? {} : wantedIn(clauses, conditions.map(({ word }) => word))
  // Anybody who mends something is no answer to who mends this.
  const isVague = meant.need?.neighbours.length && !meant.need.found.length && unexplained.some(isNoun)
  const wanted: Wishes = isVague ? {} : meant
  const { offers, notices } = town[wish ?? 'search']
  const [people, budget] = [peopleIn(text), budgetIn(text)]
  // Who comes to the house needs no seats and no car park.
  const comesHome = wanted.need?.verb === '找' && wanted.need.neighbours.length > 0
  const isOpen = (word: string) => strange.includes(word) || unexplained.includes(word) || vocabulary.get(word)?.isGood === true && word !== wanted.said
  return {
    among: notices ? 'posts' : offers ? 'offers' : 'shops',
    text,
    notices,
    ...wanted,
    strange: unknown.length ? unknown : strange,
    names,
    // Who has his dog washed looks for no place that lets it in.
    amenities: [...new Set(conditions.filter(({ word, means }) => word !== wanted.thing && !(comesHome && means !== AT_HOME)).map(({ means }) => means))],
    order: orders.in(words)[0]?.means,
    budget: people && budget && !/人均|每人|一个人/.test(text) ? budget / people : budget,
    open: timeIn(text) ?? (NOW.test(text) ? 'now' : undefined),
    people,
    fact: factIn(words),
    demands: clauses.flatMap(clause => demandsIn(clause, isOpen)).filter(demand => ![wanted.said, wanted.thing].some(word => word && demand.includes(word))),
    details: detailsIn(clauses, telling).filter(word => !wanted.said?.includes(word) && !COMMON.test(word) && !isRefused(words, word)),
  }
}

const AT_HOME = amenities.get('能上门')

/** Stands in what any shop writes. */
const COMMON = /^(?:吃|喝|买|卖|找|做|用|开|点|好|店|家|钱|送|想吃|想喝|想买|吃饭|多少钱|哪家|推荐|附近|老板|师傅|天亮|早上|晚上|中午|地方|时间|家里)$/

/** "不用排队的" is no praise for a shop where people queue. */
const isRefused = (words: string[], word: string) => /^(?:不|不用|不要|不想|别|没有?|怕|不能)$/.test(words[words.indexOf(word) - 1] ?? '')

/** What he asks says more than what he tells before it. */
function detailsIn(clauses: string[][], telling: string[]): string[] {
  const asked = clauses.filter(clause => asks(clause)).flat().filter(word => telling.includes(word))
  return asked.length ? asked : telling
}

const DEMANDS = /^(?:能不能|可不可以|可以|能|不要|不想|不|别|没|最好|自己|要|有没有)$/
const ENDS = /^(?:的|吗|么|或|和)$/

/** From "能" or "不" to the end of what should be or not be, where no table knows it. */
function demandsIn(clause: string[], isOpen: (word: string) => boolean): string[] {
  const start = clause.findLastIndex((word, at) => at < clause.length - 1 && DEMANDS.test(word))
  // "要不要等位" asks, and wishes nothing.
  if (start < 0 || clause[start - 1] === '要') return []
  const length = clause.slice(start + 1).findIndex(word => ENDS.test(word))
  const said = clause.slice(start, length < 0 ? undefined : start + 1 + length)
  return said.some(word => isOpen(word) && isNoun(word)) ? [said.join('').replace(/^(?:能不能|可不可以|有没有|最好|要)/, '')] : []
}

/** Here he looks for something. */
const LOOKS = /哪|找(?!个?人)|买|卖|地方|有没(?!$)|谁/

/** "给它洗个澡要多少钱" after talk of a dog: what is done stands here, and to what stood before. */
export function needGoingOn({ clauses }: Sentence, before: Sentence): Partial<Search> {
  const { thing, ...wanted } = deeds.in(clauses.flat()).length ? wantedIn([...before.clauses, ...clauses], []) : { thing: undefined }
  return thing ? { thing, ...wanted } : {}
}

export const hasCondition = ({ amenities, order, budget, open }: Search) => amenities.length > 0 || Boolean(order ?? budget ?? open)

/** Says nothing of what it is about: "电话多少", "哪家最便宜". */
export const isBare = ({ need, isHint, strange, notices }: Search) => (!need || isHint || !need.found.length) && !strange.length && !notices
