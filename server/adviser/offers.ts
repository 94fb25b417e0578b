/** Coupons and red packets: how many were given out, and what came of them. */
import { isClaimable } from '../coupons/record'
import { coupons } from '../coupons/tables'
import { shareOf } from '../customers/standing'
import { balanceOf } from '../money/ledger'
import { FEE, givenBy, walletOf } from '../redpackets/wallet'
import { type Abilities, type Asked, inFigures, money, sentences } from './ability'

const used = inFigures('开店以来', ({ couponsClaimed, couponsUsed }, when) =>
  `${when}领出${couponsClaimed}张券，用掉${couponsUsed}张${couponsClaimed ? `，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%` : ''}。`)

function tellOpen({ store, shop }: Asked): string {
  const open = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  return open.length ? `正在发的有${open.map(({ title, total, claimed }) => `${title}（领了${claimed}张${total < 0 ? '' : `，剩${total - claimed}张`}）`).join('、')}。` : '现在没有正在发的券。'
}

export const offers = {
  coupons: {
    asked: `优惠券发了多少用了多少/券有没有效果/优惠券用得怎么样/多少人领了券/核销率多少/券用掉几张/发的券有人用吗/优惠券转化/今天核销了几张券/领券的人多吗/有几个人用了优惠券/发出去的券有人用吗/这个月用了多少券/券被领了多少
      我现在有哪些优惠券/店里有什么券在发/有几张券在领/现在有什么优惠在做/哪些券还在发放/我设了哪些券/店里现在什么活动/券还剩多少张没发完/我的优惠券有人领吗/新人券有人用吗`,
    answer: asked => `${used(asked)}${tellOpen(asked)}`,
  },
  packets: {
    asked: `红包花了多少钱/红包发了多少/红包还剩多少钱/红包有人领吗/红包效果怎么样/发红包花了多少/红包钱包余额/红包被领了几个/红包一共发了多少钱/红包账户还有钱吗`,
    answer: ({ store, shop: { id } }) => sentences(
      `红包一共发出${money(givenBy(store, id))}，红包钱包里还有${money(balanceOf(store, walletOf(id)))}。`,
      `充值有${FEE}%的手续费。`,
    ),
  },
} satisfies Abilities
