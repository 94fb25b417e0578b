/** Residents join a shop's club, and tell it as much of themselves as they like. */
import type { ShopId } from '../../../src/types/numbers'
import { categoryName } from '../../catalog/shops/categories'
import { countLook } from '../../catalog/shops/changes'
import { type Shop, shops } from '../../catalog/shops/tables'
import { area, elsewhere, get, post } from '../../core/area'
import { type Call, type Paging, refuse, type Switch } from '../../core/call'
import { dayOf, isDay } from '../../core/town-time'
import { benefitsOf, couponsFor } from './benefits'
import { letJoin } from './joining'
import { leaveForGood } from './leaving'
import { listMembers } from './list'
import { membership } from './membership'
import { type ShopMember, shopMembers } from './tables'

declare module '../../core/calls' { interface Areas { member: typeof memberAnswers } }
export const memberAnswers = area({
  merchantMemberJoin: post(join),
  memberOnboardingJoin: post(join),
  memberOnboardingJoinPreview: get(preview),
  merchantMemberUnjoin: post(leave),
  merchantMemberships: get(listMemberships),
  getMerchantMembers: get(listMembers),
})

const shopIn = (call: Call<{ merchant_id?: ShopId | string; business_id?: ShopId | string }>): Shop => call.store.find(shops, call.number('merchant_id', 'business_id')) ?? refuse('商家不存在')

function join(call: Call<{ merchant_id?: ShopId | string; business_id?: ShopId | string; member_birthday?: string; phone_consent?: Switch }>) {
  const { store, resident } = call
  const { joined } = letJoin(store, shopIn(call).id, resident.id)
  const birthday = birthdayIn(call)
  store.change(shopMembers, joined.id, { ...birthday && { birthday }, ...call.flag('phone_consent') && { phone: resident.phone ?? null } })
}

function birthdayIn(call: Call<{ member_birthday?: string }>): string | undefined {
  const birthday = call.text('member_birthday')
  if (!birthday) return undefined
  return isDay(birthday) && birthday <= dayOf() ? birthday : refuse('生日有误')
}

/** What somebody sees who has scanned the shop's join code, or is `quiet`: asks within the app, which isn't counted. */
function preview(call: Call<{ merchant_id?: ShopId | string; business_id?: ShopId | string; quiet?: Switch }>) {
  const shop = shopIn(call)
  const { id, name, logo, categoryId } = shop
  if (!call.flag('quiet')) countLook(call.store, shop, 'joinScans')
  return {
    merchant_name: name, merchant_logo: logo, category_name: categoryName(categoryId), benefits: benefitsOf(call.store, id, call.maybeMember?.id),
    member_count: call.store.count(shopMembers, { shopId: id, leftAt: null }), ...couponsFor(call.store, id, call.maybeMember?.id),
  }
}

function leave(call: Call<{ merchant_id?: ShopId | string; business_id?: ShopId | string }>) {
  const { store, resident } = call
  const { shopId } = membership(store, shopIn(call).id, resident.id) ?? refuse('您不是该商家的会员')
  leaveForGood(store, shopId, resident.id)
}

function listMemberships(call: Call<Paging>) {
  const { list, total } = call.pageOf(shopMembers, { memberId: call.member.id, leftAt: null }, ['-joinedAt', '-id'], row => membershipRecord(call, row))
  return { memberships: list, count: total }
}

function membershipRecord({ store }: Call, { id, shopId, joinedAt }: ShopMember) {
  const shop = store.find(shops, shopId)
  return { id, merchant_id: shopId, merchant_name: shop?.name ?? '', member_name: elsewhere<string>(), logo: shop?.logo ?? '', join_time: joinedAt }
}
