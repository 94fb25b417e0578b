/** What people say next, of what they were just told ("几多钱一碗", "能停车吗"), or to get others like it ("便宜一点的", "换一家"). */
import { amenities, type Fact } from '../../tools/hearing/conditions'
import { Listener } from '../../tools/hearing/listener'
import { isBroad, type Need, needs } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../tools/hearing/words'
import { hasWords } from '../talk/readings'
import { spelledOut } from '../talk/references'
import type { Turn } from '../talk/turn'
import { askOf, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesOf } from './find/lines'
import { shopOf } from './find/town'
import { earsOf } from './hear/ears'
import { PLAIN } from './hear/heard'
import { asksOfShop, shopsNamed } from './hear/names'
import { isAbility, isHisOwn, isOfTown, isTalk, residents, type Wish } from './hear/wishes'
import { type Looking, tellCheaper, tellOthers, tellWithout } from './others-like-it'
import { tellMine } from './own/records'
import { isKnown } from './own/shops'
import { speaksOfTheirs } from './own/whose'
import type { Answer } from './reply'
import { myBalance, myCoupons } from './tell/pages'
import { namesChip } from './tell/suggestions'
import { type ToldLast, toldLast } from './told-last'

/** Others like it, or something else altogether: "anew". */
type Next = Fact | 'cheaper' | 'nearer' | 'others' | 'anew'

/** Learned from what people say next. */
export const nexts = new Listener<Next>('residents-next')

interface AskedOn extends Looking {
  /** `text` has spelled out what points back. */
  said: string
  turn: Turn
  next?: Next
  /** What it is like by itself. */
  wish: Wish
  sure: number
}

/** They ask for something else: nobody goes on. */
const ANEW = 'anew'
type Rule = (asked: AskedOn) => Answer | typeof ANEW | undefined

/** They are asked in this order, and the first who has something to say answers. */
const inOrder: Rule[] = [fromClaim, fromRefusal, fromPrices, fromTown, fromRecords, fromThemselves, fromFailed, fromElse, fromOthers, fromLast]

export function answerNext(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const turn = conversation.turns.at(-1)
  if (!turn || !hasWords(said)) return undefined
  const spelled = spelledOut(said, conversation.turns, earsOf(asker))
  const text = plainly(spelled)
  const [{ name: wish, sure }] = residents.hear(text).wishes
  const asked = { asker, conversation, said, text, turn, wish, sure, next: nextIn(said, text), last: toldLast(asker, conversation.turns, spelled) }
  for (const rule of inOrder) {
    const told = rule(asked)
    if (told) return told === ANEW ? undefined : told
  }
  return undefined
}

/** "奶茶店那个周末可以做吗" */
const POINTS = /那[个家条]/
const THAT_ONE = /那[个家条](?:呢|吗|怎么样)/
/** "最低消费包括酒水不" */
const INCLUDED = /包括|包不包|含不含|算不算/
/** "可以送到高中吗" */
const PLACE = /[送寄带]到[^ ]*/
/** Less sure than this it may be any of them. */
const HALF = 0.45

function nextIn(said: string, text: string): Next | undefined {
  const [heard] = nexts.hear(text.replace(PLACE, '送到家')).wishes
  if (/最便宜/.test(text)) return 'cheaper'
  return heard?.sure < HALF || heard?.name === ANEW && POINTS.test(said) || INCLUDED.test(text) || THAT_ONE.test(said) ? 'detail' : heard?.name
}

/** The button under an offer claims it, and no word of theirs: "领奶茶红包", "领到了没". */
function fromClaim({ text, turn }: AskedOn): Answer | undefined {
  const isOfClaim = namesChip(turn.answer) && /领到|没看到|(?:在)?哪[里儿]?(?:能)?看/.test(text)
  return isOfClaim ? { text: '点了那个按钮才算领到。领到的红包进零钱，券在“我的优惠券”里。', suggestions: [myBalance, myCoupons] } : undefined
}

const REFUSES = /^(?:我们?)?(?:不想|不要|不喜欢|别)[去吃喝看要]?(?!钱).{2,}(?<![吗么呢不])$/
/** "不想吃烧烤" is said of what was looked for. */
function fromRefusal(asked: AskedOn) {
  return asked.last && REFUSES.test(asked.text) ? tellWithout(asked) ?? ANEW : undefined
}

const COMPARES = /哪个[^，]{0,2}(?:划算|便宜|好)|[和跟].*比/
/** "李姐那个和亮堂哪个划算": the neighbour's price and the shop's stand side by side. */
function fromPrices({ asker, text, turn, last }: AskedOn): Answer | undefined {
  const shop = last?.note && COMPARES.test(text) && shopOf(asker.town, turn.shopId)
  if (!shop) return undefined
  const [one, other] = [last, { shop }].map(each => askOf(asker, each, '多少钱', 'price')!)
  return { ...other, text: `${one.text}\n${other.text}`, suggestions: [...one.suggestions, ...other.suggestions] }
}

/** "今天有什么优惠" is a question of its own, whatever it follows. */
function fromTown({ wish, sure }: AskedOn) {
  return sure === 1 && isOfTown(wish) ? ANEW : undefined
}

/** "那张呢" is one of those that were told, and "我一共花了多少" speaks of all. */
const ONE_OF_THEM = /那[张次笔]|最近一?[次笔]/
const isOfTheirs = (text: string) => speaksOfTheirs(read(text).about)
/** Where it was, and how one calls there, is asked of the shop. */
const OF_PLACE = new Set<Next | undefined>(['address', 'phone'])

