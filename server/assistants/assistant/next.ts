/**
 * In a talk a sentence is a question of its own if it names something of which nothing was told, or is like what people ask of the app and of what they have.
 * All else is asked of what was told ("几多钱一碗", "能停车吗"), or wants another like it ("便宜一点的", "换一家").
 */
import { amenities, type Fact } from '../../tools/hearing/conditions'
import { type Lesson, lessonsOf } from '../../tools/hearing/lessons'
import { Listener } from '../../tools/hearing/listener'
import { isBroad, needOf, needs } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import { hasWords, withoutAsides } from '../talk/readings'
import { lastTold, RECENT, type Turn } from '../talk/turn'
import { askOf, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesFor } from './find/lines'
import { earsOf } from './hear/ears'
import { asksOfShop, closedNamed, looksForAny, shopsNamed } from './hear/names'
import { isAsking } from './hear/question'
import { isOfTown, isTalk, residents, type Wish } from './hear/wishes'
import { type Change, hasConditions, tellMost, tellOthers } from './others-like-it'
import { isAskedOf, tellMine } from './own/records'
import { isKnown } from './own/shops'
import { speaksOfTheirs } from './own/whose'
import type { Answer } from './reply'
import { askBack } from './tell/ask-back'
import { tellClosed } from './tell/closed'
import { type Meant, meantIn } from './thread'

/** A question of its own. */
type Anew = 'anew'
type Next = Fact | Change | Anew

/** These are asked of something that isn't named; what nobody could answer, and dangers, teach nothing here. */
const UNNAMED = new Set(['fact', 'booking', 'remarks', 'none', 'urgent'])

/** What stands in both is asked on. */
function lessons(): Lesson[] {
  const anew = lessonsOf('residents').flatMap(({ wish, questions }) => UNNAMED.has(wish) ? [] : questions)
  return [{ wish: 'anew', questions: anew, words: [], frames: [] }, ...lessonsOf('residents-next')]
}

/** "送到桂花城不" asks what "送到家不" asks. */
const withoutPlace = (text: string) => text.replace(/(?<=[送寄]到)(?!家)[^ ，,]{2,}?(?=[要不吗没冇可行能多几]|$| )/, '家')

export const nexts = new Listener<Next>('residents-next', withoutPlace, undefined, lessons)

/** So sure it must be that they want something else, and so sure whatever it sounds like. */
const [SURE, SURELY] = [0.6, 0.93]
/** These may be asked of anything that was told. */
const OF_ANYTHING = new Set<Wish>(['fact', 'booking', 'caring', 'none', 'routes'])

/** It names what isn't there: "泳池几点关门" after a restaurant, "机场过去要多久". */
function namesElse(asker: Asker, { told, rest }: Meant): boolean {
  const things = earsOf(asker).names(withoutPlace(rest)).filter(({ called }) => !amenities.get(called) && !isBroad(needOf(called) ?? { name: called }))
  const there = (told?.shop ? [told.shop.name, ...linesFor(told.shop, asker).map(({ text }) => text)] : told ? [noteWords(told.note)] : []).join('\n')
  return things.length > 0 && !things.some(({ called }) => [called, ...needOf(called)?.found ?? []].some(word => there.includes(word)))
}

/** A thing that was told of is looked for anew by who looks for any: "附近还有卖本子的吗". */
function isOwnQuestion(asker: Asker, text: string, next: Next, meant: Meant): boolean {
  const [{ name, sure }] = residents.hear(text).wishes
  if (next !== 'anew') return sure >= SURELY && !isChange(next) && (isOfTown(name) || name === 'routes') && (looksForAny(text) || namesElse(asker, meant))
  if (sure < SURE || OF_ANYTHING.has(name)) return speaksOfTheirs(text) || namesElse(asker, meant)
  return !needs.has(name) || looksForAny(text) || !isAsking(text) || namesElse(asker, meant)
}

const isChange = (next: Next): next is Change => next === 'others' || next === 'cheaper' || next === 'nearer'

/** A question of its own is seldom so much like what people ask of something. Less sure than half it may be any of them. */
const [LIKELY, HALF] = [0.03, 0.5]

/** What they want of what was told, or "anew". What speaks of that says nothing else: "火锅那家环境怎么样" is heard like "环境怎么样". */
function nextIn(said: string, text: string, rest: string): Next {
  const isLikely = ({ name, sure }: { name: Next; sure: number }) => name !== 'anew' && sure >= (isChange(name) && !hasConditions(text) ? HALF : LIKELY)
  const wishIn = (heard: string, isIt: typeof isLikely) => {
    const { wishes } = nexts.hear(heard)
    const next = wishes.find(isIt)?.name
    return next && wishes[0].sure < HALF ? 'detail' : next
  }
  return wishIn(said, isLikely) ?? (isAsking(text) ? wishIn(rest, one => !isChange(one.name) && isLikely(one)) : undefined) ?? 'anew'
}

