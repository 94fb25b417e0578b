/**
 * In a talk a sentence may ask something new, or be asked of what was told: something of their own, a shop, a neighbour, a post; or it wants another like that.
 * The likelier way is told. Where it has no answer the other one is, and who may mean both hears both.
 */
import { amenities, type Fact } from '../../tools/hearing/conditions'
import { type Lesson, lessonsOf } from '../../tools/hearing/lessons'
import { Listener } from '../../tools/hearing/listener'
import { isBroad, needOf, needs } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import { hasWords, withoutAsides } from '../talk/readings'
import { askOf, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesFor } from './find/lines'
import { earsOf } from './hear/ears'
import { closedNamed, looksForAny, shopsNamed } from './hear/names'
import { isAsking } from './hear/question'
import { residents, type Wish } from './hear/wishes'
import { type Change, hasConditions, tellMost, tellOthers } from './others-like-it'
import type { Answer } from './reply'
import { tellClosed } from './tell/closed'
import { type Meant, meantIn, POINTS, shownBy } from './thread'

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

/** These may be asked of anything that was told, and of nothing by themselves. */
const OF_ANYTHING = new Set<Wish>(['fact', 'booking', 'remarks', 'caring', 'none', 'routes', 'people'])

/** What they name: "泳池几点关门" after a restaurant names something else, and "能送到家吗" nothing. */
function thingsNamed(asker: Asker, { told, rest }: Meant): 'none' | 'told' | 'else' {
  const things = earsOf(asker).names(withoutPlace(rest)).filter(({ called }) => !amenities.get(called) && !isBroad(needOf(called) ?? { name: called }))
  const there = (told?.shop ? [told.shop.name, ...linesFor(told.shop, asker).map(({ text }) => text)] : told ? [noteWords(told.note)] : []).join('\n')
  return !things.length ? 'none' : things.some(({ called }) => [called, ...needOf(called)?.found ?? []].some(word => there.includes(word))) ? 'told' : 'else'
}

const isChange = (next: Next): next is Change => next === 'others' || next === 'cheaper' || next === 'nearer'

/** Less sure than half it may be any of them, and a question of its own is seldom so much like one of them. */
const [LIKELY, HALF] = [0.03, 0.5]

/** Without what they only tell: "能送到家吗，我在淦河大道". */
const askedIn = (text: string) => text.split(' ').filter(isAsking).join(' ') || text

/** What they want of that which was told, and how likely it is something new, from 0 to 1. */
function nextIn(said: string, text: string, { isNamed, rest }: Meant): { next: Next; anew: number } {
  // What speaks of that which was told says nothing else: "火锅那家环境怎么样" is heard like "环境怎么样".
  const all = [askedIn(said), said, ...isNamed && isAsking(rest) ? [rest] : []].map(words => nexts.hear(words).wishes)
  const next = all.flatMap(wishes => wishes.find(({ name, sure }) => name !== 'anew' && sure >= (isChange(name) && !hasConditions(text) ? HALF : LIKELY)) ?? []).at(0)
  const [asked, whole, other = whole] = all.map(wishes => wishes.find(({ name }) => name === 'anew')?.sure ?? 0)
  return { anew: Math.min(other, (asked + whole) / 2), next: next ? next.sure < HALF && !isChange(next.name) ? 'detail' : next.name : 'anew' }
}

/** What names nothing, or points to what was told, seldom wants something new; least of all where that surely answers. */
const [UNNAMED_THING, POINTED, POINTED_BY_NAME, ANSWERED, SOUGHT] = [0.2, 0.3, 0.05, 0.3, 1.5]
/** What only says that it isn't known is seldom what they want. */
const [UNCLEAR, MISSING] = [0.01, 0.1]
function worthOf(text: string, told: Answer, { turns }: Conversation): number {
  if (told.isUnclear) return UNCLEAR
  // Who corrects wants something else.
  const isRefused = withoutAsides(text).isCorrected && turns.at(-1)!.answer.includes(told.text)
  return isRefused || told.isMissing || told.isNowhere ? MISSING : 1
}
/** So sure it is something else, if it names what wasn't told. */
const SURELY = 0.93
/** So much likelier than the other way it must be to be told alone. */
const PLAINLY = 3

