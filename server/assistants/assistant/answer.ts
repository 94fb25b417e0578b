/** From a question to its answer, and to what the conversation remembers of it. */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Post, ServicePost } from '../../messaging/community/tables'
import { LONGEST, plainly } from '../../tools/hearing/words'
import { questionsIn as apart } from '../talk/apart'
import { REMEMBERED, wholeOf } from '../talk/whole'
import { inDanger } from './abilities/ability'
import type { Asker } from './asker'
import { answerBoth } from './both'
import { answerMeaning, OF_POSTS, OF_RECORDS, OF_THEM } from './by-meaning'
import { tellNamed } from './community/named'
import { tellCommunity } from './community/tables'
import { type Conversation, newConversation } from './conversations'
import { answerMine, answerOfLast, answerThere, type Before, clausesOf, spokenOf } from './goes-on'
import { billIn } from './hear/bill'
import { earsOf } from './hear/ears'
import { type Named, placeNamed, sellerMeant, shopMeant, shopsNamed } from './hear/names'
import { withoutShop } from './hear/other-shops'
import { questionsIn } from './hear/question'
import { understand } from './hear/understand'
import { dangerHeard, residents } from './hear/wishes'
import { remember, thingsOf } from './look-for'
import { isOfRecords } from './own/records'
import { isKnown } from './own/shops'
import { tellFact } from './tell/facts'
import { answerNames } from './tell/named'
import { saidOnce } from './tell/said-once'
import { shopWords } from './tell/shop-words'
import type { Offer } from './tell/suggestions'
import { tellTerms } from './tell/terms'

export interface Answer {
  text: string
  shops?: readonly Shop[]
  products?: readonly Product[]
  services?: ServicePost[]
  posts?: Post[]
  offers?: Offer[]
  /** The phone shows three of them. */
  suggestions: ChatSuggestion[]
}

/** What is asked, made whole by the talk before it. */
export interface Asked {
  asker: Asker
  text: string
  /** The last question, where this one has no subject of its own. */
  earlier?: string
  /** The shops that it names. */
  names: Named[]
  /** Names a shop or asks a price, and says nothing of themselves. */
  isOfTown: boolean
  conversation: Conversation
  before: Before
}
type Answering = (asked: Asked) => Answer | undefined

/** They are asked in this order, and the first who has something to say answers. */
const inOrder: Answering[] = [
  // What goes on with the talk: "能加个蛋吗" after noodles, "那怎么删" after how one posts.
  fromTalk,
  // What stands open to everybody: "奶茶红包哪天到期".
  ({ asker, text }) => tellTerms(asker, text),
  // What they have themselves: "我卡里还剩多少".
  fromOwn,
  // Prices, and shops side by side: "两杯奶茶多少钱", "安家茶和慢桥哪个近" …
  asked => asked.isOfTown ? fromNames(asked) : undefined,
  // … which come after posts and neighbours where somebody speaks of themselves: "谁捡到我的钥匙了".
  fromCommunity,
  fromNames,
  // Two kinds of shops at once: "剪完头发想吃火锅，都要附近的".
  ({ names, asker, text, conversation }) => names.length ? undefined : answerBoth(asker, text, conversation),
  // The one shop of a kind: "老火锅停车要钱吗".
  fromOnlyOne,
]

export function answer(someone: Asker, question: string, conversation: Conversation): Answer {
  const told = answerOf(someone, question.slice(0, LONGEST), conversation)
  const text = saidOnce(told.text)
  // Whatever was shown can be asked about next.
  const shown = (['products', 'shops', 'services'] as const).map(list => thingsOf(list, told[list])).find(({ length }) => length)
  if (shown && conversation.noted !== conversation.turn) remember(conversation, { shown, focus: undefined })
  conversation.turns = [...conversation.turns, { asked: question.slice(0, LONGEST), answer: text }].slice(-REMEMBERED)
  return { ...told, text }
}

