/** Answers what has no subject of its own by what they spoke of last: their own things, a shop, a neighbour, or how something is done. */
import type { Shop } from '../../catalog/shops/tables'
import type { Fact } from '../../tools/hearing/conditions'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import { toldBy } from '../talk/questions'
import type { Question } from './abilities/ability'
import type { Answer } from './answer'
import type { Asker } from './asker'
import { answerHalves, OF_SHOP } from './both'
import { commentsOn, noteOfPost, noteOfService } from './community/notes'
import { answerClauses } from './community/verdict'
import { type Conversation, newConversation } from './conversations'
import { shopOf, type Town } from './find/town'
import { billIn } from './hear/bill'
import { isAsking } from './hear/question'
import { type Thing, understand } from './hear/understand'
import { abilities, type AbilityName, isAbility, isHisOwn, residents } from './hear/wishes'
import { remember } from './look-for'
import { tellHeld } from './own/held'
import { tellMine } from './own/records'
import { isKnown, type Own } from './own/shops'
import { tellFact } from './tell/facts'
import { callNeighbour, serviceWords } from './tell/neighbours'

/** What the talk was about: a thing, and the shop that has it, or what they asked of their own. */
export interface Before extends Pick<Conversation, 'asked'> { thing?: Thing; shop?: Shop }

export function spokenOf(town: Town, { focus, shown, asked }: Conversation): Before {
  const thing = focus ?? shown.at(0)
  return { thing, shop: thing && shopOfThing(town, thing), asked }
}

const shopOfThing = (town: Town, { list, id }: Thing): Shop | undefined =>
  shopOf(town, list === 'shops' ? id : list === 'products' ? town.products.find(product => product.id === id)?.shopId : undefined)

export const clausesOf = (text: string) => plainly(text).split(' ').filter(Boolean).map(clause => read(clause))

/** What has no subject of its own is asked of what they spoke of last: their own things, a shop, a neighbour, or how something is done. */
export function answerOfLast(asker: Asker, text: string, earlier: string, conversation: Conversation, before: Before): Answer | undefined {
  const whole = `${toldBy(earlier)}${text}`
  if (before.asked) return isKnown(asker) ? answerOfTheirs(asker, { text, whole }, conversation, before.asked) : undefined
  if (conversation.noted === conversation.turn - 1) return before.thing && answerOfThing(asker, LASTS.test(text) ? `${doneFor(asker.town, before.shop, conversation)}${text}` : text, before.thing, before.shop, conversation)
  // "发帖子怎么删" after "怎么发帖子，能匿名吗": with whichever part it is understood best.
  const way = wayMeant([whole, ...earlier.split('，').map(part => `${toldBy(part)}${text}`)])
  return way && way.sure >= LIKELY ? abilities[way.name].answer(asker, questionFrom(way.question)) : undefined
}

/** "洗一次要多久" depends on what is washed: a cat or a dog. */
const LASTS = /^(?!.*[到\d]).*(?:多久|多长时间)/

/** What the shop does that is most like what they spoke of. */
function doneFor(town: Town, shop: Shop | undefined, { turns }: Conversation): string {
  const spoken = [turns.map(({ asked }) => asked).join(''), turns.map(({ answer }) => answer).join('')]
  const likeness = ({ name }: { name: string }) => spoken.flatMap(text => Array.from(name).filter(sign => text.includes(sign))).length / name.length
  const done = town.products.filter(({ shopId, duration }) => duration && shopId === shop?.id).toSorted((a, b) => likeness(b) - likeness(a)).at(0)
  return done && likeness(done) ? done.name : ''
}

/** So surely heard it is how something of theirs is done. */
const PLAIN = 0.85
/** Of what they had asked before, less is enough. */
const LIKELY = 0.6

/** The way that one of these asks for most surely. */
function wayMeant(questions: string[]): { name: AbilityName; sure: number; question: string } | undefined {
  const all = questions.flatMap(question => {
    const [{ name, sure }] = residents.hear(question).wishes
    return isAbility(name) ? [{ name, sure, question }] : []
  })
  return all.sort((a, b) => b.sure - a.sure).at(0)
}

