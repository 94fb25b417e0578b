/** From a question to its answer, and to what the conversation remembers of it. */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Post, ServicePost } from '../../messaging/community/tables'
import { read } from '../../tools/hearing/said'
import { LONGEST, plainly, wordsIn } from '../../tools/hearing/words'
import { REMEMBERED, wholeOf } from '../talk/whole'
import { inDanger } from './abilities/ability'
import type { Asker } from './asker'
import { answerBoth } from './both'
import { tellNamed } from './community/named'
import { tellCommunity } from './community/tables'
import type { Conversation } from './conversations'
import { linesOf } from './find/lines'
import { calledHere } from './find/shops'
import { shopOf } from './find/town'
import { waresAt } from './find/wares'
import { answerMine, answerOfLast, answerThere, clausesOf, spokenOf } from './goes-on'
import { billIn } from './hear/bill'
import { earsOf } from './hear/ears'
import { leftOver } from './hear/left'
import { districtNamed, type Named, NEXT_TO, placeNamed, type Region, sellerMeant, shopMeant, shopsNamed } from './hear/names'
import { withoutShop } from './hear/other-shops'
import { questionsIn } from './hear/question'
import type { Search } from './hear/sentence'
import { type OfThing, type Unclear, understand } from './hear/understand'
import { waresMeant } from './hear/wanted'
import { abilities, type AbilityName, dangerHeard, isHisOwn, residents } from './hear/wishes'
import { lookFor, remember, thingsOf } from './look-for'
import { isOfRecords } from './own/records'
import { isKnown } from './own/shops'
import { askBack } from './tell/ask-back'
import { tellFact } from './tell/facts'
import { answerNames } from './tell/named'
import { saidOnce } from './tell/said-once'
import { shopWords, unwritten } from './tell/shop-words'
import { asks, type Offer } from './tell/suggestions'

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

export function answer(someone: Asker, question: string, conversation: Conversation): Answer {
  const told = answerOf(someone, question, conversation)
  const text = saidOnce(told.text)
  // Whatever was shown can be asked about next.
  const shown = (['products', 'shops', 'services'] as const).map(list => thingsOf(list, told[list])).find(({ length }) => length)
  if (shown && conversation.noted !== conversation.turn) remember(conversation, { shown, focus: undefined })
  conversation.turns = [...conversation.turns, { asked: question.slice(0, LONGEST), answer: text }].slice(-REMEMBERED)
  return { ...told, text }
}

function answerOf(someone: Asker, question: string, conversation: Conversation): Answer {
  const whole = question.slice(0, LONGEST)
  conversation.turn++
  const danger = dangerHeard(whole)
  if (danger) return inDanger(danger)
  const { text: said, earlier, isMade } = wholeOf(whole, conversation.turns, earsOf(someone))
  const { asker: there, text } = withoutShop(someone, said)
  const asker = { ...there, ...placeNamed(there.town, text) }
  // "从安家茶走到花坊" asks of the second.
  const names = shopsNamed(asker.town, text).filter(({ called }, _, { length }) => length < 2 || called !== asker.from)
  const before = spokenOf(asker.town, conversation)
  if (isMade) Object.assign(conversation, { search: undefined, shown: [], focus: undefined, fact: undefined })
  const ofLast = earlier ? answerOfLast(asker, text, earlier, conversation, before) : names.length ? undefined : answerThere(asker, text, conversation, before)
  if (ofLast) return ofLast
  conversation.asked = undefined
  const words = plainly(text)
  // "有几条新消息" asks no price.
  const isPrice = billIn(text) !== undefined && !isOfRecords(residents.hear(text).wishes[0].name)
  // Who says nothing of themselves asks the shop that they name, or what something costs.
  const isOfTown = !OF_THEM.test(words) && (names.length > 0 || isPrice)
  const byName = () => answerNames(asker, text, names, conversation, before.shop)
  return (isOfTown ? byName() : isKnown(asker) ? answerMine(asker, text, conversation) : undefined)
    ?? (names.length ? undefined : tellCommunity(asker, words, clausesOf(text)))
    ?? (names.length && !OF_POSTS.test(text) ? undefined : tellNamed(asker, clausesOf(text), 'surely'))
    ?? (isOfTown ? undefined : byName())
    ?? (names.length ? undefined : answerBoth(asker, text, conversation))
    ?? (names.length || before.shop ? undefined : answerOfKind(asker, text, conversation))
    ?? answerMeaning(asker, text, names.at(0), conversation)
}

const OF_THEM = /我|昨|前天|(?<!晚)上[个次回周]|购物车|刚|那[张次笔个]|[花付买充领约订][了过]|卡[里号还]|余额|零钱|积分|券|多花|少花/

