/** What a question means, from its words and from what was said before. */
import type { Concept } from '../hearing/lexicon'
import type { Heard } from '../hearing/listener'
import { NUMBER, numberOf } from '../hearing/numbers'
import { isNoun, isTelling, plainly } from '../hearing/words'
import type { Fact } from './conditions'
import { type AbilityName, isHisOwn, isOfTown, isTalk, residents, type Wish } from './hearing'
import { factIn, hasCondition, isBare, needGoingOn, type Search, searchIn } from './sentence'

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

const MORE = /去过了|吃过了|^.{0,3}(还有|有没有别|有别的|换一|换个|换家|别的|其他|其它|另外|下一|再来|再推荐|再找|更多|类似|不喜欢|不满意|不想去|不行)/
/** Begins anew, whatever was spoken of. */
const ANEW = /附近|今天有/
const WHICH = new RegExp(`第(${NUMBER})(家|个|条|款|位|张|样)`)
const THAT = /这家|那家|[这那]个(?!点|时候|地方|月)|[这那]店|(?<!其)它|他们家|(?<!其)[他她]家/

/** So far the likeliest wish must stand out from the next, or be so many times as likely: else nothing is guessed. */
const CLEAR = 0.25
const TIMES = 3
const HALF = 0.5
/** So sure must two wishes be together. */
const BOTH = 0.45
/** Enough where he surely looks for something. */
const LITTLE = 0.3
/** How sure an ability must be where a thing is named too, and where he speaks of what is his. */
const BESIDE_A_THING = 0.6
const OF_HIS = 0.4
/** So many times likelier than that he looks for something. */
const FAR_MORE = 5
/** And how sure talk must be where something is only hinted at: "今天好累，想按按". */
const BESIDE_A_HINT = 0.7
/** "要提前订不" asks of what was shown, not how one books. */
const SHORT = 8
/** Likely enough to be offered. */
const LIKELY = 0.1
/** So unlikely that something else is meant. */
const HARDLY = 0.2

/** `named` is the shop that the question names; the text comes without that name. */
export function understand(question: string, memory: Memory, named?: number): Meaning {
  const text = plainly(question)
  const heard = residents.hear(question)
  const [best, next] = heard.wishes
  const standsOut = best.sure - next.sure >= CLEAR || best.sure >= LIKELY && best.sure >= TIMES * next.sure
  // Two things that he may want to know of the app are near each other: the likelier is a good answer.
  const isEither = !isOfTown(best.name) && !isOfTown(next.name) && best.sure + next.sure >= BOTH
  const isSure = best.sure === 1 || heard.understood >= HALF && (standsOut || isEither)
  const alone = searchIn(text, heard, isSure && isOfTown(best.name) ? best.name : undefined)
  const search = !memory.search || !/它/.test(text) && (alone.need || !/[他她]|顺便/.test(text)) ? alone : { ...alone, ...needGoingOn(heard, residents.read(memory.search.text)) }
  // "人均100以内" sets a limit and asks nothing.
  const fact = search.budget ? undefined : factIn(heard.words) ?? (search.amenities.length ? 'amenity' : undefined)
  const his = hisOwn(heard)
  if (his && !saysMore(his, heard)) return { is: 'ability', name: his }
  const own = isSure && !saysMore(best.name, heard) ? abilityIn(heard, search) : undefined
  // "藕香人家要提前订吗" asks for no order of his.
  if (named && own === 'routes') return { is: 'fact', fact: 'address', of: { list: 'shops', id: named }, search }
  // "安家茶招的早班" asks what it pays, not what its tea costs.
  if (named && /招(?![牌待])/.test(text)) return { is: 'fact', fact: 'detail', of: { list: 'shops', id: named }, search }
  if (named && !(own && (best.sure >= BESIDE_A_THING || text.includes('我')))) return { is: 'fact', fact: fact ?? (heard.unexplained.length || search.need ? 'detail' : 'about'), of: { list: 'shops', id: named }, search }

  const { search: before, shown } = memory
  const which = WHICH.exec(text)
  if (which && !shown[numberOf(which[1]) - 1]) return { is: 'unclear', why: 'miscounted', search, likely: [] }
  const of = which ? shown[numberOf(which[1]) - 1] : (search === alone ? pointedAt(text, memory) : undefined) ?? (fact && (!own || text.length <= SHORT && !heard.concepts.includes('mine')) && silentSubject(text, search, fact, memory))
  // "多少钱一份" still speaks of the dish that was looked for.
  if (of) return { is: 'fact', fact: fact ?? memory.fact ?? 'about', of, search: isBare(search) && before && fact !== 'detail' ? { ...search, need: before.need, said: before.said, thing: before.thing } : search }
  if (own) return { is: 'ability', name: own }

  // "什么时候到期" after talk of his coupons.
  if (!isSure && !search.need && heard.wishes.some(({ name, sure }) => name === memory.ability && sure >= LIKELY)) return { is: 'ability', name: memory.ability! }

  const further = before && goingOn(text, search, before)
  if (further) return further
  if (fact && !before && !hasCondition(search) && search.among === 'shops' && isBare(search) && !search.need) return { is: 'unclear', why: 'unnamed', search, likely: [] }
  if (isClear(search, heard, standsOut)) return { is: 'search', search, more: false }
  const likely = likelyIn(heard)
  if (!likely.length && search.need?.found.length && !search.isHint && explained(heard) >= LITTLE && !heard.concepts.includes('his')) return { is: 'search', search, more: false }
  const [only] = likely.length === 1 && !search.need ? likely : []
  // Who would be offered one thing alone may just as well have it.
  return only && !isOfTown(only) && explained(heard) > HALF && !saysMore(only, heard) ? { is: 'ability', name: only } : { is: 'unclear', search, likely }
}

