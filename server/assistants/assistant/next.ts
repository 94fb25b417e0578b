/**
 * In a talk a sentence may ask something new, or be asked of what was told: something of their own, a shop, a neighbour, a post; or it wants another like that.
 * The likelier way is told. Where it has no answer the other one is, and who may mean both hears both.
 */
import type { Fact } from '../../tools/hearing/conditions'
import { type Lesson, lessonsOf } from '../../tools/hearing/lessons'
import { Listener } from '../../tools/hearing/listener'
import { isBroad, needs } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import { hasWords, withoutAsides } from '../talk/readings'
import { askOf, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesFor } from './find/lines'
import { closedNamed, looksForAny, shopsNamed } from './hear/names'
import { isAsking } from './hear/question'
import { residents } from './hear/wishes'
import { type Change, hasConditions, tellMost, tellOthers } from './others-like-it'
import type { Answer } from './reply'
import { tellClosed } from './tell/closed'
import { type Meant, meantIn, shownBy, type Told } from './thread'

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

const isChange = (next: Next): next is Change => next === 'others' || next === 'cheaper' || next === 'nearer'

/** Less sure than half it may be any of them, and a question of its own is seldom so much like one of them. */
const [LIKELY, HALF] = [0.03, 0.5]

/** Without what they only tell: "能送到家吗，我在淦河大道". */
const askedIn = (text: string) => text.split(' ').filter(isAsking).join(' ') || text

/** What they want of that which was told, and how likely it is something new, from 0 to 1. */
function nextIn(said: string, text: string): { next: Next; anew: number } {
  const all = [askedIn(said), said].map(words => nexts.hear(words).wishes)
  const next = all.flatMap(wishes => wishes.find(({ name, sure }) => name !== 'anew' && sure >= (isChange(name) && !hasConditions(text) ? HALF : LIKELY)) ?? []).at(0)
  const [asked, whole] = all.map(wishes => wishes.find(({ name }) => name === 'anew')?.sure ?? 0)
  return { anew: (asked + whole) / 2, next: next ? next.sure < HALF && !isChange(next.name) ? 'detail' : next.name : 'anew' }
}

/** So sure it is that they look for something. */
const SURELY = 0.9
/** "新米多少钱一袋" after a tea shop looks for what isn't there. */
function looksElsewhere(asker: Asker, { shop, note }: Told, text: string): boolean {
  const [{ name, sure }] = residents.hear(text).wishes
  const need = sure > SURELY ? needs.get(name) : undefined
  const there = shop ? linesFor(shop, asker).map(({ text }) => text).join() : noteWords(note)
  return need !== undefined && !isBroad(need) && ![need.name, ...need.found].some(word => there.includes(word))
}

/** Where they name what was told, or that surely answers, something new is half as likely, unless they look for any such shop. */
const POINTED = 0.5
/** Less likely than the first of them it is asked of what was told, and likelier than the other something new. */
const [OF_TOLD, NEW] = [0.4, 0.8]

interface Tried { told: Answer; /** The talk after it. */ talk: Conversation }

/** Told by what was told before, or by itself: `alone` looks for that. */
export function answerNext(asker: Asker, said: string, whole: string, conversation: Conversation, alone: (talk: Conversation) => Answer): Answer {
  const { turns } = conversation
  const text = plainly(whole)
  if (!turns.length || !hasWords(text) || shopsNamed(asker.town, text).length) return alone(conversation)
  const meant = meantIn(asker, turns, text)
  const { next, anew } = nextIn(plainly(withoutAsides(said).text), text)
  const surely = meant.told && askSurely(asker, meant.told, text)
  const isElse = !surely && meant.told && looksElsewhere(asker, meant.told, text)
  const likely = isElse ? 1 : anew * Math.sqrt(residents.hear(text).wishes[0].sure) * ((surely || meant.isNamed) && !looksForAny(text) ? POINTED : 1)
  const isEither = likely > OF_TOLD && likely < NEW
  const ways = [(talk: Conversation) => ofTold(asker, text, next, meant, talk, surely), alone]
  if (likely * 2 > OF_TOLD + NEW) ways.reverse()
  const answers = ({ told }: Tried) => !told.isUnclear && !(isEither && told.isMissing)
  const tried: Tried[] = []
  for (const way of ways) {
    const talk = { ...conversation }
    const told = way(talk)
    if (told) tried.push({ told, talk })
    // The other way takes as long again.
    if (!isEither && tried.some(answers)) break
  }
  const [best = tried[0], other] = tried.filter(answers)
  Object.assign(conversation, best.talk)
  return other && !isOfSame(best.told, other.told) ? both(best.told, other.told) : best.told
}

const both = (first: Answer, second: Answer): Answer => ({ ...first, text: `${first.text}\n${second.text}`, suggestions: [...first.suggestions, ...second.suggestions] })

function isOfSame(...answers: [Answer, Answer]): boolean {
  const [first, second] = answers.map(shownBy)
  return first.shopId === second.shopId && first.notes?.at(0)?.id === second.notes?.at(0)?.id
}

/** What was told says it, or others like it. */
function ofTold(asker: Asker, text: string, next: Next, { told, isNamed, rest }: Meant, conversation: Conversation, surely?: Answer): Answer | undefined {
  const { turns } = conversation
  // "他们电话多少" after a card of a shop that closed.
  const [closed] = next === 'anew' ? [] : closedNamed(asker, turns.at(-1)!.answer)
  if (closed) return tellClosed(closed.shop)
  const most = told && tellMost(asker, told, text, turns)
  if (most) return most
  // "小面包车那种呢 便宜点的" says itself which one is cheaper.
  const isChosen = isNamed && next === 'cheaper' && told!.product && told!.product.price < (meantIn(asker, turns, '').told?.product?.price ?? 0)
  const change = isChange(next) ? isChosen ? undefined : next : isCondition(text, next) ? 'nearer' : undefined
  if (change) return tellOthers(asker, text, change, conversation, told)
  if (!told) return undefined
  // "那苹果呢" says nothing but what it is about.
  const isBare = !hasWords(rest.replace(/[有没吗呢咧]/g, ''))
  return surely ?? askOf(asker, told, text, isBare ? 'about' : next === 'anew' || isChange(next) ? undefined : next)
}

/** "不想吃烧烤", "二十块以内的": said of what was looked for. */
const isCondition = (text: string, next: Next) => !isAsking(text) && (read(text).without !== undefined || (next === 'anew' || text.endsWith('的')) && hasConditions(text))
