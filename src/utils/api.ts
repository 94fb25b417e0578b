/** One small function for each server operation that several pages share. */
import type { Contract } from '@/legal/contracts'
import { type Fields, request as send, type RequestOptions, uploadFile } from '@/platform/request'
import type { Answered, FieldsOf, ReplyTo } from '@/types/call'
import type { Id } from '@/types/id'
import type { IdentityKind } from '@/types/identity'
import { apiEndpoints as at, type EndpointKey } from '../shared/endpoints'
import { apiGet, apiPost, heeding, REQUEST_TIMEOUT, withSiteFields } from './api/client'
import { withIntent } from './api/intents'
import { chooseToken } from './api/tokens'
import { appConfig } from './config'
import { authStore } from './identity/auth'
import { isSwitchedOn } from './privacy-switches'
import { succeeded } from './reply'

export { apiDelete, apiGet, apiPost, apiPut, merchantDelete, merchantGet, merchantPost, merchantPut } from './api/client'

/** The path of one record: the endpoint's base, the id, and what follows it. */
export const recordPath = <Key extends EndpointKey, Rest extends string = ''>(key: Key, id: Id, rest?: Rest) =>
  `${at[key].replace(/\/$/, '')}/${encodeURIComponent(id)}${rest ?? ''}` as `${Bare<typeof at[Key]>}/${string}${Rest}`
type Bare<Path> = Path extends `${infer Base}/` ? Base : Path & string

// The app itself

export const checkVersion = (current_version: string, platform = 'android') =>
  apiGet(at.checkVersion, { current_version, platform })
/** The member's own record, whoever else is logged in on their phone. */
export const getUserInfo = () => apiGet(at.userInfo, {}, 'member')
export const getAnnouncements = (near?: Fields) => apiGet(at.announcements, near)
export const getQuickEntries = () => apiGet(at.quickEntries)
export const submitConsent = (body: Fields) => apiPost(at.authConsent, body)

// Legal texts

/** The server's text of a contract or policy, if it has one. */
export async function fetchContract(type: string): Promise<Contract | undefined> {
  const reply = await apiGet(`/api/contract/content/${encodeURIComponent(type)}`)
  return succeeded(reply) && reply.data?.content ? reply.data : undefined
}

// Shops and products

export const fetchMerchantDetail = (id: Id) => apiGet(recordPath('merchantDetail', id))
export const getProductDetail = (id: Id) => apiGet(recordPath('productDetail', id))
export const getTechnicianList = (query: { business_id?: Id }) => apiGet(at.technicianList, query)

// Districts

export const fetchDistrictByLocation = (longitude: number, latitude: number) =>
  apiGet(at.locateDistrict, { longitude, latitude })
export const getProvinces = () => apiGet(at.districtProvinces)
export const getCities = (adcode: Id) => apiGet(at.districtCities, { adcode })
export const getDistricts = (adcode: Id) => apiGet(at.districtDistricts, { adcode })

// Coupons and red packets

export const claimCashCoupon = (couponId: Id) => apiPost(at.cashClaim, { couponId })
export const receiveCoupon = (coupon_id: Id) => apiPost(at.couponReceive, { coupon_id })
export const getLuckyBag = ({ lat, lng }: { lat?: number; lng?: number } = {}) =>
  apiGet(at.recommendEngineLuckyBag, { lat, lng })

/** The chat has always said "click" and "claim". */
type RecommendAction = 'viewed' | 'clicked' | 'claimed' | 'click' | 'claim'
type RecommendChannel = 'plaza' | 'lucky_bag' | 'payment_success' | 'suggestion' | 'fixed_guide' | 'announcement'

/** Fire and forget: tells the recommendations how an offer fared, unless its reader wants nothing of the kind told. */
export async function sendRecommendEngineFeedback(coupon_id: Id | undefined, action: RecommendAction, channel: RecommendChannel = 'plaza') {
  const member_id = authStore.getMemberInfo()?.id
  if (!member_id || !coupon_id || !isSwitchedOn('tracking')) return
  await apiPost(at.recommendEngineFeedback, { member_id, coupon_id, action, channel }).catch(() => {})
}

// Merchants, staff and their reports

export const businessLogin = (username: string, password: string) => apiPost(at.quorvexBusinessLogin, { username, password })

// Calls that go around the client

/** The member's login: sent as it is, even with an expired token in store. */
export async function appLogin(fields: Fields) {
  const { data } = await send<ReplyTo<'POST', '/api/auth/app-login'>>({
    url: appConfig.apiBaseUrl + at.login,
    method: 'POST',
    data: withSiteFields(fields),
    headers: { token: authStore.getMemberToken() || authStore.getLegacyToken() || '' },
    timeout: REQUEST_TIMEOUT,
  })
  return data || {}
}

/** Sends a photo of a document for a payment-collection application; `as` names who applies for somebody else. */
export async function uploadWechatPayMedia(filePath: string, type: string, as?: IdentityKind) {
  const { data: text } = await uploadFile({
    url: `${appConfig.apiBaseUrl}/api/wechat-pay-media/upload`,
    filePath,
    formData: { type },
    headers: { Authorization: `Bearer ${as ? chooseToken('', as)?.token ?? '' : authStore.getLegacyToken() || authStore.getMemberToken() || ''}` },
  })
  const reply = JSON.parse(text) as ReplyTo<'POST', '/api/wechat-pay-media/upload'>
  if (reply.status !== 1 || !reply.data?.media_id) throw new Error(reply.msg || '微信媒体上传失败')
  return { media_id: reply.data.media_id, type: reply.data.type }
}

/** Staff calls keep the base that was current when the app started. */
const staffApiBase = appConfig.apiBaseUrl

/** Nothing is told of the phone or the site. */
async function staffCall<Answer>(path: string, options: Partial<RequestOptions>) {
  const { data } = await send<Answer>({ url: staffApiBase + path, ...options })
  return data
}

/** A call as the staff member who is logged in. */
export async function staffGet<const Path extends string>(path: Answered<'GET', Path>) {
  const token = authStore.getStaffToken() ?? ''
  return heeding('staff', token, await staffCall<ReplyTo<'GET', Path>>(path, { headers: { 'x-staff-token': token } }))
}

/** The picture of a staff member's code; anybody may ask for it. */
export const staffCodePicture = (id: Id) => staffCall<ReplyTo<'GET', `/api/staff/promo-qrcode/${string}`>>(`/api/staff/promo-qrcode/${id}`, {})

export const staffLogin = (phone: string, password: string) =>
  staffCall<ReplyTo<'POST', '/api/staff/login'>>('/api/staff/login', { method: 'POST', data: { phone, password } satisfies FieldsOf<'POST /api/staff/login'> })

export async function staffVerify(verify_code: string) {
  const token = authStore.getStaffToken() ?? ''
  const data = { verify_code } satisfies FieldsOf<'POST /api/staff/verify'>
  return heeding('staff', token, await withIntent(['staff verify', verify_code], token, intent =>
    staffCall<ReplyTo<'POST', '/api/staff/verify'>>('/api/staff/verify', { method: 'POST', data, headers: { 'x-staff-token': token, ...intent } })))
}
