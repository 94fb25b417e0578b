/** Residents join a shop's club, and tell it as much of themselves as they like. */
import { phoneByWechat } from '../accounts/wechat'
import { area, get, post } from '../area'
import { refuse, type Call } from '../call'
import { welcomeMember } from '../newcomers'
import { shops } from '../shops/tables'
import { joinShop, membersOf } from './membership'
import { shopMembers } from './tables'

export const memberAnswers = area({
  merchantMemberJoin: post(join),
  getMerchantMembers: get(listMembers),
})

/** Who belongs to the shop, the newest first; found by name or phone. */
function listMembers(call: Call) {
  const keyword = call.text('keyword').toLowerCase()
  const rows = membersOf(call.store, call.ownShop.id).reverse().map(memberRow)
  return call.whole(rows.filter(({ nickname, tel }) => nickname.toLowerCase().includes(keyword) || tel.includes(keyword)))
}

function memberRow({ memberId, name, phone, member, purchases, joinedAt }: ReturnType<typeof membersOf>[number]) {
  const tel = phone ?? member.phone ?? ''
  return {
    id: memberId, mid: memberId, member_id: memberId, nickname: name ?? member.nickname, headimg: member.avatar, avatar: member.avatar,
    tel, member_phone_raw: tel, visit_count: purchases, joined_at: joinedAt,
  }
}

function join(call: Call) {
  const { store, resident } = call
  const shop = store.find(shops, call.number('merchant_id', 'business_id')) ?? refuse('商家不存在')
  const { joined } = joinShop(store, shop.id, resident.id)
  store.change(shopMembers, joined.id, { birthday: birthdayIn(call) ?? joined.birthday, phone: phoneByWechat(call) ?? joined.phone })
  welcomeMember(store, shop.id, resident.id)
}

function birthdayIn(call: Call): string | undefined {
  const birthday = call.text('member_birthday')
  if (!birthday) return undefined
  const date = new Date(`${birthday}T00:00:00Z`)
  const exists = /^\d{4}-\d\d-\d\d$/.test(birthday) && !Number.isNaN(date.getTime()) && date.toISOString().startsWith(birthday)
  return exists && date.getTime() < Date.now() ? birthday : refuse('生日有误')
}
