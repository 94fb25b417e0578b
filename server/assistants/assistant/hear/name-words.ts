/** Compares the words of a sentence with the names that goods have on the shelf. */
import { wordsIn } from '../../../tools/hearing/words'

/** So few characters may be chance. */
export const SHORTEST = 2

export interface Placed { word: string; at: number }

export function placed(text: string): { word: string; at: number }[] {
  let end = 0
  return wordsIn(text).map(word => {
    const at = text.indexOf(word, end)
    end = at + word.length
    return { word, at }
  })
}

const BETWEEN = /[加和跟再与]/g

/** Where the words of a sentence stand that a name holds, whatever their order there: 挂机空调 is 空调清洗（挂机）. "奶茶加芋圆" names two things, "空调加氟" one. */
export function saidOf(name: string, words: Placed[], text: string): Set<number> {
  const parted = text.replace(BETWEEN, (sign, at: number) => name.includes(text.slice(at, at + 2)) || name.includes(text.slice(at - 1, at + 1)) ? sign : '|')
  let begins = 0
  return parted.split('|').map(part => {
    const [from, to] = [begins, begins + part.length]
    begins = to + 1
    return saidIn(name, words.filter(({ at }) => at >= from && at < to), part, from)
  }).reduce((most, said) => said.size > most.size ? said : most)
}

function saidIn(name: string, words: Placed[], text: string, from: number): Set<number> {
  const said = new Set<number>()
  const add = (at: number, length: number) => { for (let index = at; index < at + length; index++) said.add(index) }
  // 橙子 is 冰糖橙.
  for (const { word, at } of words) if (word.length >= SHORTEST && (Array.from(word).every(char => name.includes(char)) || word.endsWith('子') && name.split(' ')[0].endsWith(word[0]))) add(at, word.length)
  for (let at = 0; at + SHORTEST <= text.length; at++) {
    const [pair, three] = [text.slice(at, at + SHORTEST), text.slice(at, at + SHORTEST + 1)]
    if (/\s|^\d+$/.test(pair) || !name.includes(pair)) continue
    // 番茄锅 is 番茄菌汤锅.
    add(from + at, three.length > SHORTEST && !/\s/.test(three) && name.indexOf(three.at(-1)!, name.indexOf(pair)) >= 0 ? three.length : SHORTEST)
  }
  return said
}

/** The text without the characters that stand at these places. */
export const without = (text: string, said: Set<number>) => Array.from(text, (char, at) => said.has(at) ? ' ' : char).join('')
