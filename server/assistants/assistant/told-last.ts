/** What isn't plain by itself is asked of the shop that was told last. */
import type { Shop } from '../../catalog/shops/tables'
import { RECENT, type Turn } from '../talk/turn'
import type { Asker } from './asker'
import { OF_RECORDS } from './by-meaning'
import type { Conversation } from './conversations'
import { answering, isSurely } from './find/answering'
import { linesFor } from './find/lines'
import { shopOf } from './find/town'
import type { Named } from './hear/names'
import { understand } from './hear/understand'
import type { Answer } from './reply'
import { tellFact } from './tell/facts'

export function shopToldLast({ town }: Asker, { turns }: Conversation): Shop | undefined {
  const shopIn = ({ answer, shopId }: Turn) =>
    town.shops.filter(({ name }) => answer.includes(name)).sort((a, b) => answer.indexOf(a.name) - answer.indexOf(b.name)).at(0) ?? shopOf(town, shopId)
  return turns.slice(-RECENT).toReversed().flatMap(turn => shopIn(turn) ?? []).at(0)
}

/** "要提前多久订" may be asked of the shop that was told last. */
export function fromLastShop(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const shop = shopToldLast(asker, conversation)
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
