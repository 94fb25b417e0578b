/** What one sentence says by itself: what somebody wants, how sure that is, and under which conditions. */
import { amenities, type Fact } from '../../../tools/hearing/conditions'
import type { Heard as Listened } from '../../../tools/hearing/listener'
import { type Need, needs, vocabulary } from '../../../tools/hearing/needs'
import { type Said } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { EATEN, type Search } from './search'
import { factIn, searchIn } from './sentence'
import { isOfTown, residents, type Wish } from './wishes'

/** So sure it must be of what somebody wants: else it asks. */
const SURE = 0.6
/** Likely enough to be offered. */
export const LIKELY = 0.15
/** So sure of a wish that nothing else is asked. */
export const PLAIN = 0.85
/** So little said stands for nothing by itself: "电话呢", "远吗". */
const SHORTEST = 4

export interface Heard {
  text: string
  words: string[]
  said: Said
  /** The likeliest first. */
  wishes: Listened<Wish>['wishes']
  best: { name: Wish; sure: number }
  isSure: boolean
  search: Search
  /** What is asked of a shop, if it speaks of one. */
  fact?: Fact
}

/** Who refuses these refuses nothing in particular. */
const ANYBODY = new Set(['上门师傅', '好店', '好吃的', '好物', '礼物'])

/** Where they refuse it: in "有奶茶吗，不含茶的" that is no 奶茶. */
const refusing = (thing: string) => new RegExp(`[^ ，,。]*(?:(?:[不除别莫]|(?<!有)没)[^ ，,。]*${thing}(?:以外的?|之外的?|了)?|${thing}(?:以外|之外)的?)`)

/** What they want none of, and the sentence without it. */
function refusalIn(question: string, { without = '' }: Said): { things: string[]; needs: Need[]; rest: string } | undefined {
  // "不要吃的": a present that isn't eaten.
  if (/^[吃喝]$/.test(without)) return { things: [EATEN], needs: [], rest: '' }
  const words = wordsIn(plainly(without))
  const refused = vocabulary().in(words).filter(({ means: { name } }) => !name.endsWith('的') && !ANYBODY.has(name))
  return refused.length ? { things: refused.map(({ word }) => word), needs: refused.map(({ means }) => means), rest: question.replace(refusing(refused.at(-1)!.word), ' ') } : undefined
}

export function hear(question: string, said: Said): Heard {
  const refusal = refusalIn(question, said)
  const whole = sentenceOf(question, said, refusal?.things)
  // "不想吃火锅，想吃别的" wishes for no hotpot, so the rest is heard alone.
  const isHeard = refusal && (!whole.isSure || refusal.needs.includes(whole.search.need!))
  if (isHeard && refusal.rest.trim().length >= SHORTEST) return sentenceOf(refusal.rest, said, refusal.things)
  const clause = whole.isSure ? undefined : clauseThatWants(question)
  return clause ? sentenceOf(question, said, refusal?.things, clause) : whole
}

/** "下雨了不想出门，送点水果来": what they tell of themselves hides what they look for. */
function clauseThatWants(question: string): string | undefined {
  const clauses = question.split(/[\s，,。！!]+/).filter(Boolean)
  const wanting = clauses.length > 1 ? clauses.filter(clause => residents.hear(clause).wishes.some(({ name, sure }) => sure >= PLAIN && needs.has(name))) : []
  return wanting.length === 1 ? wanting[0] : undefined
}

/** `wanting` is the part of it that tells what they want. */
function sentenceOf(question: string, said: Said, without: string[] = [], wanting = question): Heard {
  const text = plainly(question)
  const words = wordsIn(text)
  // Whether they are in danger was judged before.
  const all = residents.hear(wanting).wishes
  const danger = all.find(({ name }) => name === 'urgent')?.sure ?? 0
  const wishes = all.filter(({ name }) => name !== 'urgent').map(({ name, sure }) => ({ name, sure: sure / (1 - danger) }))
  const [best] = wishes
  const isSure = best.sure >= SURE
  const search = searchIn(text, words, said, isSure && isOfTown(best.name) ? best.name : undefined, without)
  // "人均100以内" sets a limit and asks nothing.
  const asked = factIn(words)
  // "送到家多少钱" asks for no price of a cake.
  const fact = search.budget ? undefined : amenities.in(words).length && (!asked || asked === 'price') ? 'amenity' : asked
  return { text, words, said, wishes, best, isSure, search, fact }
}
