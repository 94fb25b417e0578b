/** Looks for something, words what was found, and notes it for what is said next. */
import { inYuan } from '../../billing/money/amounts'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { MOST } from './find/choose'
import { find, type Finding } from './find/find'
import { priced } from './find/menu'
import type { Town } from './find/town'
import type { Search, Thing } from './hear/search'
import type { Answer } from './reply'
import { recommend } from './tell/recommend'
import { asks } from './tell/suggestions'

const thingsOf = (list: Thing['list'], rows: readonly { id: number }[] = []): Thing[] => rows.map(({ id }) => ({ list, id }))

export const isEmpty = ({ shops, products, services, posts, offers }: Answer) => ![shops, products, services, posts, offers].some(rows => rows?.length)

/** The chips that go on with a search: what each looks for. */
const onwards: Record<string, { order?: 'cheap'; more: boolean }> = { 便宜一点的: { order: 'cheap', more: false }, 换一家: { more: true }, 还有别的吗: { more: true } }

/** `more` wants others than those that were seen. No chip is shown that would find nothing. Beside a full row of cards there are others. */
export function lookFor(asker: Asker, search: Search, conversation: Conversation, more = false): Answer {
  const found = look(asker, search, more, conversation)
  if (isEmpty(found) || (found.products ?? found.shops ?? []).length >= MOST) return found
  const suggestions = found.suggestions.filter(({ query = '' }) => {
    const next = onwards[query]
    return !next || !isEmpty(look(asker, { ...search, order: next.order ?? search.order }, next.more, { ...conversation }))
  })
  // What was found can still be asked about.
  return { ...found, suggestions: suggestions.length ? suggestions : [asks(found.products?.length ? '店在哪里' : '评价怎么样')] }
}

function look(asker: Asker, search: Search, more: boolean, conversation: Conversation): Answer {
  const there = { ...asker, district: search.district ?? asker.district }
  const finding = find(there, search, more ? conversation.seen : [])
  const isSame = search.need === conversation.search?.need && conversation.search?.order !== 'cheap'
  const cheapest = search.order === 'cheap' && !more && isSame && nothingCheaper(finding, conversation.seen[0], asker.town)
  if (cheapest) return { text: `没有更便宜的了，${cheapest}已经是最省的。`, suggestions: [asks('有优惠吗'), asks('附近有什么好吃的')] }
  const found = recommend({ asker: there, search, finding, more })
  // What led nowhere is forgotten: the talk goes on where it was.
  if (isEmpty(found)) return found
  const cards = [thingsOf('products', found.products), thingsOf('shops', found.shops), thingsOf('services', found.services), thingsOf('posts', found.posts), thingsOf('coupons', found.offers)]
  Object.assign(conversation, { search, seen: [...more ? conversation.seen : [], ...cards.flat()] })
  return found
}

/** What was shown first with its price, when all that was found costs as much. */
function nothingCheaper({ shops, products }: Finding, shown: Thing | undefined, town: Town): string | undefined {
  const isShown = ({ id }: { id: number }) => id === shown?.id
  if (shown?.list === 'products') {
    const before = town.products.find(isShown)
    return before && !products.some(({ price }) => price < before.price) ? priced(before) : undefined
  }
  const before = shown?.list === 'shops' ? town.shops.find(isShown) : undefined
  return before?.type === 4 && before.averageSpend && !shops.some(({ averageSpend = Infinity }) => averageSpend < before.averageSpend!) ? `${before.name}（人均${inYuan(before.averageSpend)}元）` : undefined
}
