/** Coupons and red packets: how many were given out, and what came of them. */
import { isNotNull } from 'drizzle-orm'
import { isClaimable } from '../coupons/record'
import { claims, coupons } from '../coupons/tables'
import { shareOf } from '../customers/standing'
import { balanceOf } from '../money/ledger'
import { FEE, givenBy, walletOf } from '../redpackets/wallet'
import { type Abilities, type Asked, inFigures, money, sentences } from './ability'

const used = inFigures('开店以来', ({ couponsClaimed, couponsUsed }, when) =>
  `${when}领出${couponsClaimed}张券，用掉${couponsUsed}张${couponsClaimed ? `，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%` : ''}。`)

function tellOpen({ store, shop }: Asked): string {
  const open = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  return open.length ? `正在发的有${open.map(({ id, title, total, claimed }) => `${title}（领了${claimed}张，用了${store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)])}张${total < 0 ? '' : `，剩${total - claimed}张`}）`).join('、')}。` : '现在没有正在发的券。'
}

export const offers = {
  coupons: {
    asked: `优惠券发了多少用了多少/券有没有效果/优惠券用得怎么样/多少人领了券/核销率多少/券用掉几张/发的券有人用吗/优惠券转化/今天核销了几张券/领券的人多吗/有几个人用了优惠券/发出去的券有人用吗/这个月用了多少券/券被领了多少
      我现在有哪些优惠券/店里有什么券在发/有几张券在领/现在有什么优惠在做/哪些券还在发放/我设了哪些券/店里现在什么活动/券还剩多少张没发完/我的优惠券有人领吗/新人券有人用吗
      有多少券没用掉/优惠券有多少人用/发了几张券/券的效果好不好/谁领了我的券/券还有剩吗/优惠券带来多少客人/券都发完了吗/今天用了几张券/我有什么活动在进行/现在店里搞什么优惠/核销了多少券/我的券还在发吗/有人领券吗
      哪张券效果最好/哪个券用的人最多/我的券有人用吗/送出去多少券/券有人领没人用/这张券带来多少生意/优惠券核销了几张/今天有人用券吗/最近发的券怎么样/我有没有在发的券/券快发完了吗/哪些券没人领/打折活动效果怎么样/活动效果好不好/上次活动带来多少人
      怎么知道谁领了券没用/满39减6有人用吗/谁领了券没来/券领了不用怎么办/发券会不会亏/券发多了会不会亏
      会员折扣券怎么没人用/那张券怎么没人领/券发出去了吗/有多少人领券/哪张券没人要/我发了几张券/代金券用了几张/券到期了没
      发出去的券回来多少生意/那张券没人用咋办/券的情况/哪些券快发完了/有多少人用券来的/优惠券带来多少钱/哪个优惠客人喜欢/发了券没人来/券用了几张了`,
    answer: asked => `${used(asked)}${tellOpen(asked)}`,
  },
  packets: {
    asked: `红包花了多少钱/红包发了多少/红包还剩多少钱/红包有人领吗/红包效果怎么样/发红包花了多少/红包钱包余额/红包被领了几个/红包一共发了多少钱/红包账户还有钱吗
      红包还能发几个/谁领了我的红包/红包领完了没/红包效果好不好/红包里还剩多少/红包余额够不够/发出去的红包有人用吗/红包一共花掉多少钱/今天红包领了几个
      红包还有钱吗/红包花掉多少了/发红包有没有用/红包带来客人了吗/红包账户剩多少
      红包还剩几个钱/发红包划不划算/红包值不值得发/红包发了几个出去
      红包领完了吗/红包钱包还有多少/红包发了几个/红包有没有人抢`,
    answer: ({ store, shop: { id } }) => sentences(
      `红包一共发出${money(givenBy(store, id))}，红包钱包里还有${money(balanceOf(store, walletOf(id)))}。`,
      `充值有${FEE}%的手续费。`,
    ),
  },
} satisfies Abilities