/** Told by what was told before: something of their own, a shop, one thing of it, a neighbour or a job. */
export function answerNext(asker: Asker, said: string, whole: string, conversation: Conversation): Answer | undefined {
  const { turns } = conversation
  if (!turns.length || !hasWords(whole)) return undefined
  const text = plainly(whole)
  const isOfAnother = shopsNamed(asker.town, text).length > 0
  const meant = meantIn(asker, turns, text)
  const next = isOfAnother ? 'anew' : nextIn(plainly(withoutAsides(said).text), text, meant.rest)
  const isAnew = isOfAnother || isOwnQuestion(asker, text, next, meant)
  const theirs = askTheirs(asker, said, text, isAnew || OF_PLACE.has(next), turns)
  // "上个月呢" after what they paid there asks no shop.
  if (theirs || isOfAnother || turns.at(-1)!.isOwn && speaksOfTheirs(text)) return theirs
  // "他们电话多少" after a card of a shop that closed.
  const [closed] = next === 'anew' ? [] : closedNamed(asker, turns.at(-1)!.answer)
  if (closed) return tellClosed(closed.shop)
  const { told } = meant
  // "抹布拖把要我准备吗" after a cleaner who brings her own tools.
  if (isAnew) return told && next !== 'anew' && asksOfShop(text) ? askSurely(asker, told, text) : undefined
  const most = told && tellMost(asker, told, text, turns)
  if (most) return most
  const change = isChange(next) ? next : isCondition(text, next) ? 'nearer' : undefined
  if (change) return tellOthers(asker, text, change, conversation, told)
  if (!told) return next !== 'anew' && lastTold(turns)?.isNowhere && !speaksOfTheirs(text) ? { ...askBack({ why: 'unnamed', likely: [] }), isMissing: true } : undefined
  // "那苹果呢" says nothing but what it is about.
  const isBare = !hasWords(meant.rest.replace(/[有没吗呢咧]/g, ''))
  const answer = askSurely(asker, told, text) ?? askOf(asker, told, text, isBare ? 'about' : next === 'anew' || isChange(next) ? undefined : next)
  return answer?.isMissing && isOfNoShop(text) ? undefined : answer
}

/** "最近停电不" */
function isOfNoShop(text: string): boolean {
  const [{ name, sure }] = residents.hear(text).wishes
  return sure >= SURE && !OF_ANYTHING.has(name) && !needs.has(name) && !isTalk(name)
}

/** "不想吃烧烤", "二十块以内的": said of what was looked for. */
const isCondition = (text: string, next: Next) => !isAsking(text) && (read(text).without !== undefined || (next === 'anew' || text.endsWith('的')) && hasConditions(text))

/** They speak of one that was told, or ask again what they did: "那张", "是哪天搬的来着". */
const ONE_OF_THEIRS = /那[张次笔]/
const AGAIN = /来着|哪一?[天次回][^ ]{1,2}的|上一?次|最近一次|过(?= |$)/
/** Where it is, and how one calls there, their records don't hold. */
const OF_PLACE = new Set<Next>(['address', 'phone'])

/** "哪天到期" after their cards; "咖啡那张呢" is surely one of them. */
function askTheirs(asker: Asker, said: string, text: string, isAnew: boolean, turns: Turn[]): Answer | undefined {
  // What can be claimed is the shops'.
  if (residents.hear(text).wishes[0].name === 'offers') return undefined
  const { isOwn, thread } = turns.at(-1)!
  const isSure = ONE_OF_THEIRS.test(said) || isOwn && AGAIN.test(said)
  const before = isSure || speaksOfTheirs(text) ? turns.slice(-RECENT).findLast(turn => turn.thread)?.thread : isOwn && thread
  // "用在哪了" names nothing, and has no time of its own.
  const isBare = isOwn && !text.includes('我') && !read(text).days.length && !earsOf(asker).names(text).length
  const isOfTheirs = isSure || isBare || !isAnew
  const told = before && (isOfTheirs || isAskedOf(before, read(text))) && isKnown(asker) ? tellMine(asker, { words: text, said: read(text), thread: before }, residents.hear(text).wishes) : undefined
  return told?.isMissing && !isBare ? undefined : told
}
