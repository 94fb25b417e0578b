/** What one sentence says by itself: what is looked for, under which conditions, or which fact is asked. */
import type { Sentence } from '../hearing/listener'
import { type Notices, town, type TownWish } from './abilities/town'
import { amenities, type Amenity, budgetIn, type Fact, facts, isParty, type Order, orders } from './conditions'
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
  /** So many that they need a big table. */
  isParty?: boolean
  /** What is asked about it besides: "附近的花店电话多少". */
  fact?: Fact
  /** Another district than the one where the asker is. */
  district?: string
}

export const factIn = (words: string[]): Fact | undefined => facts.in(words)[0]?.means

const NOW = /现在|这会儿|这个点|此刻|还开|开着|没关门|还开门/

export function searchIn(text: string, { words, strange, names }: Sentence, wish?: TownWish): Search {
  const wanted = needIn(words)
  // Who has his dog washed looks for no place that lets it in.
  const conditions = amenities.in(words.filter(word => word !== wanted.thing))
  const { offers, notices } = town[wish ?? 'search']
  return {
    among: notices ? 'posts' : offers ? 'offers' : 'shops',
    text,
    notices,
    ...wanted,
    strange,
    names,
    amenities: [...new Set(conditions.map(({ means }) => means))],
    order: orders.in(words)[0]?.means,
    budget: budgetIn(text),
    open: timeIn(text) ?? (NOW.test(text) ? 'now' : undefined),
    isParty: isParty(text),
    fact: factIn(words),
  }
}

/** "对花生过敏", "不要葱", "学校门口" and "送医院" ask for none of these. */
const isShunned = (words: string[], at: number) =>
  words[at].length > 1 && ['过敏', '门口', '附近', '旁边', '对面', '隔壁', '楼下', '后面', '那边'].includes(words[at + 1]) || ['不', '不要', '不吃', '别放', '不放', '不能吃', '不喜欢', '不想吃', '不喝', '除了', '不是', '送到', '送去', '搬到'].includes(words[at - 1])

/** 水 alone may be anything; "买水" and "没米了" ask for it. */
const isAskedFor = (before = '买') => /[买卖送没有订吃喝换修洗喂遛养给束碗杯斤剪装配开的]$|什么$/.test(before)

/** What is meant most closely: a thing with what is done to it, a thing, a hint, nearly anything. Of equal ones the last, where Chinese has the head of a phrase. */
function needIn(words: string[]): Pick<Search, 'need' | 'said' | 'thing' | 'isGood' | 'isHint'> {
  const done = deeds.in(words).map(({ means }) => means)
  const meant = words.flatMap((said, at) => {
    const known = isShunned(words, at) ? undefined : vocabulary.of(said)
    if (!known) return []
    const { word, means: { need, rank, thing, isGood } } = known
    const deed = done.find(deed => thing?.[deed])
    if (thing && deed && deed !== '买') return { need: needCalled(thing[deed]!), said: thing[deed], thing: word, weight: 3 }
    // Who buys a fridge needs nobody to mend one.
    if (thing && deed && needCalled(thing[deed]!) !== need) return { need: needCalled(thing[deed]!), said: word, weight: 2, isGood: true }
    const isMeant = need && (said.length > 1 || thing || isAskedFor(words[at - 1]))
    return isMeant ? { need, said: word, weight: rank, isGood: isGood ?? (thing && need.verb === '买'), isHint: rank === 1 } : []
  })
  // Two hints at the same say more than one.
  const weightOf = ({ need, weight, isHint }: typeof meant[number]) => weight + (isHint ? meant.filter(other => other.need === need).length / 10 : 0)
  const best = meant.reduce<typeof meant[number] | undefined>((best, one) => !best || weightOf(one) >= weightOf(best) ? one : best, undefined)
  return best ?? { need: undefined }
}

export const hasCondition = ({ amenities, order, budget, open }: Search) => amenities.length > 0 || Boolean(order ?? budget ?? open)

/** Says nothing of what it is about: "电话多少", "哪家最便宜". */
export const isBare = ({ need, isHint, strange, notices }: Search) => (!need || isHint || !need.found.length) && !strange.length && !notices
