/** Asks the shop, the neighbour or the post that they mean. */
import type { Product } from '../../catalog/products/tables'
import type { Fact } from '../../tools/hearing/conditions'
import type { Asker } from './asker'
import { OF_RECORDS } from './by-meaning'
import { lineThatAnswers } from './find/line-that-answers'
import { linesFor } from './find/lines'
import { isSubject } from './find/meanings'
import { meantOf } from './find/menu'
import type { Named } from './hear/names'
import { residentMeans } from './hear/resident-means'
import type { Answer } from './reply'
import { tellFact } from './tell/facts'
import { tellOfNote } from './tell/notes'
import type { Told } from './thread'

/** What every shop has. */
const PLAIN = new Set<string>(['hours', 'phone', 'address', 'reviews'])
/** "有券没"; "今天有什么优惠" is asked of the town. */
const OFFERS = /^(?:有.{0,3}|能用)(?:券|优惠|红包|活动)/

/** Only what this shop surely answers; `isWritten` wants its own words, `told` is what was told of it before. */
export function askShop(asker: Asker, text: string, { shop, called }: Named, { isWritten = false, told = [] }: { isWritten?: boolean; told?: Product[] } = {}): Answer | undefined {
  const heard = residentMeans(text.replace(called || /^/, ''), shop.id)
  const ofShop = heard.is === 'ability' ? (isWritten || !OF_RECORDS.has(heard.name)) && heard.ofShop : heard.is === 'fact' && heard
  if (!ofShop) return undefined
  const { fact, search, also = [] } = ofShop
  // Its price stands on the menu.
  const isPrice = fact === 'price' && !search.asked.topics.some(isSubject)
  if (isPrice ? meantOf(shop, asker, search).isNamed : lineThatAnswers(linesFor(shop, asker), search.asked, told)) return tellFact(asker, ofShop, told)
  if (isWritten) return undefined
  return [fact, ...also.map(({ fact }) => fact)].some(fact => PLAIN.has(fact)) || fact === 'offers' && OFFERS.test(search.asked.text) ? tellFact(asker, ofShop) : undefined
}

const thingOf = (last: Told) => last.shop && last.product ? [last.product] : []

/** The next question may be about it, too. */
const withNote = ({ town }: Asker, { shown }: Told, told: Answer): Answer => ({
  ...told, posts: town.posts.filter(({ id }) => shown?.list === 'posts' && id === shown.id), services: town.services.filter(({ id }) => shown?.list === 'services' && id === shown.id),
})

/** What was told last is asked whatever anything may have: "多少钱", "能停车吗". */
export function askOf(asker: Asker, last: Told, text: string, fact?: Fact): Answer | undefined {
  if (!last.shop) return withNote(asker, last, tellOfNote(last.note, text, fact))
  const { shop } = last
  const heard = residentMeans(text, shop.id)
  const ofShop = heard.is === 'ability' ? heard.ofShop : heard.is === 'fact' && heard
  return ofShop ? tellFact(asker, { ...ofShop, fact: fact ?? ofShop.fact }, thingOf(last)) : undefined
}

/** Only what surely stands there: "要提前多久订". */
export function askSurely(asker: Asker, last: Told, text: string): Answer | undefined {
  if (last.shop) return askShop(asker, text, { shop: last.shop, called: '' }, { isWritten: true, told: thingOf(last) })
  const told = tellOfNote(last.note, text)
  return told.isMissing ? undefined : withNote(asker, last, told)
}
