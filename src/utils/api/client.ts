/** The gateway to the backend's JSON API: who asks, what every request carries, what an expired login does. */
import { emit } from '@/platform/events'
import { request as send, type Fields, type Method } from '@/platform/request'
import { removeStorage } from '@/platform/storage'
import type { IdentityKind } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { chooseToken, isTokenExpired } from './tokens'
import { actingBusinessId, authStore } from '@/utils/identity/auth'
import { markCouponClaimed } from '@/utils/town/claimed-coupons'
import { appConfig } from '@/utils/config'
import { eitherSucceeded } from '@/utils/reply'

export type { Fields, Method }

export const REQUEST_TIMEOUT = 30000
export const LOGIN_EXPIRED = '登录已过期，请重新登录'

const getAppId = () => appConfig.miniProgram.appId
const getApiBaseUrl = () => appConfig.apiBaseUrl
/** Every request also goes to a second backend, for developers who compare the two. */
const isDual = () => appConfig.apiMode === 'dual'

/** The token that a call to `path` goes out with, or an empty text. */
const getToken = (path = '') => chooseToken(path)?.token ?? ''

/** The fields that every request carries; they replace a caller's own. */
export const withSiteFields = (data: Fields): Fields => ({ ...data, aid: appConfig.siteId, appid: getAppId() })

/** A token that is still good, or none. Throws when the login that the path asks for has expired. */
function validToken(path: string): string {
  for (;;) {
    const choice = chooseToken(path)
    if (!choice) return ''
    if (!isTokenExpired(choice.token)) return choice.token

    endLogin(choice.kind)
    if (choice.asked || !chooseToken(path)) askForLogin()
  }
}

function endLogin(kind: IdentityKind) {
  authStore.logoutIdentity(kind)
  if (kind === 'member') for (const key of ['member_token', 'member_info']) removeStorage(key)
}

function askForLogin(): never {
  emit('token-expired')
  emit('token-expired-fallback')
  throw LOGIN_EXPIRED
}

/** A call as a resident, or whoever the path asks for. Succeeds with the reply whatever the HTTP status; fails with a text. */
async function request<Data = unknown>(path: string, method: Method = 'GET', data: Fields = {}): Promise<Reply<Data>> {
  const token = validToken(path)
  const reply = await exchange<Data>(path, method, withSiteFields(data), token, method === 'POST' ? 'json' : 'form')
  rememberClaim(path, data, reply)
  return reply
}

/** A call as the merchant who is logged in, for his own shop unless the caller names another. */
async function requestMerchant<Data = unknown>(path: string, method: Method = 'GET', data: Fields = {}): Promise<Reply<Data>> {
  const token = authStore.getMerchantToken() ?? ''
  // Two refusals would compare well and say nothing.
  if (isDual() && token && isTokenExpired(token)) {
    endLogin('merchant')
    askForLogin()
  }
  const body = withSiteFields(data)
  body.business_id ||= actingBusinessId()
  const inJson = method === 'POST' || method === 'PUT' || method === 'PATCH'
  return exchange<Data>(path, method, body, token, inJson ? 'json' : 'form')
}

async function exchange<Data>(path: string, method: Method, data: Fields, token: string, encoding: 'json' | 'form') {
  const message = { method, data, encoding, headers: { token: token.replaceAll('\0', '') }, timeout: REQUEST_TIMEOUT }
  const { data: reply } = isDual()
    ? await (await import('./dual-request')).dualRequest<Reply<Data>>(path, message)
    : await send<Reply<Data>>({ ...message, url: getApiBaseUrl() + path })
  // An empty body, or a page from a server in between, has no fields to test: a refusal without words.
  return reply && typeof reply === 'object' ? reply : {}
}

export function rememberClaim(path: string, data: Fields, reply: Reply) {
  if (!path.includes('/cash-balance/claim') && !path.includes('/coupon/receive')) return
  if (eitherSucceeded(reply)) markCouponClaimed((data.couponId || data.coupon_id) as string | number | undefined)
}

export const apiClient = {
  request,
  requestMerchant,
  get: <Data>(path: string, data?: Fields) => request<Data>(path, 'GET', data),
  post: <Data>(path: string, data?: Fields) => request<Data>(path, 'POST', data),
  getToken,
  getApiBaseUrl,
  getAppId,
}
