/** What a question means, from its words and from what was said before. */
import { amenities, type Fact } from '../../../tools/hearing/conditions'
import { needs, vocabulary } from '../../../tools/hearing/needs'
import { read } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { hear, type Heard, LIKELY, PLAIN } from './heard'
import { isAsking, questionsIn } from './question'
import type { Search, Thing } from './search'
import { factIn, searchIn } from './sentence'
import { type AbilityName, isAbility, isHisOwn, isOfTown, isTalk, type Wish } from './wishes'

export interface OfThing { is: 'fact'; fact: Fact; of: Thing; search: Search; /** Asked of it in the same sentence. */ also?: { fact: Fact; search: Search }[] }

type Meaning =
  | { is: 'ability'; name: AbilityName; /** The shop that is named may have written of it itself. */ ofShop?: OfThing }
  | OfThing
  | { is: 'search'; search: Search }
  | Unclear

/** Too little of it was understood to answer; some wishes may be meant, or a shop that they don't name. */
export interface Unclear { is: 'unclear'; why?: 'unnamed'; search: Search; likely: Wish[] }

/** `named` is the shop that the question names; the text comes without that name. */
export function residentMeans(question: string, named?: number, said = read(plainly(question))): Meaning {
  const sentence = hear(question, said)
  return named ? ofNamed(sentence, named) : byItself(sentence)
}

/** "小彩笔教什么的" wants no list of what the assistant can do, and "亮堂家政怎么收费" asks nothing of the app. */
const OF_US = new Set<Wish>(['abilities', 'who', 'free'])

/** A shop that is named is asked about, unless they speak of what they have there. */
function ofNamed({ text, words, said, best, isSure, search, fact }: Heard, id: number): Meaning {
  // Its phone and the way there are asked of the shop, not of the app.
  const isOfShop = fact === 'hours' || OF_US.has(best.name) || fact && ['booking', 'routes', 'phone', 'people', 'chats', 'holidays'].includes(best.name)
    // So are its score and what is said of it, unless they want to say something themselves.
    || fact === 'reviews' && ['points', 'reviewing'].includes(best.name) && !/我|写(?![的了])|删|怎么(?![样说])/.test(text)
  const [first, ...also] = questionsIn(text).map((question, _, { length }) => factAsked(length > 1 ? hear(question, read(question)) : { text, words, said, search, fact }))
  const ofShop: OfThing = { is: 'fact', ...first, of: { list: 'shops', id }, also }
  return text && isSure && !isOfShop && isAbility(best.name) && (best.sure >= PLAIN || isHisOwn(best.name) && text.includes('我')) ? { is: 'ability', name: best.name, ofShop } : ofShop
}

function factAsked({ text, words, said, search, fact: heard }: Pick<Heard, 'text' | 'words' | 'said' | 'search' | 'fact'>) {
  const last = text.split(' ').findLast(isAsking) ?? text
  const fact = text.includes(' ') ? factIn(wordsIn(last)) ?? heard : heard
  return {
    fact: fact ?? (search.said || isAsking(text) && !/怎么样|介绍/.test(text) ? 'detail' as const : 'about' as const),
    search: { ...searchIn(text, words, said), need: search.need, said: search.said, without: search.without },
  }
}

function byItself({ words, wishes, best, isSure, search, fact }: Heard): Meaning {
  // "花店老板娘在不在" says which shop it is about by what it sells, and so does "走到理发店要多远".
  const called = best.name === 'fact' && !search.amenities.length || best.name === 'routes' && fact ? vocabulary().in(words).at(-1) : undefined
  if (called) return { is: 'search', search: { ...search, need: called.means, said: called.word } }
  if (best.sure >= PLAIN && isAbility(best.name)) return { is: 'ability', name: best.name }
  if (isSure && isOfTown(best.name)) return { is: 'search', search }
  // "送货要运费吗" is asked of all shops.
  if ((best.name === 'fact' || !isSure) && search.amenities.length) {
    const need = vocabulary().in(words).find(({ word }) => !amenities.get(word))?.means ?? needs.get('好店')
    return { is: 'search', search: { ...search, need } }
  }
  if (best.name === 'fact' && isSure) return { is: 'unclear', why: 'unnamed', search, likely: [] }
  return { is: 'unclear', search, likely: wishes.filter(({ name, sure }) => sure >= LIKELY && !['fact', 'none', 'urgent'].includes(name) && !isTalk(name)).slice(0, 3).map(({ name }) => name) }
}
