/** What a shop's own pages ask of the backend, always as its merchant. Replies come back as they are: the page tests them. */
import { TIMED_OUT, uploadFile } from '@/platform/request'
import type { Reply } from '@/types/reply'
import type { Id } from '@/types/id'
import { apiClient, REQUEST_TIMEOUT, type Fields, type Method } from './client'
import { authStore } from '@/utils/identity/auth'
import { appConfig } from '@/utils/config'
import { apiEndpoints as at } from '@/utils/endpoints'

type AnyCase = Method | Lowercase<Method>

type UploadReply = Reply<{ url?: string }>

const requestMerchant = <Data>(path: string, method: AnyCase = 'POST', data: Fields = {}) =>
  apiClient.requestMerchant<Data>(path, method.toUpperCase() as Method, data)
const get = <Data>(path: string, query?: Fields) => requestMerchant<Data>(path, 'GET', query)
const post = <Data>(path: string, data?: Fields) => requestMerchant<Data>(path, 'POST', data)
const remove = (path: string) => requestMerchant(path, 'DELETE')

interface Upload { path: string; filePath: string; formData: Fields; timeout?: number; failure: (httpStatus: number) => string }

async function upload({ path, failure, ...file }: Upload): Promise<UploadReply> {
  const { statusCode, data } = await uploadFile({
    ...file,
    url: appConfig.apiBaseUrl + path,
    headers: { token: authStore.getMerchantToken() || authStore.getLegacyToken() || '' },
  })
  if (statusCode !== 200) throw failure(statusCode)
  try {
    return JSON.parse(data) as UploadReply
  } catch {
    throw '解析响应失败'
  }
}

export const merchantApi = {
  requestMerchant,
  requestMerchantJson: post,
  requestQuorvex: <Data>(path: string, method: AnyCase = 'GET', data?: Fields) => requestMerchant<Data>(path, method, data),
  /** With a method as above, or with the fields of a GET alone. */
  requestNew: <Data>(path: string, ...[first, data]: [method: AnyCase, data?: Fields] | [query?: Fields]) =>
    typeof first === 'string' ? requestMerchant<Data>(path, first, data) : get<Data>(path, first),
  getQuorvexApiBaseUrl: () => appConfig.apiBaseUrl,

  checkApplyStatus: <Data>(query: Fields) => get<Data>('/api/quorvex-business/check-apply-status', query),
  getBusinessCategory: <Data>(query?: Fields) => get<Data>('/api/quorvex-business/categories', query),
  submitApply: <Data>(application: Fields) => post<Data>('/api/quorvex-business/apply', application),

  getMerchantNoticeList: <Data>(query?: Fields) => get<Data>(at.merchantNoticeList, query),
  sendMerchantNotice: <Data>(notice: Fields) => post<Data>(at.merchantNoticeSend, notice),
  getMerchantSentMessages: <Data>(query?: Fields) => get<Data>('/api/merchant-notice/sent', query),
  getMerchantSentMessageDetail: <Data>(id: Id) => get<Data>(`/api/merchant-notice/sent/${id}`),
  deleteMerchantNotice: (id: Id) => remove(`/api/merchant-notice/sent/${id}`),

  getMerchantCsSessions: <Data>(query?: Fields) => get<Data>('/api/merchant-cs/sessions', query),
  getMerchantCsUnreadCount: () => get<{ count: number }>('/api/merchant-cs/unread-count'),
  getMerchantCsMessages: <Data>(sessionId: Id, query?: Fields) => get<Data>(`/api/merchant-cs/sessions/${sessionId}/messages`, query),
  sendMerchantCsMessage: <Data>(session_id: Id, content: string) => post<Data>('/api/merchant-cs/send', { session_id, content }),
  markCsRead: (session_id: Id) => post('/api/merchant-cs/read', { session_id }),
  deleteMerchantCsSession: (id: Id) => remove(`/api/merchant-cs/sessions/${id}`),
  sendCouponToMember: <Data>(session_id: Id, coupon_id: Id, member_id: Id) =>
    post<Data>('/api/merchant-cs/send-coupon', { session_id, coupon_id, member_id }),

  locateDistrict: <Data>(longitude: number, latitude: number) => get<Data>(at.locateDistrict, { longitude, latitude }),

  /** `bucketType` says how long the file is kept: "long" for what a product shows, "temp" for what is only read. */
  uploadAiProductFile: (filePath: string, bucketType = 'temp') => upload({
    path: '/api/ai-product/upload-file',
    filePath,
    formData: { bucketType },
    timeout: REQUEST_TIMEOUT,
    failure: status => `上传失败(HTTP ${status})`,
  }).catch(error => { throw error === TIMED_OUT ? '上传超时，请检查网络后重试' : error }),
  uploadImage: (filePath: string, type = 'business') => upload({ path: at.uploadImage, filePath, formData: { type }, failure: () => '上传失败' }),
}
