/** What mostly keeps a coupon from taking something off. */
import { tellFigures } from '../figures'
import type { Question } from '../question'
import { couponsNamed, ownCoupons } from '../tables/coupons'

/** From how much on the one that they name can be used: "买了二十块，见面券怎么没减". */
export function couponTerms(asked: Question): string {
  const [coupon] = couponsNamed(asked, ownCoupons(asked))
  return `${coupon ? tellFigures(asked.instead(`${coupon.title}满多少能用`)).text : ''}买不满、买的不是能用的商品，都不会减；礼品券要客人出示、到店核销。`
}

/** "客人说见面券用不了" */
export const tellRefused = (asked: Question): string | undefined =>
  /用不了|不能用|没减|用不上/.test(asked.words) && couponsNamed(asked, ownCoupons(asked)).length ? couponTerms(asked) : undefined
