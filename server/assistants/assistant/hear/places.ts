/** Where the words of a sentence stand that a name holds, whatever their order there: 挂机空调 is 空调清洗（挂机）. */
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

const runOf = ({ word, at }: Placed): number[] => Array.from(word, (_, index) => at + index)

/** The text without the characters that stand at these places. */
export const without = (text: string, places: Places): string => Array.from(text, (char, at) => places.has(at) ? ' ' : char).join('')

/** What is done with a thing. */
const WORK = /[洗修配换装擦搬开通补剪染烫]/
/** One such sign says enough. */
const SIGN = new RegExp(`${WORK.source}|[狗猫]`)
export const worksIn = (name: string): string[] => Array.from(name).filter(char => WORK.test(char))

const JOINS = /[加和跟再与还比]/
const PAIR = 2

/** "奶茶加芋圆" names two things, "空调加氟" one. */
const joins = (text: string, at: number, name: string) => JOINS.test(text[at]) && !name.includes(text.slice(at, at + PAIR)) && !name.includes(text.slice(at - 1, at + 1))

export function placesOf(name: string, words: Placed[], text: string): Places {
  const parts: Set<number>[] = [new Set()]
  const add = (places: number[]) => places.forEach(place => parts.at(-1)!.add(place))
  let next = 0
  for (let at = 0; at < text.length; at++) {
    if (joins(text, at, name)) parts.push(new Set())
    const pair = text.slice(at, at + PAIR)
    if (pair.length === PAIR && !/\s|\d\d|\d[个份人]/.test(pair) && name.includes(pair)) {
      // 番茄锅 is 番茄菌汤锅.
      const third = text[at + PAIR]
      add([at, at + 1, ...third?.trim() && !JOINS.test(third) && name.includes(third, name.indexOf(pair)) ? [at + PAIR] : []])
    }
    if (SIGN.test(text[at]) && name.includes(text[at])) add([at])
    if (words[next]?.at !== at) continue
    const word = words[next++]
    if (isIn(word.word, name)) add(runOf(word))
  }
  return parts.reduce((most, places) => places.size > most.size ? places : most)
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
