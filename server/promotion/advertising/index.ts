/** A shop's advertising: an account of its own, and packages that are paid from it for a month at a time. */
import { sql } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { balanceOf, moveMoney, operator, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import { openOperatorOrder } from '../../billing/operator-orders'
import { refuseClosed } from '../../catalog/shops/closed'
import { area, get, post } from '../../core/area'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY, timeText } from '../../core/town-time'
import { adPackages } from './packages'
import { advertisements } from './tables'

const MONTH = 30 * DAY

declare module '../../core/calls' { interface Areas { advertising: typeof advertising } }
export const advertising = area({
  adAccountAccount: get(showAccount),
  adAccountPackages: get(() => adPackages.map(({ id, name, price, description, exposure, aiRecommend, sleepWake, plazaPriority }) => ({
    id, name, price: inYuan(price), description,
    exposure_multiplier: exposure, ai_recommend: aiRecommend, sleep_wake: sleepWake, plaza_priority: plazaPriority,
  }))),
  adAccountConsumeLogs: get((call: MerchantCall<Paging>) => call.pageOf(moves, { purse: 'advertising', ownerId: call.ownShop.id }, '-id', ({ id, note, at, amount }) =>
    ({ id, remark: note, created_at: timeText(at), amount: fenToYuan(amount) }))),
  adAccountPurchase: post(buyPackage),
})

function showAccount({ store, ownShop: { id: shopId } }: MerchantCall) {
  const [{ came, went }] = store.db.all<{ came: number; went: number }>(sql`select coalesce(sum(max(0, ${moves.amount})), 0) as came, coalesce(-sum(min(0, ${moves.amount})), 0) as went
    from ${moves} where ${moves.purse} = 'advertising' and ${moves.ownerId} = ${shopId}`)
  const [balance, totalRecharge, totalConsume] = [came - went, came, went].map(fenToYuan)
  return { balance, totalRecharge, totalConsume, ad: currentAd(store, shopId) }
}

/** The strongest package that runs, else the one that ended last; nothing for a shop that never had one. */
function currentAd(store: Store, shopId: ShopId) {
  const now = new Date().toISOString()
  const held = store.all(advertisements, { shopId }, { order: '-expiresAt' })
  const running = held.filter(({ expiresAt }) => expiresAt > now).sort((a, b) => b.packageId - a.packageId)
  const ad = running[0] ?? held[0]
  if (!ad) return undefined
  const { name, exposure, aiRecommend, sleepWake } = adPackages.find(({ id }) => id === ad.packageId)!
  return {
    status: running.length ? 'active' : 'expired',
    hasAd: true,
    package: { name, expireAt: timeText(ad.expiresAt), exposureMultiplier: exposure, aiRecommend, sleepWake },
  }
}

function buyPackage(call: MerchantCall<{ package_id?: Id }>) {
  const { id: packageId, name, price } = adPackages.find(({ id }) => id === call.number('package_id')) ?? refuse('广告套餐不存在')
  const { store, ownShop: { id: shopId } } = call
  refuseClosed(store, shopId)
  const account = walletOf('advertising', shopId)
  if (balanceOf(store, account) < price) refuse('广告账户余额不足')
  const at = new Date().toISOString()
  const order = openOperatorOrder(store, { shopId, kind: '广告套餐', name, quantity: 1, amount: price, channel: 'balance', state: 'success', createdAt: at, paidAt: at })
  moveMoney(store, { from: account, to: operator, amount: price, reason: 'operator-order', note: `购买${name}`, referenceId: order.id, at })
  const held = store.first(advertisements, { shopId, packageId }) ?? store.add(advertisements, { shopId, packageId, expiresAt: at })
  const expiresAt = new Date(Math.max(Date.now(), Date.parse(held.expiresAt)) + MONTH).toISOString()
  store.change(advertisements, held.id, { expiresAt })
}
