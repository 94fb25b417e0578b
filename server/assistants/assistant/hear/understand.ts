/** What a question means, from its words and from what was said before. */
import { amenities, type Fact } from '../../../tools/hearing/conditions'
import { needs, vocabulary } from '../../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { read } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { hear, type Heard, LIKELY, PLAIN } from './heard'
import { isAsking, questionsIn } from './question'
import { factIn, hasCondition, isBare, type Search, searchIn } from './sentence'
import { type AbilityName, isAbility, isHisOwn, isOfTown, type Wish } from './wishes'

/** One thing that an answer showed or spoke of. */
export interface Thing { list: 'shops' | 'products' | 'services' | 'posts' | 'coupons'; id: number }

export interface OfThing { is: 'fact'; fact: Fact; of: Thing; search: Search; /** Asked of it in the same sentence. */ also?: { fact: Fact; search: Search }[] }

type Meaning =
  | { is: 'ability'; name: AbilityName; /** The shop that is named may have written of it itself. */ ofShop?: OfThing }
  | OfThing
  | { is: 'search'; search: Search; more: boolean }
  | Unclear

/** Too little of it was understood to answer; some wishes may be meant. */
export interface Unclear { is: 'unclear'; why?: 'unnamed' | 'miscounted'; search: Search; likely: Wish[] }

/** What a conversation remembers of its last answers. */
export interface Memory {
  search?: Search
  /** What the last list showed, in its order. */
  shown: Thing[]
  /** What was spoken of since, and what was asked about it. */
  focus?: Thing
  fact?: Fact
}

