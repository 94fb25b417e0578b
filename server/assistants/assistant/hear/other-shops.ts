/** Who wants another shop than one asks as if that one weren't there: "除了安家茶还有哪家奶茶", "有没有比拾剪便宜的理发店". */
import { distanceBetween } from '../../../../src/shared/format'
import { literally } from '../../../../src/shared/literally'
import type { Shop } from '../../../catalog/shops/tables'
import { orders } from '../../../sales/orders/tables'
import { read } from '../../../tools/hearing/said'
import type { Asker } from '../asker'
import { type Named, shopsNamed } from './names'
import { needHeard } from './wishes'

/**
 * The gap after 比 is lazy, so the first such word after it is captured, and isBetter chooses its
 * measure by that word.
 */
const BETTER = /比.*?(便宜|实惠|近|评分高|好)/

const ILL = /上[次回][那这]?[家个次][^，,。 ]{0,6}(?:迟到|晚到|不好|不行|差|贵|慢|坑|不干净|难吃|不满意|态度)了?/

/** "上次那家迟到了": whom they had for it last, and don't want again. */
function hadLast({ store, member, town }: Asker, question: string): Named | undefined {
  const [called] = ILL.exec(question) ?? []
  // The complaint is cut out first, so that its own words aren't heard as a need. Without a
  // complaint or a member there is nothing to look up.
  const need = called && member ? needHeard(question.replace(called, ' ')) : undefined
  const does = (shop: Shop) => need?.found.some(word => `${shop.name},${shop.tags}`.includes(word))
  // The newest order comes first, and orders from shops that the town doesn't list drop out. The
  // first shop whose name or tags hold a word of the need is the one meant.
  const shop = need && store.all(orders, { memberId: member!.id }, { order: '-id' }).flatMap(({ shopId }) => town.shops.find(({ id }) => id === shopId) ?? []).find(does)
  return shop && { shop, called: called! }
}

export function withoutShop(asker: Asker, question: string): { asker: Asker; text: string } {
  const { town } = asker
  const { without } = read(question)
  const named = shopsNamed(town, question)
  // Only a single named shop right behind 比 is compared with: "有没有比拾剪便宜的理发店" gives 便宜. Otherwise a
  // refusal in words counts, and a past order last.
  const than = named.length === 1 && question.includes(`比${named[0].called}`) ? BETTER.exec(question)?.[1] : undefined
  const refused = than ? named[0] : (without ? shopsNamed(town, without).at(0) : undefined) ?? hadLast(asker, question)
  if (!refused) return { asker, text: question }
  const kept = town.shops.filter(shop => shop.id !== refused.shop.id && (!than || isBetter(shop, refused.shop, than, asker)))
  const ids = new Set(kept.map(({ id }) => id))
  // The words around the name go with it, or the rest would still refuse something: "除了安家茶还有哪家奶茶"
  // leaves "有哪家奶茶". With two characters or fewer left, 换一家 is asked instead.
  const rest = question.replace(new RegExp(`(?:除了|除开|不要|不想去|不去|比)?${literally(refused.called)}(?:以外|之外|更|还)?`), '')
  return {
    asker: { ...asker, besides: refused.shop.name, town: { ...town, shops: kept, products: town.products.filter(({ shopId }) => ids.has(shopId)) } },
    text: rest.length > 2 ? rest : '换一家',
  }
}

function isBetter(shop: Shop, than: Shop, how: string, { place }: Asker): boolean {
  if (/便宜|实惠/.test(how)) return (shop.averageSpend ?? 0) < (than.averageSpend ?? Infinity)
  // Without a place to measure from, no shop is ruled out as too far. An equal distance or score
  // is not better.
  return how === '近' ? !place || distanceBetween(place, shop) < distanceBetween(place, than) : shop.score > than.score
}
