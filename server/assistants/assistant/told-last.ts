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
export function shownBy({ products, shops, told = products?.at(0), services = [], posts = [] }: Answer): Pick<Turn, 'shopId' | 'product' | 'notes'> {
  const promoted = posts.at(0)?.type === PROMOTION ? posts[0].shopId : undefined
  const notes = [...services.map(({ id }) => ({ list: 'services' as const, id })), ...posts.map(({ id }) => ({ list: 'posts' as const, id }))]
  return { product: told?.name, shopId: told?.shopId ?? shops?.at(0)?.id ?? promoted ?? undefined, notes }
}

type Shown = NonNullable<Turn['notes']>[number]
export type ToldLast = { shop: Shop; /** One thing of it. */ product?: Product; note?: undefined; shown?: undefined } | { shop?: undefined; product?: undefined; note: Note; shown: Shown }

/** So many pairs of signs are no chance. */
const ALIKE = 3

/** An answer that showed nothing may name a shop: "你的推拿卡在松竹推拿". All their cards name none. */
function namedIn({ town }: Pick<Asker, 'town'>, { answer, isOwn }: Turn): Shop | undefined {
  const named = shopsLike(town, answer).filter(({ name }) => answer.includes(name)).sort((a, b) => answer.indexOf(a.name) - answer.indexOf(b.name))
  return isOwn && named.length > 1 ? undefined : named.at(0)
}

/** Of several neighbours or posts the one that has most to do with what they say. */
function noteMeant({ store, town }: Asker, { notes = [] }: Turn, said: string): { note: Note; shown: Shown } | undefined {
  const told = notes.flatMap(shown => {
    const { list, id } = shown
    const post = list === 'posts' && town.posts.find(one => one.id === id)
    const service = list === 'services' && town.services.find(one => one.id === id)
    return post ? [{ note: noteIn(store, post), shown }] : service ? [{ note: noteOfService(service), shown }] : []
  })
  const pairs = pairsOf(said)
  const like = ({ note }: typeof told[number]) => likenessTo(pairs, noteWords(note))
  return told.toSorted((a, b) => like(b) - like(a)).at(0)
}

export function toldLast(asker: Asker, turns: Turn[], said: string): ToldLast | undefined {
  // "李姐电话多少": she was told beside the shop.
  const recent = turns.slice(-RECENT).map(({ answer }) => answer).join()
  const neighbour = asker.town.services.find(({ contactName, title }) => contactName.length > 1 && said.includes(contactName) && recent.includes(title))
  if (neighbour) return { note: noteOfService(neighbour), shown: { list: 'services', id: neighbour.id } }
  // "招保洁阿姨五名可以只做周末吗": whatever was told since.
  const named = turns.slice(-RECENT).flatMap(turn => noteMeant(asker, turn, said) ?? []).findLast(({ note }) => said.includes(note.title))
  if (named) return named
  for (const turn of turns.slice(-RECENT).toReversed()) {
    const shop = shopOf(asker.town, turn.shopId) ?? (turn.notes?.length ? undefined : namedIn(asker, turn))
    const note = noteMeant(asker, turn, said)
    // "露天那个温泉池子在哪里": a neighbour had told of it beside the shop.
    if (shop && !(note && likenessTo(pairsOf(said), noteWords(note.note)) >= ALIKE)) return { shop, product: productsOf(asker.town, shop.id).find(({ name }) => name === turn.product) }
    if (note) return note
  }
  return undefined
}