function fromRecords({ asker, conversation, text, turn, next, last }: AskedOn): Answer | undefined {
  const isOfRecord = turn.isOwn && (isOfTheirs(text) ? ONE_OF_THEM.test(text) : next !== ANEW) && !(last?.shop && OF_PLACE.has(next))
  if (!isOfRecord || !isKnown(asker)) return undefined
  const asked = askedOfTheirs(conversation.turns)
  const own = tellMine(asker, { words: text, said: read(text), earlier: plainly(asked) }, residents.hear(asked).wishes)
  return own?.isMissing ? undefined : own
}

/** The question on what they have, with all that was asked on about it. */
function askedOfTheirs(turns: Turn[]): string {
  const first = turns.findLastIndex(({ question, isOwn }) => !isOwn || isOfTheirs(question))
  return turns.slice(turns[first]?.isOwn ? first : first + 1).map(({ question }) => question).join('，')
}

/** No shop knows of their money, their bookings and what they write. */
const OF_THEMSELVES = new Set<Wish>(['refund', 'complaining', 'balance', 'coupons', 'orders', 'cancel', 'reviewing', 'posting', 'address', 'company'])
function fromThemselves({ text, wish, sure, next, last }: AskedOn) {
  // A neighbour has no offers, and the town may.
  const isOfEvents = next === 'offers' && last?.note && !/券|优惠/.test(text)
  return !next || isOfTheirs(text) || OF_THEMSELVES.has(wish) && sure >= PLAIN || isOfEvents ? ANEW : undefined
}

const FAILED = /^(?!.*(?:退|投诉)).*(?:打不通|没人接|不接电?话?$|说(?:是|他们?|她)?不(?:修|做|卖|送|接|收|教))/
/** Who was no help isn't told again: "他电话打不通", "打了，说不修手机". */
function fromFailed(asked: AskedOn) {
  return asked.last && FAILED.test(asked.text) ? tellOthers(asked) ?? ANEW : undefined
}

/** "那个五十块的代金券怎么用" */
const isOfCoupon = ({ next, text }: AskedOn) => next === 'offers' && /券|红包/.test(text)

/** "刚喝了酒能泡不" sounds like something else, and still the shop may speak of just that. */
function fromElse(asked: AskedOn) {
  const { asker, text, turn, last, next } = asked
  if (next !== ANEW && !(last && !isOfCoupon(asked) && namesElse(asker, text, last))) return undefined
  return last && !turn.isOwn && asksOfShop(text) && !shopsNamed(asker.town, text).length ? askSurely(asker, last, text) ?? ANEW : ANEW
}

/** "有冇得奥特曼的" wants such a cake, "有卖花的吗" another shop. */
const SUCH = /(?<![卖修做教][^ ]{1,3})的[吗没不]?$/
/** "附近有没有开门的早餐" looks anew, whatever was told. */
const FINDS = /附近|周边|哪里有/
const SURELY = 0.93

/** They name a shop, or a thing that has nothing to do with what was told: "附近有面馆吗" after a hairdresser. */
function namesElse({ town }: Asker, text: string, last: ToldLast): boolean {
  const told = last.shop ? [last.shop.name, last.shop.address, ...linesOf(last.shop, town).map(({ text }) => text)].join() : noteWords(last.note)
  const isTold = (word: string, need?: Need) => [word, ...need?.found ?? []].some(known => told.includes(known))
  const words = wordsIn(text.replace(PLACE, ''))
  const turns = words.flatMap((_, at) => [1, 2, 3].map(length => words.slice(at, at + length).join('')))
  // What is only described, such as 热乎的, the same shop may have.
  const isThing = (wish: Wish) => isOfTown(wish) && wish !== 'offers' && wish !== 'news' && !isBroad({ name: wish }) && !wish.endsWith('的')
  const isElse = (turn: string) => turn.length > 1 && amenities.get(turn) === undefined && residents.wishesOf(turn).some(wish => isThing(wish) && !isTold(turn, needs.get(wish)))
  const [{ name, sure }] = residents.hear(text).wishes
  const isPlain = words.some(isNoun) && sure >= SURELY && isThing(name) && !isTold(name, needs.get(name))
  const isOfTold = [SUCH, POINTS, INCLUDED].some(said => said.test(text))
  return shopsNamed(town, text).length > 0 || FINDS.test(text) || !isOfTold && (isPlain || turns.some(isElse))
}

function fromOthers(asked: AskedOn) {
  if (asked.next === 'others') return tellOthers(asked) ?? ANEW
  return asked.next === 'cheaper' || asked.next === 'nearer' ? tellCheaper(asked, asked.next === 'cheaper') ?? ANEW : undefined
}

/** Of what somebody has there the shop tells no more than this. */
const OF_SHOP = new Set<Fact>(['address', 'phone', 'hours'])
/** What others say of it, and how one books, no line of the shop tells better. */
const BY_OTHERS = new Set<Fact>(['reviews', 'booking'])
const HOW = /怎么|在哪里?[写看发领找]/

function fromLast(asked: AskedOn): Answer | undefined {
  const { asker, text, turn, last, wish, sure } = asked
  const next = asked.next as Fact
  if (!last) return undefined
  if (isOfCoupon(asked)) return askOf(asker, last, text, 'offers')
  // "星期天有课不" asks whether it is open then.
  const isOfDay = next === 'hours' && read(text).days.length > 0
  const written = BY_OTHERS.has(next) || isOfDay ? undefined : askSurely(asker, last, text)
  // "开发票不" is told of all shops alike, and an order can be cancelled once there is one.
  const isWay = (next === 'detail' || turn.isOwn || next !== 'price' && HOW.test(text)) && isAbility(wish) && !isTalk(wish) && wish !== 'booking' && sure >= PLAIN && (turn.isOwn || !isHisOwn(wish))
  return written ?? (isWay ? undefined : askOf(asker, last, text, turn.isOwn && !OF_SHOP.has(next) ? 'detail' : next))
}
