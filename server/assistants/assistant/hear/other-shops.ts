/** Who wants another shop than one asks as if that one weren't there: "除了安家茶还有哪家奶茶", "有没有比拾剪便宜的理发店". */
import { distanceBetween } from '../../../../src/shared/format'
import { literally } from '../../../../src/shared/literally'
import type { Shop } from '../../../catalog/shops/tables'
import { read } from '../../../tools/hearing/said'
import type { Asker } from '../asker'
import { shopsNamed } from './names'

const BETTER = /比.*?(便宜|实惠|近|评分高|好)/

export function withoutShop(asker: Asker, question: string): { asker: Asker; text: string } {
  const { town } = asker
  const { without } = read(question)
  const named = shopsNamed(town, question)
  const than = named.length === 1 && question.includes(`比${named[0].called}`) ? BETTER.exec(question)?.[1] : undefined
  const refused = than ? named[0] : without ? shopsNamed(town, without).at(0) : undefined
  if (!refused) return { asker, text: question }
  const kept = town.shops.filter(shop => shop.id !== refused.shop.id && (!than || isBetter(shop, refused.shop, than, asker)))
  const ids = new Set(kept.map(({ id }) => id))
  const rest = question.replace(new RegExp(`(?:除了|除开|不要|不想去|不去|比)?${literally(refused.called)}(?:以外|之外|更|还)?`), '')
  return {
    asker: { ...asker, besides: refused.shop.name, town: { ...town, shops: kept, products: town.products.filter(({ shopId }) => ids.has(shopId)) } },
    text: rest.length > 2 ? rest : '换一家',
  }
}

function isBetter(shop: Shop, than: Shop, how: string, { place }: Asker): boolean {
  if (/便宜|实惠/.test(how)) return (shop.averageSpend ?? 0) < (than.averageSpend ?? Infinity)
  return how === '近' ? !place || distanceBetween(place, shop) < distanceBetween(place, than) : shop.score > than.score
}
