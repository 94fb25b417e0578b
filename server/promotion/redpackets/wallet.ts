/** A shop's money for red packets: what is free, what campaigns hold, and every movement. */
import { and, eq, inArray, sql, sum } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { balanceOf, moveMoney, operator, outside, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import type { Store } from '../../core/store'
import { coupons } from '../coupons/tables'
import { type PacketSettings, packetSettings } from './tables'

/** Percent of a top-up. */
export const FEE = 2
/** The smallest and the largest packet that any shop may give, in fen. */
export const LEAST_PACKET = 10
export const LARGEST_PACKET = 2000
/** With less in the wallet, the AI rests. */
export const LEAST_FOR_AI = 2000

export const redpacketWallet = (shopId: ShopId) => walletOf('redpackets', shopId)

export const settingsOf = (store: Store, shopId: ShopId): PacketSettings =>
  store.first(packetSettings, { shopId }) ?? store.add(packetSettings, { shopId })

/** The AI keeps to its own limit and to the one that holds for every packet of the shop. */
export const largestByAi = ({ largest, aiLargest }: PacketSettings) => Math.min(largest, aiLargest)

export const aiIsPaused = (store: Store, { aiOn, shopId }: PacketSettings) => aiOn && balanceOf(store, redpacketWallet(shopId)) < LEAST_FOR_AI

/** The shop pays the fee on top: what reaches the wallet is the sum less the fee. */
export const creditOf = (paid: number) => Math.round(paid * (100 - FEE) / 100)

export function fillWallet(store: Store, shopId: ShopId, paid: number) {
  const credit = creditOf(paid)
  moveMoney(store, { from: outside, to: redpacketWallet(shopId), amount: credit, reason: 'charge', note: '红包钱包充值' })
  if (paid > credit) moveMoney(store, { from: outside, to: operator, amount: paid - credit, reason: 'fee', note: '红包充值手续费', referenceId: shopId })
}

/** Campaigns are known by their coupons, and so are their wallets. */
const campaignWallets = (shopId: ShopId) =>
  sql`${moves.purse} = 'campaign' and ${moves.ownerId} in (select ${coupons.id} from ${coupons} where ${coupons.shopId} = ${shopId} and ${coupons.kind} = 5)`

const summed = (store: Store, where: ReturnType<typeof and>) =>
  Math.abs(Number(store.db.select({ sum: sum(moves.amount) }).from(moves).where(where).get()?.sum ?? 0))

export const frozenOf = (store: Store, shopId: ShopId) => summed(store, campaignWallets(shopId))

export const movedFor = (store: Store, shopId: ShopId, reason: 'charge' | 'withdraw') =>
  summed(store, and(eq(moves.purse, 'redpackets'), eq(moves.ownerId, shopId), eq(moves.reason, reason)))

/** What residents have got of this shop, from its campaigns and straight from its wallet. */
export const givenBy = (store: Store, shopId: ShopId) =>
  summed(store, and(eq(moves.reason, 'redpacket'), sql`((${campaignWallets(shopId)}) or (${moves.purse} = 'redpackets' and ${moves.ownerId} = ${shopId}))`))

/** How much of that they have spent since: everybody spends their oldest money first. What a guest hands on to the resident that they become isn't spent, and still this shop's. */
export function spentOf(store: Store, shopId: ShopId): number {
  const packets = sql`(select ${coupons.id} from ${coupons} where ${coupons.shopId} = ${shopId} and ${coupons.kind} = 5)`
  const isOurs = sql`((${moves.otherPurse} = 'campaign' and ${moves.otherOwnerId} in ${packets})
    or (${moves.otherPurse} = 'redpackets' and ${moves.otherOwnerId} = ${shopId}) or (${moves.otherPurse} = 'member' and ${moves.referenceId} in ${packets}))`
  const receivers = store.db.selectDistinct({ id: moves.ownerId }).from(moves).where(and(eq(moves.purse, 'member'), isOurs))
  const mine = and(eq(moves.purse, 'member'), inArray(moves.ownerId, receivers))
  const spent = store.db.all<{ spent: Fen | null }>(sql`
    with income as (
      select ${moves.ownerId} as member, ${moves.amount} as amount, ${isOurs} as ours,
        sum(${moves.amount}) over (partition by ${moves.ownerId} order by ${moves.id}) - ${moves.amount} as earlier
      from ${moves} where ${mine} and ${moves.amount} > 0
    ), spending as (
      select ${moves.ownerId} as member, -sum(${moves.amount}) as amount from ${moves} where ${mine} and ${moves.amount} < 0 and ${moves.otherPurse} <> 'member' group by ${moves.ownerId}
    )
    select sum(max(0, min(income.amount, spending.amount - income.earlier))) as spent
    from income join spending on spending.member = income.member where income.ours`)
  return Number(spent[0]?.spent ?? 0)
}
