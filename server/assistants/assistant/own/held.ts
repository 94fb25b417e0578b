/** What somebody can pay with: their coupons, their pocket money and their cards. */
import { couponOfferText } from '../../../../src/shared/coupon'
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { balanceOf, walletOf } from '../../../billing/money/ledger'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import { heldCoupon } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import type { Asker } from '../asker'
import { shopOf } from '../find/town'
import type { Answer } from '../reply'
import { myCoupons } from '../tell/pages'
import { worthOf } from './coupon-use'
import { isKnown, type Own, shopsIn } from './shops'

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
  return { text: `有，你的${coupon.title}能用：${couponOfferText(worthOf(coupon))}，在${shop.name}用。`, shops: [shop], suggestions: [myCoupons] }
}

/** Their wallet, or the cards of one shop. */
export function moneyHeld(asker: Asker, shopId?: ShopId): Fen | undefined {
  if (!isKnown(asker)) return undefined
  const { store, member } = asker
  if (!shopId) return balanceOf(store, walletOf('member', member.id))
  const held = store.all(cards, { memberId: member.id, shopId, kind: 1 }).filter(card => standingOf(card).status === 1)
  return held.length ? held.reduce((sum, { balance }) => sum + balance, 0) as Fen : undefined
}