function answerOf(someone: Asker, question: string, conversation: Conversation): Answer {
  conversation.turn++
  const danger = dangerHeard(question)
  if (danger) return inDanger(danger)
  const asked = askedBy(someone, question, conversation)
  for (const answering of inOrder) {
    const answer = answering(asked)
    if (answer) return withSought(asked, answer)
  }
  // All else by what the sentence means: something to look for, a fact about a shop, or how something is done.
  return answerMeaning(asked)
}

/** Something that they look for: "有没有套餐". */
const SEEKS = /有没有|有[^，,]*[吗么不没]$/
const PRICE = /\d[\d.]*元/

/** "连衣裙有没有三百以下的，买回去不合身能换吗": what they look for first is told, too, where the rest was answered without it. */
function withSought({ asker, text, names }: Asked, told: Answer): Answer {
  const [first, ...others] = apart(text)
  if (names.length || !others.length || !SEEKS.test(first)) return told
  const sought = answerOf(asker, first, newConversation())
  const [offer] = sought.text.split('离你')
  const price = PRICE.exec(offer)?.[0]
  const isTold = !price || told.text.includes(price) || sought.products?.some(product => told.products?.includes(product))
  return isTold ? told : { ...sought, text: `${offer}\n${told.text}` }
}

function askedBy(someone: Asker, question: string, conversation: Conversation): Asked {
  const { text: said, earlier, isMade } = wholeOf(question, conversation.turns, earsOf(someone))
  const { asker: there, text } = withoutShop(someone, said)
  const asker = { ...there, ...placeNamed(there.town, text) }
  // "从安家茶走到花坊" asks of the second.
  const names = shopsNamed(asker.town, text).filter(({ called }, _, { length }) => length < 2 || called !== asker.from)
  const before = spokenOf(asker.town, conversation)
  if (isMade) Object.assign(conversation, { search: undefined, shown: [], focus: undefined, fact: undefined })
  // "有几条新消息" asks no price.
  const isPrice = () => billIn(text) !== undefined && !isOfRecords(residents.hear(text).wishes[0].name)
  const isOfTown = !OF_THEM.test(plainly(text)) && (names.length > 0 || isPrice())
  return { asker, text, earlier, names, isOfTown, conversation, before }
}

function fromTalk({ asker, text, earlier, names, conversation, before }: Asked): Answer | undefined {
  const there = () => names.length ? undefined : answerThere(asker, text, conversation, before)
  const told = earlier ? answerOfLast(asker, text, earlier, conversation, before) : there()
  if (!told) conversation.asked = undefined
  return told
}

function fromNames({ asker, text, names, conversation, before }: Asked): Answer | undefined {
  return answerNames(asker, text, names, conversation, before.shop)
}

function fromOwn({ asker, text, isOfTown, conversation }: Asked): Answer | undefined {
  return !isOfTown && isKnown(asker) ? answerMine(asker, text, conversation) : undefined
}

function fromCommunity({ asker, text, names }: Asked): Answer | undefined {
  const clauses = clausesOf(text)
  return (names.length ? undefined : tellCommunity(asker, plainly(text), clauses))
    ?? (names.length && !OF_POSTS.test(text) ? undefined : tellNamed(asker, clauses, 'surely'))
}

/** Asked of the shop that they mean, if that one tells of it. */
function fromOnlyOne({ asker, text, names, conversation, before }: Asked): Answer | undefined {
  // What something costs is told of whoever has it.
  const isPrice = () => billIn(text)?.people ?? questionsIn(plainly(text)).every(part => billIn(part))
  if (names.length || before.shop || OF_POSTS.test(text) || isPrice()) return undefined
  const meant = sellerMeant(asker, text) ?? shopMeant(asker, text)
  const heard = meant && understand(text.replace(meant.called || /^/, ''), conversation, meant.shop.id)
  const ofShop = heard?.is === 'ability' ? !OF_RECORDS.has(heard.name) && heard.ofShop : heard?.is === 'fact' && heard
  if (!meant || !ofShop) return undefined
  const told = tellFact(asker, ofShop, 'only')
  if (told) remember(conversation, { focus: ofShop.of, fact: ofShop.fact })
  // They named none, so they hear which one it is.
  return told && { ...told, text: `${told.text}\n${meant.shop.name}${shopWords(meant.shop, asker)}。` }
}
