/** Where the words of a sentence stand that a name holds, whatever their order there: 挂机空调 is 空调清洗（挂机）. */
import { keptWith } from '../../../core/kept-with'
import { isNoun, wordsIn } from '../../../tools/hearing/words'

export interface Placed { word: string; at: number }
export type Places = ReadonlySet<number>

export function placed(text: string): Placed[] {
  let end = 0
  return wordsIn(text).map(word => {
    const at = text.indexOf(word, end)
    end = at + word.length
    return { word, at }
  })
}

/** The text without the characters that stand at these places. */
export const without = (text: string, places: Places): string => Array.from(text, (char, at) => places.has(at) ? ' ' : char).join('')

/** What is done with a thing. */
const WORK = /[洗修配换装擦搬开通补剪染烫]/
/** One such sign says enough. */
const SIGN = new RegExp(`${WORK.source}|[狗猫]`)
export const worksIn = (name: string): string[] => Array.from(name).filter(char => WORK.test(char))

const JOINS = /[加和跟再与还比]/
const PAIR = 2

/** What begins at one place of a sentence. */
interface Beginning {
  at: number
  /** The two signs from here on, and those up to here. */
  pair: string
  before: string
  joins: boolean
  isTelling: boolean
  sign?: string
  word?: Placed
}

/** A sentence is held against thousands of names. */
const keep = keptWith<Beginning[]>()

function beginningsIn(words: Placed[], text: string): Beginning[] {
  let next = 0
  return Array.from({ length: text.length }, (_, at) => {
    const pair = text.slice(at, at + PAIR)
    return {
      at, pair, before: text.slice(at - 1, at + 1), joins: JOINS.test(text[at]),
      isTelling: pair.length === PAIR && !/\s|\d\d|\d[个份人]/.test(pair),
      sign: SIGN.test(text[at]) ? text[at] : undefined,
      word: words[next]?.at === at ? words[next++] : undefined,
    }
  }).filter(({ joins, isTelling, sign, word }) => joins || isTelling || sign || word)
}

export function placesOf(name: string, words: Placed[], text: string): Places {
  let [most, part] = [new Set<number>(), new Set<number>()]
  for (const { at, pair, before, joins, isTelling, sign, word } of keep(words, text, () => beginningsIn(words, text))) {
    // "奶茶加芋圆" names two things, "空调加氟" one.
    if (joins && !name.includes(pair) && !name.includes(before)) {
      if (part.size > most.size) most = part
      part = new Set()
    }
    if (isTelling && name.includes(pair)) part.add(at).add(at + 1)
    if (sign && name.includes(sign)) part.add(at)
    if (word && isIn(word.word, name)) for (let place = word.at; place < word.at + word.word.length; place++) part.add(place)
  }
  return part.size > most.size ? part : most
}

/** 橙子 is 冰糖橙; a single sign tells how the name ends. */
function isIn(word: string, name: string): boolean {
  const end = name.indexOf(' ')
  const core = end < 0 ? name : name.slice(0, end)
  // 汤 is 排骨藕汤, and who is 带 somebody along wants no 藕带.
  if (word.length === 1) return core.endsWith(word) && isNoun(word)
  if (word.endsWith('子') && core.endsWith(word.at(-2)!)) return true
  for (const char of word) if (!name.includes(char)) return false
  return !/^[\d.]+$/.test(word) && new Set(word).size > 1
}
