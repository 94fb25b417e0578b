/** What of a shop's money goes to the operator, and how it reaches the shop. */
import { owedTo } from '../../../billing/settlement/owed'
import { subMerchantOf } from '../../../billing/wechat-pay'
import { paymentApplications } from '../../../onboarding/applications/tables'
import { commissionRate } from '../../../onboarding/earnings/share'
import { money } from '../ability'
import type { Question } from '../question'

/** What the operator gets of a shop's payments. In a real town WeChat pays the shop whole, so nothing is kept back. */
export function commissionIn({ store }: Question): string {
  const rate = commissionRate(store)
  if (!rate) return '客人在线付给你的钱，平台不收佣金，只有微信支付自己的手续费'
  return `客人在线付给你的钱，平台收${rate}%，不从收款里扣，另外和你结算，收100元就是${rate}元`
}

/** What customers took off with pocket money and the operator's coupons. */
export function owedBesides({ store, shop }: Question): string {
  const owed = owedTo(store, shop.id)
  return owed ? `客人用零钱和平台券抵掉的${money(owed)}，由平台另外转到你的结算账户。` : ''
}

/** Nothing else helps a shop that has no code to be paid by. */
export function withoutCode({ store, shop: { id: shopId } }: Question): string | undefined {
  if (subMerchantOf(store, shopId)) return undefined
  return store.has(paymentApplications, { shopId, standing: 'pending' }) ? '你的收款申请正在审核，通过后商户中心的“收款码”里就有码了。这几天先收现金。'
    : '你的店还没有开通收款码：在商户中心点“收款码”，再点“申请开通收款码”，填好营业执照、身份证和银行卡就能提交。通过以前先收现金。'
}
