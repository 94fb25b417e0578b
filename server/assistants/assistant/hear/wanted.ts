/** Which wares a sentence means, how many of each, of which kind and with what. The one that explains most of its words comes first, and no word means two. */
import type { ProductChoice } from '../../../catalog/products/tables'
import { amenities } from '../../../tools/hearing/conditions'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { isParticular, type Need, needOf } from '../../../tools/hearing/needs'
import { NUMBER } from '../../../tools/hearing/numbers'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import { packsOf } from '../find/prices'
import type { Ware } from '../find/wares'
import { type Extra, extrasIn, ofSpecs, specsIn } from './choices'
import { type Count, countOf, eachIn, inFigures, UNIT } from './counts'
import { type Placed, placed, type Places, placesOf, without, worksIn } from './places'

export interface Wanted extends Count {
  ware: Ware
  /** The kind that they chose: 大盒. */
  spec?: ProductChoice
  extras: Extra[]
  /** Where their words for it begin in the sentence. */
  at: number
  /** They named its kind alone. */
  isOfKind?: boolean
}

/** A word for a kind of things, and how shops write of it: 剪头 is 剪发. */
interface Kind { word: string; places: number[]; found: string[]; isWork: boolean }

interface Sentence { text: string; kinds: Kind[]; /** What the whole sentence is about. */ need?: Need; measures: Measure[]; qualities: string[] }

const blank = (said: string) => ' '.repeat(said.length)
/** A card is no thing that one buys with it: "推拿卡里的钱". What only counts names nothing either. */
const NO_WARE = new RegExp(`[^ ]{1,4}卡(?=里|的?钱|有|还|剩|够|余额|到期|过期)|(?:\\d+|${NUMBER}|几)(?:${UNIT}|[位口]?人|[块元])(?![卡餐])|满\\d+减\\d+|今日(?!花)|比$|[开关]门|开着|营业|什么|怎么|哪里|多少|附近|地方|适合|推荐|有没有|可以|今天|明天|现在|周末|晚上|早上|中午|下午|一下|最近|朋友|老人|服务|上门|社区|帖子`, 'g')

const SHORTEST = 2
const ANIMAL = /[狗猫]|宠物|泰迪|金毛/
/** "一束花" wants one, whichever. */
const COUNTED = new RegExp(`\\d${UNIT}(?!人)[^ \\d]{0,1}$`)
/** So many words may make one turn. */
const TURN = 4

/** Part by part, whatever counts stand between: "搞四个小时卫生" is 搞卫生. */
function kindsIn(text: string, rest: string): Kind[] {
  const parts = Array.from(text.matchAll(/[^ 加和跟与再还比]+/g), ({ 0: part, index }) => Array.from(part, (_, at) => index + at).filter(at => rest[at] !== ' '))
  return parts.flatMap(places => {
    const kinds: Kind[] = []
    const words = placed(places.map(at => rest[at]).join(''))
    for (let start = 0; start < words.length; start++) {
      for (let end = Math.min(start + TURN, words.length); end > start; end--) {
        const word = words.slice(start, end).map(({ word }) => word).join('')
        const need = needOf(word)
        // 橙子 is fruit, and still no apple.
        if (!need?.found.length || need.verb !== '找' && isParticular(need, word) || /[店馆房铺]$/.test(word)) continue
        kinds.push({ word, places: places.slice(words[start].at, words[start].at + word.length), found: need.found, isWork: need.verb === '找' })
        start = end - 1
      }
    }
    return kinds
  })
}

const isOf = ({ name, category, sells }: Ware, { found }: Pick<Kind, 'found'>) => found.some(word => `${name},${category},${sells}`.includes(word))

interface Weighed {
  ware: Ware
  places: Places
  weight: number
  isOfKind: boolean
  /** Enough is said of it to be no chance. */
  isMeant: boolean
}

/** How much a word for its kind tells, beside its own name, and how much what is said of it. */
const [KIND, TOLD, OTHER] = [0.6, 0.5, 3]

