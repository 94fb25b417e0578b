/** Everything that joining a shop brings: once for each member and shop, however often they leave and come back. */
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { balanceOf } from '../../billing/money/ledger'
import { refuseClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { isFrozen } from '../../identity/appeals/frozen'
import { welcomeMember } from '../../promotion/newcomers'
import { welcomes } from '../../promotion/newcomers/tables'
import { sendPacket } from '../../promotion/redpackets'
import { redpacketWallet } from '../../promotion/redpackets/wallet'
import { joinShop, membership } from './membership'
import { type ShopMember, shopMembers } from './tables'

/** The same for each way in: the shop's page, its code, its staff, or one of its cards. `packet` is in fen. */
export function letJoin(store: Store, shopId: ShopId, memberId: MemberId, about: Partial<ShopMember> = {}) {
  const belonged = membership(store, shopId, memberId)
  if (!belonged) refuseClosed(store, shopId)
  const { joined, isNew } = joinShop(store, shopId, memberId, about)
  return { joined, isNew, coupon: belonged ? undefined : welcomeMember(store, shopId, memberId), packet: isNew ? welcomePacket(store, shopId, memberId) : 0 }
}

/** Out of the shop's own red packets; when they don't reach, there is none. In fen. */
function packetOf(store: Store, shopId: ShopId, memberId?: MemberId): Fen {
  const sum = store.first(welcomes, { shopId, enabled: true })?.balance ?? 0
  return sum > balanceOf(store, redpacketWallet(shopId)) || memberId && isFrozen(store, memberId) ? 0 : sum
}

/** The same before they join: who has belonged to the shop gets none. */
export const packetFor = (store: Store, shopId: ShopId, memberId?: MemberId) =>
  memberId && store.has(shopMembers, { shopId, memberId }) ? 0 : packetOf(store, shopId, memberId)

function welcomePacket(store: Store, shopId: ShopId, memberId: MemberId): Fen {
  const sum = packetOf(store, shopId, memberId)
  if (!sum) return 0
  sendPacket(store, shopId, memberId, sum, `${store.find(shops, shopId)!.name}的入会红包`)
  return sum
}
