/** The identities that are logged in on this phone: one token and one profile for each kind. */
import { emit } from '@/platform/events'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { IdentityKind, IdentityProfiles, MemberInfo } from '@/types/identity'
import { logger } from '@/utils/log'

export const IDENTITY_TYPES = {
  MEMBER: 'member',
  MERCHANT: 'merchant',
  PARTNER: 'partner',
  EMPLOYEE: 'employee',
  STAFF: 'staff',
} as const satisfies Record<string, IdentityKind>

type Token = string | number | null | undefined
export interface Identity<Kind extends IdentityKind = IdentityKind> { type: Kind; token: string; info: IdentityProfiles[Kind] | null }

/** The order in which the current identity is chosen. */
const kinds = Object.values(IDENTITY_TYPES)
const tokenKey = (kind: IdentityKind) => `${kind}Token`
const infoKey = (kind: IdentityKind) => `${kind}Info`

/** Plain keys that a login writes beside its own. */
const sideKeys: Partial<Record<IdentityKind, string[]>> = { member: ['token'], staff: ['staff_info'], merchant: ['memberAlong'] }

const PREFIX = 'B64:'
const log = logger('utils/auth-v2')

export function encodeStoredValue(text: string): string {
  if (!text) return text
  if (/\p{Surrogate}/u.test(text)) {
    log.error('[base64Encode] 编码失败:', 'unpaired surrogate')
    return text
  }
  const bytes = new TextEncoder().encode(text)
  return PREFIX + btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
}

