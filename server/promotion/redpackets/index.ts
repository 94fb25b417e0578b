/** A shop's red packets: its wallet, its campaigns, what the AI may give by itself, and one for a single member. */
import { gte } from 'drizzle-orm'
import { PACKET_USE } from '../../../src/shared/coupon'
import { fenToYuan } from '../../../src/shared/format'
import type { Fen, MemberId, ShopId, Yuan } from '../../../src/types/numbers'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { balanceOf, moveMoney, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import { askForPayment, onPaid, type Payer } from '../../billing/wechat-pay'
import { refuseClosed } from '../../catalog/shops/closed'
import { area, get, post, put } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, startOf, timeText } from '../../core/town-time'
import { isFrozen } from '../../identity/appeals/frozen'
import { membership } from '../../loyalty/members/membership'
import { tellMember } from '../../messaging/notices'
import { notices } from '../../messaging/notices/tables'
import { changeCoupon, makeCoupon } from '../coupons/changes'
import { campaignsOf, checkPlace, createCampaign, listCampaigns, showOverview, stopCampaign } from './campaigns'
import { campaigns, type PacketSettings, packetSettings } from './tables'
import {
  aiIsPaused, creditOf, FEE, fillWallet, frozenOf, LARGEST_PACKET, largestByAi, LEAST_FOR_AI, LEAST_PACKET, movedFor, redpacketWallet,
  settingsOf } from './wallet'

declare module '../../core/calls' { interface Areas { redpacket: typeof redpacketAnswers } }
export const redpacketAnswers = area({
  redpacketBalance: get(showWallet),
  redpacketOverview: get(showOverview),
  redpacketFlowLogs: get(listMoves),
  redpacketCharge: post(charge),
  redpacketAmountConfig: [get((call: MerchantCall) => limitsOf(settingsOf(call.store, call.ownShop.id))), put(setLargest)],
  redpacketCreate: post(createCampaign),
  redpacketList: get(listCampaigns),
  redpacketToggle: put('/:id/toggle', stopCampaign),
  redpacketAiConfig: [get((call: MerchantCall) => aiRecord(settingsOf(call.store, call.ownShop.id))), put(setAi)],
  redpacketTargeted: post(sendToOne),
})

const LEAST_CREDIT = 100

onPaid('redpackets', ({ store }, { referenceId, amount }) => {
  refuseClosed(store, referenceId)
  fillWallet(store, referenceId, amount)
})

function showWallet(call: MerchantCall) {
  const { store } = call
  const { id } = call.ownShop
  campaignsOf(store, id)
  const settings = settingsOf(store, id)
  return {
    withdrawable_balance: fenToYuan(balanceOf(store, redpacketWallet(id))),
    frozen_balance: fenToYuan(frozenOf(store, id)),
    total_charged: fenToYuan(movedFor(store, id, 'charge')),
    total_withdrawn: fenToYuan(movedFor(store, id, 'withdraw')),
    fee_rate: FEE,
    redpacket_max_amount: inYuan(settings.largest),
    ai_auto_send: settings.aiOn,
    ai_paused_by_balance: aiIsPaused(store, settings),
  }
}

function listMoves(call: MerchantCall<{ flow_type?: string } & Paging>) {
  const { id } = call.ownShop
  campaignsOf(call.store, id)
  const reason = call.text('flow_type')
  return call.pageOf(moves, [{ purse: 'redpackets', ownerId: id }, reason ? { reason } : undefined], '-id', move => ({
    // What the operator had noted by mistake comes back.
    id: move.id, flow_type: move.reason === 'withdraw' && move.amount > 0 ? 'refund' : move.reason, amount: fenToYuan(Math.abs(move.amount)), balance_after: fenToYuan(move.balance), created_at: timeText(move.at),
  }))
}

/** `amount` is what is paid, with the fee. */
function charge(call: MerchantCall<{ amount?: Yuan } & Payer>) {
  refuseClosed(call.store, call.ownShop.id)
  const paid = call.fen('amount') ?? 0
  if (creditOf(paid) < LEAST_CREDIT) refuse('最低到账金额1元')
  return { pay_params: askForPayment(call, 'redpackets', call.ownShop.id, paid) }
}

const limitsOf = ({ largest }: PacketSettings) => ({ redpacket_max_amount: inYuan(largest), global_max_amount: inYuan(LARGEST_PACKET) })

function packetSum(call: Call<{ redpacket_max_amount?: Yuan; ai_single_limit?: Yuan }>, name: 'redpacket_max_amount' | 'ai_single_limit'): number {
  const sum = call.fen(name) ?? refuse('请输入红包金额')
  if (sum < LEAST_PACKET) refuse(`单个红包不能低于${yuanWords(LEAST_PACKET)}元`)
  return sum > LARGEST_PACKET ? refuse(`不能超过平台限制¥${yuanWords(LARGEST_PACKET)}`) : sum
}

