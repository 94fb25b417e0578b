/** What isn't plain by itself is asked of what was told last: a neighbour, a job or a shop. */
import type { Shop } from '../../catalog/shops/tables'
import { plainly } from '../../tools/hearing/words'
import { lastTold } from '../talk/turn'
import type { Asked } from './asked'
import type { Asker } from './asker'
import { OF_RECORDS } from './by-meaning'
import { answerNote } from './community/answer-note'
import { likenessTo, pairsOf } from './community/find-notes'
import { commentsOn, type Note, noteOfPost, noteOfService } from './community/notes'
import type { Conversation } from './conversations'
import { shopOf } from './find/town'
import type { Named } from './hear/names'
import { understand } from './hear/understand'
import { tellHeld } from './own/held'
import { isKnown } from './own/shops'
import type { Answer } from './reply'
import { tellFact } from './tell/facts'
import { shopWords } from './tell/shop-words'

export const askLast = (asker: Asker, said: string, conversation: Conversation): Answer | undefined =>
  fromLastNote(asker, said, conversation) ?? fromLastShop(asker, said, conversation) ?? unnamedAtLast(asker, said, conversation)

/** "没做过行不行" may be asked of the job, or of the neighbour, that was told last. */
function fromLastNote(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const [{ store, town }, { turns }] = [asker, conversation]
  const last = lastTold(turns)?.answer ?? ''
  const answer = [last, ...turns.map(({ answer }) => answer).toReversed()].join('\n')
  const isTold = (name: string) => name.length > 1 && answer.includes(name)
  const posts = town.posts.filter(({ title }) => isTold(title)).map(post => ({ note: noteOfPost(post, commentsOn(store, post)), cards: { posts: [post] } }))
  const services = town.services.filter(({ contactName, title }) => isTold(`${contactName}：${title}`)).map(service => ({ note: noteOfService(service), cards: { services: [service] } }))
  const like = ({ note }: { note: Note }) => likenessTo(pairsOf(said), note.lines.join())
  // What was told longer ago they must name.
  const [meant] = [...posts, ...services].filter(one => last.includes(one.note.title) || like(one) > 1).sort((a, b) => like(b) - like(a) || answer.indexOf(a.note.title) - answer.indexOf(b.note.title))
  // Of a shop that was told since, they ask that one.
  const shop = shopToldLast(asker, conversation)
  const isPast = meant && !like(meant) && (meant.note.over ?? (shop && answer.indexOf(shop.name) < answer.indexOf(meant.note.title)))
  const told = meant && !isPast && answerNote(meant.note, said)
  return told ? { by: fromLastNote.name, text: `${told}。\n${meant.note.title}${meant.note.phone && `，电话${meant.note.phone}`}。`, ...meant.cards, suggestions: [] } : undefined
}

/** Whoever asks something of a shop and names none means the one that was shown. */
function unnamedAtLast(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const shop = shopToldLast(asker, conversation)
  const [alone, ofShop] = shop ? [understand(said), understand(said, shop.id)] : []
  const told = alone?.is === 'unclear' && alone.why && ofShop?.is === 'fact' ? tellFact(asker, ofShop.fact === 'price' && ofShop.search.asked.reply ? { ...ofShop, fact: 'detail' } : ofShop) : undefined
  return told && { by: unnamedAtLast.name, ...told }
}

export function shopToldLast({ town }: Asker, { turns }: Conversation): Shop | undefined {
  const { answer, shopId } = lastTold(turns) ?? { answer: '' }
  const named = town.shops.filter(({ name }) => answer.includes(name)).sort((a, b) => answer.indexOf(a.name) - answer.indexOf(b.name))
  return named.at(0) ?? shopOf(town, shopId)
}

const ANY_PRICE = /^(?:怎么收[费钱]|多少钱|收多少|什么价)[的呢啊]?$/
const ANY_OFFER = /^有.{0,3}(?:券|优惠|红包|活动)[吗没不]?(?![^ ]*[我哪])/

/** In a talk of one shop: "有券没"; after a neighbour's note: "怎么收费的". */
export function fromLastOffers({ asker, text, names, conversation }: Asked): Answer | undefined {
  if (ANY_PRICE.test(plainly(text))) return fromLastNote(asker, text, conversation)
  const shop = names.length || !ANY_OFFER.test(plainly(text)) ? undefined : shopToldLast(asker, conversation)
  return shop && ((isKnown(asker) && tellHeld(asker, `${shop.name}${text}`)) || tellFact(asker, { fact: 'offers', of: shop }))
}

/** "要提前多久订" may be asked of the shop that was told last. */
export function fromLastShop(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const shop = shopToldLast(asker, conversation)
  const told = shop && (askShop(asker, said, { shop, called: '' }) ?? (/电话|号码/.test(said) ? tellFact(asker, { fact: 'phone', of: shop }) : undefined))
  return told && { by: fromLastShop.name, ...told }
}

/** Only what this shop surely answers. */
export function askShop(asker: Asker, text: string, { shop, called }: Named): Answer | undefined {
  const heard = understand(text.replace(called || /^/, ''), shop.id)
  const ofShop = heard.is === 'ability' ? !OF_RECORDS.has(heard.name) && heard.ofShop : heard.is === 'fact' && heard
  const told = ofShop ? tellFact(asker, ofShop, 'only') : undefined
  // They named none, so they hear which one it is.
  return told && { ...told, text: `${told.text}\n${shop.name}${shopWords(shop, asker)}。` }
}
