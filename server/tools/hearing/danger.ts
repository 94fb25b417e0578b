/**
 * What is dangerous is heard first, by fixed rules that are written by hand and never learned.
 * Whoever changes them adds their case to `danger.test.ts`: none there may be missed, and no harmless one may call the fire brigade.
 */
import { attack } from './dangers/attack'
import { body } from './dangers/body'
import { harmless, isNow, onlyTold } from './dangers/harmless'
import { ill, pets } from './dangers/ill'
import { life } from './dangers/life'
import { people } from './dangers/people'
import { places } from './dangers/places'
import type { Danger } from './dangers/rule'
import { plainly } from './words'

export { type Danger, urgent } from './dangers/rule'

/** The first rule that hears something answers, so what must not wait stands above what is only like it. */
const rules = [...life, ...places, ...attack, ...body, ...people, ...pets, ...ill]

const wordsOf = (text: string) => plainly(text).replaceAll(' ', '')

/** "好吃到爆炸": whoever says so uses the words of a danger for something else. */
export const soundsHarmless = (text: string): boolean => wordsOf(text).search(harmless) >= 0

export function dangerIn(text: string): Danger | undefined {
  const told = wordsOf(text).replace(harmless, '。')
  const isOver = told.search(onlyTold) >= 0 && told.search(isNow) < 0
  const hears = (words: RegExp) => told.search(words) >= 0
  return rules.find(({ said, also, unless, always }) => (always || !isOver) && hears(said) && (!also || hears(also)) && !unless?.some(hears))
}
