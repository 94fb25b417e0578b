/** What stands beside an answer, or in place of one: all that matters of what they speak of, so that they find there what they ask in words of their own. */
import { plainly } from '../../tools/hearing/words'
import { belongingTo, rowsTold } from '../records/portrait'
import { lastTold } from '../talk/turn'
import { type Asker, districtOf } from './asker'
import { type Note, noteIn, noteOfService, noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { nearest } from './find/answering'
import { type Line, linesOf } from './find/lines'
import { questionOf } from './hear/question'
import { isKnown } from './own/shops'
import { tablesOf } from './own/tables'
import type { Answer } from './reply'
import { aboutShop } from './tell/facts'
import { lines } from './tell/lines'
import { calls, callShop } from './tell/suggestions'
import { shopToldLast } from './told-last'

/** Whatever they have at the shop of which was told. */
export function aboutHeld(asker: Asker, told: string): string | undefined {
  const shop = asker.town.shops.find(({ name }) => told.includes(name))
  const isTold = (one: string) => told.replaceAll(`${shop!.name}的`, '').includes(one)
  const held = shop && isKnown(asker) ? belongingTo(tablesOf(asker, ''), shop.id, shop.name).filter(one => !isTold(one)) : []
  return held.length ? `关于${shop!.name}：你在这里有${held.join('；')}。` : undefined
}

const FEW = 3
/** So much of a question a line must speak of to have anything to do with it. */
const LEAST = 1

/** The texts that are most like a question, whoever wrote them; nothing where hardly a word is the same. */
export function writtenLike(written: Line[], said: string): string {
  const near = nearest(written, questionOf(said), FEW, LEAST)
  return near.length ? `关于这件事，写着的有：${lines(near, ({ text }) => text.replace(/。$/, ''))}` : ''
}

/** A city has more shops than can be read while somebody waits. */
const SHOPS = 100

/** So much of a question what they have themselves must speak of. */
const OWN = 1.2

/** What they have themselves that is most like the question: "那个保洁阿姨是哪天来" speaks of their own booking. */
export function aboutOwn(asker: Asker, said: string): string | undefined {
  const own = isKnown(asker) ? rowsTold(tablesOf(asker, ''), ({ belongs }, row) => Boolean(belongs?.(row))).map((text): Line => ({ from: 'intro', text })) : []
  const like = nearest(own, questionOf(said), 2, OWN)
  return like.length ? `你的${like.map(({ text }) => text).join('；')}。` : undefined
}

/** Whatever shops and neighbours wrote that is most like the question. */
export function aboutWritten({ store, town, district }: Asker, said: string): string {
  const shops = town.shops.filter(shop => districtOf(shop) === district).sort((a, b) => b.monthlySales - a.monthlySales).slice(0, SHOPS)
  const notes = [...town.posts.map(post => noteIn(store, post)), ...town.services.map(noteOfService)]
  const texts = [...shops.flatMap(shop => linesOf(shop, town).map(({ text }) => `${shop.name}：${text}`)), ...notes.map(noteWords)]
  return writtenLike(texts.map(text => ({ from: 'intro', text })), said)
}

const aboutNote = (note: Note) => `关于${noteWords(note)}。`

/** Of the neighbour, the post or the shop that was told last. */
export function aboutLast(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const { store, town } = asker
  const last = lastTold(conversation.turns)?.answer ?? ''
  const isTold = (name: string) => name.length > 1 && last.includes(name)
  const post = town.posts.find(({ title }) => isTold(title))
  const service = town.services.find(({ contactName, title }) => isTold(`${contactName}：${title}`))
  if (post) return { text: aboutNote(noteIn(store, post)), posts: [post], suggestions: [] }
  if (service) return { text: aboutNote(noteOfService(service)), services: [service], suggestions: service.contactPhone ? [calls(service.contactName, service.contactPhone)] : [] }
  const shop = shopToldLast(asker, conversation, said)
  return shop && { text: aboutShop(asker, shop, plainly(said)), shops: [shop], suggestions: callShop(shop) }
}
