/*
 * With the API mode set to dual, each client call goes to two stubbed backends. The tests check
 * three results of that: what the caller receives, what the log in dual-request holds, and which
 * differences are reported back to the remote backend. The log is shared by the whole module and
 * is therefore emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { off, on } from '@/platform/events'
import { setStorage } from '@/platform/storage'
import { LOCAL_API_BASE_URL } from '@/utils/config'
import { authStore } from '@/utils/identity/auth'
import { isCouponClaimed } from '@/utils/member/claimed-coupons'
import { apiGet, apiPost, apiPut, merchantDelete, merchantGet } from './client'
import { clearDualLog, getDualLog } from './dual-request'

type Answer = { status?: number; body: unknown } | Error

/** Both backends, and what each was sent. */
function backendsAnswer(remote: Answer, local: Answer) {
  // Requests are kept in the order they were started, the remote one of a pair first. Reports land
  // here as well, so positions hold only as long as the answers before them agreed.
  const sent: { url: string; init: RequestInit }[] = []
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    sent.push({ url, init })
    // Whatever isn't addressed to the local backend gets the remote answer, reports included.
    const answer = url.startsWith(LOCAL_API_BASE_URL) ? local : remote
    if (answer instanceof Error) throw answer
    return new Response(JSON.stringify(answer.body), { status: answer.status ?? 200 })
  })
  return { sent, reports: () => sent.filter(({ url }) => url.endsWith('/api/dev-diff/report')).map(({ init }) => JSON.parse(String(init.body))) }
}

beforeEach(() => {
  setStorage('api_mode', 'dual')
  clearDualLog()
})

// Values may differ freely, except for the HTTP status and `code`; otherwise only the names of the
// fields count. A missing code is noted as null and also shows up as a missing field, hence two
// differences in that row. Codes are compared with their type, so 1 and '1' differ.
test.each<[what: string, remote: Answer, local: Answer, diffs: object[]]>([
  ['other values in the same fields', { body: { status: 1, msg: 'a' } }, { body: { status: 0, msg: 'b' } }, []],
  ['a code that one side lacks', { body: { code: 0 } }, { body: {} }, [
    { field: '业务code', remote: 0, local: null },
    { field: '字段差异', remoteOnly: ['code'], localOnly: [], remoteKeys: ['code'], localKeys: [] },
  ]],
  ['a code of another type', { body: { code: 1 } }, { body: { code: '1' } }, [{ field: '业务code', remote: 1, local: '1' }]],
  ['a field by another name', { body: { status: 1, msg: '', data: 1 } }, { body: { data: 1, status: 1, message: '' } }, [
    { field: '字段差异', remoteOnly: ['msg'], localOnly: ['message'], remoteKeys: ['data', 'msg', 'status'], localKeys: ['data', 'message', 'status'] },
  ]],
  ['another HTTP status', { body: {} }, { body: {}, status: 500 }, [{ field: 'HTTP状态码', remote: 200, local: 500 }]],
  ['a backend that is away', { body: {} }, new TypeError('refused'), [{ field: '网络', remote: '成功', local: '失败' }]],
])('two answers with %s', async (_, remote, local, diffs) => {
  const { reports } = backendsAnswer(remote, local)
  // No row gives an Error as the remote answer, so the cast holds.
  await expect(apiGet('/api/product/list')).resolves.toEqual((remote as { body: unknown }).body)
  expect(getDualLog()).toMatchObject([{ url: '/api/product/list', method: 'GET', match: !diffs.length, diffs }])
  expect(reports()).toMatchObject(diffs.length ? [{ url: '/api/product/list', method: 'GET', diffs }] : [])
})

test('the remote backend decides: its failure is the caller\'s, its claims are remembered', async () => {
  // The local success can't rescue the call: the remote failure is thrown before a claim could be
  // remembered.
  backendsAnswer(new TypeError('refused'), { body: { status: 1 } })
  await expect(apiPost('/api/coupon/receive', { coupon_id: 9 })).rejects.toBe('网络错误')
  expect(isCouponClaimed(9)).toBe(false)
  backendsAnswer({ body: { status: 1 } }, new TypeError('refused'))
  await apiPost('/api/coupon/receive', { coupon_id: 9 })
  expect(isCouponClaimed(9)).toBe(true)
})

test('both are sent the same, in JSON wherever there is a body', async () => {
  const { sent } = backendsAnswer({ body: {} }, { body: {} })
  authStore.loginMerchant('merchant-token', { id: 5 })
  // Outside dual mode this PUT would be a form; here both backends get JSON.
  await apiPut('/api/cart/1', { quantity: 2 })
  expect(sent.map(({ url }) => url)).toEqual(['http://town.test/api/cart/1', `${LOCAL_API_BASE_URL}/api/cart/1`])
  expect(sent[0].init).toMatchObject({ body: sent[1].init.body, headers: sent[1].init.headers })
  expect(JSON.parse(String(sent[0].init.body))).toMatchObject({ quantity: 2, aid: 7 })

  await merchantDelete('/api/merchant-coupon/1')
  // The two PUT answers were alike and caused no report, so the third request is the remote
  // DELETE. It still travels as a form.
  expect(sent[2].init.body).toContain('business_id=5')
})

test('an expired merchant login ends before anything is compared', async () => {
  const { sent } = backendsAnswer({ body: {} }, { body: {} })
  const heard = vi.fn()
  on('token-expired', heard)
  // An `exp` of 1 is one second into 1970. Only in dual mode does a merchant call check this
  // itself; it throws before sending, so nothing goes out and the event is heard once.
  authStore.loginMerchant(`head.${btoa(JSON.stringify({ exp: 1 }))}.sign`)
  await expect(merchantGet('/api/merchant-coupon')).rejects.toBe('登录已过期，请重新登录')
  expect([sent.length, heard.mock.calls.length, authStore.getMerchantToken()]).toEqual([0, 1, null])
  off('token-expired')
})

test('the log keeps the newest 200', async () => {
  backendsAnswer({ body: {} }, { body: {} })
  // The loop runs 201 times, so the entry of product 0 falls out and product 200 stands first.
  for (let i = 0; i <= 200; i++) await apiGet(`/api/product/${i}`)
  expect(getDualLog()).toHaveLength(200)
  expect(getDualLog()[0].url).toBe('/api/product/200')
})
