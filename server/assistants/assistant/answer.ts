/** From a question to its answer, and to what the conversation remembers of it. */
import type { Danger } from '../../tools/hearing/danger'
import { read } from '../../tools/hearing/said'
import { LONGEST, plainly } from '../../tools/hearing/words'
import { dangerOf, speaksOfIt } from '../talk/danger'
import { hasWords, readingsOf, toldBy } from '../talk/readings'
import { refusalOf } from '../talk/refused'
import { ASKING_ON, mainOf, UNSURE } from '../talk/told'
import type { Reading, Turn } from '../talk/turn'
import { inDanger } from './abilities/ability'
import { ways } from './abilities/ways'
import { aboutHeld, aboutLast, aboutOwn, aboutWritten } from './about'
import type { Asked } from './asked'
import type { Asker } from './asker'
import { answerMeaning, OF_POSTS, OF_THEM } from './by-meaning'
import { speaksOfNews } from './community/find-notes'
import type { Conversation } from './conversations'
import { shopOf } from './find/town'
import { billIn } from './hear/bill'
import { earsOf } from './hear/ears'
import { PLAIN } from './hear/heard'
import { asksOfShop, sellerMeant, shopMeant, shopsNamed } from './hear/names'
import { questionsIn } from './hear/question'
import { dangerHeard, isHisOwn, isOfTown, isTalk, residents } from './hear/wishes'
import { lookFor } from './look-for'
import { isOfRecords, tellMine } from './own/records'
import { isKnown } from './own/shops'
import { speaksOfTheirs } from './own/whose'
import type { Answer } from './reply'
import { askBack } from './tell/ask-back'
import { answerNames } from './tell/by-name'
import { aboutShop } from './tell/facts'
import { sumInTalk } from './tell/sum-in-talk'
import { askShop, fromLastShop } from './told-last'

type Answering = (asked: Asked) => Answer | undefined

/** They are asked in this order, and the first who has something to say answers. */
const inOrder: Answering[] = [
  // What it comes to with what was priced before: "再来碗蛋酒，一共多少".
  fromTalk,
  // What they have themselves: "我卡里还剩多少".
  fromOwn,
  // Prices, and shops side by side: "两杯奶茶多少钱", "安家茶和慢桥哪个近".
  fromNames,
  // The one shop of a kind: "老火锅停车要钱吗".
  fromOnlyOne,
]

/** The danger in which they are, or were a moment ago. */
export const dangerFor = (asked: string, { turns }: Pick<Conversation, 'turns'>): Danger | undefined => dangerOf(asked, turns, dangerHeard, wantsElse)

export function answer(asker: Asker, question: string, conversation: Conversation): Answer {
  const asked = question.slice(0, LONGEST)
  const danger = dangerFor(asked, conversation)
  const refusal = danger && !danger.isGeneral ? undefined : refusalOf(asked)
  const told = refusal ? { text: refusal, suggestions: [] } : danger && !danger.isGeneral && (speaksOfIt(asked) && !wantsElse(asked) || dangerHeard(asked)) ? inDanger(danger) : withHelp(danger, answerInTalk(asker, asked, conversation))
  noteTurn(conversation, asked, mainOf(told.text), { shopId: shownFirst(told), product: told.products?.at(0)?.name })
  return told.guess ? { ...told, text: told.text.replace(UNSURE, () => `${UNSURE}\n${told.guess}`) } : told
}

/** Who was in danger a moment ago hears that first, and then in short what they ask besides. */
function withHelp(danger: Danger | undefined, told: Answer): Answer {
  if (!danger) return told
  const help = inDanger(danger)
  return told.isUnclear || told.by === 'about' && !told.guess ? help : { ...told, guess: undefined, text: `${help.text}\n${told.guess ?? mainOf(told.text)}`, suggestions: [...help.suggestions, ...told.suggestions] }
}

/** So sure it must be that somebody in danger speaks of something else. */
const SURELY = 0.93
function wantsElse(said: string): boolean {
  const [{ name, sure }] = residents.hear(said).wishes
  return sure >= SURELY && (isOfTown(name) || isHisOwn(name) || name in ways || name === 'fact')
}

/** So far back a talk is remembered. */
const REMEMBERED = 12

const shownFirst = ({ products, shops }: Answer) => products?.at(0)?.shopId ?? shops?.at(0)?.id

