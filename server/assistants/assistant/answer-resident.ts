/** From a question to its answer, and to what the conversation remembers of it. */
import { couponLine } from '../../../src/shared/coupon'
import type { Danger } from '../../tools/hearing/danger'
import { read } from '../../tools/hearing/said'
import { LONGEST, mended, plainly } from '../../tools/hearing/words'
import { asksOfCare, dangerOf, speaksOfIt } from '../talk/danger'
import { refusalOf } from '../talk/refused'
import type { Turn } from '../talk/turn'
import { answerAsked, inDanger, tellOne } from './abilities/ability'
import { ways } from './abilities/ways'
import { askShop } from './ask-of'
import type { Asker } from './asker'
import { answerMeaning, OF_POSTS, OF_THEM, type ReadQuestion } from './by-meaning'
import type { Conversation } from './conversations'
import { billIn } from './hear/bill'
import { PLAIN } from './hear/heard'
import { closedNamed, sellerMeant, shopMeant, shopPromoting, shopsNamed } from './hear/names'
import { questionsIn } from './hear/question'
import { asksHowBad, dangerHeard, isHisOwn, isOfTown, isTalk, residents } from './hear/wishes'
import { answerNext } from './next'
import { NOT_YOURS } from './own/records'
import { isKnown } from './own/shops'
import { isOfAnother } from './own/whose'
import type { Answer } from './reply'
import { answerNames } from './tell/by-name'
import { tellClosed } from './tell/closed'
import { tellSums } from './tell/reckoning'
import { claims, toClaim } from './tell/suggestions'
import { sumInTalk } from './tell/sum-in-talk'
import { completed, meantIn, shownBy } from './thread'

type Answering = (asked: ReadQuestion) => Answer | undefined

/** What is theirs is surely heard, and comes before all that was told. */
const ofTheirs: Answering[] = [
  // What the button of a coupon says: "领夜宵折扣券".
  fromOffers,
  // What they pay with what they have: "卡里的钱够按几次肩颈".
  fromPurse,
  // What they have themselves: "我卡里还剩多少".
  fromOwn,
]

/** They are asked in this order, and the first who has something to say answers. */
const inOrder: Answering[] = [
  // What the shop that they name wrote of just that: "竹里米粉能刷卡吗".
  fromNamed,
  // One that closed for good: "松竹推拿电话多少".
  fromClosed,
  // Prices, and shops side by side: "两杯奶茶多少钱", "安家茶和慢桥哪个近".
  answerNames,
  // The one shop of a kind: "老火锅停车要钱吗".
  fromOnlyOne,
]

/** The danger in which they are, or were a moment ago. */
export const dangerFor = (asked: string, { turns }: Pick<Conversation, 'turns'>): Danger | undefined => dangerOf(asked, turns, dangerHeard, wantsElse)

export function answerResident(asker: Asker, question: string, conversation: Conversation): Answer {
  const asked = mended(question.slice(0, LONGEST))
  const danger = dangerFor(asked, conversation)
  const refusal = danger && !danger.isGeneral ? undefined : refusalOf(asked)
  const isOfDanger = asksOfCare(asked) || speaksOfIt(asked) && !wantsElse(asked) || dangerHeard(asked) !== undefined
  const tell = () => danger && (danger.isGeneral ? !wantsElse(asked) : isOfDanger) ? inDanger(danger) : withHelp(danger, answerBreath(asker, asked, conversation))
  const said = refusal ? { text: refusal, suggestions: [] } : tell()
  const told = BURST.test(asked) ? { ...said, text: `${VALVE}${said.text}` } : said
  noteTurn(conversation, asked, told.text, { ...shownBy(told), isOwn: told.isOwn, about: told.about ?? (told.offers?.length ? '我的券' : undefined), thread: told.thread, isNowhere: told.isNowhere })
  return told
}

/** Until somebody comes for it. */
const BURST = /水管.{0,4}(?:爆|裂|断)|(?:爆|裂)了?水管|水.{0,3}(?:喷|止不住)/
const VALVE = '先把水表旁边的总阀门关上。\n'

/** Who was in danger a moment ago hears that first, and then in short what they ask besides. */
function withHelp(danger: Danger | undefined, told: Answer): Answer {
  if (!danger) return told
  const help = inDanger(danger)
  return told.isUnclear ? help : { ...told, text: `${help.text}\n${told.text}`, suggestions: [...help.suggestions, ...told.suggestions] }
}

/** So sure it must be that somebody in danger speaks of something else. */
const SURELY = 0.93
function wantsElse(said: string): boolean {
  if (asksHowBad(said)) return false
  const [{ name, sure }] = residents.hear(said).wishes
  return sure >= SURELY && (isOfTown(name) || isHisOwn(name) || name in ways || name === 'fact')
}

/** So far back a talk is remembered. */
const REMEMBERED = 12

export function noteTurn(conversation: Conversation, question: string, answer: string, shown?: Omit<Turn, 'question' | 'answer'>) {
  conversation.turns = [...conversation.turns, { question, answer, ...shown }].slice(-REMEMBERED)
}

const once = (suggestions: Answer['suggestions']) => suggestions.filter(({ text }, at) => suggestions.findIndex(other => other.text === text) === at)

