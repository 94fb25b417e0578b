/** The gateway to the backend's JSON API: who asks, what every request carries, what an expired login does. */
import { emit } from '@/platform/events'
import { type Fields, type Method, request as sendRequest } from '@/platform/request'
import { removeStorage } from '@/platform/storage'
import type { Answered, AskerOf, Asking, ReplyTo } from '@/types/call'
import type { IdentityKind } from '@/types/identity'
import type { Reply } from '@/types/reply'
import { appConfig } from '@/utils/config'
import { actingBusinessId, authStore } from '@/utils/identity/auth'
import { markCouponClaimed } from '@/utils/member/claimed-coupons'
import { isSwitchedOn } from '@/utils/privacy-switches'
import { eitherSucceeded } from '@/utils/reply'
import { noteWrite } from './changes'
import { isReply, withIntent } from './intents'
import { noticingOutage } from './outage'
import { chooseToken, isTokenExpired, noteEnded, noteMissing } from './tokens'

export const REQUEST_TIMEOUT = 30000
const LOGIN_EXPIRED = '登录已过期，请重新登录'

/** Every request also goes to a second backend, for developers who compare the two. */
const isDual = () => appConfig.apiMode === 'dual'

/** The fields that every request carries; they replace a caller's own. */
export const withSiteFields = (data: Fields): Fields => ({ ...data, aid: appConfig.siteId, appid: appConfig.miniProgram.appId })

/** A token that may still be good, or none. Throws when the login that is asked for has expired. */
function validToken(path: string, as?: IdentityKind): string {
  for (;;) {
    const { token = '' } = chooseToken(path, as) ?? {}
    if (!token || !isTokenExpired(token)) return token
    goOnWithout(token, path, as)
  }
}

/** Ends a login that is over. The next one at hand will do, unless this was the one that is asked for. */
function goOnWithout(token: string, path: string, as?: IdentityKind) {
  const choice = chooseToken(path, as)
  // There may be a new login since the call was sent.
  if (choice?.token !== token) return
  endLogin(choice.kind)
  if (choice.asked || !chooseToken(path, as)) askForLogin(choice.kind)
}

function endLogin(kind: IdentityKind) {
  noteEnded(kind)
  authStore.logoutIdentity(kind)
  if (kind === 'member') for (const key of ['member_token', 'member_info']) removeStorage(key)
}

function askForLogin(kind: IdentityKind): never {
  emit('token-expired')
  emit('token-expired-fallback', kind)
  throw LOGIN_EXPIRED
}

/**
 * A call as a resident, or whoever the path asks for; `as` names the one who acts, whoever else is logged in.
 * Succeeds with the reply whatever the HTTP status; fails with a text.
 */
export async function request<Data = unknown>(path: string, method: Method = 'GET', data: Fields = {}, as?: IdentityKind): Promise<Reply<Data>> {
  const token = validToken(path, as)
  const reply = await exchange<Data>(path, method, withSiteFields(data), token, method === 'POST' ? 'json' : 'form')
  if (reply.login_over && token) {
    goOnWithout(token, path, as)
    return request(path, method, data, as)
  }
  heedMissing(reply, token ? undefined : as)
  if (reply.may_appeal) emit('may-appeal')
  rememberClaim(path, data, reply)
  return reply
}

/** A call as the merchant who is logged in, for their own shop unless the caller names another. */
async function requestMerchant<Data>(path: string, method: Method, data: Fields = {}): Promise<Reply<Data>> {
  const token = authStore.getMerchantToken() ?? ''
  // Two refusals would compare well and say nothing.
  if (isDual() && token && isTokenExpired(token)) goOnWithout(token, '', 'merchant')
  const body = withSiteFields(data)
  body.business_id ||= actingBusinessId()
  return heeding('merchant', token, await exchange<Data>(path, method, body, token, method === 'POST' || method === 'PUT' ? 'json' : 'form'))
}

/** For calls that only one kind of login may make. Throws when the backend says that this one is over. */
export function heeding<Answer extends Reply>(kind: IdentityKind, token: string, reply: Answer): Answer {
  if (reply.login_over) goOnWithout(token, '', kind)
  heedMissing(reply, token ? undefined : kind)
  return reply
}

/** Whoever opened a workspace by its address is led to its login; `asker` is whose it is, where the call went out without one. Residents are asked by their pages. */
function heedMissing({ code, login_missing }: Reply, asker?: IdentityKind) {
  const kind = code === 401 && asker !== 'member' && asker || login_missing
  if (!kind) return
  noteMissing(kind)
  emit('login-missing', kind)
}

/** Who has switched recommendations off is offered what everybody is. */
const taste = (): Record<string, string> => isSwitchedOn('recommendation') ? {} : { Personalized: 'no' }

/** What the app tells by itself, such as each page that was opened: twice it does no harm, and unanswered it would push an order out of what is remembered. */
const isReport = (path: string) => /^\/api\/(behavior|chat-suggestion)\//.test(path)

async function exchange<Data>(path: string, method: Method, data: Fields, token: string, encoding: 'json' | 'form') {
  const send = async (headers: Record<string, string>) => {
    const message = { method, data, encoding, headers: { token: token.replaceAll('\0', ''), ...taste(), ...headers }, timeout: REQUEST_TIMEOUT }
    const { data: reply } = await noticingOutage(isDual()
      ? (await import('./dual-request')).dualRequest<Reply<Data>>(path, message)
      : sendRequest<Reply<Data>>({ ...message, url: appConfig.apiBaseUrl + path }))
    return reply
  }
  const reply = method === 'GET' || isReport(path) ? await send({}) : await noteWrite(path, withIntent([path, method, data], token, send))
  // An empty body, or a page from a server in between, has no fields to test: a refusal without words.
  if (!isReply(reply)) return {}
  // Pages know one kind of nothing.
  reply.data ??= undefined
  return reply
}

function rememberClaim(path: string, data: Fields, reply: Reply) {
  if (!path.includes('/cash-balance/claim') && !path.includes('/coupon/receive')) return
  if (eitherSucceeded(reply)) markCouponClaimed((data.couponId || data.coupon_id) as string | number | undefined)
}

const asResident = <Of extends Method>(method: Of) =>
  <const Path extends string>(path: Answered<Of, Path>, ...[fields, as]: Asking<Of, Path, [as?: AskerOf<Of, Path>]>) =>
    request(path, method, fields as Fields, as as IdentityKind) as Promise<ReplyTo<Of, Path>>

const asMerchant = <Of extends Method>(method: Of) =>
  <const Path extends string>(path: Answered<Of, Path, 'merchant'>, ...[fields]: Asking<Of, Path>) =>
    requestMerchant(path, method, fields as Fields) as Promise<ReplyTo<Of, Path>>

export const apiGet = asResident('GET')
export const apiPost = asResident('POST')
export const apiPut = asResident('PUT')
export const apiDelete = asResident('DELETE')

export const merchantGet = asMerchant('GET')
export const merchantPost = asMerchant('POST')
export const merchantPut = asMerchant('PUT')
export const merchantDelete = asMerchant('DELETE')
