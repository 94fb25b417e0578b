/** Who people are: the five kinds of login, and a member's own record. */
import type { IdentityKind } from '../src/types/identity'
import { area, flat, get, post, put } from './area'
import { refuse, type Call } from './call'
import { verifyPassword } from './passwords'
import { placeOf } from './records'
import type { Store } from './store'
import type { Member } from './town'
import { openidOf } from './wechat'

export const accounts = area({
  login: post(loginMember),
  userInfo: get(call => memberRecord(call.member)),
  authGuestLogin: post(loginGuest),
  authConsent: post(call => noteConsent(call, call.text('consent_type'), call.text('consent_version'), call.maybeMember)),
  authLocation: put(notePlace),
  quorvexBusinessLogin: post(loginMerchant),
  partnerApiLogin: post(call => loginAccount(call, 'partner')),
  employeeLogin: post(call => loginAccount(call, 'employee')),
}, {
  'POST /api/staff/login': loginStaff,
})

/** Carries both sets of field names that the phone's pages know. */
export function memberRecord(member: Member) {
  const { id, nickname, avatar, phone = '', openid = '' } = member
  return { id, mid: id, member_id: id, nickname, avatar, headimg: avatar, phone, mobile: phone, openid, is_guest: Boolean(member.guestDevice) }
}

export function newMember(store: Store, fields: Partial<Member>): Member {
  const number = store.town.members.length + 1
  return store.add('members', {
    nickname: `居民${String(number).padStart(4, '0')}`,
    avatar: `/media/town/avatar-${number % 12 + 1}.svg`,
    createdAt: new Date().toISOString(),
    ...fields,
  })
}

function loginMember(call: Call) {
  const openid = openidOf(call)
  const member = call.town.members.find(known => known.openid === openid) ?? newMember(call.store, { openid })
  // Who used this phone before is only noted; it grants nothing.
  member.previousMemberId = call.number('last_member_id')
  if (call.field('privacy_agreed') === true) noteConsent(call, 'privacy_policy', call.text('privacy_version'), member)
  return flat({ ...memberRecord(member), session_id: call.backend.tokens.issue({ kind: 'member', id: member.id }) })
}

/** One phone is always the same guest. */
function loginGuest(call: Call) {
  const device = call.text('device_id') || refuse('缺少设备标识')
  const member = call.town.members.find(known => known.guestDevice === device)
    ?? newMember(call.store, { guestDevice: device, nickname: '游客' })
  return { ...memberRecord(member), token: call.backend.tokens.issue({ kind: 'member', id: member.id }) }
}

function noteConsent({ store }: Call, type: string, version: string, member?: Member) {
  if (!type || !version) refuse('缺少协议名称或版本')
  store.add('consents', { type, version, memberId: member?.id, at: new Date().toISOString() })
}

function notePlace(call: Call) {
  call.member.lastPlace = placeOf(call) ?? refuse('缺少位置')
}

/** Accounts with a password: the same answer for an unknown name and a wrong password. */
function checkPassword<Account extends { passwordHash: string }>(call: Call, account: Account | undefined): Account {
  if (!account || !verifyPassword(call.text('password'), account.passwordHash)) refuse('账号或密码错误')
  return account
}

function loginMerchant(call: Call) {
  const username = call.text('username', 'phone')
  const merchant = checkPassword(call, call.town.merchants.find(known => known.username === username || known.phone === username))
  const shop = call.store.find('shops', merchant.shopId) ?? refuse('商家不存在')
  const member = call.store.find('members', merchant.memberId)
  const { tokens } = call.backend
  return {
    token: tokens.issue({ kind: 'merchant', id: merchant.id }),
    id: shop.id,
    business_id: shop.id,
    name: shop.name,
    business_name: shop.name,
    business_type: shop.type,
    logo: shop.logo,
    phone: merchant.phone,
    ...member && {
      member_token: tokens.issue({ kind: 'member', id: member.id }),
      member_id: member.id,
      member_nickname: member.nickname,
      member_avatar: member.avatar,
    },
  }
}

function loginStaff(call: Call) {
  const staff = checkPassword(call, call.town.staff.find(known => known.phone === call.text('phone')))
  if (!staff.active) refuse('账号已停用')
  const { id, name, phone, shopId, staffCode } = staff
  return {
    token: call.backend.tokens.issue({ kind: 'staff', id }),
    staff: { id, name, phone, business_id: shopId, business_name: call.store.find('shops', shopId)?.name, staff_code: staffCode },
  }
}

function loginAccount(call: Call, kind: Extract<IdentityKind, 'partner' | 'employee'>) {
  const accounts = kind === 'partner' ? call.town.partners : call.town.employees
  const phone = call.text('phone', 'mobile', 'username')
  const { id, name, ...account } = checkPassword(call, accounts.find(known => known.phone === phone))
  return { token: call.backend.tokens.issue({ kind, id }), id, name, phone: account.phone, info: { id, name, phone: account.phone } }
}
