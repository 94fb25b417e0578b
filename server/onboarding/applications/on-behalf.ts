/** A partner or their employee applies for somebody else: for a shop that they won, or for one that comes into the town by it. */
import { maskIdCard } from '../../../src/shared/id-card'
import { industryOf } from '../../../src/shared/industries'
import type { ShopId } from '../../../src/types/numbers'
import type { CategoryId } from '../../catalog/shops/categories'
import { describeShop, newShopNumber } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { findWon, lookAfter, type ScoutCall, scoutOf } from '../partners/reach'
import { isLoginTaken, refuseSecond } from './entry'
import { type EntryApplication, entryApplications, type PaymentApplication, paymentApplications } from './tables'

const SHORTEST_PASSWORD = 6

/** Where a shop of each industry is found; the form's own category is the payment service's. */
const categories: Record<string, CategoryId> = {
  beauty: 22, massage: 31, pet: 31, auto: 27, medical: 22, fitness: 25, education: 23, restaurant: 17, retail: 4,
}

export function shopInQuestion(call: ScoutCall<WonShop & { business_id?: ShopId | string }>, passwordHash?: string): EntryApplication {
  const { store } = call
  const shopId = call.number('business_id')
  if (!shopId) return signUp(call, passwordHash)
  const entry = findWon(call, shopId)
  if (!store.has(shops, shopId)) refuse('商家尚未入驻，请等待审核')
  return store.has(paymentApplications, { shopId, standing: 'approved' }) ? refuse('该商家已开通收款') : entry
}

export interface WonShop {
  contact_phone?: string
  login_account?: string
  login_password?: string
  industry_code?: string
  store_name: string
  store_address: string
  contact_name?: string
}

/** One form asks for the shop's place in the town too. A shop that was refused keeps its number. */
function signUp(call: ScoutCall<WonShop>, passwordHash?: string): EntryApplication {
  const { store } = call
  const scout = scoutOf(call)
  if (!scout.employeeId) refuse('请选择商家')
  const contactPhone = /^1\d{10}$/.test(call.text('contact_phone')) ? call.text('contact_phone') : refuse('请输入正确的联系电话')
  const username = call.text('login_account') || contactPhone
  const name = call.text('store_name') || refuse('请输入店铺名称')
  const address = call.text('store_address') || refuse('请输入店铺地址')
  // Sent again, as the answer got lost, and the first password with it: the newest form takes the former one's place.
  const former = store.first(entryApplications, { ...scout, contactPhone, name, address, standing: 'pending' })
  if (former) takeBack(store, former)
  refuseSecond(call, contactPhone)
  if (isLoginTaken(store, username, contactPhone)) refuse('该登录账号已被使用，请换一个')
  if (passwordHash && call.text('login_password').length < SHORTEST_PASSWORD) refuse(`登录密码至少${SHORTEST_PASSWORD}位`)
  const industry = industryOf(call.text('industry_code')) ?? refuse('请选择经营业态')

  const refused = former ?? store.first(entryApplications, { contactPhone, partnerId: scout.partnerId, standing: 'rejected' }, '-id')
  const fields = {
    ...scout, onBehalf: true, contactPhone, username, passwordHash: passwordHash ?? null, type: industry.type, industryCode: industry.code, categoryId: categories[industry.code],
    name, address, contactName: call.text('contact_name'),
    standing: 'pending' as const, reason: null, decidedAt: null, at: new Date().toISOString(),
  }
  const shopId = refused?.shopId ?? newShopNumber(store)
  if (refused) store.change(entryApplications, refused.id, fields)
  else store.add(entryApplications, { ...fields, shopId, documents: {} })
  lookAfter(store, scout.employeeId, shopId)
  return store.first(entryApplications, { shopId })!
}

function takeBack(store: Store, { id, shopId }: EntryApplication) {
  store.change(entryApplications, id, { standing: 'rejected' })
  store.remove(paymentApplications, { shopId, standing: 'pending' })
}

/** A partner's people read only the mask of who is behind a shop. Sent back, it stands for the number on record. */
export function withLegalId<Asked>(call: ScoutCall<Asked>, { shopId, legalId }: EntryApplication): ScoutCall<Asked> {
  const { store, backend: { locker }, fields } = call
  const sent = String(Object(fields).legal_person_id ?? '')
  if (!sent.includes('*')) return call
  const known = locker.open(legalId || store.first(paymentApplications, { shopId }, '-id')?.legalId || '')
  return known && sent === maskIdCard(known) ? call.with({ ...fields, legal_person_id: known }) : refuse('请输入正确的身份证号')
}

/** What the payment service is told holds for the shop itself: after a refusal nobody types it again. */
export function keepTold(store: Store, { id, shopId, documents }: EntryApplication, told: PaymentApplication) {
  const { legalName, legalId, idValidity, licenceNumber, companyName, contactName, contactPhone, scene } = told
  const { idcard_front, idcard_back, business_license } = told.documents
  store.change(entryApplications, id, {
    legalName, legalId, idValidity, licenceNumber, companyName, documents: { ...documents, idcard_front, idcard_back, business_license },
  })
  describeShop(store, shopId, { contactName, contactPhone, scene })
}