/** What their records don't tell, such as "能取消吗", is a way, or asked of the shop where it was. */
function answerOfTheirs(asker: Own, { text, whole }: { text: string; whole: string }, conversation: Conversation, asked: Question): Answer | undefined {
  const told = billIn(whole) && tellHeld(asker, whole) || answerMine(asker, text, conversation, asked)
  if (told) return told
  const way = [text, whole].flatMap(question => wayMeant([question]) ?? []).find(({ name, sure }) => isHisOwn(name) && sure >= PLAIN)
  if (way) return abilities[way.name].answer(asker, questionFrom(whole))
  const [shop, ...others] = asker.town.shops.filter(({ name }) => conversation.turns.at(-1)?.answer.includes(name))
  return shop && !others.length ? answerOfThing(asker, text, { list: 'shops', id: shop.id }, shop, conversation) : undefined
}

/** These every shop has an answer to. */
const KNOWN_OF_ALL: Fact[] = ['offers', 'phone', 'hours', 'address', 'booking', 'reviews']
/** Looks for others. */
const OTHERS = /哪|附近|别[的家人]|其[他它]|还有|推荐|便宜|最|换|怎么卖|^(?!有).*的呢?$|^今[日天]|想|(?<!要)不要/

/** What names a thing is first looked for where they were: "能加个蛋吗" after talk of noodles. */
export function answerThere(asker: Asker, text: string, conversation: Conversation, { asked, thing, shop }: Before): Answer | undefined {
  const isOfIt = !asked && conversation.noted === conversation.turn - 1 && text.length <= SHORT && !billIn(text)
  return isOfIt && thing ? answerOfThing(asker, text, thing, shop, conversation, true) : undefined
}
const SHORT = 12

/** What a neighbour or a post says of it. */
function tellOfNote({ store, town }: Asker, text: string, { list, id }: Thing): Answer | undefined {
  const service = list === 'services' ? town.services.find(one => one.id === id) : undefined
  const post = list === 'posts' ? town.posts.find(one => one.id === id) : undefined
  const note = service ? noteOfService(service) : post && noteOfPost(post, commentsOn(store, post))
  const told = note && answerClauses(note, clausesOf(text))
  if (!told || told.includes('没写')) return undefined
  if (service) return { text: `${told}。\n${serviceWords(service)}。`, services: [service], suggestions: callNeighbour(service) }
  return { text: `${told}。\n${post!.title}。`, posts: [post!], suggestions: [] }
}

function answerOfThing(asker: Asker, text: string, thing: Thing, shop: Shop | undefined, conversation: Conversation, isOnlySure = false): Answer | undefined {
  if (OTHERS.test(text) || billIn(text)?.isMore) return undefined
  const told = tellOfNote(asker, text, thing)
  if (told) return told
  const meaning = shop && understand(text, newConversation(), shop.id)
  const ofShop = meaning?.is === 'ability' ? meaning.ofShop : meaning?.is === 'fact' ? meaning : undefined
  if (!ofShop) return undefined
  if (thing.list === 'products' && ofShop.fact === 'price') return tellFact(asker, { ...ofShop, of: thing })
  const isAsked = !isOnlySure && (KNOWN_OF_ALL.includes(ofShop.fact) || isAsking(plainly(text)) && !text.includes('有没有'))
  const answer = tellFact(asker, ofShop, isAsked ? undefined : 'only')
  if (answer) remember(conversation, { focus: ofShop.of, fact: ofShop.fact })
  return answer
}

const questionFrom = (text: string) => ({ text, words: plainly(text), said: read(plainly(text)) })

/** Of their own things; "在哪家" goes on with what they asked of those before. */
export function answerMine(asker: Own, text: string, conversation: Conversation, earlier?: Question): Answer | undefined {
  const words = plainly(text)
  const question = { text, words, said: read(words) }
  const more = earlier && tellMine(asker, { ...question, earlier: earlier.words }, residents.hear(earlier.text).wishes)
  const halves = () => answerHalves(asker, text)
  const told = more ?? (OF_SHOP.test(words) ? halves() : billIn(text) && tellHeld(asker, text)) ?? tellMine(asker, question, residents.hear(text).wishes) ?? halves() ?? tellHeld(asker, text)
  if (told) remember(conversation, { asked: more ? { ...question, words: `${earlier!.words} ${words}` } : question })
  return told
}
