import { moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { merchants } from '../../identity/accounts/tables'

export const after = ['accounts']

/** The app can't fill this account, so it comes filled. */
export default function fill(store: Store) {
  for (const { shopId } of store.all(merchants)) {
    moveMoney(store, { from: outside, to: walletOf('advertising', shopId), amount: 50000, reason: 'recharge', note: '账户充值', at: daysAgo(40) })
  }
}