/** Reads the encoded form, even when it was escaped or broken into lines on its way; anything else passes unchanged. */
function decodeStoredValue<T>(value: T): T | string {
  if (typeof value !== 'string' || !value.startsWith(PREFIX)) return value
  const encoded = value.slice(PREFIX.length)
  try {
    const bytes = Uint8Array.from(atob(cleanBase64(encoded)), char => char.charCodeAt(0))
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch (error) {
    log.error('[base64Decode] 解码失败:', error)
    return encoded
  }
}

const entities: [string, string][] = [
  ['&amp;', '&'], ['&lt;', '<'], ['&gt;', '>'], ['&quot;', '"'], ['&#43;', '+'], ['&#47;', '/'], ['&#61;', '='],
]

function cleanBase64(text: string) {
  const plain = entities.reduce((result, [entity, char]) => result.replaceAll(entity, char), text.replace(/\s/g, ''))
  const clean = plain.replace(/[^A-Za-z0-9+/=]/g, '')
  return clean.padEnd(Math.ceil(clean.length / 4) * 4, '=')
}

function saveIdentity<Kind extends IdentityKind>(kind: Kind, token: Token, info?: IdentityProfiles[Kind] | null) {
  if (token) setStorage(tokenKey(kind), encodeStoredValue(String(token)))
  if (!info || typeof info !== 'object') return
  try {
    setStorage(infoKey(kind), encodeStoredValue(JSON.stringify(info)))
  } catch (error) {
    log.error('[AuthV3] 存储', kind, '信息失败:', error)
  }
}

function readIdentityToken(kind: IdentityKind): string | null {
  const token = getStorage<string>(tokenKey(kind))
  return token ? String(decodeStoredValue(token)) : null
}

function readIdentityInfo<Kind extends IdentityKind>(kind: Kind): IdentityProfiles[Kind] | null {
  const stored = getStorage<string | IdentityProfiles[Kind]>(infoKey(kind))
  if (!stored) return null
  if (typeof stored !== 'string') return stored
  if (stored.startsWith(PREFIX)) {
    try {
      return JSON.parse(String(decodeStoredValue(stored)))
    } catch (error) {
      log.error('[AuthV3] 解密', kind, '信息失败:', error)
    }
  }
  try {
    return JSON.parse(stored)
  } catch {
    log.error('[AuthV3] 解析', kind, '信息失败(旧格式):')
    return null
  }
}

function forget(kind: IdentityKind) {
  for (const key of [tokenKey(kind), infoKey(kind), ...sideKeys[kind] ?? []]) removeStorage(key)
}

function removeIdentity(kind: IdentityKind) {
  if (kind === 'merchant') takeMemberAlong()
  forget(kind)
  // The login page writes it before the login.
  if (kind === 'employee') removeStorage('employeeType')
  emit('identity-changed', kind)
}

function login<Kind extends IdentityKind>(kind: Kind, token: Token, info?: IdentityProfiles[Kind] | null) {
  if (!kinds.includes(kind)) return
  // A full storage would keep the former person's otherwise, for the next start.
  if (token && String(token) !== readIdentityToken(kind)) forget(kind)
  saveIdentity(kind, token, info)
  if (kind === 'member' && token) setStorage('token', token)
  if (kind === 'staff' && info) setStorage('staff_info', JSON.stringify(info))
  emit('identity-changed', kind)
}

/** A resident's own login that came with that of their shop, and whose it replaced. */
interface MemberAlong { id?: number; before?: { token: string | null; info: MemberInfo | null } }

/** With a merchant comes the resident who they are. Unless they were here before, their login goes again with the shop's. */
function bringMember(token: string, info: MemberInfo) {
  const former = { token: readIdentityToken('member'), info: readIdentityInfo('member') }
  const id = profileId(info)
  login('member', token, info)
  if (former.token && profileId(former.info) === id) return
  const before = former.token && !former.info?.is_guest ? former : undefined
  setStorage('memberAlong', encodeStoredValue(JSON.stringify({ id, before } satisfies MemberAlong)))
}

/** Many hands hold a shop's phone: its owner's private login doesn't stay on it, and somebody else's comes back. */
function takeMemberAlong() {
  const stored = getStorage<string>('memberAlong')
  if (!stored) return
  const { id, before } = JSON.parse(decodeStoredValue(stored)) as MemberAlong
  if (profileId(readIdentityInfo('member')) !== id) return
  if (before) login('member', before.token, before.info)
  else removeIdentity('member')
}

const logout = () => kinds.forEach(removeIdentity)
const isLoggedIn = (kind: IdentityKind) => Boolean(readIdentityToken(kind))

function getCurrentIdentity(): Identity | null {
  const type = kinds.find(isLoggedIn)
  return type ? { type, token: readIdentityToken(type)!, info: readIdentityInfo(type) } : null
}

const getToken = () => getCurrentIdentity()?.token ?? null

export const authStore = {
  IDENTITY_TYPES,

  loginMember: (token?: Token, info?: MemberInfo | null) => login('member', token, info),
  bringMember,
  loginMerchant: (token?: Token, info?: IdentityProfiles['merchant'] | null) => login('merchant', token, info),
  loginPartner: (token?: Token, info?: IdentityProfiles['partner'] | null) => login('partner', token, info),
  loginEmployee: (token?: Token, info?: IdentityProfiles['employee'] | null) => login('employee', token, info),
  loginStaff: (token?: Token, info?: IdentityProfiles['staff'] | null) => login('staff', token, info),

  logoutMember: () => removeIdentity('member'),
  logoutMerchant: () => removeIdentity('merchant'),
  logoutPartner: () => removeIdentity('partner'),
  logoutEmployee: () => removeIdentity('employee'),
  logoutStaff: () => removeIdentity('staff'),

  getMemberToken: () => readIdentityToken('member'),
  getMerchantToken: () => readIdentityToken('merchant'),
  getPartnerToken: () => readIdentityToken('partner'),
  getEmployeeToken: () => readIdentityToken('employee'),
  getStaffToken: () => readIdentityToken('staff'),

  getMemberInfo: () => readIdentityInfo('member'),
  getMerchantInfo: () => readIdentityInfo('merchant'),
  getPartnerInfo: () => readIdentityInfo('partner'),
  getEmployeeInfo: () => readIdentityInfo('employee'),
  getStaffInfo: () => readIdentityInfo('staff'),

  isMemberLoggedIn: () => isLoggedIn('member'),
  isMerchantLoggedIn: () => isLoggedIn('merchant'),
  isPartnerLoggedIn: () => isLoggedIn('partner'),
  isEmployeeLoggedIn: () => isLoggedIn('employee'),
  isStaffLoggedIn: () => isLoggedIn('staff'),

  /** Changes fields of the member's profile; the token stays. */
  setMemberInfo: (fields: MemberInfo) => saveIdentity('member', null, { ...readIdentityInfo('member'), ...fields }),

  login,
  logout,
  /** Ends the login of one kind, with all keys that go with it. */
  logoutIdentity: removeIdentity,

  getToken,
  isLoggedIn: () => kinds.some(isLoggedIn),
  getCurrentIdentity,

  /** The plain `token` key, which older logins wrote, else the current identity's token. */
  getLegacyToken: (): string | null => String(decodeStoredValue(getStorage<string>('token') ?? '')) || getToken(),
}

/** The id of a stored member's profile, whichever login stored it. */
export const profileId = (info: MemberInfo | null): number | undefined => info?.id || info?.mid || info?.member_id || undefined

/** The id of the member who is logged in: `mid` alone outlives a logout. */
export function actingMemberId(): number | string | undefined {
  if (!authStore.isMemberLoggedIn()) return undefined
  return profileId(authStore.getMemberInfo()) ?? (getStorage<number | string>('mid') || undefined)
}

/** By what WeChat knows the member who is logged in; the plain key outlives a logout. */
export const actingOpenid = (): string => authStore.isMemberLoggedIn() ? authStore.getMemberInfo()?.openid ?? '' : ''

/** The id of the shop whose merchant is logged in. */
export function actingBusinessId(): number | undefined {
  const info = authStore.getMerchantInfo()
  return info?.id || info?.business_id || info?.bid || undefined
}