function setLargest(call: MerchantCall<{ redpacket_max_amount?: Yuan }>) {
  const { store, ownShop: { id: shopId } } = call
  store.change(packetSettings, settingsOf(store, shopId).id, { largest: packetSum(call, 'redpacket_max_amount') })
  openAiCampaign(store, shopId)
}

const aiRecord = (settings: PacketSettings) => ({
  ai_auto_send: settings.aiOn, ai_daily_limit: settings.aiDaily, ai_single_limit: inYuan(largestByAi(settings)),
  ai_radius: settings.aiRadius, ai_total_count: settings.aiTotal,
})

interface AiLimits {
  ai_auto_send?: Switch
  ai_single_limit?: Yuan
  ai_daily_limit?: number
  ai_radius?: number
  ai_total_count?: number
}

/** What is switched off may be half filled in: the former limits stay then. */
function setAi(call: MerchantCall<AiLimits>) {
  const { store } = call
  const { id: shopId } = call.ownShop
  const before = settingsOf(store, shopId)
  const aiOn = call.flag('ai_auto_send') ?? false
  if (aiOn) checkPlace(call.ownShop)
  if (aiOn && balanceOf(store, redpacketWallet(shopId)) < LEAST_FOR_AI) refuse(`余额不足，需至少¥${yuanWords(LEAST_FOR_AI)}元`)
  const limit = (name: 'ai_daily_limit' | 'ai_single_limit', read: () => number, former: number) => aiOn || call.number(name) ? read() : former
  store.change(packetSettings, before.id, {
    aiOn,
    aiDaily: limit('ai_daily_limit', () => call.count('每日发红包上限', 1, 10000, 'ai_daily_limit') ?? refuse('请输入每日发红包上限'), before.aiDaily),
    aiLargest: limit('ai_single_limit', () => packetSum(call, 'ai_single_limit'), before.aiLargest),
    aiRadius: call.count('红包覆盖距离', 100, 50000, 'ai_radius') ?? 3000,
    aiTotal: call.count('红包发放总量', 1, 1e6, 'ai_total_count') ?? 999,
  })
  openAiCampaign(store, shopId)
}

/** The AI gives its packets under a coupon of its own, for good. */
function openAiCampaign(store: Store, shopId: ShopId) {
  const settings = settingsOf(store, shopId)
  const { aiOn: active, aiRadius: radius } = settings
  const value = largestByAi(settings)
  const campaign = store.first(campaigns, { shopId, mode: 'ai' })
  if (campaign) {
    changeCoupon(store, campaign.couponId, { active, value })
    store.change(campaigns, campaign.id, { radius })
  } else if (active) {
    const coupon = makeCoupon(store, shopId, { title: 'AI到店红包', kind: 5, value })
    store.add(campaigns, { couponId: coupon.id, shopId, mode: 'ai', sum: 0, radius })
  }
}

/** Each comes with a letter, and with words of the shop. */
const PACKETS_A_DAY = 3
const LETTER = '您收到一个红包'

function sendToOne(call: MerchantCall<{ member_id: MemberId | string; amount: Yuan; remark?: string }>) {
  const { store } = call
  const shop = call.ownShop
  const member = membership(store, shop.id, call.number('member_id')) ?? refuse('该会员不属于本店')
  const amount = call.fen('amount') || refuse('请输入红包金额')
  if (amount > LARGEST_PACKET) refuse(`不能超过平台限制¥${yuanWords(LARGEST_PACKET)}`)
  if (isFrozen(store, member.memberId)) refuse('该会员暂时不能领取红包')
  const had = store.count(notices, [{ memberId: member.memberId, shopId: shop.id, title: LETTER }, gte(notices.at, startOf(dayOf()))])
  if (had >= PACKETS_A_DAY) refuse(`今天已给该会员发过${PACKETS_A_DAY}个红包，请明天再发`)
  const remark = call.text('remark').slice(0, 50)
  sendPacket(store, shop.id, member.memberId, amount, remark || `${shop.name}的红包`)
  const text = `${remark && `${remark}\n`}${yuanWords(amount)}元已存入您的余额，${PACKET_USE}。`
  tellMember(call.backend, member.memberId, { shopId: shop.id, title: LETTER, text })
}

/** Straight from a shop's wallet into a member's balance; refuses what the wallet doesn't hold. */
export function sendPacket(store: Store, shopId: ShopId, memberId: MemberId, amount: Fen, note: string) {
  moveMoney(store, { from: redpacketWallet(shopId), to: walletOf('member', memberId), amount, reason: 'redpacket', note })
}
