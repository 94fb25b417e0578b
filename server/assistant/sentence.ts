/** What one sentence says by itself: what is looked for, under which conditions, or which fact is asked. */
import type { Sentence } from '../hearing/listener'
import { isNoun } from '../hearing/words'
import { type Notices, town, type TownWish } from './abilities/town'
import { amenities, type Amenity, budgetIn, type Fact, facts, type Order, orders, peopleIn } from './conditions'
import { deeds, type Need, needCalled, vocabulary } from './needs'
import { timeIn, type TimeOfDay } from './time-words'

/** What somebody looks for. */
export interface Search {
  among: 'shops' | 'offers' | 'posts'
  /** The question itself: it chooses among things that answer alike. */
  text: string
  need?: Need
  /** The word that named it, or the need itself where a deed made it. */
  said?: string
  /** What something is done to: the 空调 that is broken. */
  thing?: string
  /** A single thing, which such a shop may have though it doesn't list it. */
  isGood?: boolean
  /** What he wants besides: "送个蛋糕再送束花". */
  also?: Pick<Search, 'need' | 'said' | 'thing' | 'isGood'>
  /** Who is meant where nobody has the thing: "保洁阿姨带不带工具", "买束花去医院看同事". */
  or?: Pick<Search, 'need' | 'said' | 'thing' | 'isGood'>
  /** Only hinted at: "天冷". */
  isHint?: boolean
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
  const meant = unknown.length ? { need: undefined } : needIn(clauses, conditions.map(({ word }) => word))
  // Anybody who mends something is no answer to who mends this.
  const isVague = meant.need?.neighbours.length && !meant.need.found.length && unexplained.some(isNoun)
  const wanted: typeof meant = isVague ? { need: undefined } : meant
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
  const asked = clauses.filter(clause => ASKS.test(clause.join(''))).flat().filter(word => telling.includes(word))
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

/** "对花生过敏", "不要葱", "学校门口", "送医院" and "推着婴儿车" ask for none of these. */
const isShunned = (words: string[], at: number) =>
  /^(?:底下|下面|上面|里面|停|不$)/.test(words[at + 1] ?? '')
  || words[at].length > 1 && ['过敏', '门口', '附近', '旁边', '对面', '隔壁', '楼下', '后面', '那边', '里面', '底下'].includes(words[at + 1])
  || ['不', '不要', '不吃', '别放', '不放', '放', '不能吃', '不喜欢', '不想吃', '不喝', '除了', '不是', '包', '不包', '送到', '送去', '搬到', '着', '是', '推着', '抱着', '带着', '开着', '骑着'].includes(words[at - 1])

/** 水 alone may be anything; "买水" and "没米了" ask for it. */
const isAskedFor = (before = '买') => /[买卖送没有订吃喝换修洗喂遛养给束碗杯斤剪装配开的]$|什么$/.test(before)

/** Here he looks for something. */
const LOOKS = /哪|找(?!个?人)|买|卖|地方|有没(?!$)|谁/
/** Here he says what he wants; the rest tells why. */
const ASKS = /[吗么不没]$|告诉|哪|谁|什么|怎么|多少|几|有没|能不能|可以|想|^要|要(?:个|一|点|买|找)|找|推荐|帮|求|需要|给我|来[个点一份]|买|订/
/** What somebody likes says which present it may be. */
const LIKES = /(?:喜欢|爱)[^ ]{0,4}$/
const LIKED = 3
const UNBOUGHT = 0.5
/** A meal that is asked for counts more than a thing that is only spoken of, and less than what speaks of the meal. */
const ASIDE = 1.3
const A_MEAL = 0.9
const PLACE_ASKED = 6
const isPlaceAsked = (clause: string[], at: number) => /.[店馆房铺摊]$/.test(clause[at]) && /^.{0,3}(?:有没有|(.)不\1|会不会|能不能|是不是)/.test(clause.slice(at + 1).join('')) || /^的?(?:地方|那家|那个店)(?:有没有|(.)不\1|会不会|能不能)/.test(clause.slice(at + 1).join(''))
/** A thing that is asked for counts more than one that is only spoken of. */
const ASKED = 1.5

const JOINS = /^[^吗么]{0,6}(?:和|跟|再|还|加上|顺便|也要|也行|然后|先)[^吗么]{0,6}$/
const isJoined = (text: string, { said: first = '', thing }: Meant, { said: last = '', thing: other }: Meant): boolean => {
  const [start, end] = [text.indexOf(thing ?? first), text.lastIndexOf(other ?? last)]
  return start >= 0 && JOINS.test(text.slice(start + (thing ?? first).length, end))
}

const SCENES = ['医院', '学校和幼儿园', '游乐场和景点', '办事的地方', '银行', '旅馆', '加油站']

interface Meant extends Pick<Search, 'need' | 'said' | 'thing' | 'isGood' | 'isHint'> { weight: number; part: number }

/** What is meant most closely: a thing with what is done to it, a thing, a hint, nearly anything. Of equal ones the last, where Chinese has the head of a phrase. */
function needIn(clauses: string[][], conditions: string[]): Pick<Search, 'need' | 'said' | 'thing' | 'isGood' | 'isHint' | 'also' | 'or'> {
  const doneIn = clauses.map(clause => deeds.in(clause).map(({ means }) => means))
  const isAsking = clauses.map(clause => ASKS.test(clause.join('')))
  // "雨鞋破了 哪里有卖" wants none mended.
  const done = [...doneIn.filter((_, part) => isAsking[part]), ...doneIn.filter((_, part) => !isAsking[part])].flat()
  const meant = clauses.flatMap((clause, part) => clause.flatMap((said, at): Meant[] => {
    const known = isShunned(clause, at) ? undefined : vocabulary.of(said)
    // "我在医院陪护" and "离学校远不远" tell where, and look for neither.
    if (!known || known.means.need && SCENES.includes(known.means.need.name) && /^(?:在|离|从|到|路过|送到|去)$/.test(clause[at - 1] ?? '') && at < clause.length - 1) return []
    const { word, means: { need, rank, thing, isGood } } = known
    const deed = done.find(deed => thing?.[deed])
    // "奶奶想学用手机", "哪里能让手机充个电": nobody buys one there.
    if (thing && !deed && need?.verb === '买' && (done.length || conditions.length)) return []
    const asked = isAsking[part] || deed && isAsking.some((asks, other) => asks && doneIn[other].includes(deed)) ? ASKED : 0
    if (thing && deed && deed !== '买') return [{ need: needCalled(thing[deed]!), said: thing[deed], thing: word, weight: 3 + asked, part }]
    // Who buys a fridge needs nobody to mend one.
    if (thing && deed && needCalled(thing[deed]!) !== need) return [{ need: needCalled(thing[deed]!), said: word, weight: 2 + asked, isGood: true, part }]
    // "剪头发的地方有没有空调", "火锅店养不养猫" ask of the place.
    const place = need && isPlaceAsked(clause, at) ? PLACE_ASKED : 0
    const isMeant = need && !(isGood && done[0] === '修') && !conditions.includes(said) && (said.length > 1 || thing || isAskedFor(clause[at - 1]))
    // "搬家，一张床一个柜子几个箱子" buys no box.
    const goods = isGood && !done.includes('买') ? UNBOUGHT : 0
    const aside = !asked && !deed && need?.verb === '买' && isAsking.includes(true) ? ASIDE : 0
    const liked = LIKES.test(clause.slice(0, at).join('')) && need?.verb === '买' ? LIKED : 0
    return isMeant ? [{ need, said: word, weight: place || (rank > 0 ? rank + asked + liked - goods - aside : asked && need.verb === '吃' ? A_MEAL : rank), isGood: isGood ?? (thing && need.verb === '买'), isHint: rank === 1, part }] : []
  }))
  // Two hints at the same say more than one.
  const weightOf = ({ need, weight, isHint }: Meant) => weight + (isHint ? meant.filter(other => other.need === need).length / 10 : 0)
  const best = meant.reduce<Meant | undefined>((best, one) => !best || weightOf(one) >= weightOf(best) ? one : best, undefined)
  const said = clauses.map(clause => clause.join('')).join(' ')
  const also = best && meant.find(one => one.need !== best.need && one.need?.found.length && one.weight >= Math.floor(best.weight) && !one.isHint && one.said !== best.said && isJoined(said, one, best))
  const or = best && meant.find(one => one.need !== best.need && one.need?.found.length && !one.isHint && (one.part === best.part || one.need.verb === '找' && one.weight >= best.weight - ASKED))
  return { need: best?.need, said: best?.said, thing: best?.thing, isGood: best?.isGood, isHint: best?.isHint, also, or }
}

/** "给它洗个澡要多少钱" after talk of a dog: what is done stands here, and to what stood before. */
export function needGoingOn({ clauses }: Sentence, before: Sentence): Partial<Search> {
  const { thing, ...wanted } = deeds.in(clauses.flat()).length ? needIn([...before.clauses, ...clauses], []) : { thing: undefined }
  return thing ? { thing, ...wanted } : {}
}

export const hasCondition = ({ amenities, order, budget, open }: Search) => amenities.length > 0 || Boolean(order ?? budget ?? open)

/** Says nothing of what it is about: "电话多少", "哪家最便宜". */
export const isBare = ({ need, isHint, strange, notices }: Search) => (!need || isHint || !need.found.length) && !strange.length && !notices
