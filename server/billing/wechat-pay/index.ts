/**
 * Money by WeChat Pay: an order is made here, somebody pays it on their phone, and what hangs on it happens.
 * In the sample's town a simulated sheet stands in for the service.
 *
 *     onPaid('redpackets', ({ store }, { referenceId, amount }) => fillWallet(store, referenceId, amount))
 *     post(call => ({ pay_params: askForPayment(call, 'redpackets', shop.id, amount) }))
 */
import { randomBytes } from 'node:crypto'
import type { IdentityKind } from '../../../src/types/identity'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { area, waitFor } from '../../core/area'
import { type Backend, type Call, Refusal, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { paymentApplications } from '../../onboarding/applications/tables'
import { yuanWords } from '../money/amounts'
import { applyNews, follow, PAYABLE, purposes } from './following'
import { payeeOf, wayToPay } from './payee'
import { isFromService, openOrder, readNotice, sheetFor } from './service'
import { type WechatOrder, wechatOrders } from './tables'

export { followAll } from './following'
export { obstacleOf, subMerchantOf, wayToPay } from './payee'

const SIMULATED = '/api/wechat-pay/notify'
const NEWS = '/api/wechat-pay/news'
const OUTCOME = '/api/wechat-pay/outcome'
/** What one login may order in an hour: each order is a question to the service. */
const MOST = 60

declare module '../../core/calls' { interface Areas { wechatPay: typeof wechatPay } }
export const wechatPay = area({}, {
  [`POST ${NEWS}`]: waitFor(hearService, ({ context }: Call, isKnown) => isKnown ? context.body(null, 204) : context.json({ code: 'FAIL', message: '签名有误' }, 401)),
  [`POST ${OUTCOME}`]: waitFor(askService, tellOutcome),
  [`POST ${SIMULATED}`]: waitFor(hearSheet, call => {
    const order = orderOf(call) ?? refuse('支付参数有误')
    if (order.state !== 'paid' && call.text('result_code') !== 'FAIL') refuse(whyReturned(order) ?? '支付失败')
  }),
})

/** What the payer reads in WeChat, after the name of the shop that is paid. */
const titles = { payment: '消费', card: '会员卡', recharge: '会员卡充值', redpackets: '红包充值', 'ai-pack': 'AI加量包' }
type Purpose = keyof typeof titles
type Effect = Parameters<typeof purposes.set>[1]['paid']

/**
 * What happens, once, when an order of this purpose was paid, and when it came to nothing. Who only closed the sheet may still pay.
 * `paid` refuses where nothing can be given for the money any more; it goes back then.
 */
export function onPaid(purpose: Purpose, paid: Effect, failed: Effect = () => {}) {
  purposes.set(purpose, { paid, failed })
}

/** The phone hands the first six to WeChat's sheet as they are, and asks at the last what became of it. A simulated sheet has neither app nor question. */
interface PayParams { appId?: string; timeStamp: string; nonceStr: string; package: string; signType: string; paySign: string; outcomeUrl?: string }

/** By what WeChat knows whoever pays. */
export interface Payer { openid?: string }

/** Without a shop the operator is paid. */
export function askForPayment<Who extends IdentityKind>(call: Call<Payer, Who>, purpose: Purpose, referenceId: number, amount: Fen, shopId?: ShopId): PayParams {
  const { backend, origin, store } = call
  const payee = payeeOf(backend, shopId)
  const about = { purpose, referenceId, amount, until: new Date(Date.now() + PAYABLE).toISOString() }
  if (!payee) {
    const { id, paySign } = store.add(wechatOrders, { ...about, paySign: randomBytes(32).toString('hex') })
    const order = new URLSearchParams({ prepay_id: String(id), total_fee: String(amount), notify_url: origin + SIMULATED })
    return { timeStamp: String(Math.floor(Date.now() / 1000)), nonceStr: randomBytes(16).toString('hex'), package: String(order), signType: 'RSA', paySign }
  }
  const { account, subMerchantId } = payee
  const openid = call.text('openid') || refuse('请先用微信登录')
  const { number, prepayId } = call.fetched(`an order over ${amount} for ${subMerchantId}`, async () => {
    call.limitLogin('orders at WeChat Pay', MOST)
    const order = { number: randomBytes(16).toString('hex'), amount, subMerchantId }
    const description = [store.find(shops, shopId)?.name, titles[purpose]].filter(Boolean).join(' ')
    const prepayId = await openOrder(account, order, { openid, description, notifyUrl: origin + NEWS }).catch(error => {
      console.error(error)
      throw new Refusal('微信支付暂时没有回应，请稍后再试')
    })
    return { number: order.number, prepayId }
  })
  const sheet = sheetFor(account, prepayId)
  store.add(wechatOrders, { ...about, number, subMerchantId, paySign: sheet.paySign })
  return { ...sheet, outcomeUrl: origin + OUTCOME }
}

/** Nobody shall pay it any more. That takes a while: it is closed at the service first, and what was paid after all still comes. */
export function callOff({ store }: Backend, purpose: Purpose, referenceId: number) {
  store.change(wechatOrders, { purpose, referenceId, state: 'open' }, { until: new Date().toISOString() })
}

/** The service tells until it is heard, so it may come twice; what isn't answered with success comes again. */
async function hearService({ backend, context: { req } }: Call): Promise<boolean> {
  const text = await req.text()
  const account = Object.values(backend.settings.payAccounts ?? {}).find(account => account && isFromService(account, req.raw.headers, text))
  const news = account && readNotice(account, text)
  const order = news && backend.store.first(wechatOrders, { number: news.out_trade_no })
  if (order) applyNews(backend, order, news)
  // It would never be known, however often the service told it.
  else if (news) console.error(`微信支付：有人付了 ¥${yuanWords(news.amount?.total ?? 0)}，城市里没有这笔记录，多半是付款时恢复了备份。${payeeNamed(backend.store, news.sub_mchid)}商户订单号 ${news.out_trade_no}。`)
  return account !== undefined
}

function payeeNamed(store: Store, subMerchantId?: string): string {
  const shop = store.find(shops, store.first(paymentApplications, { subMerchantId }, '-id')?.shopId)
  return subMerchantId ? `钱在${shop ? ` ${shop.id} ${shop.name} ` : '一家店'}的商户号 ${subMerchantId} 里，请它补给顾客或者退款。` : '钱付给了您，请在微信支付商户平台退款。'
}

/** What the sheet has said comes along. */
interface Asked { paySign: string; result_code?: string }

const orderOf = (call: Call<Asked>) => call.store.first(wechatOrders, { paySign: call.text('paySign') })

/** The phone comes back from its sheet, perhaps before the service has told anything. */
async function askService(call: Call<Asked>) {
  const order = orderOf(call)
  if (order?.state === 'open') await follow(call.backend, order)
}

/** `why` is for the payer to read: their money went, and nothing came of it. */
function tellOutcome(call: Call<Asked>) {
  const order = orderOf(call)
  if (order) return { paid: order.state === 'paid', why: whyReturned(order) }
  // Since the order was made, a backup was restored.
  return { paid: false, why: call.text('result_code') === 'SUCCESS' ? '钱已经付了，但这里没有记录。请给收款方看微信里的支付记录，不要再付一次' : undefined }
}

const whyReturned = ({ reason }: WechatOrder) => reason && `${reason}，付的钱会原路退回`

/** The same later, by what was paid for. */
export function returnOf(store: Store, purpose: Purpose, referenceId: number): string | undefined {
  const order = store.first(wechatOrders, { purpose, referenceId, state: ['returning', 'returned'] })
  return order && whyReturned(order)
}

/** Nobody but a simulated order's own phone says what became of it. */
async function hearSheet(call: Call<Asked>) {
  const order = orderOf(call) ?? refuse('支付参数有误')
  if (order.number || wayToPay(call.backend) !== 'simulated') refuse('支付参数有误')
  applyNews(call.backend, order, { out_trade_no: '', trade_state: call.text('result_code') === 'FAIL' ? 'PAYERROR' : 'SUCCESS', amount: { total: order.amount } })
}
