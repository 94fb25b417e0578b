/** Coupons of theirs that hold for what they want come before those that they could still claim. */
import { heldCoupon } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import { hitOf, menuOf, priced } from '../find/menu'
import { shopOf } from '../find/town'
import { waresAt } from '../find/wares'
import { waresMeant } from '../hear/wanted'
import type { Answer } from '../reply'
import { myCoupons } from '../tell/pages'
import { yuan } from '../tell/price-words'
import { takenOff } from './coupon-use'
import { type Own, shopsIn } from './shops'

/** Those that they can still use. */
export const couponsHeld = ({ store, member, now }: Own): Coupon[] => store.all(claims, { memberId: member.id })
  .filter(({ usedAt, validUntil }) => !usedAt && !(validUntil && validUntil <= now.toISOString()))
  .flatMap(claim => heldCoupon(store, claim) ?? []).filter(({ kind }) => kind !== 5)

const ASKS = /有(?:没有|什么|啥)?[^，。 ]*券|券[^，。 ]{0,3}能用|能用[^，。 ]*券|券后|[用领][了完]?券/

/** "剪头发有没有券能用，用完要付多少" */
export function tellHeld(asker: Own, text: string): Answer | undefined {
  if (!ASKS.test(text) || /怎么|哪里|领/.test(text)) return undefined
  const held = couponsHeld(asker)
  const named = shopsIn(asker, () => held.map(({ shopId }) => shopId))(text.replace(/券/g, ' ')).flatMap(({ rows }) => rows)
  const coupon = held.find(({ shopId }) => shopId && named.includes(shopId))
  const shop = shopOf(asker.town, coupon?.shopId ?? undefined)
  if (!coupon || !shop) return undefined
  const menu = menuOf(shop, asker)
  const ware = waresMeant(waresAt(asker, [shop]), text).wanted.find(({ isOfKind }) => !isOfKind)?.ware.product ?? hitOf(menu) ?? menu.at(0)
  const off = ware ? takenOff(coupon, ware.price) : 0
  return { text: `有，你的${coupon.title}能用${ware && off ? `：${shop.name}的${priced(ware)}，用了付${yuan(ware.price - off)}` : `，在${shop.name}用`}。`, shops: [shop], suggestions: [myCoupons] }
}