/** What of the sentence speaks of this ware. */
function weigh(ware: Ware, rest: string, words: Placed[], { text, kinds, need, measures, qualities }: Sentence, chosen: Wanted[]): Weighed | undefined {
  // Who takes a shower after sport is no dog.
  if (ANIMAL.test(ware.called) && !ANIMAL.test(text)) return undefined
  const called = placesOf(ware.called, words, rest)
  // 泡脚 is no 修脚.
  // For whom it is names nothing yet.
  const isForWhom = Array.from(called, at => rest[at]).join('') === '小孩'
  const byName: Places = isForWhom || called.size < SHORTEST && !isDone(ware, text) ? new Set() : called
  const ofKind = kinds.filter(kind => rest[kind.places[0]] !== ' ' && isOf(ware, kind))
  const ofShelf = words.filter(({ word }) => word.length >= SHORTEST && ware.category.includes(word)).map(({ word, at }): Kind => ({ word, places: Array.from(word, (_, index) => at + index), found: [], isWork: false }))
  // Of two words for the kind only one speaks of this ware.
  const kin = [...ofKind, ...ofShelf].filter(({ places }) => places.some(place => byName.has(place))).concat(byName.size < SHORTEST ? [...ofKind, ...ofShelf].filter(({ isWork }) => isWork || !byName.size) : []).slice(0, 1)
  const isServed = need !== undefined && need.verb === '找' && isOf(ware, need)
  if (byName.size + kin.length === 0 && !isServed) return undefined
  const counted = ware.per && new RegExp(`\\d${ware.per}`).test(text) ? 1 : 0
  const held = packsOf(ware).some(({ holds, unit }) => holds > 1 && unit && new RegExp(`(?<!\\d)${holds}${unit}(?!人|[成大老]人|小孩)`).test(text))
  const chosenOf = specsIn(ware, text).length ? 1 : 0
  const isCounted = kin.some(kind => COUNTED.test(text.slice(0, kind.places[0])) && !chosen.some(one => isOf(one.ware, kind)))
  const isMeant = byName.size >= SHORTEST && isNamed(ware, byName, rest, text, chosen)
    || !ware.card && isDone(ware, text, [...kin, ...need ? [need] : []]) && ((held || isCounted || counted + chosenOf > 0) && byName.size + kin.length > 0 || kin.some(({ isWork }) => isWork) && ware.type !== 4 || isServed && ware.type !== 4 && !chosen.length)
  // Two words for one kind name one ware.
  const isAgain = chosen.some(one => ware.type !== 4 && one.ware.category === ware.category && isOneWord(text.slice(one.at, Math.min(...byName)))) || byName.size + counted === 0 && chosen.some(one => one.ware.shopId === ware.shopId && (one.isOfKind || !kin.some(({ word }) => worksIn(word).length)))
    || byName.size < SHORTEST && !isCounted && counted === 0 && chosen.length > 0 && !chosen.some(one => one.ware.shopId === ware.shopId) && !/[加再和跟与还][^ ]{0,3}$/.test(text.slice(0, Math.min(...byName, ...kin.flatMap(({ places }) => places))))
  const byKind = kin.flatMap(({ places }) => places).filter(place => !byName.has(place))
  const isForOthers = ware.called.includes('小孩') && !text.includes('小孩')
  const miss = isForOthers ? 'other' : missed(measuresIn(`${ware.called} ${ware.description}`), measures)
  const told = words.filter(({ word }) => word.length >= SHORTEST && isNoun(word) && ware.description.includes(word)).length + qualities.filter(word => ware.description.includes(word)).length
  return {
    ware, places: new Set([...byName, ...byKind]), isOfKind: byName.size < SHORTEST, isMeant: isMeant && !isAgain,
    weight: byName.size + Math.min(byKind.length, SHORTEST) * KIND + counted * 2 + chosenOf + (held ? TOLD : 0) + told * TOLD + (miss === 'kept' ? 1 : isForOthers || miss && byName.size < ware.called.length ? -OTHER : 0)
      + (chosen.some(other => other.ware.shopId === ware.shopId) ? KIND : 0) + (isServed || kinds.some(kind => isOf(ware, kind)) ? KIND : 0),
  }
}

/** Who has a sofa carried wants none cleaned, and who lost a key no copy of it. */
const isDone = ({ type, called }: Ware, text: string, kinds: readonly { found: string[] }[] = []) => kinds.some(({ found }) => found.some(word => called.includes(word))) || ![2, 3].includes(type) || !worksIn(called).length || worksIn(called).some(char => text.includes(char))

/** Its end says what a thing is, and so does half of its name, unless that only describes another: 豆皮 is 三鲜豆皮, and 婴儿奶瓶 no 婴儿米粉. Beside another of the shop its kind will do: "整只还是例汤". */
function isNamed(ware: Ware, places: Places, rest: string, text: string, chosen: Wanted[]): boolean {
  const [core, kind] = ware.called.split(' ')
  const said = [...new Set(Array.from(places, at => rest[at]))].join('')
  if (said.length < SHORTEST) return false
  if (ware.card) return said.includes(core.slice(-SHORTEST)) || text.includes(`${said.replace(/卡$/, '')}卡`)
  if (!isDone(ware, text) && said.length <= SHORTEST) return false
  const [next = ''] = wordsIn(text.slice(Math.max(...places) + 1).replace(/^ .*/, ''))
  // 风扇和小家电维修 is for either.
  return core.split('和').some(part => said.includes(part)) || said.includes(core.slice(-SHORTEST)) || said.endsWith('子') || said.length * 2 >= core.length && !(isNoun(next) && next.length > 1)
    || chosen.some(other => other.ware.shopId === ware.shopId && (said === kind || text[Math.max(...places) + 1] === '的' && areAlike(other.ware, ware)))
}

/** "肩颈推拿" is one thing, "洗脚修脚" are two. */
const isOneWord = (said: string) => said.length === SHORTEST && !/[ 加和跟与再还比、]/.test(said) && !worksIn(said).length

/** Beside 十年陈青砖 "三年的" is 三年青砖茶. */
const areAlike = (one: Ware, other: Ware) => Array.from(one.called, (_, at) => one.called.slice(at, at + SHORTEST)).some(pair => pair.length === SHORTEST && other.called.includes(pair))

