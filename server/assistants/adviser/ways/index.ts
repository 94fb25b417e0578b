/** Where in the app a merchant does something, as the pages show it. It stands with the questions; here is only what must be found out first. */
import type { Abilities } from '../ability'
import { asWritten, fixed, says } from '../fixed'
import { findPlace } from './app'
import { withoutCode } from './money'

export const ways = {
  howCenter: says(fixed.written('howCenter'), findPlace),
  ...asWritten(
    // The app itself.
    'howAccount', 'howLogout', 'howStart', 'appTrouble', 'howHelp', 'explain',
    // What the shop sells, and the shop itself.
    'howGoods', 'howCategory', 'howRest', 'howShop', 'howLicence', 'howSecondShop', 'howClose', 'howIndustry', 'howSeo', 'howSeeShop',
    // Orders, coupons and money.
    'howOrders', 'howCoupon', 'howRefund', 'howNewcomerCoupon', 'couponTrouble', 'howPacket', 'howVerify', 'howVoice', 'howBankCard', 'fees', 'howLedger', 'howInvoice', 'howPrinter', 'howPlatforms', 'howDelivery',
    // Customers, and who works for the shop.
    'howCard', 'howRecharge', 'cardMissing', 'howMembers', 'howJoin', 'howTags', 'howLetter', 'howMessages', 'howReplyReview', 'howStaff', 'staffSees', 'noStaffTools', 'howHire', 'applicants',
    // What works by itself, or writes.
    'howPost', 'howScripts', 'howKnowledge', 'howCruise', 'howCrossStore',
  ),
  howPay: says(fixed.written('howPay'), withoutCode),
  payTrouble: says(fixed.written('payTrouble'), withoutCode),
} satisfies Abilities