/** Each question of one breath gets its own line: "我在松竹的卡还有多少钱，他们几点开门". */
function answerBreath(asker: Asker, said: string, conversation: Conversation): Answer {
  const talk = { ...conversation }
  const whole = answerInTalk(asker, said, conversation)
  const parts = questionsIn(plainly(said))
  if (parts.length < 2 || whole.priced) return whole
  const told = parts.map(part => {
    const answer = answerInTalk(asker, part, talk)
    noteTurn(talk, part, answer.text, { ...shownBy(answer), isOwn: answer.isOwn, about: answer.about, thread: answer.thread })
    return answer
  })
  // One shop was asked for all of it, unless they speak of what they have there.
  const isTogether = whole.by === fromNamed.name || whole.by === fromOnlyOne.name
  if (told.some(({ isUnclear }) => isUnclear) || told.every(({ isOwn }) => isOwn) || isTogether && !told.some(({ isOwn }) => isOwn)) return whole
  const texts = told.map(({ text }) => text)
  return { ...told[0], text: texts.filter((text, at) => texts.findIndex(other => other.includes(text)) === at).join('\n'), suggestions: once(told.flatMap(({ suggestions }) => suggestions.slice(0, 2))) }
}

/** Told by what was told last, or heard for itself: `next.ts` tells which. */
function answerInTalk(asker: Asker, said: string, conversation: Conversation): Answer {
  const { turns } = conversation
  const text = completed(asker, said, turns)
  // What it comes to with what was priced before: "再来碗蛋酒，一共多少".
  const sum = sumInTalk(asker, text, turns)
  if (sum) return { by: sumInTalk.name, ...sum }
  return firstOf(ofTheirs, askedBy(asker, text, conversation)) ?? answerNext(asker, said, text, conversation, talk => answerOf(askedBy(asker, text, talk)))
}

function firstOf(rules: Answering[], asked: ReadQuestion): Answer | undefined {
  for (const rule of rules) {
    const answer = rule(asked)
    if (answer) return { by: rule.name, ...answer }
  }
  return undefined
}

function answerOf(asked: ReadQuestion): Answer {
  // All else by what the sentence means: something to look for, a fact about a shop, or how something is done.
  return firstOf(inOrder, asked) ?? { by: `the wish ${residents.hear(asked.text).wishes[0].name}`, ...answerMeaning(asked) }
}

function askedBy(someone: Asker, text: string, conversation: Conversation): ReadQuestion {
  // Who wants another shop than one asks as if that one weren't there: "除了安家茶还有哪家奶茶".
  const refused = shopsNamed(someone.town, read(text).without ?? '').map(({ shop }) => shop)
  const { town } = someone
  // What is known of a town's shops is kept with their list.
  const asker = { ...someone, besides: refused.at(0)?.name, town: refused.length ? { ...town, shops: town.shops.filter(shop => !refused.includes(shop)) } : town }
  const named = shopsNamed(asker.town, text)
  const names = named.length ? named : shopPromoting(asker.town, text)
  return { asker, text, names, conversation }
}

function fromOffers({ asker, text }: ReadQuestion): Answer | undefined {
  const offers = /^我?[想要]*领/.test(text) ? asker.offers.filter(({ title }) => text.includes(title)) : []
  return offers.length ? { text: `${offers.map(couponLine).join('、')}。${toClaim(offers)}`, offers, suggestions: offers.map(claims) } : undefined
}

function fromNamed({ asker, text, names: [named, ...others] }: ReadQuestion): Answer | undefined {
  return named && !others.length && !billIn(text) && !OF_THEM.test(plainly(text)) ? askShop(asker, text, named, { isWritten: true }) : undefined
}

function fromPurse({ asker, text, names }: ReadQuestion): Answer | undefined {
  const bill = billIn(text)
  return bill && isKnown(asker) && (bill.isOff || bill.isOnCard) ? tellSums(asker, text, names) : undefined
}

function fromOwn({ asker, text, conversation: { turns } }: ReadQuestion): Answer | undefined {
  const words = plainly(text)
  if (isKnown(asker) && isOfAnother(asker, words)) return NOT_YOURS
  // "十次卡能用多久" after a shop's cards is asked of these.
  const { told, isNamed } = meantIn(asker, turns, text)
  if (isNamed && told!.product && !turns.at(-1)!.isOwn && !text.includes('我')) return undefined
  const name = answerAsked(words, turns.at(-1)?.about)
  return name === undefined ? undefined : tellOne(name, asker, { text, words, said: read(words), shop: told?.shop, turns })
}

function fromClosed({ asker, text, names }: ReadQuestion): Answer | undefined {
  const [closed] = names.length ? [] : closedNamed(asker, text)
  return closed && tellClosed(closed.shop)
}

/** Asked of the shop that they mean, if that one tells of it. */
function fromOnlyOne({ asker, text, names }: ReadQuestion): Answer | undefined {
  // What something costs is told of whoever has it.
  const isPrice = () => questionsIn(plainly(text)).every(part => billIn(part))
  if (names.length || isPrice()) return undefined
  // "小孩发烧要不要去医院" asks no hairdresser.
  const [{ name, sure }] = residents.hear(text).wishes
  if ((isTalk(name) || name === 'lost') && sure >= PLAIN) return undefined
  const meant = OF_POSTS.test(text) ? undefined : sellerMeant(asker, text) ?? shopMeant(asker, text)
  return meant && askShop(asker, text, meant)
}
