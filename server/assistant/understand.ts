/** What a question means, from its words and from what was said before. */
import type { Heard } from '../hearing/listener'
import { NUMBER, numberOf } from '../hearing/numbers'
import { plainly } from '../hearing/words'
import { amenities, type Fact } from './conditions'
import { type AbilityName, isAbility, isHisOwn, isOfTown, residents, type Wish } from './hearing'
import { needs, vocabulary } from './needs'
import { factIn, hasCondition, isBare, type Search, searchIn } from './sentence'

/** One thing that an answer showed or spoke of. */
export interface Thing { list: 'shops' | 'products' | 'services' | 'posts' | 'coupons'; id: number }

type Meaning =
  | { is: 'ability'; name: AbilityName }
  | { is: 'fact'; fact: Fact; of: Thing; search: Search }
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
  /** What was answered last, when it was no search. */
  ability?: AbilityName
}

/** So sure it must be of what somebody wants: else it asks. */
const SURE = 0.6
/** Likely enough to be chosen for a reason. */
const HALFWAY = 0.4
/** Likely enough to be offered. */
const LIKELY = 0.15
/** So sure of a wish that a short question surely begins anew. */
const PLAIN = 0.85
const SHORT = 10

const MORE = /去过了|吃过了|^.{0,3}(还有|有没有别|有别的|换一|换个|换家|别的|其他|其它|另外|下一|再来|再推荐|再找|更多|类似|不喜欢|不满意|不想去|不行|不要|不吃|除了)/
/** Begins anew, whatever was spoken of. */
const ANEW = /附近|今天有/
const WHICH = new RegExp(`第(${NUMBER})(家|个|条|款|位|张|样)`)
const THAT = /这家|那家|[这那]个(?!点|时候|地方|月)|[这那]店|(?<!其)它|他们家|(?<!其)[他她]家/

/** `named` is the shop that the question names; the text comes without that name. */
export function understand(question: string, memory: Memory, named?: number): Meaning {
  const text = plainly(question)
  const { words, wishes } = residents.hear(question)
  const best = clearest(words, wishes)
  const isSure = best.sure >= SURE
  const search = searchIn(text, words, isSure && isOfTown(best.name) ? best.name : undefined)
  // "人均100以内" sets a limit and asks nothing.
  const fact = search.budget ? undefined : factIn(words) ?? (amenities.in(words).length ? 'amenity' : undefined)

  if (named) return text && isSure && isAbility(best.name) && (best.sure >= PLAIN || isHisOwn(best.name) && text.includes('我')) ? { is: 'ability', name: best.name } : { is: 'fact', fact: fact ?? (search.said ? 'detail' : 'about'), of: { list: 'shops', id: named }, search: { ...searchIn(text, words), need: search.need, said: search.said } }

  const which = WHICH.exec(text)
  const counted = which && memory.shown[numberOf(which[1]) - 1]
  if (which && !counted) return { is: 'unclear', why: 'miscounted', search, likely: [] }
  const of = counted ?? pointedAt(text, memory)
  if (of) return { is: 'fact', fact: fact ?? memory.fact ?? 'about', of, search }

  const before = memory.search
  if (before && MORE.test(text) && !hasCondition(search) && (isBare(search) || search.need === before.need)) return { is: 'search', search: before, more: true }
  const isShort = text.length <= SHORT && !(isSure && best.sure >= PLAIN && best.name !== 'fact' && !(best.name === 'offers' && !search.said))
  const further = isShort && before ? goOn(text, search, fact, memory, before) : undefined
  if (further) return further
  if (isSure && isAbility(best.name)) return { is: 'ability', name: best.name }
  if (isSure && isOfTown(best.name)) return { is: 'search', search, more: false }
  if (best.name === 'fact' && fact && !hasCondition(search)) return { is: 'unclear', why: 'unnamed', search, likely: [] }
  return { is: 'unclear', search, likely: wishes.filter(({ name, sure }) => sure >= LIKELY && !['fact', 'none', 'urgent'].includes(name)).slice(0, 3).map(({ name }) => name) }
}

/** What he calls by its name is meant before what is only like it: of two the last, where Chinese has the head of a phrase. Of two things to eat, or two craftsmen, the likelier is a good answer. */
function clearest(words: string[], wishes: Heard<Wish>['wishes']): { name: Wish; sure: number } {
  const [best, ...others] = wishes
  if (best.sure >= PLAIN) return best
  const named = vocabulary().in(words).map(({ means }) => means.name)
  const called = wishes.filter(({ name, sure }) => sure >= HALFWAY && named.includes(name)).sort((a, b) => named.lastIndexOf(b.name) - named.lastIndexOf(a.name)).at(0)
  if (called) return { ...called, sure: Math.max(called.sure, SURE) }
  const verbOf = (wish: Wish) => needs.get(wish)?.verb
  const kin = best.sure >= HALFWAY ? others.filter(({ name }) => verbOf(name) && verbOf(name) === verbOf(best.name)) : []
  return { ...best, sure: kin.reduce((sum, { sure }) => sum + sure, best.sure) }
}

function pointedAt(text: string, { shown, focus }: Memory): Thing | undefined {
  if (/最后(一)?(家|个)/.test(text)) return shown.at(-1)
  return THAT.test(text) ? focus ?? shown[0] : undefined
}

/** Goes on with what was looked for: the same under another condition, or a fact about it. */
function goOn(text: string, search: Search, fact: Fact | undefined, { focus, shown }: Memory, before: Search): Meaning | undefined {
  const narrows = hasCondition(search)
  // After "有什么优惠", "奶茶的呢" asks for its coupons.
  if (before.among !== 'shops' && search.among === 'shops' && search.need && text.endsWith('呢')) return { is: 'search', search: { ...search, among: before.among, notices: before.notices }, more: false }
  if (!isBare(search) || ANEW.test(text)) return undefined
  // Offers and amenities are asked of a whole list, unless one shop was being spoken of.
  const silent = /哪些|哪家|有哪|(开着|开门|营业)的吗?$/.test(text) ? undefined : focus ?? (fact === 'offers' || fact === 'amenity' ? undefined : shown[0])
  if (fact && silent) return { is: 'fact', fact, of: silent, search: { ...search, need: before.need, said: before.said } }
  return narrows || search.among === 'offers' ? { is: 'search', search: narrowed(before, search), more: false } : undefined
}

/** "便宜一点的" goes on with what was looked for before. */
const narrowed = (before: Search, { among, amenities, order, budget, open }: Search): Search => ({
  ...before,
  among: among === 'shops' ? before.among : among,
  amenities: [...before.amenities, ...amenities],
  order: order ?? before.order,
  budget: budget ?? before.budget,
  open: open ?? before.open,
})
