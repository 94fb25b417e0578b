/** A shop as those see it who won it: its place in the town and its payments, each with how it stands. */
import { and, eq, isNull, sql } from 'drizzle-orm'
import { businessTypeName } from '../../../src/shared/business-type'
import { maskIdCard } from '../../../src/shared/id-card'
import type { ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { contactOf } from '../../catalog/shops/contact'
import { shops } from '../../catalog/shops/tables'
import { elsewhere } from '../../core/area'
import type { Backend } from '../../core/call'
import type { Store } from '../../core/store'
import { timeText } from '../../core/town-time'
import { employees, merchants, partners } from '../../identity/accounts/tables'
import { documentAddress, mediaId } from '../applications/documents'
import { documents, type EntryApplication, paymentApplications, type Standing } from '../applications/tables'
import { assignments } from './tables'

/** The payment service has words of its own. */
const paymentWords: Record<Standing, string> = { pending: 'AUDITING', approved: 'SUCCESS', rejected: 'REJECTED' }

/**
 * Pages get empty text for a time that hasn't come, and timeText is never handed undefined.
 */
const timeOrNone = (time: string | undefined) => time ? timeText(time) : ''

/** The application says what the shop was called until it stands; from then on the shop does. */
export function wonRecord(store: Store, entry: EntryApplication) {
  const { shopId } = entry
  const shop = store.find(shops, shopId)
  // The latest application for payments, whatever came of it. Its standing and time are what the
  // record shows.
  const payment = store.first(paymentApplications, { shopId }, '-id')
  // A later application doesn't hide an approval that the shop has already. With application 5
  // approved and 9 pending, the status reads AUDITING, yet wx_sub_mchid still comes from 5.
  const paid = payment?.standing === 'approved' ? payment : store.first(paymentApplications, { shopId, standing: 'approved' }, '-id')
  // One row gives all three, so a new name never stands beside an old address. The phone is chosen
  // apart, because the application keeps it under another field name.
  const { type, name, address } = shop ?? entry
  // An empty onboarding_status means that the shop never applied for payments, which differs from
  // REJECTED. The id is the shop's and apply_id the application's: the detail pages look up one or
  // the other.
  return {
    id: shopId, apply_id: entry.id, name, store_name: elsewhere<string>(), phone: shop?.phone ?? entry.contactPhone, address, business_type: type, business_type_name: businessTypeName(type),
    employee_names: employeeNames(store, shopId),
    apply_status: entry.standing, is_closed: shop?.closed ?? false, status: elsewhere<number | string>(), apply_time: timeText(entry.at),
    wx_sub_mchid: paid?.subMerchantId ?? '', onboarding_status: payment ? paymentWords[payment.standing] : '', onboarding_time: timeOrNone(payment?.at),
  }
}

/** Who looks after it. */
const employeeNames = ({ db }: Store, shopId: ShopId) => db.select({ name: employees.name }).from(assignments)
  .innerJoin(employees, eq(employees.id, assignments.employeeId)).where(eq(assignments.shopId, shopId)).all().map(({ name }) => name).join('、')

/**
 * Counts a shop's products by kind in one query, without those marked as deleted. There is no
 * grouping, so exactly one row comes back even for a shop without products.
 */
export function countProducts({ db }: Store, shopId: ShopId) {
  // The test gives 1 or 0 for each product and the sum counts the ones: types 1, 1 and 3 make
  // retail 2, food 0 and service 1. Over no rows SQL's sum is null, which coalesce turns into 0.
  const ofTypes = (...types: number[]) => sql<number>`coalesce(sum(${products.type} in (${sql.join(types, sql`, `)})), 0)`
  return db.select({ retail_count: ofTypes(1), food_count: ofTypes(4), service_count: ofTypes(2, 3) }).from(products).where(and(eq(products.shopId, shopId), isNull(products.deletedAt))).get()!
}

/** All that the forms and the status page ask for. Numbers of people and accounts are for who may have to apply with them again. */
export function wholeRecord(backend: Backend, entry: EntryApplication) {
  const { store, locker } = backend
  const { shopId, documents } = entry
  // Missing until the shop stands. The contact is then undefined too, and the fields below fall
  // back on the application.
  const shop = store.find(shops, shopId)
  const contact = shop && contactOf(store, shop)
  const payment = store.first(paymentApplications, { shopId }, '-id')
  // What isn't there comes back as empty text without reaching the locker, so the masking and
  // slicing below always get a string.
  const open = (locked = '') => locked && locker.open(locked)
  // An application can hold empty text here, as changeWon writes it when no number was sent and
  // none was kept. That is why this falls through on "||" and not on "??".
  const legalId = entry.legalId || payment?.legalId
  // The shop's application goes before the one for payments. Only a missing entry falls through to
  // the next, and with neither mediaId gets empty text.
  const media = (type: keyof typeof documents) => mediaId(documents[type] ?? payment?.documents[type] ?? '')
  // The bank account has three outcomes. Approved, or sent without a partner, it shows its last
  // four digits: 6222021234567890 becomes 7890. Otherwise it is opened in full if a legal person's
  // number is still kept, and stays empty if not. With no payment application at all it is empty
  // as well. identity_checked is true only for an approved shop for which neither application
  // keeps the number any more.
  return {
    ...wonRecord(store, entry),
    contact_name: contact?.name || entry.contactName, contact_phone: contact?.phone || entry.contactPhone,
    industry_code: shop?.industryCode ?? entry.industryCode, business_scene: shop?.scene || payment?.scene || '', merchant_type: payment?.merchantType ?? '', merchant_category_code: '',
    legal_person_name: entry.legalName || payment?.legalName || '', legal_person_id: maskIdCard(open(legalId)), identity_checked: entry.standing === 'approved' && !legalId, id_card_valid_date: entry.idValidity || payment?.idValidity || '',
    company_name: entry.companyName || payment?.companyName || '', business_license_no: entry.licenceNumber || payment?.licenceNumber || '',
    idcard_front_media_id: media('idcard_front'), idcard_back_media_id: media('idcard_back'), business_license_media_id: media('business_license'),
    store_entrance_media_id: media('store_entrance'), indoor_pic_media_id: media('indoor_pic'),
    store_entrance_url: documentAddress(backend, payment?.documents.store_entrance ?? ''), indoor_pic_url: documentAddress(backend, payment?.documents.indoor_pic ?? ''),
    account_holder: payment?.accountHolder ?? '', bank_account: payment?.standing === 'approved' || !payment?.partnerId ? open(payment?.bankAccount).slice(-4) : legalId && open(payment?.bankAccount), bank_name: payment?.bankName ?? '', bank_branch: payment?.bankBranch ?? '',
    login_username: store.first(merchants, { shopId })?.username ?? entry.username,
    merchant_full_name: payment?.companyName || payment?.storeName || '',
    submitted_at: timeOrNone(payment?.at), auditing_at: timeOrNone(payment?.at), reject_reason: payment?.reason ?? '',
  }
}

/**
 * Tells what was applied for, from the application's own row. A shop renamed since then still
 * appears here under its old name, where wonRecord would give the new one.
 */
export function entryRecord(backend: Backend, entry: EntryApplication) {
  const { store, locker } = backend
  // A document that wasn't handed in is asked for under an empty name, so the field stays in the
  // answer.
  const address = (type: keyof typeof entry.documents) => documentAddress(backend, entry.documents[type] ?? '')
  // The number stands on the card: only one that a partner's people photographed themselves is theirs to see.
  const ownAddress = (type: keyof typeof entry.documents) => store.has(documents, { name: entry.documents[type] ?? '', ownerKind: ['partner', 'employee'] }) ? address(type) : ''
  // legal_id_no_encrypted carries the masked number. Where none is kept it is empty while the
  // application is pending, and says so in words once it has been decided. Employee and partner
  // are looked up by id and left empty if not found.
  return {
    apply_status: entry.standing, reject_reason: entry.reason ?? '', business_name: entry.name, business_type_name: businessTypeName(entry.type),
    contact_name: entry.contactName, contact_phone: entry.contactPhone, address: entry.address,
    legal_name: entry.legalName, legal_id_no_encrypted: entry.legalId ? maskIdCard(locker.open(entry.legalId)) : entry.standing === 'pending' ? '' : '不再保留',
    license_url: address('business_license'), legal_id_front_url: ownAddress('idcard_front'), legal_id_back_url: ownAddress('idcard_back'),
    employee_name: store.find(employees, entry.employeeId)?.name ?? '', partner_company_name: store.find(partners, entry.partnerId)?.companyName ?? '',
    created_at: timeText(entry.at),
  }
}