export function noteTurn(conversation: Conversation, asked: string, answer: string, shown?: Pick<Turn, 'shopId' | 'product'>) {
  conversation.turns = [...conversation.turns, { asked, answer, ...shown }].slice(-REMEMBERED)
}

/** "还有别的吗" wants others than those that were shown. */
const MORE = /^.{0,3}(?:还有(?:没有)?(?:别的|其他的?|吗|没有?)?|有没有别的|有别的|换一?[个家]|别的|其[他它]的?|再(?:来|推荐|找)(?:[一几]?[个家])?|更多)[吗呢么没]?$/

/** As the first reading that is understood; else what the first of them leaves open is asked. */
function answerInTalk(asker: Asker, said: string, conversation: Conversation): Answer {
  if (conversation.search && MORE.test(plainly(said))) return lookFor(asker, conversation.search, conversation, true)
  let unclear: Answer | undefined
  for (const reading of readingsOf(said, conversation.turns, earsOf(asker))) {
    const told = answerOf(asker, reading, conversation)
    if (!told.isUnclear) return withAbout(asker, said, told, conversation)
    unclear ??= told
  }
  return withAbout(asker, said, unclear!, conversation)
}

/** Where more is told, it may stand there. */
const UNRECORDED = /[^。\n]*App里没有记。/

/** What anybody may look for says little of what they mean. */
const ANYTHING = new Set<string>(['好吃的', '家常菜', '喝的', '清淡的', '热乎的', '礼物', '出去玩', '坐坐', '好店', '好物', '上门师傅'])

/** What they ask, and what is known of the shop that they speak of. Who isn't surely understood is told so, and hears of what was told last. */
function withAbout(asker: Asker, said: string, told: Answer, conversation: Conversation): Answer {
  const isFirst = !conversation.turns.length
  if (!hasWords(said)) return told
  if (told.isUnclear) return whateverMayAnswer(asker, said, told, conversation)
  const [named, ...others] = shopsNamed(asker.town, said.replace(read(said).without ?? '', ''))
  const shop = others.length ? undefined : named?.shop
  // One line of a shop that nobody named may say something else.
  const isLine = told.by === fromOnlyOne.name && told.text.includes('写着“')
  const isSure = isFirst || shop !== undefined || told.by === fromTalk.name || !isLine && residents.hear(said).wishes[0].sure >= ASKING_ON
  const isTold = told.text.includes('关于') || shop && told.shops?.[0] === shop
  const sum = [fromTalk.name, fromNames.name].includes(told.by ?? '') ? undefined : sumInTalk(asker, said, conversation.turns)
  const besides = isTold ? undefined : shop ? aboutShop(asker, shop, said) : besidesOf(asker, said, told, conversation) ?? (isSure ? undefined : lastMeant(asker, said, told, conversation))
  return { ...told, text: [!isSure && UNSURE, sum?.text, (!isSure || speaksOfTheirs(plainly(said))) && told.by !== fromOwn.name && aboutOwn(asker, said), besides ? told.text.replace(UNRECORDED, '') : told.text, besides].filter(Boolean).join('\n') }
}

/** Where nothing of it was understood: what the likeliest meaning gets, and in a talk all else that may answer. */
function whateverMayAnswer(asker: Asker, said: string, unclear: Answer, conversation: Conversation): Answer {
  const isFirst = !conversation.turns.length
  // The talk doesn't go on with a guess, unless it begins with one.
  const guess = guessed(asker, said, isFirst ? conversation : { ...conversation })
  if (isFirst) return guess ? { ...guess, text: `${UNSURE}\n${guess.text}` } : unclear
  const about = aboutLast(asker, said, conversation)
  const known = [sumInTalk(asker, said, conversation.turns)?.text, aboutOwn(asker, said), aboutWritten(asker, said), about?.text].filter(Boolean)
  return guess || known.length ? { suggestions: unclear.suggestions, ...about, guess: guess?.text, text: [UNSURE, ...known].join('\n'), by: 'about' } : unclear
}

/** So likely it must be what they mean. */
const GUESS = 0.3

function guessed(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const [{ name, sure }] = residents.hear(said).wishes
  const told = name !== 'urgent' && sure >= GUESS && name !== 'fact' && !isTalk(name) && answerMeaning(askedBy(asker, { text: said }, conversation), true)
  return told && !told.isUnclear ? { ...told, text: `要是想问“${residents.offer(name)}”：${told.text}` } : undefined
}

