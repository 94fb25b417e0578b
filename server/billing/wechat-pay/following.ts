/** What becomes of an order: WeChat Pay tells it, and is asked where its word was lost. */
import { type Backend, Refusal } from '../../core/call'
import { logFault } from '../../core/faults'
import { MINUTE } from '../../core/town-time'
import { closeOrder, newsOf, type OrderNews, payBack } from './service'
import { type WechatOrder, wechatOrders } from './tables'

type Ordered = Pick<WechatOrder, 'referenceId' | 'amount'> & { transactionId?: string }
interface Effects {
  /** Refuses when nothing can be given for the money any more: then it goes back, with that reason. */
  paid: (backend: Backend, order: Ordered) => void
  failed: (backend: Backend, order: Ordered) => void
}
export const purposes = new Map<string, Effects>()

/** The counter's page takes up the same order again for a quarter of an hour. */
export const PAYABLE = 30 * MINUTE
/** The service closes no order before. */
const CLOSABLE = 5 * MINUTE

const isOver = ({ at, until }: WechatOrder) => Math.max(Date.parse(at) + CLOSABLE, Date.parse(until)) < Date.now()

/** It takes effect once, whoever tells it and however often. Never within a transaction: a refusal takes back what was done for the payer, and the order remembers it. */
export function applyNews(backend: Backend, { id }: WechatOrder, { trade_state, amount, transaction_id: transactionId }: OrderNews) {
  const { store } = backend
  const order = store.find(wechatOrders, id)!
  const { paid, failed } = purposes.get(order.purpose)!
  const end = (state: WechatOrder['state'], effect: Effects['paid'], reason?: string) => store.transaction(() => {
    effect(backend, { ...order, transactionId })
    store.change(wechatOrders, id, { state, reason: reason ?? null })
  })
  if (trade_state === 'SUCCESS' && (order.state === 'open' || order.state === 'failed')) {
    if (amount?.total !== order.amount) throw new Error(`WeChat Pay says ${amount?.total} fen of order ${order.number}, which is about ${order.amount}.`)
    try {
      end('paid', paid)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      end('returning', failed, error.message)
    }
  }
  if (order.state === 'open' && ['CLOSED', 'REVOKED', 'PAYERROR', 'REFUND'].includes(trade_state)) end('failed', failed)
}

/** Asks what became of it, and does what is due. A simulated one is nobody's but ours. */
export async function follow(backend: Backend, order: WechatOrder) {
  const { store, settings: { payAccounts } } = backend
  const account = order.number ? payAccounts?.[order.subMerchantId ? 'shops' : 'operator'] : undefined
  if (order.number && !account) throw new Error('The account by which it was opened is missing in WECHAT_PAY.')
  if (order.state === 'returning') {
    if (account) await payBack(account, order, order.reason!)
    return void store.change(wechatOrders, order.id, { state: 'returned' })
  }
  const news: OrderNews = account ? await newsOf(account, order) : { out_trade_no: '', trade_state: 'NOTPAY' }
  if (news.trade_state !== 'NOTPAY' || !isOver(order)) return applyNews(backend, order, news)
  if (account) await closeOrder(account, order)
  applyNews(backend, order, { ...news, trade_state: 'CLOSED' })
}

/** Every minute. What the service refuses for an hour, such as a refund that the shop doesn't allow, is tried once an hour from then on. */
export async function followAll(backend: Backend) {
  const { store } = backend
  const isDue = ({ until }: WechatOrder) => {
    const minutes = Math.floor((Date.now() - Date.parse(until)) / MINUTE)
    return minutes < 60 || minutes % 60 === 0
  }
  await Promise.all(store.all(wechatOrders, { state: ['open', 'returning'] }).filter(isDue).map(order => follow(backend, order).catch(error => {
    if (store.isOpen) logFault(`WeChat order ${order.number}:`, error)
  })))
}
