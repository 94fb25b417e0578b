/*
 * These tests drive the real client with only the global fetch stubbed, so they check what goes
 * out on the wire and what a caller gets back. Logins are made through the shared authStore, from
 * which the client then picks its token. Expired or ended logins are observed in two ways: by the
 * events they emit and by who is still logged in afterwards. The tests of repeated changes collect
 * the Idempotency-Key of each request and compare the keys with one another.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { off, on } from '@/platform/events'
import { getStorage, storageKeys } from '@/platform/storage'
import type { IdentityKind } from '@/types/identity'
import { authStore } from '@/utils/identity/auth'
import { isCouponClaimed } from '@/utils/member/claimed-coupons'
import { apiGet, apiPost, apiPut, merchantPost, merchantPut, request } from './client'
import { chooseToken, isTokenExpired } from './tokens'

/** Answers every call with `body` and remembers what was sent. */
function backendAnswers(body: unknown = { status: 1 }, status = 200) {
  // Each call needs a Response of its own, because a body can be read only once.
  const fetched = vi.fn(async (_url: string, _init: RequestInit) => new Response(JSON.stringify(body), { status }))
  vi.stubGlobal('fetch', fetched)
  return {
    // These are getters, so they tell the state at the moment of asking. Destructuring them right
    // after the stub is set would freeze the count at 0 and fail on the missing last call.
    get calls() { return fetched.mock.calls.length },
    get url() { return new URL(fetched.mock.lastCall![0]) },
    get init() { return fetched.mock.lastCall![1] },
    get token() { return (fetched.mock.lastCall![1].headers as Record<string, string>).token },
  }
}

afterEach(() => vi.unstubAllGlobals())

/**
 * Only the middle part carries data. The padding is cut off because JWTs are written without it.
 */
const jwt = (payload: object) => `head.${btoa(JSON.stringify(payload)).replace(/=+$/, '')}.sign`
/**
 * `exp` counts in seconds and Date.now() in milliseconds, hence the division; this token ran out
 * one second before the tests were loaded.
 */
const expired = jwt({ exp: Date.now() / 1000 - 1 })

/**
 * These tokens are no JWTs and so never count as expired, as the 'plain' case below shows.
 */
function logIn(...kinds: IdentityKind[]) {
  for (const kind of kinds) authStore.login(kind, `${kind}-token`)
}

// The order of logins in a row doesn't matter; the path decides who goes first. Each row needs an
// empty login store at its start: an employee left over from the first row would win the second
// one too. An empty text means that the call goes out without a token although somebody is logged
// in.
test.each<[path: string, loggedIn: IdentityKind[], token: string]>([
  ['/api/auth/userinfo', ['member', 'employee'], 'employee-token'],
  ['/api/auth/userinfo', ['member'], 'member-token'],
  ['/api/partner-api/business/1', ['member', 'employee'], 'employee-token'],
  ['/api/merchant/staff/list', ['merchant', 'staff'], 'merchant-token'],
  ['/api/staff/login', ['merchant', 'staff'], 'staff-token'],
  ['/api/cross-store-order/detail', ['merchant', 'staff'], 'merchant-token'],
  ['/api/cross-store-order/detail', ['staff'], 'staff-token'],
  ['/api/cross-store-order/submit', ['merchant', 'staff'], 'staff-token'],
  ['/api/merchant-member/list', ['member', 'merchant'], 'member-token'],
  ['/api/coupon/my-list', ['merchant'], 'merchant-token'],
  ['/api/merchant-posts/list', ['merchant'], ''],
  ['/api/payment/create-order', ['merchant'], ''],
  ['/api/upload/image', ['merchant'], 'merchant-token'],
  ['/api/card/recharge', ['merchant'], ''],
  ['/api/booking/submit', ['member', 'merchant'], 'member-token'],
  ['/api/review/submit', ['merchant'], 'merchant-token'],
  ['/api/district/locate', ['member', 'merchant'], 'merchant-token'],
])('%s with %j logged in carries "%s"', (path, loggedIn, token) => {
  logIn(...loggedIn)
  expect(chooseToken(path)?.token ?? '').toBe(token)
})

test('a token counts as expired only when it says so', () => {
  expect(isTokenExpired(expired)).toBe(true)
  expect(isTokenExpired(jwt({ exp: Date.now() / 1000 + 60 }))).toBe(false)
  expect(isTokenExpired(jwt({}))).toBe(false)
  expect(isTokenExpired('plain')).toBe(false)
})

