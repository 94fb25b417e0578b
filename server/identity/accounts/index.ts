/** Who people are: the five kinds of login, and a member's own record. */
import type { Id } from '../../../src/types/id'
import type { IdentityKind } from '../../../src/types/identity'
import { shops } from '../../catalog/shops/tables'
import { area, elsewhere, flat, get, login, post, put, waitFor } from '../../core/area'
import { type Call, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { entryApplications } from '../../onboarding/applications/tables'
import { employeeProfile, partnerProfile } from '../../onboarding/partners/profiles'
import { placeOf } from '../../tools/geography/place'
import { cityOf } from '../../tools/geography/regions'
import { freezeOf } from '../appeals/frozen'
import { holderOf, type PhoneProof, provenPhone } from '../phone-binding/codes'
import { bindPhone } from './changes'
import { verifyPassword } from './passwords'
import {
  consents, type Employee, employees, type Member, members, type Merchant, merchants, type Partner, partners, type Staff, staff,
} from './tables'
import { openidOf } from './wechat'

declare module '../../core/calls' { interface Areas { accounts: typeof accounts } }
export const accounts = area({
  login: login(waitFor(async (call: Call<MemberLogin>) => call.text('phone') ? undefined : openidOf(call), loginMember)),
  authWechatOpenid: post(waitFor(openidOf, (_call, openid) => ({ openid }))),
  userInfo: get(call => memberRecord(call.member)),
  memberInfo: get(showState),
  authGuestLogin: login(loginGuest),
  authConsent: post((call: Call<{ consent_type?: string; consent_version?: string }>) => noteConsent(call, call.shortText('consent_type'), call.shortText('consent_version'), call.maybeMember)),
  authLocation: put(notePlace),
  quorvexBusinessLogin: login(withPassword(merchantAsked, loginMerchant)),
  partnerApiLogin: login(withPassword(call => call.store.first(partners, { phone: phoneOf(call) }, '-active'), loginPartner)),
  employeeLogin: login(withPassword(call => call.store.first(employees, { phone: phoneOf(call) }, ['-active', '-id']), loginEmployee)),
  // They may work for several shops; the password tells for which.
  staffLogin: login(withPassword(call => call.store.all(staff, { phone: call.text('phone'), removedAt: null }), loginStaff)),
})

/** Carries both sets of field names that the phone's pages know. */
export function memberRecord(member: Member) {
  const { id, nickname, avatar, phone = '', openid = '' } = member
  return { id, mid: id, member_id: id, nickname, avatar, headimg: avatar, phone, mobile: phone, openid, is_guest: Boolean(member.guestDevice) }
}

/** Whether they may claim red packets, and why not. */
function showState({ store, member }: Call) {
  const freeze = freezeOf(store, member.id)
  return { ...memberRecord(member), status: freeze ? 'frozen' : 'normal', frozen_reason: freeze?.reason ?? '' }
}

function newMember(store: Store, fields: Partial<Member>): Member {
  const member = store.add(members, { nickname: '居民', ...fields })
  const named = { nickname: fields.nickname ?? `居民${String(member.id).padStart(4, '0')}`, avatar: `/media/town/avatar-${member.id % 12 + 1}.svg` }
  store.change(members, member.id, named)
  return { ...member, ...named }
}

/** The code is what WeChat gave, or what was sent to the phone. */
interface MemberLogin extends PhoneProof {
  /** The answer to "这是您的账号吗？", where that was asked. */
  is_mine?: Switch
  access_token?: string
  openid?: string
  device_id?: Id
  last_member_id?: Id
  privacy_agreed?: Switch
  privacy_version?: string
}

/** WeChat vouches for its user; without it, a code proves the phone number. */
function loginMember(call: Call<MemberLogin>, openid: string | undefined) {
  const { store } = call
  const member = openid ? byWechat(store, openid) : byPhone(call)
  bringGuest(call, member)
  // Who used this phone before is only noted; it grants nothing.
  store.change(members, member.id, { previousMemberId: call.number('last_member_id') ?? null })
  if (call.flag('privacy_agreed')) noteConsent(call, 'privacy_policy', call.shortText('privacy_version'), member)
  return loginAs(call, { ...member, openid })
}

function byWechat(store: Store, openid: string): Member {
  const known = store.first(members, { openid }) ?? newMember(store, { openid })
  return store.find(members, known.joinedId) ?? known
}

function byPhone(call: Call<MemberLogin>): Member {
  const phone = provenPhone(call)
  const member = holderOf(call, phone) ?? newMember(call.store, {})
  bindPhone(call.store, member.id, phone)
  return { ...member, phone }
}

/** One person may have several WeChat accounts: `openid` is the one that this login came by. */
export const loginAs = (call: Call, member: Member) =>
  flat({ ...memberRecord(member), token: elsewhere<string>(), session_id: call.backend.tokens.issue({ kind: 'member', id: member.id }) })

function bringGuest(call: Call<{ device_id?: Id }>, member: Member) {
  const guest = guestOf(call)
  if (guest && guest.id !== member.id) call.backend.takeAlong(call.store, guest, member)
}

/** The guest of this phone, by their login or by what they logged in with. */
function guestOf(call: Call<{ device_id?: Id }>): Member | undefined {
  const device = call.text('device_id')
  const guest = device ? call.store.first(members, { guestDevice: device }) : call.maybeMember
  return guest?.guestDevice ? guest : undefined
}

const NEWCOMERS_AN_HOUR = 3000

/** One phone is always the same guest. */
function loginGuest(call: Call<{ device_id: Id }>) {
  const guestDevice = call.shortText('device_id') || refuse('缺少设备标识')
  const known = call.store.first(members, { guestDevice })
  if (!known) call.limitAddress('guests', NEWCOMERS_AN_HOUR)
  const member = known ?? newMember(call.store, { guestDevice, nickname: '游客' })
  return { ...memberRecord(member), token: call.backend.tokens.issue({ kind: 'member', id: member.id }) }
}

function noteConsent(call: Call, type: string, version: string, member?: Member) {
  if (!type || !version) refuse('缺少协议名称或版本')
  call.limitAddress('consents', NEWCOMERS_AN_HOUR)
  call.store.add(consents, { type, version, memberId: member?.id })
}

function notePlace(call: Call<{ city_code?: string; district_code?: string }>) {
  call.store.change(members, call.member.id, { lastPlace: placeOf(call) ?? refuse('缺少位置') })
}

/** Few for both together; more for either alone, which only counts where an account hasn't been logged into before. */
const FOR_AN_ACCOUNT_FROM_AN_ADDRESS = 10
const FOR_AN_ACCOUNT = 100
const FROM_AN_ADDRESS = 50

interface Password {
  username?: string
  phone?: string
  mobile?: string
  password?: string
}

/** Accounts with a password: the same answer for an unknown name and a wrong password. */
function withPassword<Account extends { id: number | string; passwordHash: string; phone?: string }, Result>(
  asked: (call: Call<Password>) => Account | Account[] | undefined,
  enter: (call: Call<Password>, account: Account) => Result,
) {
  return waitFor(async (call: Call<Password>) => {
    const accounts = [asked(call) ?? []].flat() as Account[]
    // Whatever it is called by, an account is the same.
    const name = `${call.context.req.path} ${accounts.map(({ id }) => `#${id}`).join() || call.text('username', 'phone', 'mobile')}`
    const from = `from ${call.address}`
    const { guesses } = call.backend
    // Whoever has proven the account's number on this phone has tries of their own, also beside a stranger in their shop's network.
    const ownPhone = call.maybeMember?.phone
    const isOwner = ownPhone !== undefined && accounts.some(({ phone }) => phone === ownPhone)
    const there = `${name} ${isOwner ? 'by its owner' : from}`
    const atHome: [who: string, most: number] = [there, FOR_AN_ACCOUNT_FROM_AN_ADDRESS]
    // Wrong passwords elsewhere lock nobody out where they are at home. The address comes first: refused there, invented names can't push what is known of others out of the memory.
    const tries: typeof atHome[] = isOwner || guesses.isKnown(there) ? [atHome] : [[from, FROM_AN_ADDRESS], atHome, [name, FOR_AN_ACCOUNT]]
    for (const [who, most] of tries) guesses.note(who, most)
    for (const account of accounts) {
      if (!await verifyPassword(call.text('password'), account.passwordHash)) continue
      for (const [who] of tries) guesses.takeBack(who)
      // Of several accounts that are called alike, each would clear the way to the others' passwords.
      if (accounts.length === 1) guesses.clear(there)
      guesses.remember(there)
      return account
    }
    return refuse('账号或密码错误')
  }, enter)
}

const phoneOf = (call: Call<Password>) => call.text('phone', 'mobile', 'username')

function merchantAsked(call: Call<Password>): Merchant | Stranger | Stranger[] | undefined {
  const { store } = call
  const name = call.text('username', 'phone')
  return store.first(merchants, { username: name }) ?? store.first(merchants, { phone: name }) ?? applicantAsked(store, name) ?? staffAsked(store, name)
}

/** Somebody whose password is right, but opens no shop. */
interface Stranger { id: string; passwordHash: string; whyClosed: string }

/** A shop's staff have a door of their own. */
const staffAsked = (store: Store, phone: string): Stranger[] =>
  store.all(staff, { phone, removedAt: null }).map(({ id, passwordHash }) => ({ id: `staff ${id}`, passwordHash, whyClosed: '这是员工账号，请点“员工登录”' }))

/** Who applied for a shop has chosen a login, which opens nothing yet. */
function applicantAsked(store: Store, name: string): Stranger | undefined {
  const last = (asked: { username: string } | { contactPhone: string }) => store.first(entryApplications, { ...asked, standing: ['pending', 'rejected'] }, '-id')
  const { id, passwordHash, standing, reason } = last({ username: name }) ?? last({ contactPhone: name }) ?? {}
  if (!id || !passwordHash) return undefined
  return { id: `applicant ${id}`, passwordHash, whyClosed: standing === 'pending' ? '入驻申请还在审核，通过后就能登录' : `入驻申请未通过：${reason}` }
}

/** The shop's login alone: many hands know its password, and none of them should read or spend what its owner has. */
function loginMerchant({ backend, store }: Call, merchant: Merchant | Stranger) {
  if ('whyClosed' in merchant) refuse(merchant.whyClosed)
  const shop = store.find(shops, merchant.shopId) ?? refuse('商家不存在')
  return {
    token: backend.tokens.issue({ kind: 'merchant', id: merchant.id }),
    id: shop.id,
    business_id: shop.id,
    name: shop.name,
    business_name: shop.name,
    business_type: shop.type,
    city_code: cityOf(shop.districtCode),
    district_code: shop.districtCode,
    logo: shop.logo,
    phone: merchant.phone,
    contact_phone: merchant.phone,
  }
}

function loginStaff(call: Call, { id, name, phone, shopId, staffCode, active }: Staff) {
  if (!active) refuse('账号已停用')
  return {
    token: call.backend.tokens.issue({ kind: 'staff', id }),
    staff: { id, name, phone, business_id: shopId, business_name: call.store.find(shops, shopId)?.name, staff_code: staffCode },
  }
}

function loginPartner(call: Call, partner: Partner) {
  if (!partner.active) refuse('账号已停用')
  return loginAccount(call, 'partner', partnerProfile(call.store, partner))
}

function loginEmployee(call: Call, employee: Employee) {
  if (!employee.active) refuse('账号已停用')
  return loginAccount(call, 'employee', employeeProfile(call.store, employee))
}

/** The profile also stands under the name of its kind, where the phone looks for it first. */
const loginAccount = (call: Call, kind: Extract<IdentityKind, 'partner' | 'employee'>, profile: { id: number }) =>
  ({ token: call.backend.tokens.issue({ kind, id: profile.id }), ...profile, [kind]: profile })
