/** Everything that joining a shop brings: once for each member and shop, however often they leave and come back. */
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { balanceOf } from '../../billing/money/ledger'
import { isClosed } from '../../catalog/shops/closed'
import { CLOSED, shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { isFrozen } from '../../identity/appeals/frozen'
import { welcomeMember } from '../../promotion/newcomers'
import { welcomes } from '../../promotion/newcomers/tables'
import { sendPacket } from '../../promotion/redpackets'
import { redpacketWallet } from '../../promotion/redpackets/wallet'
import { joinShop, membership } from './membership'
import type { ShopMember } from './tables'

/** The same for each way in: the shop's page, its code, its staff, or one of its cards. `packet` is in fen. */
export function letJoin(store: Store, shopId: ShopId, memberId: MemberId, about: Partial<ShopMember> = {}) {
  const belonged = membership(store, shopId, memberId)
  if (!belonged && isClosed(store, shopId)) refuse(CLOSED)
  const { joined, isNew } = joinShop(store, shopId, memberId, about)
  return { joined, isNew, coupon: belonged ? undefined : welcomeMember(store, shopId, memberId), packet: isNew ? welcomePacket(store, shopId, memberId) : 0 }
}

/** Out of the shop's own red packets; when they don't reach, there is none. */
function welcomePacket(store: Store, shopId: ShopId, memberId: MemberId): number {
  const sum = store.first(welcomes, { shopId, enabled: true })?.balance ?? 0
  if (!sum || sum > balanceOf(store, redpacketWallet(shopId)) || isFrozen(store, memberId)) return 0
  sendPacket(store, shopId, memberId, sum, `${store.find(shops, shopId)!.name}的入会红包`)
  return sum
}
