import { beforeEach, expect, test, vi } from 'vitest'
import { authStore } from '@/utils/identity/auth'
import { merchantApi } from './merchant'

interface Sent { body: BodyInit | undefined; token: string }
let sent: Sent
let answer: () => Response | Promise<Response>

beforeEach(() => {
  answer = () => new Response('{"status":1,"data":{"url":"/a.jpg"}}')
  vi.stubGlobal('fetch', async (_address: string, init?: RequestInit) => {
    if (!init) return new Response('a picture')
    sent = { body: init.body!, token: new Headers(init.headers).get('token')! }
    return answer()
  })
  return () => vi.unstubAllGlobals()
})

test('an upload carries the file and its kind, as the merchant or as whoever is there', async () => {
  authStore.loginMember('member-token')
  await expect(merchantApi.uploadImage('blob:1')).resolves.toMatchObject({ status: 1, data: { url: '/a.jpg' } })
  expect(sent.token).toBe('member-token')
  authStore.loginMerchant('merchant-token')
  await merchantApi.uploadAiProductFile('blob:1', 'long')
  expect(sent.token).toBe('merchant-token')
  const form = sent.body as FormData
  expect([form.get('bucketType'), await (form.get('file') as File).text()]).toEqual(['long', 'a picture'])
})

test.each<[string, typeof answer, image: string, aiFile: string]>([
  ['an error of the server', () => new Response('{}', { status: 500 }), '上传失败', '上传失败(HTTP 500)'],
  ['a page instead of a reply', () => new Response('<html>'), '解析响应失败', '解析响应失败'],
  ['no answer in time', () => Promise.reject(new DOMException('', 'TimeoutError')), '请求超时', '上传超时，请检查网络后重试'],
])('an upload fails by %s', async (_, given, image, aiFile) => {
  answer = given
  await expect(merchantApi.uploadImage('blob:1')).rejects.toBe(image)
  await expect(merchantApi.uploadAiProductFile('blob:1')).rejects.toBe(aiFile)
})
