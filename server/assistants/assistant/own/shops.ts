/** Which shop a resident speaks of, and how to reach it. */
import { searchAmong } from '../../../catalog/shops/search'
import { type Shop, shops } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import type { Member } from '../../../identity/accounts/tables'
import { visits } from '../../../sales/purchases/tables'
import { vocabulary } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { type Asker, districtOf } from '../asker'
import { shopsNamed } from '../hear/names'
import { hoursWords } from '../tell/shop-words'
import { callShop } from '../tell/suggestions'

export type Own = Asker & { member: Member }

export const shopCalled = (store: Store, shopId: number) => store.find(shops, shopId)?.name ?? '一家店'
export const callShops = (list: (Shop | undefined)[]) => [...new Set(list)].flatMap(shop => shop ? callShop(shop) : [])
/** "藕香人家，电话0715-5550106，现在开着" */
export const reach = (shop: Shop, { now }: Pick<Asker, 'now'>) => `${shop.name}，${shop.phone ? `电话${shop.phone}` : '没有留电话'}，${hoursWords(shop, now)}`

export interface Meant {
  shop: Shop
  /** They named it, or have something of it. */
  sure: boolean
  named?: true
}

/** Needs that stand in what anybody may say: "外卖", "东西". */
const ANY = new Set(['好吃的', '家常菜', '喝的', '礼物', '出去玩', '好店', '好物', '上门师傅'])

/** What a shop must write that is spoken of by what it sells: "我的鸡汤券". "花多了" speaks of no flowers, and 理发卡 of 理发. */
export const soldWords = (question: string): string[] => vocabulary().in(wordsIn(plainly(question).replace(/(?<![卖买送订养种鲜])花(?=[了多少钱在哪掉费得的过超不满])|[卡券]/g, ' ')))
  .filter(({ word, means }) => word !== '菜' && !ANY.has(means.name)).flatMap(({ word, means }) => [...word.length > 1 ? [word] : [], ...means.found])

/** By its name, or by what it sells; those of `their` records come first, then the best for it in the district, where no other is as good. "我那张推拿卡" is of 松竹推拿. */
export function shopMeant({ store, member, town, district }: Own, question: string, his?: (number | undefined)[]): Meant | undefined {
  const [named] = shopsNamed(town, question)
  if (named) return { shop: named.shop, sure: true, named: true }
  const words = soldWords(question)
  if (!words.length) return undefined
  const been = store.all(visits, { memberId: member.id }).map(({ shopId }) => shopId)
  const own = his ?? been
  const near = town.shops.filter(shop => own.includes(shop.id) || been.includes(shop.id) || districtOf(shop) === district)
  // 奶瓶 are sold by one shop, and by no other that washes something as well.
  const called = searchAmong(store, 'shop', near, [words.filter(word => question.includes(word))])
  const found = called.length ? called : searchAmong(store, 'shop', near, [words])
  // A café has something of a tea shop, and isn't meant by it.
  const known = found.find(({ row, weight }) => own.includes(row.id) && weight * 2 >= found[0].weight)
  if (known) return { shop: known.row, sure: true }
  const best = found.filter(({ weight }) => weight === found[0].weight)
  const likely = best.find(({ row }) => been.includes(row.id)) ?? (best.length === 1 ? best[0] : undefined)
  return likely && { shop: likely.row, sure: false }
}
