import type { ShopId } from '../../../src/types/numbers'
import { type MerchantCall, refuse } from '../../core/call'
import { canBePaid } from '../../onboarding/applications'
import { subMerchantOf } from '../../onboarding/applications/decide'

/** What customers scan at the counter; the app's scanners and its payment page read it. */
const paymentCodeOf = (shopId: ShopId) => `dyfo://pay?business_id=${shopId}&methods=wechat,alipay`

export function showCode({ store, ownShop }: MerchantCall) {
  if (!canBePaid(store, ownShop.id)) refuse('尚未开通收款，请先提交进件申请')
  const picture = `/media/qr.svg?text=${encodeURIComponent(paymentCodeOf(ownShop.id))}`
  return { qrcode_url: picture, aggregated_qrcode_url: picture, business_name: ownShop.name, store_name: ownShop.name, wxpay_submchid: subMerchantOf(ownShop.id) }
}
