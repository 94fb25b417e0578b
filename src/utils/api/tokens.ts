/** Which identity a call goes out with, chosen by its path. */
import type { IdentityKind } from '@/types/identity'
import { authStore } from '@/utils/identity/auth'

/** The beginning of a token: it names the account, and is the same at each of its logins. */
export const accountIn = (token: string) => token.slice(0, 16)

interface TokenChoice {
  token: string
  /** Whose token it is. */
  kind: IdentityKind
  /** The path asks for this identity; otherwise its token was only the first one at hand. */
  asked: boolean
}

interface Rule {
  /** The rule holds for a path that contains one of these … */
  paths: string[]
  /** … and none of these. */
  except?: string[]
  kinds: IdentityKind[]
  /** No other identity's token will do. */
  final?: true
  /** When none of the kinds is logged in, any identity's token will do. */
  orAny?: true
}

/** The first rule that holds and has a token decides. */
const rules: Rule[] = [
  { paths: ['/partner-api/', '/partner/'], kinds: ['partner', 'employee'] },
  { paths: ['/employee/', '/employee-api/'], kinds: ['employee'] },
  { paths: ['/staff/'], except: ['/merchant/staff'], kinds: ['staff'] },
  {
    paths: [
      'staff-order-stats', 'pending', 'confirm', 'reject', 'detail', 'merchant-orders', 'merchant-stats', 'business-ranking', 'staff-ranking',
    ].map(action => `/cross-store-order/${action}`),
    kinds: ['merchant'],
  },
  { paths: ['/cross-store-order/'], kinds: ['staff'] },
  { paths: ['/merchant/interaction'], kinds: ['member'] },
  { paths: ['/merchant-posts/'], kinds: ['member'], final: true },
  {
    paths: [
      '/merchant/', '/merchant-api/', '/merchant-payment/', '/merchant-onboarding/', '/merchant-cs/', '/merchant-notice/',
      '/merchant-coupon/', '/merchant-order/', '/merchant-products/', '/rfm/',
    ],
    kinds: ['merchant'],
  },
  {
    paths: [
      '/member/', '/member-api/', '/merchant-member/', '/ugc/', '/coupon/', '/member-notice/', '/member-cs/',
      '/recommend-engine/', '/behavior/', '/business',
    ],
    kinds: ['member'],
    final: true,
    orAny: true,
  },
  { paths: ['/api/payment/'], kinds: ['member'], final: true },
  { paths: ['/api/upload/image'], kinds: ['member', 'merchant'], final: true },
  {
    paths: ['/api/card/templates', '/api/card/purchase', '/api/card/my-cards', '/api/card/qrcode', '/api/card/recharge-plans'],
    kinds: ['member'],
    final: true,
  },
  // What a resident does for themselves, even when a shop is logged in on their phone too.
  {
    paths: [
      '/api/booking/', '/job/', '/api/ugc-service/', '/api/ugc-job/', '/api/auth/location-from-business', '/api/service/order', '/api/food/',
      '/api/cart', '/api/review/', '/api/invite/', '/api/member-onboarding/',
      '/api/ai-chat/', '/api/plaza/', '/api/chat-suggestion/', '/api/quorvex/announcements', '/api/product/', '/api/search',
      '/api/platform-coupon/', '/api/appeal/', '/api/auth/send-bind-sms', '/api/auth/bind-phone', '/api/partner-apply/',
    ],
    kinds: ['member'],
  },
]

const A_DAY = 24 * 3600 * 1000

/** At the app's start a login that ends within a day counts as ended: it would take away what somebody writes. Gives whose it ended; a guest has nothing to log in to. */
export function endOldLogins(): IdentityKind[] {
  return Object.values(authStore.IDENTITY_TYPES).filter(kind => {
    const token = tokenOf(kind)
    if (!token || !isTokenExpired(token, A_DAY)) return false
    const isGuest = kind === 'member' && authStore.getMemberInfo()?.is_guest
    authStore.logoutIdentity(kind)
    return !isGuest
  })
}

const anyKind: IdentityKind[] = ['employee', 'partner', 'merchant', 'member']

function tokenOf(kind: IdentityKind): string | null {
  return {
    member: authStore.getMemberToken,
    merchant: authStore.getMerchantToken,
    partner: authStore.getPartnerToken,
    employee: authStore.getEmployeeToken,
    staff: authStore.getStaffToken,
  }[kind]()
}

/** Whose logins have ended under the open app. */
const ended = new Map<IdentityKind, string>()
export const noteEnded = (kind: IdentityKind) => ended.set(kind, accountIn(tokenOf(kind) ?? ''))
/** Nobody was logged in: what waits below the login is for whoever comes. */
export const noteMissing = (kind: IdentityKind) => { if (!ended.has(kind)) ended.set(kind, '') }
/** Whether the account is logged in again whose login has ended, if there was one, and not another one. */
export const isSameAgain = (kind: IdentityKind) => ['', accountIn(tokenOf(kind) ?? '')].includes(ended.get(kind)!)

function firstToken(kinds: IdentityKind[], asked: boolean): TokenChoice | undefined {
  for (const kind of kinds) {
    const token = tokenOf(kind)
    if (token) return { token, kind, asked }
  }
}

function legacyToken(): TokenChoice | undefined {
  const token = authStore.getLegacyToken()
  if (!token) return undefined
  const kind = authStore.getToken() === token ? authStore.getCurrentIdentity()!.type : 'member'
  return { token, kind, asked: false }
}

/** `as` names the identity that acts; otherwise the path does. */
export function chooseToken(path: string, as?: IdentityKind): TokenChoice | undefined {
  if (as) return firstToken([as], true)
  // The card recharge itself is a member's; longer paths below it are not.
  if (path === '/api/card/recharge') return firstToken(['member'], true)

  for (const rule of rules) {
    const holds = rule.paths.some(part => path.includes(part)) && !rule.except?.some(part => path.includes(part))
    if (!holds) continue
    const choice = firstToken(rule.kinds, true) ?? (rule.orAny && legacyToken())
    if (choice || rule.final) return choice
  }
  return firstToken(anyKind, false) ?? legacyToken()
}

/** Reads `exp` of a JSON Web Token; a token of any other form never expires. `ahead` tells whether it will have within so many ms. */
export function isTokenExpired(token: unknown, ahead = 0): boolean {
  if (!token || typeof token !== 'string') return true
  const parts = token.split('.')
  if (parts.length !== 3) return false
  try {
    const payload = atob(parts[1].replaceAll('-', '+').replaceAll('_', '/').replace(/=+$/, ''))
    const bytes = Uint8Array.from(payload, char => char.charCodeAt(0))
    const { exp } = JSON.parse(new TextDecoder().decode(bytes)) as { exp?: number }
    return Boolean(exp) && exp! * 1000 < Date.now() + ahead
  } catch {
    return false
  }
}
