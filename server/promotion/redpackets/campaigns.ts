/** Red-packet campaigns: made from the wallet's money, ended by their time or by the shop, and what is left goes back. */
import { randomInt } from 'node:crypto'
import type { ShopId, Yuan } from '../../../src/types/numbers'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { balanceOf, moveMoney, walletOf } from '../../billing/money/ledger'
import { refuseClosed } from '../../catalog/shops/closed'
import { type Shop } from '../../catalog/shops/tables'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { isDay, timeText } from '../../core/town-time'
import { changeCoupon, makeCoupon } from '../coupons/changes'
import { hasEnded } from '../coupons/period'
import { type Coupon, coupons } from '../coupons/tables'
import { type Campaign, campaigns, packets } from './tables'
import { frozenOf, givenBy, largestByAi, LEAST_PACKET, redpacketWallet, settingsOf, spentOf } from './wallet'

const LEAST_COUNT = 10
const MOST_COUNT = 10000
const NEAREST = 100
const FARTHEST = 50000

const states = { active: 1, disabled: 0, expired: 2 }
type Known = Campaign & { coupon: Coupon }

const stateOf = (coupon: Coupon) => !coupon.active ? states.disabled : hasEnded(coupon) ? states.expired : states.active

/** The newest first. What ended since somebody last looked gives back its money now, also after days without a backend. */
export function campaignsOf(store: Store, shopId: ShopId): Known[] {
  const all = store.all(campaigns, { shopId }, { order: '-id' }).map(campaign => ({ ...campaign, coupon: store.find(coupons, campaign.couponId)! }))
  for (const { coupon, closedAt } of all) if (!closedAt && hasEnded(coupon)) close(store, coupon, 'expire')
  return all
}

function close(store: Store, { id, shopId, title }: Coupon, reason: 'expire' | 'refund') {
  const wallet = walletOf('campaign', id)
  const left = balanceOf(store, wallet)
  if (left) moveMoney(store, { from: wallet, to: redpacketWallet(shopId!), amount: left, reason, note: title, referenceId: id })
  store.change(campaigns, { couponId: id }, { closedAt: new Date().toISOString() })
}

export function listCampaigns(call: MerchantCall<{ status?: string } & Paging>) {
  const all = campaignsOf(call.store, call.ownShop.id)
  const wanted = choiceOf(states, call.text('status'))
  return {
    ...call.page(all.filter(({ coupon }) => wanted === undefined || stateOf(coupon) === wanted).map(campaign => campaignRecord(call.store, campaign))),
    stats: { total: all.length, active: countActive(all), ...sumsOf(call.store, call.ownShop.id) },
  }
}

export function showOverview(call: MerchantCall) {
  const all = campaignsOf(call.store, call.ownShop.id)
  return { total_activity: all.length, active_count: countActive(all), ...sumsOf(call.store, call.ownShop.id) }
}

const countActive = (all: Known[]) => all.filter(({ coupon }) => stateOf(coupon) === states.active).length

const sumsOf = (store: Store, shopId: ShopId) =>
  ({ claimed_amount: inYuan(givenBy(store, shopId)), used_amount: inYuan(spentOf(store, shopId)), frozen_amount: inYuan(frozenOf(store, shopId)) })

function campaignRecord(store: Store, { coupon, mode, sum, radius, shopId }: Known) {
  const isAi = mode === 'ai'
  const settings = isAi ? settingsOf(store, shopId) : undefined
  return {
    id: coupon.id,
    coupon_id: coupon.id,
    title: coupon.title,
    redpacket_type: isAi ? 'ai' : 'manual',
    amount_mode: isAi ? 'random' : mode,
    discount_value: inYuan(settings ? largestByAi(settings) : coupon.value),
    total_amount: inYuan(sum),
    total_count: settings?.aiDaily ?? coupon.total,
    issued_count: coupon.claimed,
    frozen_amount: inYuan(balanceOf(store, walletOf('campaign', coupon.id))),
    radius: settings?.aiRadius ?? radius,
    status: stateOf(coupon),
    activity_start: coupon.validFrom ? timeText(coupon.validFrom) : '',
    activity_end: coupon.validUntil ? timeText(coupon.validUntil) : '',
  }
}