/** What else they ask in the same breath. */
function besidesOf(asker: Asker, said: string, told: Answer, conversation: Conversation): string | undefined {
  const questions = questionsIn(plainly(said))
  // "洗澡多少钱，要洗多久", "两斤葡萄送到家多少钱"
  const found = questions.length > 1 || billIn(said)?.isBrought ? shopOf(asker.town, shownFirst(told)) : undefined
  if (found) return aboutShop(asker, found, said, told.text)
  if (told.by === fromOwn.name) return aboutHeld(asker, told.text)
  // "今天有什么优惠，我能用几张券"
  const own = questions.length > 1 ? questions.find(part => part.includes('我')) : undefined
  return own && fromOwn(askedBy(asker, { text: own }, conversation))?.text
}

/** Who looks for nothing new may speak of what was told last. */
const lastMeant = (asker: Asker, said: string, { by }: Answer, conversation: Conversation): string | undefined =>
  by !== fromNames.name && (!SEEKS.test(said) || by === fromOwn.name || ANYTHING.has(residents.hear(said).wishes[0].name)) ? aboutLast(asker, said, conversation)?.text : undefined

/** "哪有卖的", "有人教吗", "想带点桂花的东西" */
const SEEKS = /哪|找|想|有人|推荐|有没有/

function answerOf(someone: Asker, reading: Reading, conversation: Conversation): Answer {
  const asked = askedBy(someone, reading, conversation)
  for (const answering of inOrder) {
    const answer = answering(asked)
    if (answer) return { by: answering.name, ...answer }
  }
  const { wishes } = residents.hear(asked.text)
  // In a talk most of what isn't plain goes on with it.
  if (conversation.turns.length && !asked.names.length && wishes[0].sure < PLAIN && !SEEKS.test(asked.text) && !speaksOfNews(asked.asker, asked.text)) return askBack({ likely: [] })
  // All else by what the sentence means: something to look for, a fact about a shop, or how something is done.
  return { by: `the wish ${wishes[0].name}`, ...answerMeaning(asked) }
}

function askedBy(someone: Asker, { text: said, earlier }: Reading, conversation: Conversation): Asked {
  const text = earlier ? `${toldBy(earlier)}，${said}` : said
  // Who wants another shop than one asks as if that one weren't there: "除了安家茶还有哪家奶茶".
  const refused = shopsNamed(someone.town, read(text).without ?? '').map(({ shop }) => shop)
  const asker = { ...someone, besides: refused.at(0)?.name, town: { ...someone.town, shops: someone.town.shops.filter(shop => !refused.includes(shop)) } }
  const names = shopsNamed(asker.town, text)
  const bill = billIn(text)
  // "有几条新消息" asks no price.
  const isPrice = () => bill !== undefined && !isOfRecords(residents.hear(text).wishes[0].name)
  const isOfTown = !OF_THEM.test(plainly(text)) && (names.length > 0 || isPrice())
  return { asker, text, earlier: earlier ? { words: earlier, said } : undefined, names, isOfTown, conversation }
}

function fromTalk({ asker, text, conversation }: Asked): Answer | undefined {
  return billIn(text) ? sumInTalk(asker, text, conversation.turns) : undefined
}

function fromNames({ asker, text, names }: Asked): Answer | undefined {
  return answerNames(asker, text, names)
}

function fromOwn({ asker, text, earlier, isOfTown }: Asked): Answer | undefined {
  if (isOfTown || !isKnown(asker)) return undefined
  const [words, wishes] = [plainly(text), () => residents.hear(text).wishes]
  const question = { text, words, said: read(words) }
  // "在哪家" is asked of what they had spent there.
  const more = earlier && tellMine(asker, { ...question, words: plainly(earlier.said), earlier: plainly(earlier.words) }, wishes())
  return more ?? tellMine(asker, question, wishes())
}

/** Asked of the shop that they mean, if that one tells of it. */
function fromOnlyOne({ asker, text, names, conversation }: Asked): Answer | undefined {
  // What something costs is told of whoever has it.
  const isPrice = () => questionsIn(plainly(text)).every(part => billIn(part))
  if (names.length || OF_POSTS.test(text) || isPrice()) return undefined
  const meant = sellerMeant(asker, text) ?? shopMeant(asker, text)
  return meant ? askShop(asker, text, meant) : asksOfShop(text) && !speaksOfNews(asker, text) ? fromLastShop(asker, text, conversation) : undefined
}
