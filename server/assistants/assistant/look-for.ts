/** Looks for something, words what was found, and notes it for what is said next. */
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { MOST } from './find/choose'
import { find } from './find/find'
import type { Search, Thing } from './hear/search'
import type { Answer } from './reply'
import { recommend } from './tell/recommend'
import { askButton } from './tell/suggestions'

const thingsOf = (list: Thing['list'], rows: readonly { id: number }[] = []): Thing[] => rows.map(({ id }) => ({ list, id }))

export const isEmpty = ({ shops, products, services, posts, offers }: Answer) => ![shops, products, services, posts, offers].some(rows => rows?.length)

const firstOf = ({ products = [], shops = [] }: Answer) => products.at(0) ?? shops.at(0)

/** The chips that go on with a search: what each looks for. */
const onwards: Record<string, { order?: 'cheap'; more: boolean }> = { 便宜一点的: { order: 'cheap', more: false }, 换一家: { more: true }, 还有别的吗: { more: true } }

/** `more` wants others than those that were seen. No chip is shown that would find nothing else. Beside a full row of cards there are others. */
export function lookFor(asker: Asker, search: Search, conversation: Conversation, more = false): Answer {
  const found = look(asker, search, more, conversation)
  if (isEmpty(found) || (found.products ?? found.shops ?? []).length >= MOST) return found
  const suggestions = found.suggestions.filter(({ query = '' }) => {
    const next = onwards[query]
    const other = next && look(asker, { ...search, order: next.order ?? search.order }, next.more, { ...conversation })
    return !other || !isEmpty(other) && firstOf(other) !== firstOf(found)
  })
  // What was found can still be asked about.
  return { ...found, suggestions: suggestions.length ? suggestions : [askButton(found.products?.length ? '店在哪里' : '评价怎么样')] }
}

function look(asker: Asker, search: Search, more: boolean, conversation: Conversation): Answer {
  const there = { ...asker, district: search.district ?? asker.district }
  const finding = find(there, search, more ? conversation.seen : [])
  const found = recommend({ asker: there, search, finding, more })
  // What led nowhere is forgotten: the talk goes on where it was.
  if (isEmpty(found)) return more ? found : { ...found, isNowhere: true }
  const cards = [thingsOf('products', found.products), thingsOf('shops', found.shops), thingsOf('services', found.services), thingsOf('posts', found.posts), thingsOf('coupons', found.offers)]
  Object.assign(conversation, { search, seen: [...more ? conversation.seen : [], ...cards.flat()] })
  return found
}
