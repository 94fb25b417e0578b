/** What a shop's payments were for: matched by their sums, the rest by its merchant. */
import { sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId, Yuan } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { inYuan } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { area, get, post } from '../../core/area'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, startOf } from '../../core/town-time'
import { shopFigures } from '../figures'
import { PriceMap } from './price-map'
import { type EntryState, ledgerEntries, type LedgerEntry, ledgerSetups } from './tables'

declare module '../../core/calls' { interface Areas { bookkeeping: typeof bookkeepingAnswers } }
export const bookkeepingAnswers = area({
  ledgerInitStatus: get(({ store, ownShop }: MerchantCall) => ({ initialized: store.has(ledgerSetups, { shopId: ownShop.id }) })),
  ledgerInit: post(setUp),
  ledgerPriceMap: get(showPriceMap),
  ledgerRecords: get(listEntries),
  ledgerStats: get(({ store, ownShop }: MerchantCall) => sumsOf(store, ownShop.id)),
  ledgerPending: get(({ store, ownShop }: MerchantCall) => waitingIn(store, ownShop.id, SHOWN).map(entryRecord(mapOf(store, ownShop.id)))),
  ledgerConfirm: post(confirm),
  ledgerSkip: post((call: MerchantCall<{ ledger_id?: Id }>) => { settle(call, { state: 'skipped' }) }),
})

/** The page asks for one after the other. */
const SHOWN = 20
/** So many are looked through at once, that nobody has to wait. */
const MOST = 5000

const waitingIn = (store: Store, shopId: ShopId, limit: number) => store.all(ledgerEntries, { shopId, state: 'pending' }, { order: '-at', limit })
const mapOf = (store: Store, shopId: ShopId) => new PriceMap(store.all(products, { shopId, onSale: true, deletedAt: null }))

function sumsOf(store: Store, shopId: ShopId) {
  const today = dayOf()
  const { takings, sales } = shopFigures(store, shopId, today, today, { withVisits: false })
  const count = (...states: EntryState[]) => store.count(ledgerEntries, [{ shopId, ...states.length && { state: states } }, sql`${ledgerEntries.at} >= ${startOf(today)}`])
  return {
    today_revenue: inYuan(takings), today_count: sales, match_rate: count() ? Math.round(count('auto_confirmed', 'confirmed') / count() * 100) : 0,
    pending_count: store.count(ledgerEntries, { shopId, state: 'pending' }),
  }
}

function listEntries(call: MerchantCall<{ date?: string; status?: string } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const summary = sumsOf(store, shopId)
  const day = call.day('date')
  const during = day ? sql`${ledgerEntries.at} >= ${startOf(day)} and ${ledgerEntries.at} < ${startOf(dayAfter(day, 1))}` : undefined
  return { ...call.pageOf(ledgerEntries, [{ shopId }, during], ['-at', '-id'], entryRecord(mapOf(store, shopId))), summary }
}

const entryRecord = (prices: PriceMap) => ({ id, amount, price, name, state, at }: LedgerEntry) =>
  ({ id, amount: inYuan(amount), product_name: name || undefined, match_status: state, created_at: at, ...state === 'pending' && { candidates: prices.candidates(price) } })

function setUp({ store, ownShop: { id: shopId } }: MerchantCall) {
  if (!store.addOnce(ledgerSetups, { shopId })) return
  const prices = mapOf(store, shopId)
  // What came in before its product stood here.
  for (const { id, price } of waitingIn(store, shopId, MOST)) {
    if (prices.zoneOf(price) === 'safe') store.change(ledgerEntries, id, { state: 'auto_confirmed', name: prices.candidates(price)[0].name })
  }
  useAi(store, shopId, 'compass', '经营账价格分析')
}

function showPriceMap({ store, ownShop: { id: shopId } }: MerchantCall) {
  const prices = mapOf(store, shopId)
  const seen = store.db.all<{ price: number }>(
    sql`select distinct ${ledgerEntries.price} as price from ${ledgerEntries} where ${ledgerEntries.shopId} = ${shopId} and ${ledgerEntries.source} = 'payment'`,
  )
  return {
    current_version: store.first(ledgerSetups, { shopId })?.version ?? 1, safe_count: prices.count('safe'),
    ambiguous_count: prices.count('ambiguous'), combo_count: prices.count('combo'),
    blind_count: seen.filter(({ price }) => prices.zoneOf(price) === 'blind').length,
  }
}

function settle(call: MerchantCall<{ ledger_id?: Id }>, change: { state: EntryState; name?: string }) {
  const entry = call.store.first(ledgerEntries, { id: call.number('ledger_id'), shopId: call.ownShop.id }) ?? refuse('流水不存在')
  if (entry.state !== 'pending') refuse('这笔流水已经处理过了')
  call.store.change(ledgerEntries, entry.id, change)
}

function confirm(call: MerchantCall<{ product_id?: Id; product_name?: string; ledger_id?: Id; product_type?: number | string; price?: Yuan }>) {
  const ids = call.text('product_id').split('+').map(Number).filter(Boolean)
  const chosen = call.store.all(products, { id: ids, shopId: call.ownShop.id, deletedAt: null })
  if (chosen.length < new Set(ids).size) refuse('商品已下架或删除，请重新选择')
  const name = ids.map(id => chosen.find(product => product.id === id)!.name).join(' + ') || call.text('product_name').slice(0, 50) || refuse('请选择或输入商品')
  settle(call, { state: 'confirmed', name })
}
