/** Coupons and red packets: how many were given out, and what came of them. */
import { gt, isNotNull, lt } from 'drizzle-orm'
import { isClaimable } from '../coupons/record'
import { claims, coupons } from '../coupons/tables'
import { shareOf } from '../customers/standing'
import { balanceOf } from '../money/ledger'
import { FEE, givenBy, walletOf } from '../redpackets/wallet'
import { DAY } from '../town-time'
import { type Abilities, type Asked, inFigures, money, sentences } from './ability'

const used = inFigures('开店以来', ({ couponsClaimed, couponsUsed }, when) =>
  `${when}领出${couponsClaimed}张券，用掉${couponsUsed}张${couponsClaimed ? `，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%` : ''}。`)

function tellOpen({ store, shop }: Asked): string {
  const open = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  return open.length ? `正在发的有${open.map(({ id, title, total, claimed }) => `${title}（领了${claimed}张，用了${store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)])}张${total < 0 ? '' : `，剩${total - claimed}张`}）`).join('、')}。` : '现在没有正在发的券。'
}

/** Wants to know whether to go on with it. */
const OPINION = /没人用|为[啥什]|删|算了|还发|要不要|值|管用|有没有用|有用[吗不没]|没用|划算|[亏赚停撤换]|白发|意思|到底|图个|该/
const EXPIRING = /^(?!.*(?:拿|给不给|还能)).*(?:过期|到期)/

const WEEK = 7
function tellExpiring({ store, shop }: Asked): string {
  const own = store.all(coupons, { shopId: shop.id, hidden: false }).filter(({ kind }) => kind !== 5)
  const now = new Date().toISOString()
  const soon = own.map(({ id, title }) => ({ title, count: store.count(claims, [{ couponId: id, usedAt: null }, gt(claims.validUntil, now), lt(claims.validUntil, new Date(Date.now() + WEEK * DAY).toISOString())]) })).filter(({ count }) => count)
  return soon.length ? `${WEEK}天内到期、客人还没用的：${soon.map(({ title, count }) => `${title}${count}张`).join('、')}。想提醒他们，在“生意Marrowind”→“标签”→“精准营销”发条站内信。` : `${WEEK}天内没有客人手里的券到期。`
}

const LITTLE = 10
/** Of ten that were claimed at least two come back. */
const USED = 20

/** Which coupons are worth going on with, and what they cost so far. */
function tellWorth({ store, shop, question }: Asked): string {
  const all = store.all(coupons, { shopId: shop.id, hidden: false, active: true }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon))
  const named = all.filter(({ title }) => question.includes(title) || question.includes(title.slice(-3)))
  const open = (named.length ? named : all).map(coupon => ({ ...coupon, used: store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) }))
  if (!open.length) return '现在没有正在发的券。'
  const isGood = ({ used, claimed }: typeof open[number]) => shareOf(used, claimed) >= USED
  const tell = (some: typeof open) => some.map(({ title, kind, value, claimed, used }) => `${title}（领${claimed}张，用${used}张${used && (kind === 1 || kind === 3) ? `，让出${money(value * used)}` : ''}）`).join('、')
  const [good, idle, early] = [open.filter(isGood), open.filter(one => !isGood(one) && one.claimed >= LITTLE), open.filter(one => !isGood(one) && one.claimed < LITTLE)]
  return sentences(
    good.length && `值得继续发：${tell(good)}。`,
    idle.length && `没什么用，可以停掉或换个力度：${tell(idle)}。`,
    early.length && `领的人还少，看不出来：${tell(early)}。`,
    /[亏赚]|划算/.test(question) && '券带来的客人多花了多少、成本多少，记录里没有，算不出赚还是亏。',
  )
}

