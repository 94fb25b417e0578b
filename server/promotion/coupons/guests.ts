import { balanceOf, moveMoney, walletOf } from '../../billing/money/ledger'
import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { claimsOf } from './record'
import { claims, coupons } from './tables'

export const apart = [claims]

/** Nobody gets more by a guest's login than they could have claimed themselves. */
export default function takeCoupons(store: Store, guest: Member, member: Member) {
  const held = store.all(claims, { memberId: guest.id })
  for (const couponId of new Set(held.map(claim => claim.couponId))) {
    const coupon = store.find(coupons, couponId)
    if (!coupon) continue
    const theirs = held.filter(claim => claim.couponId === couponId)
    const tooMany = theirs.filter(({ extra }) => !extra)[Math.max(0, coupon.perMember - claimsOf(store, coupon, member))]
    const taken = theirs.filter(({ id }) => !tooMany || id < tooMany.id)
    store.change(claims, { id: taken.map(({ id }) => id) }, { memberId: member.id })
    // Red packets of one campaign differ: what each held stands in its claim.
    const won = taken.reduce((sum, { terms }) => sum + (terms?.value ?? coupon.value), 0)
    const money = coupon.kind === 5 ? Math.min(won, balanceOf(store, walletOf('member', guest.id))) : 0
    if (!money) continue
    moveMoney(store, { from: walletOf('member', guest.id), to: walletOf('member', member.id), amount: money, reason: 'redpacket', note: coupon.title, referenceId: couponId })
  }
}
