/** A shop writes to its members, within what residents bear. */
import { and, eq, gte, isNotNull, sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Shop } from '../../catalog/shops/tables'
import { type Backend, type Call, type MerchantCall, refuse } from '../../core/call'
import type { NewRow, Store } from '../../core/store'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { membersOf } from '../../loyalty/members/membership'
import type { ShopMember } from '../../loyalty/members/tables'
import { batchesLeft, isClaimable, membersWith } from '../../promotion/coupons/record'
import { type Coupon, coupons } from '../../promotion/coupons/tables'
import { receivedNotice } from './record'
import { type Notice, notices, sendings } from './tables'

const A_DAY = 3
const A_MONTH = 20
const LONGEST_TITLE = 100
const LONGEST = 500

const startOfMonth = () => startOf(monthOf(dayOf()))

/** To whom a notice goes, and what comes with it. */
interface Readers { coupon_id?: Id; send_scope?: string; scope_value?: unknown }

export function sendByHand(call: MerchantCall<{ title: string; content: string } & Readers>) {
  const { store } = call
  const shop = call.ownShop
  const title = call.text('title') || refuse('请输入标题')
  const text = call.text('content') || refuse('请输入通知内容')
  if (title.length > LONGEST_TITLE) refuse(`标题不能超过${LONGEST_TITLE}字`)
  if (text.length > LONGEST) refuse(`内容不能超过${LONGEST}字`)
  countSending(store, shop.id)
  const readers = readersOf(call)
  return { count: sendNotice(call.backend, shop, { title, text, coupon: couponOf(call, shop) }, readers) }
}

/** Nobody reads of a coupon that they don't get, or have had already. */
function readersOf(call: MerchantCall<Readers>): ShopMember[] {
  const { store, ownShop: shop } = call
  const coupon = couponOf(call, shop)
  if (!coupon) return chosenOf(call)
  const had = membersWith(store, coupon)
  const readers = withoutCouponYet(store, shop.id, chosenOf(call)).filter(({ memberId }) => !had.has(memberId))
  return readers.length ? readers : refuse('所选会员都已领过此券，或本月都已收到过站内信优惠券，每人每月限1次（生日月及上个月2次）')
}

/** Told before anything is sent. Of a coupon that is nearly gone there may be fewer than readers. */
export function countReaders(call: MerchantCall<Readers>) {
  const count = readersOf(call).length
  const coupon = couponOf(call, call.ownShop)
  return { chosen: chosenOf(call).length, count, coupons: Math.min(count, coupon ? batchesLeft(coupon) : 0) }
}

/** Whether its merchant writes it, or has the app write. */
export function countSending(store: Store, shopId: ShopId) {
  const since = (at: string) => store.count(sendings, [{ shopId }, gte(sendings.at, at)])
  if (since(startOf(dayOf())) >= A_DAY) refuse(`今日已发送${A_DAY}条站内信，已达每日上限`)
  if (since(startOfMonth()) >= A_MONTH) refuse(`本月已发送${A_MONTH}条站内信，已达每月上限`)
  store.add(sendings, { shopId })
}

function couponOf(call: Call<Readers>, shop: Shop): Coupon | undefined {
  const id = call.number('coupon_id')
  if (!id) return undefined
  const coupon = call.store.first(coupons, { id, shopId: shop.id }) ?? refuse('优惠券不存在')
  return isClaimable(call.store, coupon) ? coupon : refuse('优惠券已失效或已领完')
}

function chosenOf(call: MerchantCall<Readers>): ShopMember[] {
  const all = membersOf(call.store, call.ownShop.id)
  if (!all.length) refuse('本店还没有会员')
  if (call.text('send_scope') !== 'members') return all
  const given = call.field('scope_value')
  const ids = new Set((Array.isArray(given) ? given : String(given ?? '').split(',')).map(Number))
  const chosen = all.filter(({ memberId }) => ids.has(memberId))
  return chosen.length ? chosen : refuse('所选会员已不在本店')
}

/** One coupon a month reaches a member by notice; two in the month of their birthday, and in the one before. */
export function withoutCouponYet(store: Store, shopId: ShopId, chosen: ShopMember[]): ShopMember[] {
  const had = store.db.select({ memberId: notices.memberId, count: sql<number>`count(*)` }).from(notices)
    .where(and(eq(notices.shopId, shopId), isNotNull(notices.couponId), gte(notices.at, startOfMonth()))).groupBy(notices.memberId).all()
  const counts = new Map(had.map(({ memberId, count }) => [memberId, count]))
  return chosen.filter(({ memberId, birthday }) => (counts.get(memberId) ?? 0) < couponsAMonth(birthday))
}

function couponsAMonth(birthday: string | undefined): number {
  const monthsUntil = (Number(birthday?.slice(5, 7)) - Number(dayOf().slice(5, 7)) + 12) % 12
  return monthsUntil === 0 || monthsUntil === 1 ? 2 : 1
}

interface NoticeDraft { title: string; text: string; coupon?: Coupon; byAi?: boolean }

/** Reaches each of the readers at once, by default all of the shop's members; gives how many there are. */
export function sendNotice(backend: Backend, shop: Shop, { coupon, ...letter }: NoticeDraft, readers: ShopMember[] = membersOf(backend.store, shop.id)): number {
  const notice = { ...letter, shopId: shop.id, couponId: coupon?.id }
  const [near, away] = [true, false].map(reached => readers.filter(({ memberId }) => backend.sockets.reaches(memberId) === reached))
  for (const { memberId } of near) tellMember(backend, memberId, notice)
  backend.store.addAll(notices, notice, away.map(({ memberId }) => ({ memberId })))
  return readers.length
}

export function tellMember({ store, sockets }: Pick<Backend, 'store' | 'sockets'>, memberId: MemberId, letter: Omit<NewRow<typeof notices>, 'memberId'>): Notice {
  const notice = store.add(notices, { ...letter, memberId })
  if (sockets.reaches(memberId)) sockets.toMember(memberId, 'notice_message', receivedNotice(store, notice))
  return notice
}

/** What it told isn't true any more. */
export function takeBackNotice(store: Store, told: Pick<Notice, 'shopId' | 'memberId' | 'title' | 'text'>) {
  const notice = store.first(notices, told, '-id')
  if (notice) store.remove(notices, notice.id)
}

/** What happens to somebody's own things at a shop: the whole day stands in one notice, which comes anew with each change. So nobody is flooded by it. */
export function tellAnew(backend: Backend, memberId: MemberId, letter: Omit<NewRow<typeof notices>, 'memberId'>) {
  backend.store.remove(notices, [{ shopId: letter.shopId, memberId, title: letter.title }, gte(notices.at, startOf(dayOf()))])
  tellMember(backend, memberId, letter)
}
