/**
 * In a talk a sentence is a question of its own if it is like what people ask by itself, or if what was told last has nothing of it: then nothing that was said before plays a part.
 * All else is asked of what was told last ("几多钱一碗", "能停车吗"), or wants another like it ("便宜一点的", "换一家").
 */
import type { Fact } from '../../tools/hearing/conditions'
import { type Lesson, lessonsOf } from '../../tools/hearing/lessons'
import { Listener } from '../../tools/hearing/listener'
import { needs } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import { hasWords, withoutAsides } from '../talk/readings'
import type { Turn } from '../talk/turn'
import { askOf, askShop, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesFor } from './find/lines'
import { earsOf } from './hear/ears'
import { asksOfShop, closedNamed, shopsNamed } from './hear/names'
import { isAsking } from './hear/question'
import { residents, type Wish } from './hear/wishes'
import { type Change, hasConditions, tellMost, tellOthers } from './others-like-it'
import { tellMine } from './own/records'
import { isKnown } from './own/shops'
import { speaksOfTheirs } from './own/whose'
import type { Answer } from './reply'
import { tellClosed } from './tell/closed'
import { type ToldLast, toldLast } from './told-last'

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

/** So sure it must be that they want something else than what was told last, and so sure where that tells nothing of it. */
const [SURELY, ENOUGH] = [0.93, 0.75]
/** These may be asked of it, too. */
const OF_ANYTHING = new Set<Wish>(['fact', 'booking', 'caring', 'none'])

/** What they want who ask just that by itself. */
function heardAlone(text: string, least: number): Wish | undefined {
  const [{ name, sure }] = residents.hear(text).wishes
  return sure >= least && !OF_ANYTHING.has(name) ? name : undefined
}

/** It names what isn't there: "泳池几点关门" after a restaurant, "机场过去要多久". */
function namesElse(asker: Asker, text: string, { shop, note }: ToldLast): boolean {
  const things = earsOf(asker).names(text).filter(({ kind }) => kind === 'thing')
  const there = shop ? [shop.name, ...linesFor(shop, asker).map(({ text }) => text)] : [noteWords(note)]
  return things.length > 0 && !things.some(({ called }) => there.some(line => Array.from(called).every(sign => line.includes(sign))))
}

const isChange = (next: Next): next is Change => next === 'others' || next === 'cheaper' || next === 'nearer'

/** A question of its own is seldom so much like what people ask of something. Less sure than half it may be any of them. */
const [LIKELY, HALF] = [0.03, 0.5]

/** What they want of what was told last, or "anew". */
function nextIn({ town }: Asker, said: string, text: string): Next {
  if (shopsNamed(town, text).length || !hasWords(text)) return 'anew'
  const [{ name, sure }] = residents.hear(text).wishes
  const asksFact = name === 'fact' && sure >= SURELY
  const { wishes } = nexts.hear(said)
  const next = wishes.find(({ name, sure }) => name !== 'anew' && (asksFact || sure >= (isChange(name) && !hasConditions(text) ? HALF : LIKELY)))?.name
  return next && !asksFact && wishes[0].sure < HALF ? 'detail' : next ?? 'anew'
}

const BEYOND = /第[二三四五六][家个](?=[在要是有怎呢多几电远贵]|$)/

/** Told by what was told last: something of their own, a shop, one thing of it, a neighbour or a job. */
export function answerNext(asker: Asker, said: string, whole: string, conversation: Conversation): Answer | undefined {
  const { turns } = conversation
  if (!turns.length) return undefined
  const text = plainly(whole)
  const next = nextIn(asker, plainly(withoutAsides(said).text), text)
  const theirs = askTheirs(asker, text, ONE_OF_THEIRS.test(said) || next, turns)
  if (theirs) return theirs
  // "他们电话多少" after a card of a shop that closed.
  const [closed] = next === 'anew' ? [] : closedNamed(asker, turns.at(-1)!.answer)
  if (closed) return tellClosed(closed.shop)
  const last = toldLast(asker, turns, whole)
  // "奶茶店那个工资多少" names the job that was told.
  if (last?.note && whole.includes(last.note.title)) return askOf(asker, last, text, next === 'anew' || isChange(next) ? undefined : next)
  const most = last && !namesElse(asker, text, last) ? tellMost(asker, last, text, turns) : undefined
  if (most) return most
  // Of one that was shown there is no second: they want another.
  if (last && BEYOND.test(text)) return tellOthers(asker, text, 'others', conversation, last)
  const alone = heardAlone(text, SURELY)
  const isOfTown = alone && (needs.has(alone) || alone === 'routes')
  // "抹布拖把要我准备吗" after a cleaner who brings her own tools; "新米多少钱一袋" is asked of no florist.
  if (isOfTown && last && namesElse(asker, text, last)) return next !== 'anew' && asksOfShop(text) ? askSurely(asker, last, text) : undefined
  if (alone && !isOfTown && (next === 'anew' || speaksOfTheirs(text))) {
    // "有券领吗" is asked of the shop, "今天有什么优惠" isn't.
    return alone === 'offers' && last?.shop ? askShop(asker, text, { shop: last.shop, called: '' }) : undefined
  }
  if (isRefusal(text) || isChange(next)) return tellOthers(asker, text, isChange(next) ? next : 'others', conversation, last)
  const told = last && askLast(asker, text, next, last)
  // "哪里能过夜" is no question to a shop that tells nothing of it, "能坐十个人吗" is one.
  const other = told?.isMissing ? heardAlone(text, ENOUGH) : undefined
  return other && !(needs.has(other) && asksOfShop(text)) ? undefined : told
}

/** "不想吃烧烤" is said of what was looked for. */
const isRefusal = (text: string) => read(text).without !== undefined && !isAsking(text)

/** What they have asked just now of what they have themselves. */
export const askedOfTheirs = (turns: Turn[]) => turns.slice(turns.findLastIndex(({ isOwn }) => !isOwn) + 1).map(({ question }) => question).join('，')

const ONE_OF_THEIRS = /那[张次笔]/
/** Where it is, and how one calls there, their records don't hold. */
const OF_PLACE = new Set<Next>(['address', 'phone'])

/** "哪天到期" after their cards; "咖啡那张呢" is surely one of them. */
function askTheirs(asker: Asker, text: string, next: Next | true, turns: Turn[]): Answer | undefined {
  const earlier = plainly(askedOfTheirs(turns))
  const isOfTheirs = earlier && (next === true || next !== 'anew' && !OF_PLACE.has(next) && !needs.has(residents.hear(text).wishes[0].name))
  const told = isOfTheirs && isKnown(asker) ? tellMine(asker, { words: text, said: read(text), earlier }, residents.hear(earlier).wishes) : undefined
  return told?.isMissing ? undefined : told
}

/** What they name may be something that was told all the same: "修不好收钱不". */
function askLast(asker: Asker, text: string, next: Fact | Anew, last: ToldLast): Answer | undefined {
  if (next !== 'anew') return askSurely(asker, last, text) ?? askOf(asker, last, text, next)
  return asksOfShop(text) && !shopsNamed(asker.town, text).length ? askSurely(asker, last, text) : undefined
}