/** Who names a shop asks that shop, unless they speak of what stands in the community. */
const OF_POSTS = /招|[个零]活|要人|[那这]个[^，。 ]*套餐|工作|应聘|兼职|社区|帖|特价|(?:套餐|优惠).*用/

/** "老火锅停车要钱吗" is asked of the shop that they mean, if that one tells of it. */
function answerOfKind(asker: Asker, text: string, conversation: Conversation): Answer | undefined {
  // What something costs is told of whoever has it.
  const isPrice = billIn(text)?.people ?? questionsIn(plainly(text)).every(part => billIn(part))
  const meant = OF_POSTS.test(text) || isPrice ? undefined : sellerMeant(asker, text) ?? shopMeant(asker, text)
  const heard = meant && understand(text.replace(meant.called || /^/, ''), conversation, meant.shop.id)
  const ofShop = heard?.is === 'ability' ? !OF_RECORDS.has(heard.name) && heard.ofShop : heard?.is === 'fact' && heard
  if (!meant || !ofShop) return undefined
  const told = tellFact(asker, ofShop, 'only')
  if (told) remember(conversation, { focus: ofShop.of, fact: ofShop.fact })
  // They named none, so they hear which one it is.
  return told && { ...told, text: `${told.text}\n${meant.shop.name}${shopWords(meant.shop, asker)}。` }
}

function answerMeaning(asker: Asker, text: string, named: Named | undefined, conversation: Conversation): Answer {
  const region = named ? undefined : districtNamed(asker.town, text)
  // "武汉呢" asks the same of another place.
  if (region && conversation.search && text.length <= region.called.length + 2) return lookFor(asker, { ...conversation.search, district: region.district }, false, conversation)
  const isLandmark = NEXT_TO.some(word => text.includes(`${named?.called}${word}`))
  const words = plainly(text)
  const said = read(words)
  const meaning = understand(text.replace(named?.called ?? region?.called ?? '', named ? '' : ' '), conversation, isLandmark ? undefined : named?.shop.id, said)
  const question = { text, words, said }
  const note = meaning.is !== 'ability' && (!named || OF_POSTS.test(text)) && !(meaning.is === 'search' && meaning.search.among === 'posts') ? tellNamed(asker, clausesOf(text), meaning.is === 'unclear' ? 'maybe' : 'likely') : undefined
  if (note) return note
  switch (meaning.is) {
    case 'ability': {
      if (isHisOwn(meaning.name)) remember(conversation, { asked: question })
      const usual = () => abilities[meaning.name].answer(asker, question)
      return meaning.ofShop && (!OF_RECORDS.has(meaning.name) || !OF_THEM.test(words)) && tellFact(asker, meaning.ofShop, () => withLeft(asker, meaning.ofShop!, usual())) || usual()
    }
    case 'unclear': return answerUnclear(asker, text, meaning, conversation)
    case 'fact':
      remember(conversation, { focus: meaning.of, fact: meaning.fact })
      return tellFact(asker, meaning) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [asks('附近有什么好吃的')] }
    case 'search': return answerSearch(asker, meaning, region, conversation)
  }
}

/** What is usual says nothing of a 医保卡 at that shop. */
function withLeft({ town }: Asker, { of, search }: OfThing, told: Answer): Answer {
  const shop = shopOf(town, of.id)
  const left = shop ? leftOver(search.asked.text, [told.text, shop.name, ...linesOf(shop, town).map(({ text }) => text)].join(), search.asked) : []
  return left.length ? { ...told, text: unwritten(left.join('、'), shop!) + told.text } : told
}

/** These are told from somebody's own records; for the rest a shop may have rules of its own: whether it takes things back, and until when. */
const OF_RECORDS = new Set<AbilityName>(['orders', 'coupons', 'cards', 'recharge', 'balance', 'points', 'spending', 'leftBehind', 'reviewing', 'joinClub', 'cart', 'following'])

function answerUnclear(asker: Asker, text: string, meaning: Unclear, conversation: Conversation): Answer {
  // "二十斤的狗，下午四点能洗澡不" names no shop, and there is one for it.
  const [named] = meaning.why === 'miscounted' ? [] : waresMeant(waresAt(asker), text).wanted
  if (named) return lookFor(asker, { ...meaning.search, need: undefined, said: named.ware.name }, false, conversation)
  if (meaning.why) return askBack(meaning)
  const said = calledHere(asker, wordsIn(plainly(text)))
  return said ? lookFor(asker, { ...meaning.search, need: undefined, said }, false, conversation) : askBack(meaning)
}

function answerSearch(asker: Asker, { search: asked, more }: { search: Search; more: boolean }, region: Region | undefined, conversation: Conversation): Answer {
  const search = { ...asked, order: asked.order ?? (asker.from ? 'near' as const : undefined), district: region?.district ?? asked.district }
  return lookFor(asker, search, more, conversation)
}
