/** What a shop was paid, one list whatever it was for: payments at the counter, cards sold and filled. Its sums are the shop's takings. */
import { type SQL, sql } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf, timeText, weekOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { cardMoves, cards, type PayMethod } from '../../loyalty/cards/tables'
import { phoneFor } from '../../loyalty/members/membership'
import { type DayFigures, shopFigures, sumOf } from '../figures'
import { orders } from '../orders/tables'
import { cardText, couponText } from './in-words'
import { chargeOf, receivedOf } from './settle'
import { charged, type OrderPart, payments, received } from './tables'

export interface Receipt {
  source: 'payment' | 'card'
  id: number
  at: string
  amount: Fen
  /** What of it came by its method; the rest is transferred by the operator. */
  charged: Fen
  method: PayMethod
  /** Nobody is known who paid cash. */
  memberId?: MemberId | null
}

const ROWS = 20

/** The newest of both kinds, in one order. Of neither more are read than the list may show. */
const newestOf = (shopId: ShopId, since: string, most: number): SQL => sql`
  select * from (select 'payment' as source, ${payments.id} as id, ${payments.paidAt} as at, ${payments.channel} as method, ${payments.memberId} as memberId, ${received} as amount, ${charged} as charged
    from ${payments} where ${payments.shopId} = ${shopId} and ${payments.state} = 'success' and ${payments.paidAt} >= ${since} order by at desc, id desc limit ${most})
  union all select * from (select 'card', ${cardMoves.id}, ${cardMoves.at}, ${cardMoves.method}, ${cardMoves.memberId}, ${cardMoves.paid}, ${cardMoves.paid}
    from ${cardMoves} where ${cardMoves.shopId} = ${shopId} and ${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0 and ${cardMoves.at} >= ${since}
    order by ${cardMoves.at} desc, ${cardMoves.id} desc limit ${most})
  order by at desc, source, id desc`

const periods = {
  today: (today: string) => today,
  week: weekOf,
  month: monthOf,
}

export function listReceipts(call: MerchantCall<{ date_type?: string } & Paging>) {
  const { store, ownShop } = call
  const beginning = choiceOf(periods, call.text('date_type'))?.(dayOf())
  const { page, limit } = call.part(ROWS)
  const { sales: total, takings } = shopFigures(store, ownShop.id, beginning ?? dayOf(ownShop.createdAt), dayOf(), { byDay: false })
  const rows = store.db.all<Receipt>(sql`${newestOf(ownShop.id, beginning ? startOf(beginning) : '', page * limit)} limit ${limit} offset ${(page - 1) * limit}`)
  const today = totalOf(shopFigures(store, ownShop.id, dayOf(), dayOf(), { withVisits: false }).days)
  return {
    list: rows.map(row => receiptRecord(store, row)),
    total, page, total_pages: Math.ceil(total / limit),
    stats: { todayAmount: today.total_amount, todayCount: today.count, totalAmount: fenToYuan(takings) },
  }
}

/** Today, this week and this month, from the one computation of the shop's figures. */
export function showTotals({ store, ownShop }: MerchantCall<{ date_type?: string }>) {
  const today = dayOf()
  const beginnings = Object.entries(periods).map(([name, begin]) => ({ name, from: begin(today) }))
  const earliest = beginnings.map(({ from }) => from).sort()[0]
  const { days } = shopFigures(store, ownShop.id, earliest, today, { withVisits: false })
  return Object.fromEntries(beginnings.map(({ name, from }) => [name, totalOf(days.filter(({ day }) => day >= from))])) as Record<keyof typeof periods, ReturnType<typeof totalOf>>
}

const totalOf = (days: DayFigures[]) => ({ count: sumOf(days, 'sales'), total_amount: fenToYuan(sumOf(days, 'takings')) })

const methodNames: Record<PayMethod, string> = { wechat: '微信支付', alipay: '支付宝', cash: '现金', transfer: '转账', gift: '赠送' }

/** "微信支付，其中¥1.99由平台转账": pocket money and the operator's coupons reach the shop's bank another way. */
function wayOf({ method, amount, charged }: Receipt): string {
  const transferred = amount - charged
  if (!transferred) return methodNames[method]
  return charged ? `${methodNames[method]}，其中¥${fenToYuan(transferred)}由平台转账` : '平台转账'
}

function aboutOf(store: Store, { source, id }: Receipt): string {
  if (source === 'payment') return couponText(store, store.find(payments, id)!)
  const { kind, cardId } = store.find(cardMoves, id)!
  return cardText(kind, store.find(cards, cardId)!)
}

/** Carries the names of both lists that read it. */
function receiptRecord(store: Store, receipt: Receipt) {
  const { source, id, at, amount, method, memberId } = receipt
  return {
    id: source === 'card' ? `card-${id}` : id,
    amount: fenToYuan(amount),
    money: fenToYuan(amount),
    about: aboutOf(store, receipt),
    channel: method,
    channel_name: wayOf(receipt),
    pay_type: method,
    user_nickname: store.find(members, memberId ?? undefined)?.nickname ?? '顾客',
    pay_time: at,
    pay_time_str: timeText(at),
    created_at: at,
    status: 1,
    status_str: '支付成功',
  }
}

export function showReceipt(call: MerchantCall) {
  const { store, ownShop } = call
  const [, card, id] = /^(card-)?(\d+)$/.exec(call.context.req.param('id') ?? '') ?? refuse('交易不存在')
  const { receipt, paidFor, ...numbers } = card ? cardReceipt(store, ownShop.id, Number(id)) : paymentReceipt(store, ownShop.id, Number(id))
  const member = store.find(members, receipt.memberId ?? undefined)
  return {
    ...receiptRecord(store, receipt), ...numbers,
    user: { nickname: member?.nickname ?? '顾客', phone: phoneFor(store, ownShop.id, member?.id) },
    verify: writtenOff(store, paidFor),
  }
}

function paymentReceipt(store: Store, shopId: ShopId, id: number) {
  const payment = store.first(payments, { id, shopId, state: 'success' }) ?? refuse('交易不存在')
  const receipt: Receipt = { source: 'payment', id, at: payment.paidAt!, amount: receivedOf(payment), charged: chargeOf(payment), method: payment.channel, memberId: payment.memberId }
  return { receipt, paidFor: payment.paidFor, out_trade_no: payment.number, transaction_id: payment.transactionId ?? '' }
}

function cardReceipt(store: Store, shopId: ShopId, id: number) {
  const { at, paid, method = 'cash', memberId, cardId } = store.first(cardMoves, { id, shopId, kind: ['sale', 'recharge'] }) ?? refuse('交易不存在')
  const receipt: Receipt = { source: 'card', id, at, amount: paid, charged: paid, method, memberId }
  return { receipt, paidFor: [], out_trade_no: store.find(cards, cardId)!.number, transaction_id: '' }
}

/** What the resident has come for. */
function writtenOff(store: Store, paidFor: OrderPart[]) {
  const done = store.all(orders, { id: paidFor.map(({ orderId }) => orderId), state: 'done' }, { order: 'doneAt' })
  return done.length ? { order_no: done.map(({ number }) => number).join('、'), paid_at: done.at(-1)!.doneAt! } : undefined
}
