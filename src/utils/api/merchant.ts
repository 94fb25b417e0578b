/** The files that a shop sends. Replies come back as they are: the page tests them. */
import { type Fields, TIMED_OUT, uploadFile } from '@/platform/request'
import { apiEndpoints as at } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { DataOf } from '@/types/call'
import type { Reply } from '@/types/reply'
import { appConfig } from '@/utils/config'
import { authStore } from '@/utils/identity/auth'
import { succeeded } from '@/utils/reply'
import { REQUEST_TIMEOUT } from './client'

type UploadReply = Reply<Partial<DataOf<'POST /api/upload/image'>>>

interface Upload {
  path: string
  filePath: string
  /** The field of the file. */
  name?: string
  formData: Fields
  timeout?: number
  failure: (httpStatus: number) => string
  /** By default a merchant's, where there is one. */
  token?: string | null
}

async function upload({ path, failure, token = authStore.getMerchantToken() || authStore.getLegacyToken(), ...file }: Upload): Promise<UploadReply> {
  const { statusCode, data } = await uploadFile({
    ...file,
    url: appConfig.apiBaseUrl + path,
    headers: { token: token || '' },
  })
  if (statusCode !== 200) throw failure(statusCode)
  try {
    return JSON.parse(data) as UploadReply
  } catch {
    throw '解析响应失败'
  }
}

export const merchantApi = {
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

/** Goes up as the partner's employee, who fills the shelves of shops. */
export const uploadProductPhoto = (filePath: string) => upload({
  path: furtherEndpoints.aiProductUploadImage, filePath, name: 'image', formData: { bucketType: 'long' }, failure: () => '上传失败', token: authStore.getEmployeeToken(),
})

/** A resident's own picture goes up as theirs, whoever else is logged in on their phone. */
export const uploadAvatar = (filePath: string) =>
  upload({ path: at.uploadImage, filePath, formData: { type: 'avatar' }, failure: () => '上传失败', token: authStore.getMemberToken() })

/** Sends a picture and gives its address; a reply without one is a failure. Documents are kept where only few can see them. */
export async function sendPicture(photo: string, type: 'business' | 'document' = 'business'): Promise<string> {
  const reply = await merchantApi.uploadImage(photo, type)
  if (!succeeded(reply) || !reply.data?.url) throw reply
  return reply.data.url
}