function hear(sentence: string, need?: Need): Sentence & { rest: string } {
  const text = inFigures(sentence)
  const rest = text.replace(NO_WARE, blank)
  return { text, rest, need, kinds: kindsIn(text, rest), measures: measuresIn(text), qualities: amenities.in(wordsIn(plainly(sentence))).flatMap(({ means }) => means.found) }
}

/** How much of a sentence speaks of a ware. */
export function closenessTo(sentence: string, need?: Need): (ware: Ware) => number {
  const heard = hear(sentence, need)
  const words = placed(heard.rest)
  return ware => weigh(ware, heard.rest, words, heard, [])?.weight ?? 0
}

/** Who has their hair dyed wants no cut, and who is locked out no copy of the key. */
function doneFor(weighed: Weighed[], { rest, need }: ReturnType<typeof hear>): Weighed[] {
  if (need?.verb !== '找') return weighed
  const doing = (works: string) => weighed.filter(({ ware }) => worksIn(ware.called).some(char => works.includes(char)))
  const [said, usual] = [rest, need.found.join()].map(doing)
  return [said, usual.concat(weighed.filter(({ ware }) => !worksIn(ware.called).length))].find(({ length }) => length) ?? weighed
}

/** What stands on the shelf of which they speak: "有些什么水果" names none by its name, and in a café toast is no coffee. */
function onShelf(weighed: Weighed[], kinds: Kind[]): Weighed[] | undefined {
  const [best] = weighed
  const kind = best && kinds.find(({ places, isWork }) => !isWork && [...best.places].every(place => places.includes(place)))
  return kind && [[kind.word], kind.found].map(words => weighed.filter(({ ware: { category } }) => words.some(word => category.includes(word)))).find(({ length }) => length)
}

/** All of which they may speak, the closest first: "有哪些汤". */
export function waresLike(all: readonly Ware[], sentence: string, need?: Need): Ware[] {
  const heard = hear(sentence, need)
  const words = placed(heard.rest)
  const weighed = doneFor(all.flatMap(ware => weigh(ware, heard.rest, words, heard, []) ?? []), heard).sort((a, b) => b.weight - a.weight || b.ware.sales - a.ware.sales)
  const [best] = weighed
  // Beside one that is named another of its kind isn't meant.
  const closest = weighed.filter(({ weight, isOfKind }) => weight > 0 && weight * (best.isOfKind ? 2 : 1.5) > best.weight && (best.isOfKind || !isOfKind))
  return (onShelf(weighed, heard.kinds) ?? closest).map(({ ware }) => ware)
}

export function waresMeant(all: readonly Ware[], sentence: string, need?: Need): { wanted: Wanted[]; /** What they want besides, and nobody sells by that name. */ missing: string[] } {
  const heard = hear(sentence, need)
  const { text } = heard
  let { rest } = heard
  const wanted: Wanted[] = []
  const taken = new Set<number>()
  // A city sells too much to look at all of it again for each thing.
  let likely = all
  for (;;) {
    const words = placed(rest)
    const weighed = likely.filter(ware => !wanted.some(one => one.ware === ware)).flatMap(ware => weigh(ware, rest, words, heard, wanted) ?? [])
    likely = weighed.map(({ ware }) => ware)
    const best = weighed.filter(({ isMeant }) => isMeant).sort((a, b) => b.weight - a.weight || b.ware.sales - a.ware.sales).at(0)
    if (!best) break
    const { ware, places, isOfKind } = best
    rest = without(rest, places)
    for (const place of places) taken.add(place)
    const extras = extrasIn(ware, without(text, taken))
    rest = without(rest, new Set(extras.flatMap(({ places }) => [...places])))
    wanted.push(...ofSpecs({ ware, isOfKind, at: Math.min(...places), extras: extras.map(({ extra }) => extra), ...countOf(text, places, ware.per) }, text))
  }
  // "咖啡和蛋糕一起买": what is only called by its kind is what they sell most of it.
  const isLeft = ({ places, isWork, word }: Kind) => !isWork && rest[places[0]] !== ' ' && !/^[店馆铺家]/.test(text.slice(places[0] + word.length))
  for (const kind of wanted.length ? heard.kinds.filter(isLeft) : []) {
    const shelf = all.filter(ware => !ware.card && ware.shopId === wanted[0].ware.shopId && kind.found.some(word => ware.category.includes(word)))
    const [hit] = shelf.toSorted((a, b) => b.sales - a.sales)
    if (!hit || shelf.some(ware => wanted.some(one => one.ware === ware))) continue
    rest = without(rest, new Set(kind.places))
    wanted.push({ ware: hit, isOfKind: true, at: kind.places[0], extras: [], ...countOf(text, new Set(kind.places), hit.per) })
  }
  const each = eachIn(text)
  return {
    wanted: wanted.toSorted((a, b) => a.at - b.at).map(one => each && one.count === 1 ? { ...one, count: each } : one),
    missing: wanted.length ? heard.kinds.filter(({ places, isWork }) => !isWork && rest[places[0]] !== ' ' && /\d\S$/.test(text.slice(0, places[0]))).map(({ word }) => word) : [],
  }
}