// The path asks for a member, so the partner's login can't step in. The check comes before the
// request is sent, which is why the backend counts 0 calls.
test('an expired login that the path asks for ends that login alone and is told once', async () => {
  const backend = backendAnswers()
  const heard: string[] = []
  for (const event of ['token-expired', 'token-expired-fallback']) on(event, () => heard.push(event))
  authStore.loginMember(expired)
  logIn('partner')

  await expect(apiGet('/api/coupon/my-list')).rejects.toBe('登录已过期，请重新登录')
  expect(heard).toEqual(['token-expired', 'token-expired-fallback'])
  expect(backend.calls).toBe(0)
  expect(authStore.isMemberLoggedIn()).toBe(false)
  expect(authStore.isPartnerLoggedIn()).toBe(true)
  off('token-expired')
  off('token-expired-fallback')
})

test('a login that the backend knows no more ends as an expired one does; wanting another kind of login ends none', async () => {
  logIn('member', 'merchant')
  // Code 401 alone ends nothing: without `login_over` the reply is handed to the caller like any
  // other.
  backendAnswers({ status: 0, code: 401, msg: '请先登录' })
  await expect(apiGet('/api/coupon/my-list')).resolves.toMatchObject({ msg: '请先登录' })
  expect(authStore.isMemberLoggedIn()).toBe(true)

  const heard = vi.fn()
  on('token-expired-fallback', heard)
  backendAnswers({ status: 0, code: 401, msg: '请先登录', login_over: true })
  // A merchant's token would do for this path too, but the member is the one asked for, so the
  // call fails instead of going on as the merchant.
  await expect(apiGet('/api/coupon/my-list')).rejects.toBe('登录已过期，请重新登录')
  expect([authStore.isMemberLoggedIn(), authStore.isMerchantLoggedIn()]).toEqual([false, true])
  await expect(merchantPut('/api/merchant-coupon/1', { status: 1 })).rejects.toBe('登录已过期，请重新登录')
  expect(heard.mock.calls).toEqual([['member'], ['merchant']])
  off('token-expired-fallback')
})

// Here no particular login is asked for. The employee comes first, is found expired and logged
// out, and the second round of the choice finds the member; the caller notices nothing.
test('an expired token that was only the first at hand makes room for the next', async () => {
  const backend = backendAnswers()
  authStore.loginEmployee(expired)
  logIn('member')
  await apiGet('/api/district/locate')
  expect(backend.token).toBe('member-token')
  expect(authStore.isEmployeeLoggedIn()).toBe(false)
})

test('fields travel as each method wants them, with the site fields on top', async () => {
  const backend = backendAnswers()
  logIn('merchant')
  // Only the shop is given here, and its id 5 is what merchant calls fill in below.
  authStore.loginMerchant(null, { id: 5 })

  // The caller's `aid` 3 loses to the site's 7, a query already in the path is kept, and an
  // undefined field is left out rather than sent as text.
  await request('/api/product/list?kind=1', 'GET', { id: 3, aid: 3, absent: undefined })
  expect(Object.fromEntries(backend.url.searchParams)).toMatchObject({ kind: '1', id: '3', aid: '7' })
  expect(backend.url.search).not.toContain('absent')

  // A resident's PUT travels as a form, a merchant's PUT as JSON.
  await apiPut('/api/cart/1', { quantity: 2 })
  expect(backend.init.body).toMatch(/^quantity=2&aid=7/)

  await merchantPut('/api/merchant-coupon/1', { status: 1 })
  expect(JSON.parse(String(backend.init.body))).toMatchObject({ status: 1, business_id: 5 })

  // The shop of the login fills in only where the caller names none, so 9 stays.
  await merchantPost('/api/merchant-coupon', { business_id: 9 })
  expect(JSON.parse(String(backend.init.body))).toMatchObject({ business_id: 9 })
})

test('any reply succeeds, whatever its status; no reply is a text', async () => {
  backendAnswers({ status: 0, msg: '没有了' }, 500)
  // The client adds `data: undefined` to a reply that lacks it. toEqual overlooks that,
  // toStrictEqual would not.
  await expect(apiGet('/api/product/list')).resolves.toEqual({ status: 0, msg: '没有了' })
  // Both are valid JSON once stringified, yet neither has fields, so the caller gets an empty
  // reply.
  for (const shapeless of [null, '<html>502 Bad Gateway</html>']) {
    backendAnswers(shapeless)
    await expect(apiGet('/api/product/list')).resolves.toEqual({})
  }
  vi.stubGlobal('fetch', async () => { throw new TypeError('refused') })
  await expect(apiGet('/api/product/list')).rejects.toBe('网络错误')
})

