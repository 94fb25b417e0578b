/** What isn't plain by itself is asked of the shop that was told last. */
import type { Shop } from '../../catalog/shops/tables'
import { RECENT, type Turn } from '../talk/turn'
import type { Asker } from './asker'
import { OF_RECORDS } from './by-meaning'
import type { Conversation } from './conversations'
import { answering, isSurely, nearest } from './find/answering'
import { linesFor } from './find/lines'
import { shopOf } from './find/town'
import type { Named } from './hear/names'
import { questionOf } from './hear/question'
import { understand } from './hear/understand'
import type { Answer } from './reply'
import { tellFact } from './tell/facts'

/** Of those told lately the one that has most to do with what they say: "师傅上门看一下要收钱吗" is no café's matter. */
export function shopToldLast(asker: Asker, { turns }: Conversation, said: string): Shop | undefined {
  const { town } = asker
  const shopIn = ({ answer, shopId }: Turn) =>
    town.shops.filter(({ name }) => answer.includes(name)).sort((a, b) => answer.indexOf(a.name) - answer.indexOf(b.name)).at(0) ?? shopOf(town, shopId)
  const told = [...new Set(turns.slice(-RECENT).toReversed().flatMap(turn => shopIn(turn) ?? []))]
  const lines = told.flatMap(shop => linesFor(shop, asker).map(line => ({ ...line, shop })))
  const [like] = told.length > 1 ? nearest(lines, questionOf(said), 1, LEAST) : []
  return lines.find(line => line === like)?.shop ?? told.at(0)
}

/** So much of a sentence must stand with a shop that wasn't the last. */
const LEAST = 1.4

/** "要提前多久订" may be asked of the shop that was told last. */
export function fromLastShop(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const shop = shopToldLast(asker, conversation, said)
  return shop && askShop(asker, said, { shop, called: '' })
}

/** What every shop has. */
const PLAIN = new Set<string>(['hours', 'phone', 'address', 'reviews'])
/** "有券没"; "今天有什么优惠" is asked of the town. */
const OFFERS = /^(?:有.{0,3}|能用)(?:券|优惠|红包|活动)/

/** Only what this shop surely answers. */
export function askShop(asker: Asker, text: string, { shop, called }: Named): Answer | undefined {
  const heard = understand(text.replace(called || /^/, ''), shop.id)
  const ofShop = heard.is === 'ability' ? !OF_RECORDS.has(heard.name) && heard.ofShop : heard.is === 'fact' && heard
  if (!ofShop) return undefined
  const { fact, search, also = [] } = ofShop
  const line = answering(linesFor(shop, asker), search.asked)
  return [fact, ...also.map(({ fact }) => fact)].some(fact => PLAIN.has(fact)) || fact === 'offers' && OFFERS.test(search.asked.text) || line && isSurely(search.asked, line) ? tellFact(asker, ofShop) : undefined
}
