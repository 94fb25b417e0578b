import { balanceOf, moveMoney, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'

/** What shops gave the guest out of their own wallets, as far as it is still there: also to who had become them before. Campaigns' packets go with their coupons. */
export default function takePackets(store: Store, guest: Member, member: Member) {
  const given = store.all(moves, { purse: 'member', ownerId: guest.id, otherPurse: ['redpackets', 'member'], referenceId: null }).reduce((sum, { amount }) => sum + amount, 0)
  const [from, to] = [walletOf('member', guest.id), walletOf('member', member.id)]
  const amount = Math.min(given, balanceOf(store, from))
  if (amount > 0) moveMoney(store, { from, to, amount, reason: 'redpacket', note: '红包' })
}
