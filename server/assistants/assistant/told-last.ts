/** What a talk is about: the shop, or the neighbours and posts, that were told last. */
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { RECENT, type Turn } from '../talk/turn'
import type { Asker } from './asker'
import { likenessTo, pairsOf } from './community/find-notes'
import { type Note, noteIn, noteOfService, noteWords } from './community/notes'
import { PROMOTION } from './find/lines'
import { productsOf, shopOf } from './find/town'
import { shopsLike } from './hear/names'
import type { Answer } from './reply'

/** What an answer shows first; a promotion is its shop's. */
export function shownBy({ products, shops, told = products?.at(0), services = [], posts = [] }: Answer): Pick<Turn, 'cards' | 'shopId' | 'product' | 'notes'> {
  const promoted = posts.at(0)?.type === PROMOTION ? posts[0].shopId : undefined
  const notes = [...services.map(({ id }) => ({ list: 'services' as const, id })), ...posts.map(({ id }) => ({ list: 'posts' as const, id }))]
  const cards = products?.map(({ name, shopId }) => ({ called: name, shopId })) ?? shops?.map(({ name, id }) => ({ called: name, shopId: id }))
  return { cards, product: told?.name, shopId: told?.shopId ?? shops?.at(0)?.id ?? promoted ?? undefined, notes }
}

type Shown = NonNullable<Turn['notes']>[number]
export type ToldLast = { shop: Shop; /** One thing of it. */ product?: Product; note?: undefined; shown?: undefined } | { shop?: undefined; product?: undefined; note: Note; shown: Shown }

/** So many pairs of signs are no chance. */
const ALIKE = 3

/** An answer that showed nothing may name a shop: "你的推拿卡在松竹推拿". All their cards name none. */
function shopOfTurn({ town }: Asker, { answer, shopId, notes, isOwn }: Turn): Shop | undefined {
  const named = shopId || notes?.length ? [] : shopsLike(town, answer).filter(({ name }) => answer.includes(name))
  return shopOf(town, shopId) ?? (isOwn && named.length > 1 ? undefined : named.at(0))
}

function notesOfTurn({ store, town }: Asker, { notes = [] }: Turn): { note: Note; shown: Shown }[] {
  return notes.flatMap(shown => {
    const post = shown.list === 'posts' && town.posts.find(({ id }) => id === shown.id)
    const service = shown.list === 'services' && town.services.find(({ id }) => id === shown.id)
    return post ? [{ note: noteIn(store, post), shown }] : service ? [{ note: noteOfService(service), shown }] : []
  })
}

/** The last answer that showed something counts. Of several neighbours or posts they mean the one that has most to do with what they say. */
export function toldLast(asker: Asker, turns: Turn[], said: string): ToldLast | undefined {
  const pairs = pairsOf(said)
  const like = ({ note }: { note: Note }) => likenessTo(pairs, noteWords(note))
  for (const turn of turns.slice(-RECENT).toReversed()) {
    const shop = shopOfTurn(asker, turn)
    const note = notesOfTurn(asker, turn).toSorted((a, b) => like(b) - like(a)).at(0)
    // "露天那个温泉池子在哪里": a neighbour had told of it beside the shop.
    if (note && (!shop || like(note) >= ALIKE)) return note
    // Who speaks of their points means no shop that was told before.
    if (!shop && turn.isOwn) return undefined
    if (shop) return { shop, product: productsOf(asker.town, shop.id).find(({ name }) => name === turn.product) }
  }
  return undefined
}
