/** Ready coupons for shops of three sizes, made with one tap. */
import type { CouponKind } from '@/types/coupon'

/** What it is, and what it does for the shop. */
interface Words { note: string; usage: string }

/**
 * One ready coupon. `terms` are its figures, `words` only describe them, once for each place where
 * the coupon is offered. Titles repeat from tier to tier, so `key` is what tells two templates
 * apart.
 */
export interface QuickTemplate {
  key: string
  name: string
  terms: { title: string; discount_type: CouponKind; discount_value: number; min_amount: number; total_count: number; per_limit: number; valid_days: number }
  /** Among all coupons, and as a gift for new members. */
  words: { coupon: Words; newcomer: Words }
}

/**
 * The order matters, and the compiler won't notice two swapped numbers. [1, 5, 50, 100, 10, 30]
 * reads as 5 yuan off from 50 yuan, 100 coupons in all, at most 10 for each person, valid for 30
 * days. With kind 2 the value is the percentage still paid: 88 is 8.8折, 90 is 9折. A minimum of 0
 * means no threshold.
 */
type Terms = [kind: CouponKind, value: number, minAmount: number, total: number, perLimit: number, days: number]

/**
 * Spreads the short positional form into named fields. The title serves twice, as the template's
 * name and as the title of the coupon made from it.
 */
const template = (key: string, title: string, terms: Terms, coupon: [string, string], newcomer: [string, string]): QuickTemplate => {
  const [discount_type, discount_value, min_amount, total_count, per_limit, valid_days] = terms
  const words = ([note, usage]: [string, string]) => ({ note, usage })
  return {
    key, name: title, terms: { title, discount_type, discount_value, min_amount, total_count, per_limit, valid_days },
    words: { coupon: words(coupon), newcomer: words(newcomer) },
  }
}

/**
 * Shared by the first two tiers, whose member coupons have the same terms. It repeats their 88, 0
 * and 1 in words, so it must change along with them.
 */
const EIGHT_EIGHT = '全场8.8折，无门槛，每人限领1张'

/**
 * The texts carry figures worked out by hand from the terms, and nothing keeps the two in step. In
 * `t1_new`, 1 yuan off times 10 for each person makes the 10元 it speaks of; in `t3_regular`, 50
 * times 10 makes 500元, and with 50 coupons in all, five people who take their full share use them
 * up.
 */
export const tiers = [
  {
    name: '一档·小额', hint: '适合奶茶店、便利店、街边零售等小额高频消费场景',
    templates: [
      template('t1_new', '新客锁客券', [1, 1, 10, 100, 10, 30],
        ['每人可领10元现金券，满10元减1块，可用10次', '把10元优惠拆成10张小券，每张满10可用。新客领券后至少到店10次才能用完，锁客+复购一步到位'],
        ['满10减1，每人限领10张，总量100张', '把10元优惠拆成10张小券，新客领券后至少到店10次，锁客+复购一步到位']),
      template('t1_regular', '老客回馈券', [1, 2, 20, 100, 10, 30],
        ['每人可领20元现金券，满20元减2块，可用10次', '把20元优惠拆成10张小券，每张满20可用。老客领券后至少到店10次，培养消费习惯'],
        ['满20减2，每人限领10张，总量100张', '把20元优惠拆成10张小券，老客领券后至少到店10次，培养消费习惯']),
      template('t1_member', '会员折扣券', [2, 88, 0, 200, 1, 15],
        [EIGHT_EIGHT, '无门槛折扣券，回馈会员忠诚度，提升复购率。适合日常发放，门槛低、感知强'],
        [EIGHT_EIGHT, '无门槛折扣券，回馈会员忠诚度，提升复购率']),
    ],
  },
  {
    name: '二档·中额', hint: '适合快餐店、小吃店、咖啡店等中额中频消费场景',
    templates: [
      template('t2_new', '新客锁客券', [1, 5, 50, 100, 10, 30],
        ['每人可领50元现金券，满50元减5块，可用10次', '把50元优惠拆成10张小券，每张满50可用。新客领券后至少到店10次，锁客效果显著'],
        ['满50减5，每人限领10张，总量100张', '把50元优惠拆成10张小券，新客领券后至少到店10次，锁客效果显著']),
      template('t2_regular', '老客回馈券', [1, 10, 100, 100, 10, 30],
        ['每人可领100元现金券，满100元减10块，可用10次', '把100元优惠拆成10张小券，每张满100可用。老客领券后至少到店10次，深度锁客'],
        ['满100减10，每人限领10张，总量100张', '把100元优惠拆成10张小券，老客领券后至少到店10次，深度锁客']),
      template('t2_member', '会员折扣券', [2, 88, 0, 200, 1, 15],
        [EIGHT_EIGHT, '无门槛折扣券，回馈会员忠诚度，提升复购率。适合日常发放，门槛低、感知强'],
        [EIGHT_EIGHT, '无门槛折扣券，回馈会员忠诚度，提升复购率']),
    ],
  },
  {
    name: '三档·大额', hint: '适合正餐酒楼、火锅店、美容院等大额低频消费场景',
    templates: [
      template('t3_new', '新客锁客券', [1, 10, 100, 100, 10, 60],
        ['每人可领100元现金券，满100元减10块，可用10次', '把100元优惠拆成10张小券，每张满100可用。新客领券后至少到店10次，高客单价场景锁客利器'],
        ['满100减10，每人限领10张，总量100张', '把100元优惠拆成10张小券，高客单价场景锁客利器']),
      template('t3_regular', '老客回馈券', [1, 50, 1000, 50, 10, 60],
        ['每人可领500元现金券，满1000元减50块，可用10次', '把500元优惠拆成10张小券，每张满1000可用。大额锁客，适合高消费场景深度绑定'],
        ['满1000减50，每人限领10张，总量50张', '大额锁客，适合高消费场景深度绑定']),
      template('t3_member', '会员折扣券', [2, 90, 0, 200, 1, 15],
        ['全场9折，无门槛，每人限领1张', '无门槛折扣券，回馈会员忠诚度。大额场景9折感知强，适合高端业态'],
        ['全场9折，无门槛，每人限领1张', '无门槛折扣券，大额场景9折感知强，适合高端业态']),
    ],
  },
]