const SPENT = /花|钱|付|费|账|去过|去了|上次|上回|哪天/

/** Where he speaks of what is his, that comes before all that the town has: "上次买的橘子烂了" looks for no oranges. */
function hisOwn({ concepts, wishes, words }: Heard<Wish>): AbilityName | undefined {
  const own = concepts.includes('his') ? wishes.find(({ name }) => isHisOwn(name)) : undefined
  if (own?.name === 'spending' && !SPENT.test(words.join(''))) return undefined
  return own && own.sure >= HARDLY && own === wishes[0] ? own.name as AbilityName : undefined
}

/** Some of what he tells occurs in no example of a wish that is hardly sure: then nothing is guessed. */
const saysMore = (name: Wish, heard: Heard<Wish>): boolean =>
  name !== 'urgent' && heard.wishes.find(wish => wish.name === name)!.sure < OF_HIS && residents.beyond(name, heard).length >= 2

const OF_OWN = new Set<string>(['mine', 'order', 'arrange', 'coupon', 'card', 'balance', 'packet', 'points', 'refund', 'cancel', 'record', 'spend', 'pending', 'late', 'recharge', 'withdraw', 'review', 'complaint', 'expire', 'his', 'lost', 'pay', 'owncode', 'verify'] satisfies (Concept | 'his')[])

const mayBeMeant = (wish: Wish, { concepts, words }: Heard<Wish>) => !isHisOwn(wish) || words.some(word => word.includes('我')) || concepts.some(concept => OF_OWN.has(concept))

/** Who names a thing as well mostly wants that: "家里来客人了想买点水果" asks for no membership, "人家帮了我 送点啥谢谢他" says no thanks. */
function abilityIn(heard: Heard<Wish>, search: Search): AbilityName | undefined {
  const { wishes, concepts } = heard
  const [{ name, sure }] = wishes
  // "一个星期上几次" names nothing of his.
  if (isOfTown(name) || sure < 1 && !mayBeMeant(name, heard)) return undefined
  // "买裙子，不好看能退吧" has bought none yet.
  if (name === 'refund' && search.need?.verb === '买' && !concepts.includes('his')) return undefined
  const looked = wishes.filter(({ name }) => isOfTown(name)).reduce((most, { sure }) => Math.max(most, sure), 0)
  const beside = isTalk(name) ? sure >= FAR_MORE * looked && concepts.includes('weather') ? HARDLY : 1 : concepts.includes('mine') ? OF_HIS : sure < FAR_MORE * looked ? BESIDE_A_THING : isHisOwn(name) ? OF_HIS : HARDLY
  const enough = isNamed(search) ? beside : isTalk(name) && search.isHint ? BESIDE_A_HINT : 0
  return sure < enough ? undefined : name
}