export const offers = {
  coupons: {
    asked: `优惠券发了多少用了多少/天天发券也没人用你说我还发不发/那个代金券到底是亏还是赚/发券划算吗/券还要不要继续发/哪张券该停了/发优惠券有没有用/这些券值不值得发/领了券都不来用还发它干嘛/满减券要不要停/代金券让我亏了多少/打折券白发了吧/是不是该换一种券
      那个打折券白发了吧要不要停/发了这么多券值不值/券是不是发亏了/哪种券最管用/我一直贴钱发券有没有意思/没人用的券还留着干嘛/发券到底拉来人没有
      礼品券有没有用啊没用我就撤了/哪张券可以撤了/发券带来的客人多吗值得吗/这几张券哪张留哪张不留/打折券没人用是不是力度不够/我搞这些优惠到底图个啥有没有效果/券老没人用要不要换成别的/有没有券快过期了客人还没用的/哪些券要到期了/领了没用的券还有几张快过期
      优惠券发了多少用了多少/券有没有效果/优惠券用得怎么样/多少人领了券/核销率多少/券用掉几张/发的券有人用吗/优惠券转化/今天核销了几张券/领券的人多吗/有几个人用了优惠券/发出去的券有人用吗/这个月用了多少券/券被领了多少
      我现在有哪些优惠券/店里有什么券在发/有几张券在领/现在有什么优惠在做/哪些券还在发放/我设了哪些券/店里现在什么活动/券还剩多少张没发完/我的优惠券有人领吗/新人券有人用吗
      有多少券没用掉/优惠券有多少人用/发了几张券/券的效果好不好/谁领了我的券/券还有剩吗/优惠券带来多少客人/券都发完了吗/今天用了几张券/我有什么活动在进行/现在店里搞什么优惠/核销了多少券/我的券还在发吗/有人领券吗
      哪张券效果最好/哪个券用的人最多/我的券有人用吗/送出去多少券/券有人领没人用/这张券带来多少生意/优惠券核销了几张/今天有人用券吗/最近发的券怎么样/我有没有在发的券/券快发完了吗/哪些券没人领/打折活动效果怎么样/活动效果好不好/上次活动带来多少人
      怎么知道谁领了券没用/满39减6有人用吗/谁领了券没来/券领了不用怎么办
      会员折扣券怎么没人用/那张券怎么没人领/券发出去了吗/有多少人领券/哪张券没人要/我发了几张券/代金券用了几张/券到期了没
      发出去的券回来多少生意/那张券没人用咋办/券的情况/哪些券快发完了/有多少人用券来的/优惠券带来多少钱/发了券没人来/券用了几张了
      上次发的券用掉几张/多少人拿了我的券/发出去的券回来几张/现在挂着哪些优惠/有什么活动在跑/领券的人来了没/我那几张券现在什么情况/这个礼拜核了几张/五块的那个券还有没有剩
      现在客人能领到我什么券/店里挂着哪些券/几个人领了券/券用得多不多/发了多少出去/那张满减的被领了几张/我设过哪些优惠你列一下/还在进行的活动/上周发的券来了几个人
      客人手里还有多少张我的券没用/我给人家打折打了半天到底有没有多来人/领券的人有没有来消费/现在还有什么券能领/哪张券最受欢迎/上个礼拜发的那张现在怎样/券发出去多少回来多少/见面券用得怎么样
      商品名那张券没人用删了算了/会员折扣券为啥没人用
      为什么商品名的券领了二十九张没一个人用/给了那么多券怎么没见人来/哪张券领的人最多/现在发着几张券/客人手里的券什么时候过期/券用了多少钱/昨天有没有人用券
      券有人用吗/发了几张券出去/现在有哪些券
      满三十减五那张客人都凑到三十了没有还是白送的`,
    answer: asked => EXPIRING.test(asked.question) ? tellExpiring(asked) : OPINION.test(asked.question) ? tellWorth(asked) : `${used(asked)}${tellOpen(asked)}`,
  },
  packets: {
    asked: `红包花了多少钱/红包发了多少/红包还剩多少钱/红包有人领吗/红包效果怎么样/发红包花了多少/红包钱包余额/红包被领了几个/红包一共发了多少钱/红包账户还有钱吗
      红包还能发几个/谁领了我的红包/红包领完了没/红包效果好不好/红包里还剩多少/红包余额够不够/发出去的红包有人用吗/红包一共花掉多少钱/今天红包领了几个
      红包还有钱吗/红包花掉多少了/发红包有没有用/红包带来客人了吗/红包账户剩多少
      红包还剩几个钱/发红包划不划算/红包值不值得发/红包发了几个出去
      红包领完了吗/红包钱包还有多少/红包发了几个/红包有没有人抢
      红包账上还剩多少/红包撒出去多少钱了/红包被抢光没/那个红包活动花了几多/红包钱包里有几块
      上次那个红包撒了多少出去/红包还有多少没领/红包有没有带来人/充进去的红包钱还剩几多
      红包领得怎么样/发红包一共花了我多少/红包余额`,
    answer: ({ store, shop: { id } }) => sentences(
      `红包一共发出${money(givenBy(store, id))}，红包钱包里还有${money(balanceOf(store, walletOf(id)))}。`,
      `充值有${FEE}%的手续费。`,
    ),
  },
} satisfies Abilities