interface NewCampaign {
  title?: string
  total_count: number
  radius?: number
  amount_mode?: string
  total_amount?: Yuan
  discount_value?: Yuan
  activity_start?: string
  activity_end?: string
}

/** Who opens a packet stands near its shop: without a position there is no such place. */
export const checkPlace = ({ latitude, longitude }: Shop) => latitude && longitude ? undefined : refuse('请先在店铺设置里选择店铺位置')

/** The money is put aside together with the campaign, or there is none. */
export function createCampaign(call: MerchantCall<NewCampaign>) {
  const { store } = call
  const shop = call.ownShop
  refuseClosed(store, shop.id)
  checkPlace(shop)
  const { largest } = settingsOf(store, shop.id)
  const title = call.text('title').slice(0, 30) || refuse('请输入红包标题')
  const total = call.count('红包数量', LEAST_COUNT, MOST_COUNT, 'total_count') ?? refuse('请输入红包数量')
  const radius = call.count('领取距离', NEAREST, FARTHEST, 'radius') ?? 3000
  const mode = call.text('amount_mode') === 'random' ? 'random' : 'fixed'
  const sum = mode === 'random' ? call.fen('total_amount') ?? 0 : (call.fen('discount_value') ?? 0) * total
  if (sum < LEAST_PACKET * total) refuse(`单个红包不能低于${yuanWords(LEAST_PACKET)}元`)
  if (sum > largest * total) refuse(`单个红包不能超过${yuanWords(largest)}元`)

  const coupon = makeCoupon(store, shop.id, { title, kind: 5, value: Math.floor(sum / total), total, ...periodOf(call) })
  store.add(campaigns, { couponId: coupon.id, shopId: shop.id, mode, sum, radius })
  if (mode === 'random') for (const amount of shares(sum, total, largest)) store.add(packets, { couponId: coupon.id, amount })
  moveMoney(store, { from: redpacketWallet(shop.id), to: walletOf('campaign', coupon.id), amount: sum, reason: 'freeze', note: title, referenceId: coupon.id })
  return { id: coupon.id }
}

/** As the shop's clock shows it: "2026-12-22 08:00:00". */
function periodOf(call: Call<{ activity_start?: string; activity_end?: string }>): Pick<Coupon, 'validFrom' | 'validUntil'> {
  const times = [call.text('activity_start'), call.text('activity_end')]
  const [start, end] = times.map(time => isDay(time.slice(0, 10)) ? Date.parse(time.replace(' ', 'T')) : NaN)
  if (!(start < end)) refuse('结束时间须晚于开始时间')
  if (end <= Date.now()) refuse('结束时间已过，请重新选择')
  return { validFrom: new Date(start).toISOString(), validUntil: new Date(end).toISOString() }
}

/** Parts a sum by luck: together exactly the sum, none too small or too large. */
export function shares(sum: number, count: number, largest: number): number[] {
  const parts: number[] = []
  for (let left = count, rest = sum; left > 0; left--) {
    const least = Math.max(LEAST_PACKET, rest - largest * (left - 1))
    const most = Math.min(largest, rest - LEAST_PACKET * (left - 1), Math.max(least, Math.floor(2 * rest / left)))
    const part = randomInt(least, most + 1)
    parts.push(part)
    rest -= part
  }
  return parts
}

/** The shop closes: what it had put aside for them is free again. Gives how many have ended by that. */
export function endCampaigns(store: Store, shopId: ShopId): number {
  const running = campaignsOf(store, shopId).filter(({ closedAt, mode }) => !closedAt && mode !== 'ai')
  for (const { coupon } of running) {
    changeCoupon(store, coupon.id, { active: false })
    close(store, coupon, 'refund')
  }
  return running.length
}

/** A stopped campaign stays stopped. */
export function stopCampaign(call: MerchantCall<{ status?: Switch }>) {
  const shopId = call.ownShop.id
  const { coupon, mode } = campaignsOf(call.store, shopId).find(({ couponId }) => couponId === call.pathId()) ?? refuse('红包活动不存在')
  if (mode === 'ai') refuse('请在AI红包设置中关闭')
  if (call.flag('status') !== false) refuse('停用的活动不能再开启')
  if (stateOf(coupon) !== states.active) refuse('活动已结束')
  changeCoupon(call.store, coupon.id, { active: false })
  close(call.store, coupon, 'refund')
}