/** Goes on with what was looked for: others, or the same under another condition. */
function goingOn(text: string, search: Search, before: Search): Meaning | undefined {
  const narrows = hasCondition(search)
  // After "有什么优惠", "奶茶的呢" asks for its coupons.
  if (before.among !== 'shops' && search.among === 'shops' && text.endsWith('呢')) return { is: 'search', search: { ...search, among: before.among, notices: before.notices }, more: false }
  const refuses = /^(不要|不吃|除了)/.test(text) && !search.need
  if ((refuses || MORE.test(text)) && !narrows && isSameSubject(search, before)) return { is: 'search', search: before, more: true }
  if (isBare(search) && !ANEW.test(text) && (narrows || search.among === 'offers')) return { is: 'search', search: narrowed(before, search), more: false }
  return undefined
}

const isNamed = ({ need, isHint }: Search) => Boolean(need?.found.length) && !isHint

const FRAMES = ['arrange', 'any', 'where', 'buy', 'eat', 'mend', 'go', 'howmuch', 'who', 'delivery']

/** Which part of what he tells is explained; a single character tells half. */
function explained({ words, unexplained }: Heard<Wish>): number {
  const weightOf = (list: string[]) => list.reduce((sum, word) => sum + Math.min(word.length, 2), 0)
  const told = weightOf(words.filter(isTelling))
  return told ? 1 - weightOf(unexplained) / told : 1
}

/** One known word in a sentence of five says too little. A thing that nobody knows is looked up when somebody plainly looks for it. */
function isClear(search: Search, heard: Heard<Wish>, isSure: boolean): boolean {
  const { concepts, strange, wishes: [best] } = heard
  const looks = FRAMES.some(frame => concepts.includes(frame))
  if (search.among !== 'shops') return true
  // What he did or has is no wish for more of it.
  if (concepts.includes('his') && !(isSure && best.name === 'search')) return false
  const part = explained(heard)
  if (search.need?.found.length) return part > HALF || part === HALF && (!search.isHint || looks) || part >= LITTLE && !search.isHint && (Boolean(search.thing) || best.name === 'search')
  // Something to eat, or any shop: that may be said in passing.
  if (search.need && part > HALF) return hasCondition(search) || isOfTown(best.name) || best.sure < HARDLY
  // "放学" and "外头" are nothing to look up.
  if (strange.length) return strange.length <= 2 && looks && (isNoun(strange.at(-1)!) || search.strange !== strange)
  return hasCondition(search) && part >= HALF && (isSure || looks || Boolean(search.people))
}

const likelyIn = (heard: Heard<Wish>): Wish[] =>
  heard.wishes.filter(({ name, sure }) => sure >= LIKELY && mayBeMeant(name, heard) && !isTalk(name) && !['search', 'fact', 'urgent'].includes(name)).slice(0, 3).map(({ name }) => name)

function pointedAt(text: string, { shown, focus }: Memory): Thing | undefined {
  if (/最后(一)?(家|个)/.test(text)) return shown.at(-1)
  return THAT.test(text) ? focus ?? shown[0] : undefined
}

/** What "电话多少" is about. Offers and amenities are asked of a whole list, unless one shop was being spoken of. */
function silentSubject(text: string, search: Search, fact: Fact, { shown, focus }: Memory): Thing | undefined {
  if (!isBare(search) || /哪些|哪家|有哪|附近|今天有|(开着|开门|营业)的吗?$/.test(text)) return undefined
  return focus ?? (fact === 'offers' || fact === 'amenity' ? undefined : shown[0])
}

const isSameSubject = (search: Search, before: Search) =>
  (isBare(search) || search.need === before.need) && (search.among === 'shops' || search.among === before.among)

/** "便宜一点的" goes on with what was looked for before. */
const narrowed = (before: Search, { among, amenities, order, budget, open }: Search): Search => ({
  ...before,
  among: among === 'shops' ? before.among : among,
  amenities: [...before.amenities, ...amenities],
  order: order ?? before.order,
  budget: budget ?? before.budget,
  open: open ?? before.open,
})
