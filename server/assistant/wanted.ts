/** Which of all things that a sentence names is wanted: what is asked for counts more than what is only spoken of. */
import { deeds, type Meaning, type Need, needCalled, vocabulary } from './needs'

export interface Wanted {
  need?: Need
  /** The word that named it, or the need itself where a deed made it. */
  said?: string
  /** What something is done to: the 空调 that is broken. */
  thing?: string
  /** A single thing, which such a shop may have though it doesn't list it. */
  isGood?: boolean
  /** Only hinted at: "天冷". */
  isHint?: boolean
}

interface Named extends Wanted { weight: number; /** The clause that names it. */ part: number }

/** How much it speaks for something that … */
const weights = {
  /** … a thing is named with what is done to it: "空调坏了". */
  done: 3,
  bought: 2,
  /** … he asks for it, and doesn't only tell why. */
  asked: 1.5,
  /** … somebody likes it who is to get a present. */
  liked: 3,
  /** … it is the place that he asks about: "火锅店养不养猫". */
  place: 6,
  /** … it could be any meal: that is less than a hint of what to eat. */
  meal: 0.9,
  /** … it is a single thing, and nobody buys: "搬家，几个箱子". */
  unbought: -0.5,
  /** … something to buy is named beside what he asks: "我手机没电了，哪里能吃饭". */
  aside: -1.3,
}

/** Here he says what he wants; the rest tells why. */
const ASKS = /[吗么不没]$|告诉|哪|谁|什么|怎么|多少|几|有没|能不能|可以|想|^要|要(?:个|一|点|买|找)|找|推荐|帮|求|需要|给我|来[个点一份]|买|订/
export const asks = (clause: string[]) => ASKS.test(clause.join(''))

const NEARBY = ['过敏', '门口', '附近', '旁边', '对面', '隔壁', '楼下', '后面', '那边', '里面', '底下']
const REFUSED = ['不', '不要', '不吃', '别放', '不放', '放', '不能吃', '不喜欢', '不想吃', '不喝', '除了', '不是', '包', '不包']
const ON_THE_WAY = ['送到', '送去', '搬到', '着', '是', '推着', '抱着', '带着', '开着', '骑着']

/** "对花生过敏", "不要葱", "学校门口", "送医院" and "推着婴儿车" ask for none of these. */
const isShunned = (clause: string[], at: number) =>
  /^(?:底下|下面|上面|里面|停|不$)/.test(clause[at + 1] ?? '')
  || clause[at].length > 1 && NEARBY.includes(clause[at + 1])
  || [...REFUSED, ...ON_THE_WAY].includes(clause[at - 1])

const scenes = ['医院', '学校和幼儿园', '游乐场和景点', '办事的地方', '银行', '旅馆', '加油站']

/** "我在医院陪护" and "离学校远不远" tell where, and look for neither. */
const isScene = ({ need }: Meaning, clause: string[], at: number) =>
  need !== undefined && scenes.includes(need.name) && /^(?:在|离|从|到|路过|送到|去)$/.test(clause[at - 1] ?? '') && at < clause.length - 1

/** 水 alone may be anything; "买水" and "没米了" ask for it. */
const isAskedFor = (before = '买') => /[买卖送没有订吃喝换修洗喂遛养给束碗杯斤剪装配开的]$|什么$/.test(before)

const WHETHER = '有没有|(.)不\\1|会不会|能不能|是不是'
const OF_SHOP = new RegExp(`^.{0,3}(?:${WHETHER})`)
const OF_PLACE = new RegExp(`^的?(?:地方|那家|那个店)(?:${WHETHER})`)

/** "剪头发的地方有没有空调", "火锅店养不养猫" */
function isPlaceAsked(clause: string[], at: number): boolean {
  const rest = clause.slice(at + 1).join('')
  return /.[店馆房铺摊]$/.test(clause[at]) && OF_SHOP.test(rest) || OF_PLACE.test(rest)
}

const LIKES = /(?:喜欢|爱)[^ ]{0,4}$/