/** `named` is the shop that the question names; the text comes without that name. */
export function understand(question: string, memory: Memory, named?: number, said = read(plainly(question))): Meaning {
  const sentence = hear(question, said)
  return named ? ofNamed(sentence, named) : ofShown(sentence, memory) ?? goOn(sentence, memory) ?? again(sentence)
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

/** "多少人" asks for no price. */
const MONEY = /钱|价|贵|费|便宜|人均|工资|多少$/

function factAsked({ text, words, said, search, fact: heard }: Pick<Heard, 'text' | 'words' | 'said' | 'search' | 'fact'>) {
  const last = text.split(' ').findLast(isAsking) ?? text
  const fact = text.includes(' ') ? factIn(wordsIn(last)) ?? heard : heard
  return {
    fact: fact && (fact !== 'price' || MONEY.test(last)) ? fact : search.said || isAsking(text) && !/怎么样|介绍/.test(text) ? 'detail' as const : 'about' as const,
    search: { ...searchIn(text, words, said), need: search.need, said: search.said, without: search.without },
  }
}

const WHICH = new RegExp(`第(${NUMBER})(家|个|条|款|位|张|样)`)
const THAT = /这家|那家|[这那]个(?!点|时候|地方|月)|[这那]店|(?<!其)它|他们家|(?<!其)[他她]家/

/** "第二家的电话", "它贵吗" */
function ofShown({ text, search, fact }: Heard, { shown, focus, fact: before }: Memory): Meaning | undefined {
  // "除了这家呢" wants another.
  if (/^除了?(?:这|那|它)/.test(text)) return undefined
  const which = WHICH.exec(text)
  const of = which ? shown[numberOf(which[1]) - 1] : THAT.test(text) ? focus ?? shown[0] : undefined
  if (which && !of) return { is: 'unclear', why: 'miscounted', search, likely: [] }
  return of && { is: 'fact', fact: fact ?? before ?? 'about', of, search }
}

const MORE = /去过了|吃过了|^.{0,3}(还有|有没有别|有别[的家]|换一|换个|换家|别的|其他|其它|另外|下一|再来|再推荐|再找|更多|类似|不喜欢|不满意|不想[去吃要]|不行|不要|不吃|除了)/
/** Begins again, whatever was spoken of. */
const ANEW = /附近|今天有/
const SHORT = 10

/** Goes on with what was spoken of: more of it, the same under another condition, or a fact about it. */
function goOn(sentence: Heard, { search: before, focus, shown }: Memory): Meaning | undefined {
  const { text, search, fact, best } = sentence
  const isAnew = beginsAnew(sentence)
  if (before && MORE.test(text) && !hasCondition(search) && (isBare(search) || search.need === before.need || !isAnew)) return { is: 'search', search: before, more: true }
  if (text.length > SHORT || ANEW.test(text) || isAnew || search.said) return undefined
  // Offers, amenities, an order and "开着的" are asked of a whole list, unless one shop was being spoken of.
  const isOfList = before && !focus && (fact === 'offers' || fact === 'amenity' || search.order || /(?:开着|开门|营业)的[吗呢]?$/.test(text))
  const of = isOfList ? undefined : focus ?? shown[0]
  // "有没有粉色的" and "先试一节课行不行" look for nothing else.
  const isOfIt = OF_IT.has(best.name) || !isBare(search) && search.need !== ANY_SHOP
  if (of && (fact || isOfIt && !hasCondition(search))) return { is: 'fact', fact: fact ?? 'detail', of, search }
  return before && (hasCondition(search) || search.among === 'offers') ? { is: 'search', search: narrowed(before, search), more: false } : undefined
}

const ANY_SHOP = needs.get('好店')!
/** Said of what was just shown, these ask about that: "能洗澡不", "要什么条件", "要提前多久订". */
const OF_IT = new Set<Wish>(['fact', 'caring', 'authorities', 'booking', 'choosing'])

const beginsAnew = ({ wishes, best, isSure, search }: Heard) => isSure && wishes[0].sure >= PLAIN && best.name !== 'fact' && search.need !== ANY_SHOP && !(best.name === 'offers' && !search.said)

/** "便宜一点的" goes on with what was looked for before. */
const narrowed = (before: Search, { among, amenities, order, budget, open, score, away, without }: Search): Search => ({
  ...before,
  among: among === 'offers' && !order ? among : before.among,
  amenities: [...new Set([...before.amenities, ...amenities])],
  order: order ?? before.order,
  budget: budget ?? before.budget,
  open: open ?? before.open,
  score: score ?? before.score,
  away: away ?? before.away,
  without: without.length ? without : before.without,
})

/** A shop by what it sells: 花店. */
const SHOP = /[店馆铺摊场市厅]$/

/** What the sentence says by itself. */
function again({ text, words, wishes, best, isSure, search, fact }: Heard): Meaning {
  // "花店老板娘在不在" says which shop it is about by what it sells, and so does "走到理发店要多远".
  const called = best.name === 'fact' || best.name === 'routes' && fact ? vocabulary().in(words) : []
  const isOfShop = called.some(({ word }) => SHOP.test(word)) || best.name === 'fact' && !search.amenities.length && (THAT.test(text) || /有什么|哪些/.test(text))
  if (called.length && isOfShop) return { is: 'search', search: { ...search, need: called[0].means, said: called.at(-1)!.word }, more: false }
  if (isSure && isAbility(best.name)) return { is: 'ability', name: best.name }
  if (isSure && isOfTown(best.name)) return { is: 'search', search, more: false }
  // "送货要运费吗" is asked of all shops.
  if ((best.name === 'fact' || !isSure) && search.amenities.length) {
    const need = vocabulary().in(words).find(({ word }) => !amenities.get(word))?.means ?? ANY_SHOP
    return { is: 'search', search: { ...search, need }, more: false }
  }
  if (best.name === 'fact' && isSure) return { is: 'unclear', why: 'unnamed', search, likely: [] }
  return { is: 'unclear', search, likely: wishes.filter(({ name, sure }) => sure >= LIKELY && !['fact', 'none', 'urgent', 'scolded'].includes(name)).slice(0, 3).map(({ name }) => name) }
}