// One family tells success by `status`, the other by code 0. The first reply has status 0 and
// fails; the second succeeds even with HTTP 500. The two paths also name the coupon differently,
// and 9 is found again as '9'.
test('a claim is remembered when it went well, in either reply family', async () => {
  backendAnswers({ status: 0, code: 1 })
  await apiPost('/api/coupon/receive', { coupon_id: 9 })
  expect(isCouponClaimed(9)).toBe(false)
  backendAnswers({ code: 0 }, 500)
  await apiPost('/api/coupon/cash-balance/claim', { couponId: 9 })
  expect(isCouponClaimed('9')).toBe(true)
})

// Of the four payments the first is lost. The 6 gets a key of its own, the second 5 repeats the
// lost key, and the last 5 gets a new one because its forerunner was answered: three different
// keys in four requests.
test('a change that nobody answered goes out again under the same key, whatever the app reported since; an answered one, or another, under a new one', async () => {
  const keys: string[] = []
  const answers = ['lost', 'refused', 'done', 'done', 'done']
  vi.stubGlobal('fetch', async (url: string, { headers }: RequestInit) => {
    // Reports fail before their key is looked at, so `keys` holds payments alone.
    if (url.endsWith('track')) throw new TypeError('reset')
    keys.push(new Headers(headers).get('Idempotency-Key')!)
    if (answers.shift() === 'lost') throw new TypeError('reset')
    return new Response('{"status":0}')
  })
  const pay = (amount: number) => apiPost('/api/payment/create-order', { business_id: 1, amount }).catch(() => {})
  await pay(5)
  // Sixty unanswered reports would crowd the lost payment out of what is remembered if they were
  // kept like other changes.
  for (let page = 0; page < 60; page++) await apiPost('/api/behavior/track', { target_id: page }).catch(() => {})
  await pay(6)
  await pay(5)
  await pay(5)
  expect(keys[2]).toBe(keys[0])
  expect(new Set(keys).size).toBe(3)
})

test('an unanswered change is known again after a restart and a new login, for some minutes; what it said can’t be read on the phone', async () => {
  // Fake timers also hold Date still, so the minutes below pass only when the test advances them.
  vi.useFakeTimers()
  const keys: string[] = []
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    const key = new Headers(headers).get('Idempotency-Key')
    if (key) keys.push(key)
    throw new TypeError('reset')
  })
  const change = async (login: string) => {
    // Fresh modules forget all they held in memory, as after a restart; only what was stored can
    // bring the key back.
    vi.resetModules()
    authStore.loginMember(`the-same-account.${login}`)
    await (await import('./client')).apiPost('/api/ugc/post', { content: 'qingqing1' }).catch(() => {})
  }
  await change('first')
  vi.advanceTimersByTime(5 * 60_000)
  await change('second')
  expect(JSON.stringify(storageKeys().map(getStorage))).not.toContain('qingqing1')
  // The repeat after 5 minutes still had the old key; now, 20 minutes after the first attempt, the
  // same change counts as a new one.
  vi.advanceTimersByTime(15 * 60_000)
  await change('second')
  // Real time returns before the last checks, so that a failure there can't leave the fake clock
  // to later tests.
  vi.useRealTimers()
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])
})

// Without the third argument the employee would be chosen here, as the first row of the token
// table shows.
test('a call names who acts, whoever else is logged in', async () => {
  const backend = backendAnswers()
  logIn('member', 'employee')
  await apiGet('/api/auth/userinfo', {}, 'member')
  expect(backend.token).toBe('member-token')
})

/** Never run: the compiler must refuse each of them. */
export const refused = async (anyPath: string) => [
  // @ts-expect-error -- it is read, not sent
  apiPost('/api/card/my-cards', {}, 'member'),
  // @ts-expect-error -- nobody answers there
  apiGet('/api/card/their-cards'),
  // @ts-expect-error -- it could be any path
  apiGet(anyPath),
  // @ts-expect-error -- only partners may ask
  merchantPost('/api/partner-api/withdraw/apply', { amount: 100 }),
  // @ts-expect-error -- the field is called otherwise
  apiPut('/api/cart/1', { count: 2 }),
  // @ts-expect-error -- so is this one of the reply
  (await apiGet('/api/merchant-member/my-memberships')).data?.total,
]