/** All that the clauses name, each with what speaks for it. `conditions` are words that say how it should be. */
function namedIn(clauses: string[][], conditions: string[]): Named[] {
  const isAsking = clauses.map(asks)
  const doneIn = clauses.map(clause => deeds.in(clause).map(({ means }) => means))
  // "雨鞋破了 哪里有卖" wants none mended: the deed that is asked for comes first.
  const done = [true, false].flatMap(asking => doneIn.filter((_, part) => isAsking[part] === asking)).flat()

  return clauses.flatMap((clause, part) => clause.flatMap((word, at): Named[] => {
    const known = isShunned(clause, at) ? undefined : vocabulary.of(word)
    if (!known || isScene(known.means, clause, at)) return []
    const { word: said, means: { need, rank, thing, isGood } } = known
    const deed = done.find(deed => thing?.[deed])
    // "奶奶想学用手机", "哪里能让手机充个电": nobody buys one there.
    if (thing && !deed && need?.verb === '买' && (done.length || conditions.length)) return []
    const isAsked = isAsking[part] || deed !== undefined && isAsking.some((asking, other) => asking && doneIn[other].includes(deed))
    const asked = isAsked ? weights.asked : 0
    if (thing && deed && deed !== '买') return [{ need: needCalled(thing[deed]!), said: thing[deed], thing: said, weight: weights.done + asked, part }]
    // Who buys a fridge needs nobody to mend one.
    if (thing && deed && needCalled(thing[deed]!) !== need) return [{ need: needCalled(thing[deed]!), said, weight: weights.bought + asked, isGood: true, part }]

    if (!need || isGood && done[0] === '修' || conditions.includes(word) || word.length === 1 && !thing && !isAskedFor(clause[at - 1])) return []
    const named = { need, said, isGood: isGood ?? (thing && need.verb === '买'), isHint: rank === 1, part }
    if (isPlaceAsked(clause, at)) return [{ ...named, weight: weights.place }]
    if (rank <= 0) return [{ ...named, weight: isAsked && need.verb === '吃' ? weights.meal : rank }]
    const isBought = need.verb === '买'
    return [{
      ...named,
      weight: rank + asked
        + (isGood && !done.includes('买') ? weights.unbought : 0)
        + (isBought && !isAsked && !deed && isAsking.includes(true) ? weights.aside : 0)
        + (isBought && LIKES.test(clause.slice(0, at).join('')) ? weights.liked : 0),
    }]
  }))
}

const JOINS = /^[^吗么]{0,6}(?:和|跟|再|还|加上|顺便|也要|也行|然后|先)[^吗么]{0,6}$/

function isJoined(text: string, first: Named, last: Named): boolean {
  const [one, other] = [first, last].map(({ thing, said = '' }) => thing ?? said)
  const start = text.indexOf(one)
  return start >= 0 && JOINS.test(text.slice(start + one.length, text.lastIndexOf(other)))
}

export interface Wishes extends Wanted {
  /** What he wants besides: "送个蛋糕再送束花". */
  also?: Wanted
  /** What is meant where nobody has that: "保洁阿姨带不带工具", "买束花去医院看同事". */
  or?: Wanted
}

/** What is meant most closely. Of equal ones the last, where Chinese has the head of a phrase. */
export function wantedIn(clauses: string[][], conditions: string[]): Wishes {
  const named = namedIn(clauses, conditions)
  // Two hints at the same say more than one.
  const weightOf = ({ need, weight, isHint }: Named) => weight + (isHint ? named.filter(other => other.need === need).length / 10 : 0)
  const best = named.reduce<Named | undefined>((best, one) => !best || weightOf(one) >= weightOf(best) ? one : best, undefined)
  if (!best) return { need: undefined }
  const text = clauses.map(clause => clause.join('')).join(' ')
  const others = named.filter(({ need, isHint }) => need !== best.need && need?.found.length && !isHint)
  const { need, said, thing, isGood, isHint } = best
  return {
    need, said, thing, isGood, isHint,
    also: others.find(one => one.weight >= Math.floor(best.weight) && one.said !== said && isJoined(text, one, best)),
    or: others.find(one => one.part === best.part || one.need?.verb === '找' && one.weight >= best.weight - weights.asked),
  }
}