/** Told by what was told before, or by itself: `alone` looks for that. */
export function answerNext(asker: Asker, said: string, whole: string, conversation: Conversation, alone: (talk: Conversation) => Answer): Answer {
  const { turns } = conversation
  const text = plainly(whole)
  if (!turns.length || !hasWords(text)) return alone(conversation)
  const isOfAnother = shopsNamed(asker.town, text).length > 0
  const meant = meantIn(asker, turns, text)
  const { next, ...heard } = nextIn(plainly(withoutAsides(said).text), text, meant)
  const [{ name, sure }] = residents.hear(text).wishes
  const [looks, things] = [looksForAny(text), thingsNamed(asker, meant)]
  // "机场过去要多久" names what isn't there.
  const surely = meant.told && askSurely(asker, meant.told, text)
  const anew = things === 'else' && !surely && sure >= SURELY && (needs.has(name) || name === 'routes') ? 1 : heard.anew
  const isNew = anew * (things !== 'else' && OF_ANYTHING.has(name) || needs.has(name) && things === 'none' && !looks ? UNNAMED_THING : sure)
  if (isOfAnother) return alone(conversation)

  const points = askedIn(text).search(POINTS) < 0 ? 1 : meant.isNamed ? POINTED_BY_NAME : POINTED
  const talks = [{ ...conversation }, { ...conversation }]
  const ways = [
    { talk: talks[0], told: ofTold(asker, text, next, meant, talks[0], surely), likely: 1 - anew * points * 0.9 },
    { talk: talks[1], told: alone(talks[1]), likely: isNew * points * (surely ? ANSWERED : 1) * (looks || things === 'else' ? SOUGHT : 1) },
  ].flatMap(({ told, likely, talk }) => told ? [{ talk, told, likely: likely * worthOf(said, told, conversation) }] : []).sort((a, b) => b.likely - a.likely)
  const [first, second] = ways
  const isEither = second && second.likely * PLAINLY > first.likely && worthOf(said, second.told, conversation) === 1
  // A search that comes to what was told is asked of that.
  const best = isEither && isOfSame(first.told, second.told) ? ways.find(({ talk }) => talk === talks[0])! : first
  Object.assign(conversation, best.talk)
  return isEither && best === first && !isOfSame(first.told, second.told) ? both(first.told, second.told) : best.told
}

const both = (first: Answer, second: Answer): Answer => ({ ...first, text: `${first.text}\n${second.text}`, suggestions: [...first.suggestions, ...second.suggestions] })

function isOfSame(...answers: [Answer, Answer]): boolean {
  const [first, second] = answers.map(shownBy)
  return first.shopId === second.shopId && first.notes?.at(0)?.id === second.notes?.at(0)?.id
}

/** What was told says it, or others like it. */
function ofTold(asker: Asker, text: string, next: Next, { told, rest }: Meant, conversation: Conversation, surely?: Answer): Answer | undefined {
  const { turns } = conversation
  // "他们电话多少" after a card of a shop that closed.
  const [closed] = next === 'anew' ? [] : closedNamed(asker, turns.at(-1)!.answer)
  if (closed) return tellClosed(closed.shop)
  const most = told && tellMost(asker, told, text, turns)
  if (most) return most
  const change = isChange(next) ? next : isCondition(text, next) ? 'nearer' : undefined
  if (change) return tellOthers(asker, text, change, conversation, told)
  if (!told) return undefined
  // "那苹果呢" says nothing but what it is about.
  const isBare = !hasWords(rest.replace(/[有没吗呢咧]/g, ''))
  return surely ?? askOf(asker, told, text, isBare ? 'about' : next === 'anew' || isChange(next) ? undefined : next)
}

/** "不想吃烧烤", "二十块以内的": said of what was looked for. */
const isCondition = (text: string, next: Next) => !isAsking(text) && (read(text).without !== undefined || (next === 'anew' || text.endsWith('的')) && hasConditions(text))
