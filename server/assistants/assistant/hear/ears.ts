/** What the assistant knows of its own questions, for whoever makes whole what is half said. */
import { vocabulary } from '../../../tools/hearing/needs'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { type Part, SPENDS } from '../../talk/parts'
import type { Asker } from '../asker'
import { shopsNamed } from './names'
import { isAsking } from './question'

/** Words for what anything may have: they name no subject. */
const ANYTHINGS = /^(?:附近|周边|关门|开门|钱|名字|电话|手机号?|价格?|价钱|地址|师傅|老师|阿姨|老板|队|数量|次数|个?人|家|东西|时候|时间|办法|走路|车子?|位子?|优惠券?|券)$/

/** What they look for by its name; what no list of needs knows is a thing all the same: 药店. */
function thingsIn(text: string): string[] {
  // "多长时间" and "哪个师傅好" name nothing.
  const names = (word: string) => !ANYTHINGS.test(word) && !isAsking(word)
  const words = wordsIn(text.replace(SPENDS, '＊'))
  const known = vocabulary().in(words).filter(({ word }) => names(word) && (word.length > 1 || isNoun(word)))
  // "换把锁" are two words of one thing.
  const joined = known.reduce<string[]>((all, { word }) => text.includes(`${all.at(-1)}${word}`) ? [...all.slice(0, -1), `${all.at(-1)}${word}`] : [...all, word], [])
  return joined.length ? joined : words.filter(word => word.length > 1 && isNoun(word) && names(word))
}

/** The shops, neighbours and things that a sentence names. */
export function namesIn({ town }: Asker, text: string): Part[] {
  const part = (kind: string) => (called: string): Part => ({ kind, called, at: text.indexOf(called) })
  const shops = shopsNamed(town, text).map(({ called }) => called)
  const rest = shops.reduce((left, called) => left.replace(called, '＊'.repeat(called.length)), text)
  const person = town.services.map(({ contactName }) => contactName).find(name => name.length > 1 && rest.includes(name))
  return [...shops.map(part('shop')), ...person ? [part('person')(person)] : [], ...thingsIn(rest).map(part('thing'))].filter(({ at }) => at >= 0)
}
