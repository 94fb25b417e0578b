/** What follows when the operator has looked at what waits for a shop: its place in the town, its payments, or both. */
import { firstPassword } from '../../../src/shared/first-password'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { tellAccount } from '../../billing/settlement/account'
import { wayToPay } from '../../billing/wechat-pay'
import { addShop } from '../../catalog/shops/changes'
import { type Backend, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { hashPassword } from '../../identity/accounts/passwords'
import { members, merchants, partners } from '../../identity/accounts/tables'
import { addRuleTags } from '../../loyalty/member-tags/tags'
import { tellMember } from '../../messaging/notices'
import { tellShop } from '../../messaging/operator-notices/changes'
import { cityNamed, districtNamed } from '../../tools/geography/address'
import { homeOf } from '../../tools/geography/whereabouts'
import { type EntryApplication, entryApplications, paymentApplications, type Standing } from './tables'

/** The merchant's way in; with a password where nobody has chosen one. It isn't kept, so it is told once. */
export interface Account { username: string; password?: string }

export const waitingFor = ({ store }: Backend, shopId: ShopId) => ({
  entry: store.first(entryApplications, { shopId, standing: 'pending' }),
  payment: store.first(paymentApplications, { shopId, standing: 'pending' }),
})

/** The last that was decided, which may be what the operator is about to do again. */
export const lastFor = ({ store }: Backend, shopId: ShopId) => ({
  entry: store.first(entryApplications, { shopId }, '-id'),
  payment: store.first(paymentApplications, { shopId }, '-id'),
})

export function decidedFor(backend: Backend, shopId: ShopId): string {
  const { entry, payment } = lastFor(backend, shopId)
  const verdict = (asked: string, decided?: { standing: Standing; decidedAt?: string }) =>
    decided?.decidedAt ? `${asked}在 ${dayOf(decided.decidedAt)} ${decided.standing === 'approved' ? '已通过' : '被拒绝'}。` : ''
  return verdict('开店申请', entry) + verdict('收款申请', payment)
}

/** For payments, which a new shop doesn't ask for by itself. */
export const WHERE_TO_APPLY = '请商户在App里申请：商户中心，“收款码”。'

const nothingWaits = (backend: Backend, shopId: ShopId) => refuse(`店铺 ${shopId} 没有等待审批的申请。${decidedFor(backend, shopId)}`)

/** Gives the account of a shop that is new. It is paid under its number at WeChat Pay, which may come later, or change. */
export function approve(backend: Backend, shopId: ShopId, number?: string): Account | undefined {
  const { store } = backend
  const { entry, payment } = waitingFor(backend, shopId)
  if (!entry && !payment && !number) nothingWaits(backend, shopId)
  if (number && !/^\d{8,32}$/.test(number)) refuse(`“${number}”不是微信支付的商户号。`)
  if (!wayToPay(backend) && (number || !entry)) refuse('城市还没有开通微信支付，谁也不能收款。怎么开通，写在“微信支付”那一页：docs/wechat-pay.zh.md')
  const isRenumbered = number && !payment && store.change(paymentApplications, { shopId, standing: 'approved' }, { subMerchantId: number })
  if (!entry && !payment && !isRenumbered) refuse(`店铺 ${shopId} 还没有申请收款。${WHERE_TO_APPLY}`)
  const subMerchantId = number ?? (wayToPay(backend) === 'simulated' ? sampleNumber(shopId) : undefined)
  if (!entry && payment && !subMerchantId) refuse(`请在最后写上它在微信支付的商户号：npm run town -- approve ${shopId} 商户号`)
  const account = entry && openShop(backend, entry)
  // Nobody could read there before.
  if (entry && payment) tellAccount(store, shopId, '已申请开通收款', [payment.bankName, payment.accountHolder, backend.locker.open(payment.bankAccount)])
  if (entry) {
    store.change(entryApplications, entry.id, { standing: 'approved', decidedAt: now() })
    tell(backend, entry, '店铺已开通', `「${entry.name}」已在平台开通，商户登录账号：${entry.username}。${payment ? '' : '要让顾客扫码付款，请登录商户中心，点“收款码”申请开通。'}`)
  }
  if (payment && subMerchantId) {
    store.change(paymentApplications, { shopId, standing: 'pending' }, { standing: 'approved', decidedAt: now(), subMerchantId })
    const [title, text] = ['收款已开通', `「${payment.storeName}」的进件申请已通过，收款码可以使用了。`]
    tell(backend, payment, title, text)
    tellShop(store, shopId, title, text)
  }
  return account
}

export function reject(backend: Backend, shopId: ShopId, reason: string) {
  const { entry, payment } = waitingFor(backend, shopId)
  const application = entry ?? payment ?? nothingWaits(backend, shopId)
  const verdict = { standing: 'rejected' as const, reason, decidedAt: now() }
  if (entry) backend.store.change(entryApplications, entry.id, verdict)
  if (payment) backend.store.change(paymentApplications, payment.id, verdict)
  tellRefusal(backend, application, reason)
  // A new shop has nobody yet who reads there.
  if (!entry) tellShop(backend.store, shopId, '收款申请未通过', againAfter(reason))
}

const againAfter = (reason: string) => `${reason}。修改后可以重新申请。`

/** To whoever applied for a shop, or as a partner: then there is none. */
export const tellRefusal = (backend: Backend, { shopId = 0, memberId }: { shopId?: ShopId; memberId?: MemberId }, reason: string, title = '申请未通过') =>
  tell(backend, { shopId, memberId }, title, againAfter(reason))

/** Where payments are simulated. */
export const sampleNumber = (shopId: ShopId) => String(1_900_000_000 + shopId)

/** For real towns that had given their shops such numbers: they wait for their own. */
export const awaitNumbers = (store: Store) => store.change(paymentApplications, { standing: 'approved' }, { standing: 'pending', subMerchantId: null, decidedAt: null })

const FOOD = 4
const now = () => new Date().toISOString()

function tell(backend: Backend, { shopId, memberId }: { shopId: ShopId; memberId?: MemberId }, title: string, text: string) {
  if (memberId) tellMember(backend, memberId, { shopId, title, text })
}

function openShop({ store }: Backend, { shopId, username, memberId, contactName, contactPhone, servicePhone, passwordHash, ...application }: EntryApplication): Account {
  const { name, type, categoryId, industryCode, logo, intro, address, latitude, longitude, hours } = application
  const city = cityNamed(store.find(partners, application.partnerId)?.city ?? '') ?? homeOf(store)
  addShop(store, shopId, {
    name, type, categoryId, industryCode: industryCode || (type === FOOD ? 'restaurant' : undefined), logo, intro, address, latitude, longitude, hours,
    // Who typed an address chose no district.
    districtCode: application.districtCode || districtNamed(address, city),
    phone: servicePhone || contactPhone,
  })
  addRuleTags(store, shopId)
  const password = passwordHash ? undefined : firstPassword()
  const isResident = memberId && !store.find(members, memberId)?.guestDevice
  store.add(merchants, {
    shopId, username, phone: contactPhone, name: contactName || name, passwordHash: passwordHash ?? hashPassword(password!), memberId: isResident ? memberId : undefined,
  })
  return { username, password }
}
