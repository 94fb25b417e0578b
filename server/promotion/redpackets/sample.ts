/*
 * Gives each cash coupon of a shop the campaign and the money movements it would have, so that
 * wallets, frozen sums and the number claimed agree from the start.
 */
import type { ShopId } from '../../../src/types/numbers'
import { moveMoney, outside, walletOf } from '../../billing/money/ledger'
import type { Store } from '../../core/store'
import { type Coupon, coupons } from '../coupons/tables'
import { campaigns } from './tables'
import { redpacketWallet } from './wallet'

/**
 * The coupons are read here, so they have to be there first.
 */
export const after = ['coupons']

const REACH = 10000
const LEFT_OVER = 20000

export default function fill(store: Store) {
  for (const coupon of store.all(coupons, { kind: 5 })) if (coupon.shopId) fund(store, coupon, coupon.shopId)
}

/** The shop has filled its wallet and put the campaign's money aside; residents whom nobody knows here have had some of it. */
function fund(store: Store, { id, title, value, total, claimed, createdAt: at }: Coupon, shopId: ShopId) {
  const sum = value * total
  const campaign = walletOf('campaign', id)
  store.add(campaigns, { couponId: id, shopId, mode: 'fixed', sum, radius: REACH })
  // The wallet is filled before the campaign draws on it. With value 50, total 100 and claimed 30,
  // 25000 come in, 5000 are put aside and 1500 leave, so 3500 stay frozen.
  moveMoney(store, { from: outside, to: redpacketWallet(shopId), amount: sum + LEFT_OVER, reason: 'charge', note: '红包钱包充值', at })
  moveMoney(store, { from: redpacketWallet(shopId), to: campaign, amount: sum, reason: 'freeze', note: title, referenceId: id, at })
  moveMoney(store, { from: campaign, to: outside, amount: value * claimed, reason: 'redpacket', note: title, referenceId: id, at })
}
