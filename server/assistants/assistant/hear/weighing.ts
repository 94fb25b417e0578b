/** How much of a sentence speaks of one ware: by its name, by its kind, by what is counted, and by what the shop writes of it. */
import { keptWith } from '../../../core/kept-with'
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { packsOf } from '../find/prices'
import type { Wanted, Ware } from '../find/wares'
import { specsIn } from './choices'
import { UNIT } from './counts'
import type { Kind, Sentence } from './kinds'
import { type Placed, type Places, placesOf, worksIn } from './places'

export interface Weighed {
  ware: Ware
  places: Places
  weight: number
  isOfKind: boolean
  /** Enough is said of it to be no chance. */
  isMeant: boolean
}

const SHORTEST = 2
const ANIMAL = /[狗猫]|宠物|泰迪|金毛/
/** "一束花" wants one, whichever. */
const COUNTED = new RegExp(`\\d${UNIT}(?!人)[^ \\d]{0,1}$`)

const isOf = ({ sells }: Ware, { found }: Pick<Kind, 'found'>) => found.some(word => sells.includes(word))

/** What in a sentence speaks of a ware. */
interface Spoken {
  byName: Places
  /** A word for its kind. */
  kin?: Kind
  /** The whole sentence wants such work done. */
  isServed: boolean
}

function spokenOf(ware: Ware, words: Placed[], { text, rest, kinds, need }: Sentence): Spoken {
  const called = placesOf(ware.called, words, rest)
  // For whom it is names nothing yet, and 泡脚 is no 修脚.
  const isNothing = Array.from(called, at => rest[at]).join('') === '小孩' || called.size < SHORTEST && !isDone(ware, text)
  const byName: Places = isNothing ? new Set() : called
  const ofKind = kinds.filter(kind => rest[kind.places[0]] !== ' ' && isOf(ware, kind))
  const ofShelf = words.filter(({ word }) => word.length >= SHORTEST && ware.category.includes(word))
    .map(({ word, at }): Kind => ({ word, places: Array.from(word, (_, index) => at + index), found: [], isWork: false }))
  const all = [...ofKind, ...ofShelf]
  // Of two words for the kind only one speaks of this ware.
  const kin = all.find(({ places }) => places.some(place => byName.has(place))) ?? (byName.size < SHORTEST ? all.find(({ isWork }) => isWork || !byName.size) : undefined)
  return { byName, kin, isServed: need?.verb === '找' && isOf(ware, need) }
}

/** Which of their numbers are its own. */
function countedIn(ware: Ware, text: string, kin: Kind | undefined) {
  const isHeld = (holds: number, unit = '') => holds > 1 && new RegExp(`(?<!\\d)${holds}${unit}(?!人|[成大老]人|小孩)`).test(text)
  return {
    /** "六扇" of what is paid by the window. */
    isPer: ware.per !== undefined && new RegExp(`\\d${ware.per}`).test(text),
    /** "十个" of a pack of ten. */
    isPack: packsOf(ware).some(({ holds, unit }) => isHeld(holds, unit)),
    isSpec: specsIn(ware, text).length > 0,
    isPiece: kin !== undefined && COUNTED.test(text.slice(0, kin.places[0])),
  }
}

/** How much a word for its kind tells, beside its own name, and how much what is said of it. */
const [KIND, TOLD, OTHER] = [0.6, 0.5, 3]

/** A ware is weighed at every question. */
const keep = keptWith<Measure[]>()

/** Of its size or for whom it is: "八公斤的狗", a child's haircut. */
function fits(ware: Ware, { text, measures }: Sentence): number {
  if (ware.called.includes('小孩') && !text.includes('小孩') || ware.called.includes('成人') && text.includes('小孩')) return -OTHER
  const miss = missed(keep(ware, '', () => measuresIn(`${ware.called} ${ware.description}`)), measures)
  return miss === 'kept' ? 1 : miss ? -OTHER : 0
}

/** What of the sentence speaks of this ware, beside those that were chosen before. */
export function weigh(ware: Ware, words: Placed[], sentence: Sentence, chosen: Wanted[] = []): Weighed | undefined {
  const { text, rest, kinds, need } = sentence
  // Who takes a shower after sport is no dog.
  if (ANIMAL.test(ware.called) && !ANIMAL.test(text)) return undefined
  const { byName, kin, isServed } = spokenOf(ware, words, sentence)
  if (!byName.size && !kin && !isServed) return undefined
  const { isPer, isPack, isSpec, isPiece } = countedIn(ware, text, kin)
  const byKind = kin?.places.filter(place => !byName.has(place)) ?? []
  const told = words.filter(({ word }) => word.length >= SHORTEST && isNoun(word) && ware.description.includes(word)).length
  const isKin = isServed || kinds.some(kind => isOf(ware, kind))
  const isBeside = chosen.some(other => other.ware.shopId === ware.shopId)
  const isOfKind = byName.size < SHORTEST
  const isCounted = isPer || isPack || isSpec || isPiece
  const isSought = ware.type !== 4 && (kin?.isWork || isServed && !chosen.length)
  const isMeantByKind = !ware.isCard && (isCounted || isSought) && isDone(ware, text, [kin, need])
  const places = new Set([...byName, ...byKind])
  return {
    ware, places, isOfKind,
    isMeant: isMeantByKind || !isOfKind && (isPer || isNamed(ware, byName, rest, text)),
    weight: byName.size + (Math.min(byKind.length, SHORTEST) + Number(isBeside) + Number(isKin)) * KIND
      + Number(isPer) * 2 + Number(isSpec) + (Number(isPack) + told) * TOLD + fits(ware, sentence),
  }
}

/** Who has a sofa carried wants none cleaned, and who lost a key no copy of it. */
function isDone({ type, called }: Ware, text: string, kinds: readonly (Pick<Kind, 'found'> | undefined)[] = []): boolean {
  const works = worksIn(called)
  return ![2, 3].includes(type) || !works.length || works.some(char => text.includes(char)) || kinds.some(kind => kind?.found.some(word => called.includes(word)))
}

/** Its end says what a thing is, and so does half of its name, unless that only describes another: 豆皮 is 三鲜豆皮, and 婴儿奶瓶 no 婴儿米粉. */
function isNamed(ware: Ware, places: Places, rest: string, text: string): boolean {
  const [core] = ware.called.split(' ')
  const said = [...new Set(Array.from(places, at => rest[at]))].join('')
  if (said.length < SHORTEST) return false
  if (ware.isCard) return said.includes(core.slice(-SHORTEST)) || text.includes(`${said}卡`)
  if (said.length === SHORTEST && !isDone(ware, text)) return false
  const [next = ''] = wordsIn(text.slice(Math.max(...places) + 1).replace(/^ .*/, ''))
  // 风扇和小家电维修 is for either.
  return core.split('和').some(part => said.includes(part)) || said.endsWith(core.slice(-1)) || said.endsWith('子') || said.length * 2 >= core.length && !(isNoun(next) && next.length > 1)
}
