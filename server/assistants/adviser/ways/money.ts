/** What of a shop's money goes to the operator, and how it reaches the shop. */
import type { Fen } from '../../../../src/types/numbers'
import { owedTo } from '../../../billing/settlement/owed'
import { subMerchantOf } from '../../../billing/wechat-pay'
import { standingOf } from '../../../loyalty/cards/record'
import { cards } from '../../../loyalty/cards/tables'
import { paymentApplications } from '../../../onboarding/applications/tables'
import { commissionOn, commissionRate } from '../../../onboarding/earnings/share'
import { money } from '../ability'
import { daysMeant, type Question } from '../question'
import { paidOn } from '../tables/takings'

/** What the operator gets of a shop's payments. In a real town WeChat pays the shop whole, so nothing is kept back. */
export function commissionIn({ store }: Question): string {
  const rate = commissionRate(store)
  if (!rate) return '客人在线付给你的钱，平台不收佣金，只有微信支付自己的手续费'
  return `客人在线付给你的钱，平台收${rate}%，不从收款里扣，另外和你结算，收100元就是${rate}元`
}

/** Of what came in on those days; of cards that were sold it keeps nothing. */
export function tellCommission(asked: Question): string {
  const { store, said } = asked
  const days = daysMeant(asked)
  const { takings } = paidOn({ ...asked, said: { ...said, without: '卡' } }, days)
  return `${days.name}大约${money(commissionOn(store, takings as Fen))}：客人在线付了${money(takings)}（卖卡不算），按${commissionRate(store)}%收。`
}

/** What customers took off with pocket money and the operator's coupons. */
export function owedBesides({ store, shop }: Question): string {
  const owed = owedTo(store, shop.id)
  return owed ? `客人用零钱和平台券抵掉的${money(owed)}，由平台另外转到你的结算账户。` : ''
}

/** What a shop that closes owes its customers. */
export function heldOnCards({ store, shop }: Question): string {
  const held = store.all(cards, { shopId: shop.id, disabled: false }).filter(card => standingOf(card).status === 1).reduce((sum, { balance }) => sum + balance, 0)
  return held ? `客人的会员卡里还有${money(held)}，退给他们，或者和接手的人说好继续认。` : ''
}

/** Nothing else helps a shop that has no code to be paid by. */
export function withoutCode({ store, shop: { id: shopId } }: Question): string | undefined {
  if (subMerchantOf(store, shopId)) return undefined
  return store.has(paymentApplications, { shopId, standing: 'pending' }) ? '你的收款申请正在审核，通过后商户中心的“收款码”里就有码了。这几天先收现金。'
    : '你的店还没有开通收款码：在商户中心点“收款码”，再点“申请开通收款码”，填好营业执照、身份证和银行卡就能提交。通过以前先收现金。'
}
