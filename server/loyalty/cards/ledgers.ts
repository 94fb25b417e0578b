/** What a shop's cards have gone through, and who holds them. */
import { eq, gte, type SQL, sql } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf, timeText } from '../../core/town-time'
import { merchants, staff } from '../../identity/accounts/tables'
import { cardRecord, holderRecord, standingOf } from './record'
import { type Card, type CardMove, cardMoves, cards, type PayMethod } from './tables'

const methods: Record<PayMethod, string> = { wechat: '微信支付', alipay: '支付宝', cash: '现金', transfer: '转账', gift: '手动开卡' }

/** Each ledger by its name in the path: whose movements it lists, what it sums, how it words one. */
const ledgers = {
  sold: {
    kind: 'sale',
    sum: sql`${cardMoves.paid}`,
    show: (_store, move, card) => {
      const { status, text } = standingOf(card)
      return { purchase_amount: inYuan(move.paid), purchase_method_text: methodOf(move), status, status_text: text }
    },
  },
  consume: {
    kind: 'use',
    sum: sql`-${cardMoves.amount}`,
    show: (store, move, card) => ({
      service_name: cardRecord(store, card).service_product_name,
      amount: inYuan(-move.amount),
      count_used: -move.uses,
      balance_after: card.kind === 1 ? inYuan(move.balance) : card.kind === 2 ? move.usesLeft : null,
      verify_method_text: '到店核销',
      operator_name: atCounter(store, move),
      remark: move.remark,
    }),
  },
  recharge: {
    kind: 'recharge',
    sum: sql`${cardMoves.amount}`,
    show: (store, move) => ({
      amount: inYuan(move.amount),
      balance_after: inYuan(move.balance),
      recharge_method_text: methodOf(move),
      order_no: '',
      operator_name: move.method === 'cash' || move.method === 'transfer' ? atCounter(store, move) : '',
    }),
  },
} satisfies Record<string, { kind: CardMove['kind']; sum: SQL; show: (store: Store, move: CardMove, card: Card) => object }>

const methodOf = ({ method }: CardMove) => method ? methods[method] : ''

const atCounter = (store: Store, { staffId, shopId }: CardMove) =>
  (staffId ? store.find(staff, staffId) : store.first(merchants, { shopId }))?.name ?? ''

export function listMoves(call: MerchantCall<{ date_filter?: string; card_type?: number | string } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const { kind, sum, show } = choiceOf(ledgers, call.context.req.param('ledger') ?? '') ?? refuse('没有这种流水')
  const since = choiceOf({ today: startOf(dayOf()), month: startOf(monthOf(dayOf())) }, call.text('date_filter'))
  const cardKind = call.number('card_type')
  const wanted = [
    eq(cardMoves.shopId, shopId), eq(cardMoves.kind, kind), since ? gte(cardMoves.at, since) : undefined,
    cardKind ? sql`${cardMoves.cardId} in (select ${cards.id} from ${cards} where ${cards.shopId} = ${shopId} and ${cards.kind} = ${cardKind})` : undefined,
  ].filter(condition => condition !== undefined)
  const [{ total }] = store.db.all<{ total: Fen | null }>(sql`select sum(${sum}) as total from ${cardMoves} where ${sql.join(wanted, sql` and `)}`)
  const page = call.pageOf(cardMoves, wanted, ['-at', '-id'], move => {
    const card = store.find(cards, move.cardId)!
    return { ...cardRecord(store, card), ...holderRecord(store, card), ...show(store, move, card), id: move.id, created_at: timeText(move.at) }
  })
  return { ...page, total_amount: inYuan(total ?? 0) }
}

export function listCards(call: MerchantCall<{ card_type?: number | string; status?: number | string } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const kind = call.number('card_type')
  const page = call.pageOf(cards, [eq(cards.shopId, shopId), kind ? eq(cards.kind, kind as Card['kind']) : undefined, inState(call.text('status'))], '-id', card => {
    const { status, text } = standingOf(card)
    return {
      ...cardRecord(store, card), ...holderRecord(store, card),
      status, display_status: status, status_text: text, verify_count: store.count(cardMoves, { cardId: card.id, kind: 'use' }),
    }
  })
  return { ...page, summary: summaryOf(store, shopId) }
}

/** The same as `standingOf` tells of one card. */
function inState(state: string): SQL | undefined {
  const now = new Date().toISOString()
  if (state === 'disabled') return eq(cards.disabled, true)
  if (state === 'expired') return sql`not ${cards.disabled} and ${cards.expiresAt} < ${now}`
  if (state !== 'active') return undefined
  return sql`not ${cards.disabled} and ${cards.startsAt} <= ${now} and (${cards.expiresAt} is null or ${cards.expiresAt} >= ${now}) and (${cards.kind} <> 2 or ${cards.usesLeft} > 0)`
}

/** Of all cards of the shop, whichever are listed. */
function summaryOf(store: Store, shopId: ShopId) {
  const total = store.count(cards, { shopId })
  const uses = store.count(cardMoves, { shopId, kind: 'use' })
  return {
    total_cards: total,
    stored_count: store.count(cards, { shopId, kind: 1 }),
    count_card_count: store.count(cards, { shopId, kind: 2 }),
    period_count: store.count(cards, { shopId, kind: 3 }),
    total_verify_count: uses,
    avg_verify_per_card: total ? Math.round(uses / total * 10) / 10 : 0,
  }
}
