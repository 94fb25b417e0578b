/** What hangs on a shop's counter: every camera opens it, and the app's scanners read it. */
import { subMerchantOf, wayToPay } from '../../billing/wechat-pay'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { paymentApplications } from '../../onboarding/applications/tables'

export function showCode({ backend, origin, store, ownShop: { id, name } }: MerchantCall) {
  if (!wayToPay(backend)) refuse('平台尚未开通微信支付')
  const number = subMerchantOf(store, id)
  if (!number) refuse(store.has(paymentApplications, { shopId: id, standing: 'pending' }) ? '收款申请正在审核，通过后这里就有收款码' : '尚未开通收款，请先提交进件申请')
  const picture = `/media/qr.svg?text=${encodeURIComponent(`${origin}/pay/${id}`)}`
  return { qrcode_url: picture, aggregated_qrcode_url: picture, business_name: name, store_name: name, wxpay_submchid: number }
}

/** To the app's page: whoever has no app pays in the browser. */
export const openCode = (call: Call) => call.context.redirect(`/#/pages/payment/pay?business_id=${call.pathId()}`)
