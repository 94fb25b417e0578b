/** Where in the app a merchant does something, as the pages show it. It stands with the questions; here is only what must be found out first. */
import type { Abilities } from '../ability'
import { judgeRefund } from '../advice/refunds'
import { asWritten, fixed, says } from '../fixed'
import type { Question } from '../question'
import { findPlace } from './app'
import { withoutCode } from './money'

/** What the cruise sends is changed in its own rules: "生日券减得太多，改成减5". */
const ofCruise = ({ words }: Question) => /生日券|自动发的/.test(words) && /改|太[多少高低]/.test(words)
  ? '这张券是“自动巡航”发的：打开“生意Marrowind”，点“自动巡航”旁边的“设置”，点那条规则，就能改减多少、满多少能用。已经发出去的不变。' : undefined

const otherThanLetters = ({ words }: Question) => /(?:除了?|不[用发靠]|别用)[^，,]{0,3}(?:站内信|发?消息)/.test(words)
  ? '还有四个办法：门口贴张纸；写在“店铺设置”的“店铺简介”最前面；在“AI自媒体”往社区发一条；已经订了的客人，照“今日预定”上的电话打过去。' : undefined

export const ways = {
  ...asWritten(
    // The app itself.
    'howAccount', 'howLogout', 'howStart', 'appTrouble', 'howHelp', 'explain',
    // What the shop sells, and the shop itself.
    'howGoods', 'howCategory', 'howRest', 'howShop', 'howLicence', 'howSecondShop', 'howClose', 'howIndustry', 'howSeo', 'howSeeShop',
    // Orders, coupons and money.
    'howOrders', 'howNewcomerCoupon', 'couponTrouble', 'howPacket', 'howVerify', 'howVoice', 'howBankCard', 'fees', 'howLedger', 'howInvoice', 'howPrinter', 'howPlatforms', 'howDelivery',
    // Customers, and who works for the shop.
    'howCard', 'howRecharge', 'cardMissing', 'howMembers', 'howJoin', 'howTags', 'howMessages', 'howReplyReview', 'howStaff', 'staffSees', 'noStaffTools', 'howHire', 'applicants',
    // What works by itself, or writes.
    'howPost', 'howScripts', 'howKnowledge', 'howCruise', 'howCrossStore',
  ),
  howCenter: says(fixed.written('howCenter'), findPlace),
  howCoupon: says(fixed.written('howCoupon'), ofCruise),
  howLetter: says(fixed.written('howLetter'), otherThanLetters),
  howPay: says(fixed.written('howPay'), withoutCode),
  payTrouble: says(fixed.written('payTrouble'), withoutCode),
  howRefund: says({ ...fixed.written('howRefund'), 要不要给客人退: judgeRefund }),
} satisfies Abilities
