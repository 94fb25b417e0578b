/** How coupons are made, and who gets them. */
import { isClaimable } from '../../../promotion/coupons/record'
import { fixed } from '../fixed'
import type { Question } from '../question'
import { couponsNamed, ownCoupons } from '../tables/coupons'
import { couponForm, namesTerms } from './coupon-form'
import { LETTER } from './customers'

/** How those get a coupon who don't know of it: by itself it reaches nobody. */
export const REACH = fixed.written('howCoupon').怎么让客人看到我的券

/** What they name of the coupon is filled in. */
export const formOr = (usual: string) => (asked: Question) => namesTerms(asked) ? couponForm(asked) : usual

/** "老客能不能也领" */
export function whoMayClaim(asked: Question): string | undefined {
  const [coupon] = couponsNamed(asked, ownCoupons(asked))
  if (!coupon) return undefined
  const { title, perMember, active, plaza } = coupon
  if (!active || !isClaimable(coupon)) return `${title}现在谁都领不了：停了、到期了或者领完了。`
  return plaza ? `能：${title}谁都能领，新客老客一样，每人限领${perMember}张。` : `能，不过${title}没放到广场，他自己看不到：${LETTER}，选上他，附上这张券。`
}

export const secondHalf = ({ goods }: Question) => `没有现成的“第二杯半价”。最接近的：在商户中心点“优惠券”那一格，右上角“+”就是“创建优惠券”，选“折扣券”，打7.5折，门槛填两杯的价钱，客人买两杯正好等于第二杯半价。${goods ? `只限${goods.rows[0].name}，就在“使用范围”选“指定商品”勾上它。` : ''}`
