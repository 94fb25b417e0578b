/** What a question means, from its words and from what was said before. */
import { type Fact, factIn, hasCondition, type Search, searchIn, subjectIn } from './sentence'
import { type SmallTalk, smallTalkIn } from './small-talk'
import { numberOf } from './time-words'

/** One thing that an answer showed or spoke of. */
export interface Thing { list: 'shops' | 'products' | 'services' | 'posts' | 'coupons'; id: number }

type Wish =
  | { is: 'talk'; talk: SmallTalk }
  | { is: 'fact'; fact: Fact; of: Thing; search: Search }
  | { is: 'search'; search: Search; more: boolean }

/** What a conversation remembers of its last answers. */
export interface Memory {
  search?: Search
  /** What the last list showed, in its order. */
  shown: Thing[]
  /** What was spoken of since, and what was asked about it. */
  focus?: Thing
  fact?: Fact
}

const MORE = /^.{0,3}(还有|换一|换个|换家|别的|其他|其它|另外|下一|再来|再推荐|再找|更多|类似|不喜欢|不满意|不想去|不行)/
const WHICH = /第([一二三四五六七八九十\d]+)(家|个|条|款|位|张|样)/
const THAT = /这家|那家|[这那]个(?!点|时候|地方)|[这那]店|(?<!其)它|他们家|(?<!其)[他她]家/

/** `named` is the shop that the question names; the text comes without that name. */
export function understand(question: string, memory: Memory, named?: number): Wish {
  const text = question.toLowerCase().replace(/[\s，。！？、,.!?~～…“”"']+/g, ' ').trim()
  const talk = smallTalkIn(text.replaceAll(' ', ''))
  if (talk) return { is: 'talk', talk }

  const search = searchIn(text)
  // "人均100以内" sets a limit and asks nothing.
  const fact = search.budget ? undefined : factIn(text) ?? (search.amenities.length ? 'amenity' : undefined)
  if (named) return { is: 'fact', fact: fact ?? 'about', of: { list: 'shops', id: named }, search }

  const { search: before, shown } = memory
  const which = WHICH.exec(text)
  if (which && !shown[numberOf(which[1]) - 1]) return { is: 'talk', talk: 'miscounted' }
  const of = which ? shown[numberOf(which[1]) - 1] : pointedAt(text, memory) ?? (fact && silentSubject(text, search, fact, memory))
  if (of) return { is: 'fact', fact: fact ?? memory.fact ?? 'about', of, search }

  const narrows = hasCondition(search)
  if (fact && !before && !narrows && search.among === 'shops' && isBare(text, search)) return { is: 'talk', talk: 'unnamed' }
  if (before && MORE.test(text) && !narrows && isSameSubject(search, before)) return { is: 'search', search: before, more: true }
  if (before && isBare(text, search) && (narrows || search.among === 'offers')) return { is: 'search', search: narrowed(before, search), more: false }
  return { is: 'search', search, more: false }
}

function pointedAt(text: string, { shown, focus }: Memory): Thing | undefined {
  if (/最后(一)?(家|个)/.test(text)) return shown.at(-1)
  return THAT.test(text) ? focus ?? shown[0] : undefined
}

/** What "电话多少" is about. Offers and amenities are asked of a whole list, unless one shop was being spoken of. */
function silentSubject(text: string, search: Search, fact: Fact, { shown, focus }: Memory): Thing | undefined {
  if (!isBare(text, search) || /哪些|哪家|有哪/.test(text)) return undefined
  return focus ?? (fact === 'offers' || fact === 'amenity' ? undefined : shown[0])
}

/** Says nothing of what it is about: "电话多少", "哪家最便宜". */
const isBare = (text: string, search: Search) =>
  !search.kind && !search.posts && !/附近|今天有什么/.test(text) && subjectIn(text, search).length < 2

const isSameSubject = (search: Search, before: Search) =>
  (!search.kind || search.kind === before.kind) && (search.among === 'shops' || search.among === before.among)

/** "便宜一点的" goes on with what was looked for before. */
const narrowed = (before: Search, { among, amenities, order, budget, open }: Search): Search => ({
  ...before,
  among: among === 'shops' ? before.among : among,
  amenities: [...before.amenities, ...amenities],
  order: order ?? before.order,
  budget: budget ?? before.budget,
  open: open ?? before.open,
})
