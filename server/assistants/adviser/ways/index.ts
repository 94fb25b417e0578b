/** Where in the app a merchant does something, as the pages show it. It stands with the questions; here is only what must be found out first. */
import type { Abilities } from '../ability'
import { judgeRefund } from '../advice/refunds'
import { asWritten, fixed, says } from '../fixed'
import { tellHealth } from '../standing'
import { findPlace } from './app'
import { couponForm } from './coupon-form'
import { changeRule, stopRule } from './cruise'
import { otherThanLetters, planForm, tellSame } from './customers'
import { priceWay } from './goods'
import { tellCommission, withoutCode } from './money'
import { formOr, secondHalf, whoMayClaim } from './offers'
import { tellBonus } from './people'

export const ways = {
  ...asWritten(
    // The app itself.
    'howAccount', 'howLogout', 'howStart', 'appTrouble', 'howHelp',
    // What the shop sells, and the shop itself.
    'howCategory', 'howRest', 'howShop', 'howLicence', 'howSecondShop', 'howClose', 'howIndustry', 'howSeo', 'howSeeShop',
    // Orders, coupons and money.
    'howOrders', 'howNewcomerCoupon', 'couponTrouble', 'howPacket', 'howVerify', 'howVoice', 'howBankCard', 'howLedger', 'howInvoice', 'howPrinter', 'howPlatforms', 'howDelivery',
    // Customers, and who works for the shop.
    'howCard', 'cardMissing', 'howJoin', 'howTags', 'howMessages', 'howReplyReview', 'howStaff', 'staffSees', 'howHire', 'applicants',
    // What works by itself, or writes.
    'howPost', 'howScripts', 'howKnowledge', 'howCrossStore',
  ),
  howCenter: says(fixed.written('howCenter'), findPlace),
  explain: says({ ...fixed.written('explain'), 健康度是什么: asked => /哪|多少|几/.test(asked.words) ? tellHealth(asked) : '健康度是给店打的分，看会员、收入、拉新、复购、口碑和AI使用六样。' }),
  howGoods: says({ ...fixed.written('howGoods'), 怎么改价格: priceWay }),
  howCoupon: says({
    怎么发优惠券: formOr('在商户中心点“优惠券”那一格，右上角“+”就是“创建优惠券”：选满减、折扣、代金或礼品券，填数量和有效期。建好还要发出去才有人看到：做成广场券，或者随站内信发。改、停用和删除也在那一页。'),
    ...fixed.written('howCoupon'),
    老客能不能也领这张券: whoMayClaim,
    想搞个第二杯半价怎么设置: secondHalf,
    想搞满50减10: couponForm,
    给所有会员发券: formOr('先建券：在商户中心点“优惠券”那一格，右上角“+”就是“创建优惠券”。再发出去：打开“生意Marrowind”→“标签”→“精准营销”，选全部或指定会员，附上这张券，点“立即发送”。'),
    给一位客人单独发张券: formOr('给某一位客人发券：打开“生意Marrowind”→“标签”→“精准营销”，发送对象选“指定会员”，附上券。他在“客户消息”里找过你的话，在对话里直接点“发放优惠券”更快。'),
  }, changeRule),
  howPay: says(fixed.written('howPay'), withoutCode),
  payTrouble: says(fixed.written('payTrouble'), withoutCode),
  fees: says({ ...fixed.written('fees'), 平台上个月抽了我多少钱: tellCommission }),
  howRefund: says({ ...fixed.written('howRefund'), 要不要给客人退: judgeRefund }),
  howRecharge: says({ ...fixed.written('howRecharge'), 充值方案怎么做: planForm }),
  howMembers: says({ ...fixed.written('howMembers'), 会员有没有重复的: tellSame }),
  howLetter: says(fixed.written('howLetter'), otherThanLetters),
  noStaffTools: says({ ...fixed.written('noStaffTools'), '提成按拉来的人算，一个人三块': tellBonus }),
  howCruise: says({ ...fixed.written('howCruise'), 怎么关掉自动发的消息: stopRule }),
} satisfies Abilities
