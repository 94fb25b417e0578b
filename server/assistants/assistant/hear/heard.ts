/** What one sentence says by itself: what somebody wants, how sure that is, and under which conditions. */
import { amenities, budgetIn, type Fact } from '../../../tools/hearing/conditions'
import type { Heard as Listened } from '../../../tools/hearing/listener'
import { type Need, needs, vocabulary } from '../../../tools/hearing/needs'
import { type Said } from '../../../tools/hearing/said'
import { STARS } from '../../../tools/hearing/score'
import { isNoun, plainly, wordsIn } from '../../../tools/hearing/words'
import { EATEN, type Search } from './search'
import { COMMON, factIn, searchIn } from './sentence'
import { isOfTown, residents, type Wish } from './wishes'

/** So sure it must be of what somebody wants: else it asks. */
const SURE = 0.6
/** Likely enough to be chosen for a reason. */
const HALFWAY = 0.4
/** So likely the best of several kindred wishes must be. */
const LEADING = 0.3
/** Likely enough to be offered. */
export const LIKELY = 0.15
/** So sure of a wish that nothing else is asked. */
export const PLAIN = 0.85
/** So little said stands for nothing by itself: "电话呢", "远吗". */
const SHORTEST = 4

type Wishes = Listened<Wish>['wishes']

export interface Heard {
  text: string
  words: string[]
  said: Said
  /** The likeliest first. */
  wishes: Wishes
  best: { name: Wish; sure: number }
  isSure: boolean
  search: Search
  /** What is asked of a shop, if it speaks of one. */
  fact?: Fact
}

/** A free table, and not where the shop is. */
const SEATS = /[有没留]个?空?(?:位[子置]|座位)/

/** Who refuses these refuses nothing in particular. */
const ANYBODY = new Set(['上门师傅', '好店', '好吃的', '好物', '礼物'])

/** Where they refuse it: in "有奶茶吗，不含茶的" that is no 奶茶. */
const refusing = (thing: string) => new RegExp(`[^ ，,。]*(?:(?:[不除别莫]|(?<!有)没)[^ ，,。]*${thing}(?:以外的?|之外的?|了)?|${thing}(?:以外|之外)的?)`)

/** What they want none of, and the sentence without it; a thing that no need knows, such as 牛肉, is only left out of menus. */
function refusalIn(question: string, { without = '' }: Said): { things: string[]; needs: Need[]; rest: string } | undefined {
  // "不要吃的": a present that isn't eaten.
  if (/^[吃喝]$/.test(without)) return { things: [EATEN], needs: [], rest: '' }
  const words = wordsIn(plainly(without))
  const refused = vocabulary().in(words).filter(({ means: { name } }) => !name.endsWith('的') && !ANYBODY.has(name))
  if (refused.length) return { things: refused.map(({ word }) => word), needs: refused.map(({ means }) => means), rest: question.replace(refusing(refused.at(-1)!.word), ' ') }
  const thing = words.find(word => word.length > 1 && isNoun(word) && !COMMON.test(word))
  return thing ? { things: [thing], needs: [], rest: '' } : undefined
}

export function hear(question: string, said: Said): Heard {
  const refusal = refusalIn(question, said)
  const whole = sentenceOf(question, said, refusal?.things)
  // "不想吃火锅，想吃别的" wishes for no hotpot, so the rest is heard alone.
  const isHeard = refusal && (!whole.isSure || refusal.needs.includes(whole.search.need!))
  return isHeard && refusal.rest.trim().length >= SHORTEST ? sentenceOf(refusal.rest, said, refusal.things) : whole
}

/** Who wants "评价四星以上的火锅" writes no review. */
const RATED = new RegExp(`(?:评价|评分|口碑|打分)在?${STARS.source}`)

/** "想买件T恤，袖子长了能帮忙改的" wants a shirt, whatever is said of it then. */
const WANTS = /^(?:我|请问|那)?(?:也|还)?(?:想|要|打算|准备|找|买|订)/

/** Is content with whatever there is: 好吃的, 上门师傅. */
const isAnything = (wish: Wish) => needs.get(wish)?.found.length === 0

/** Where its conditions hide what they look for, one part may say it plainly: "便宜点的洗空调师傅，明天上午能来的". */
function wishesIn(question: string): Wishes {
  // Whether they are in danger was judged before.
  const [best, ...others] = residents.hear(question.replace(RATED, '')).wishes.filter(({ name }) => name !== 'urgent')
  // "一个小时一百以内" is no wish.
  const parts = question.split(/[，,。 ]/).filter(part => part.length >= SHORTEST && !budgetIn(part))
  const isSure = best.sure >= SURE
  // "找哪个师傅好" says nothing of what he should do.
  const isPlain = ({ name, sure }: Wishes[number]) => isOfTown(name) && sure >= (isSure ? PLAIN : SURE) && !(isSure && isAnything(name))
  const heard = parts.length < 2 ? [] : parts.filter(part => !isSure || WANTS.test(part)).map(part => residents.hear(part).wishes)
  return heard.find(([first]) => isPlain(first)) ?? [best, ...others]
}

function sentenceOf(question: string, said: Said, without: string[] = []): Heard {
  const text = plainly(question)
  const words = wordsIn(text)
  const wishes = wishesIn(question)
  const best = clearest(words, wishes)
  const isSure = best.sure >= SURE
  const search = searchIn(text, words, said, isSure && isOfTown(best.name) ? best.name : undefined, without)
  // "人均100以内" sets a limit and asks nothing.
  const asked = SEATS.test(text) ? 'detail' : factIn(words)
  // "送到家多少钱" asks for no price of a cake.
  const fact = search.budget ? undefined : amenities.in(words).length && (!asked || asked === 'price') ? 'amenity' : asked
  return { text, words, said, wishes, best, isSure, search, fact }
}

/** What they call by its name is meant before what is only like it. Of two things to eat, or two craftsmen, the likelier is a good answer. */
function clearest(words: string[], wishes: Wishes): { name: Wish; sure: number } {
  const [best, ...others] = wishes
  if (best.sure >= PLAIN) return best
  const asSure = ({ name, sure }: Wishes[number]) => ({ name, sure: Math.max(sure, SURE) })
  // "洗脚有团购吗" asks for offers, though it names what they are for.
  const offers = factIn(words) === 'offers' ? wishes.find(({ name, sure }) => name === 'offers' && sure >= LIKELY) : undefined
  if (offers) return asSure(offers)
  const named = vocabulary().in(words).map(({ means }) => means.name)
  const called = wishes.find(({ name, sure }) => sure >= HALFWAY && named.includes(name))
  if (called) return asSure(called)
  const kin = best.sure >= LEADING ? others.filter(({ name }) => areKin(needs.get(name), needs.get(best.name))) : []
  return { ...best, sure: kin.reduce((sum, { sure }) => sum + sure, best.sure) }
}

/** Both are done with the same end, or where one eats. */
const areKin = (one?: Need, other?: Need) => one !== undefined && other !== undefined && one.verb === other.verb
