import type { MemberId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { claims, coupons } from '../../promotion/coupons/tables'
import { dueFor, makeRules } from './rules'
import { aiLetters, cruiseRules, cruises } from './tables'

export const after = ['sample-past', 'member-tags']

const SHOP = 1

/** One shop lets the app write: what was due has been written, and some of its coupons were used after a notice. */
export default function fill(store: Store) {
  store.add(cruises, { shopId: SHOP, enabled: true, plaza: true })
  makeRules(store, SHOP)
  const rules = store.all(cruiseRules, { shopId: SHOP })
  for (const rule of rules) {
    for (const { member: { memberId }, occasion } of dueFor(store, rule)) {
      store.add(aiLetters, { shopId: SHOP, ruleId: rule.id, memberId, occasion, result: 'sent', at: lately(memberId) })
    }
  }
  const own = store.all(coupons, { shopId: SHOP }).map(({ id }) => id)
  for (const { id, memberId, couponId, claimedAt } of store.all(claims, { usedShopId: SHOP, couponId: own })) {
    store.addOnce(aiLetters, {
      shopId: SHOP, ruleId: rules[id % 4].id, memberId, couponId, occasion: `coupon ${id}`, result: 'sent',
      at: new Date(Date.parse(claimedAt) - 3600000).toISOString(),
    })
  }
}

const lately = (memberId: MemberId) => new Date(Date.now() - (1 + memberId % 20) * 86400000).toISOString()
