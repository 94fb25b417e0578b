/** Residents join a shop's club, and tell it as much of themselves as they like. */
import { phoneByWechat } from '../accounts/wechat'
import { area, post } from '../area'
import { refuse, type Call } from '../call'
import { welcomeMember } from '../newcomers'
import { shops } from '../shops/tables'
import { joinShop } from './membership'
import { shopMembers } from './tables'

export const memberAnswers = area({
  merchantMemberJoin: post(join),
})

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
