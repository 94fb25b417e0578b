import type { IdentityKind } from '../../../src/types/identity'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { BusinessType } from '../../catalog/shops/tables'
import type { Row } from '../../core/store'
import { flag, id, index, integer, number, older, real, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'

export type Standing = 'pending' | 'approved' | 'rejected'

/** What a photo shows, in the words of the payment service. */
export type DocumentType =
  | 'idcard_front' | 'idcard_back' | 'business_license' | 'bank_card' | 'store_entrance' | 'indoor_pic' | 'contact_id_doc_front' | 'contact_id_doc_back'

/** The names of the documents that belong to an application. */
export type Documents = Partial<Record<DocumentType, string>>

/** `number` is locked. */
export interface Agent { document: string; number: string; from: string; until: string }

const application = {
  id: id(),
  /** Given with the application; the shop itself may come with its approval. */
  shopId: number<ShopId>(),
  /** The resident who sent it, when they were logged in. */
  memberId: integer().$type<MemberId>(),
  /** Who won the shop for the town. */
  partnerId: integer(),
  employeeId: integer(),
  standing: text().$type<Standing>().notNull().default('pending'),
  /** Why it was refused. */
  reason: text(),
  at: time(),
  decidedAt: text(),
  /** Whose documents they are: the owner of a small shop, the head of a company. */
  legalName: words(),
  /** Locked, as every number of a person or an account. */
  legalId: words(),
  documents: record<Documents>().notNull(),
}

/** Somebody wants their shop to be in the town. */
export const entryApplications = table('entryApplications', {
  ...application,
  name: text().notNull(),
  type: integer().$type<BusinessType>().notNull(),
  categoryId: number(),
  industryCode: words(),
  logo: words(),
  intro: words(),
  address: words(),
  /** A typed address has none. */
  latitude: real(),
  longitude: real(),
  districtCode: words(),
  hours: text(),
  contactName: words(),
  /** The applicant's own, by which they ask how it stands. */
  contactPhone: text().notNull(),
  servicePhone: words(),
  username: text().notNull(),
  // Of the person and the company behind it, as an employee last wrote them down.
  idValidity: words(),
  licenceNumber: words(),
  companyName: words(),
  /** Without one the account gets a password when it is made. */
  passwordHash: text(),
  /** A partner's employee filled it in for the merchant. */
  onBehalf: flag(),
}, row => [
  index('entryApplications_phone').on(row.contactPhone), index('entryApplications_username').on(row.username),
  index('entryApplications_shop').on(row.shopId), index('entryApplications_partner').on(row.partnerId), index('entryApplications_employee').on(row.employeeId),
])
older(entryApplications, { onBehalf: '"employeeId" is not null and "memberId" is null' })
export type EntryApplication = Row<typeof entryApplications>

/** A shop wants to be paid through the app. The newest one of a shop counts. */
export const paymentApplications = table('paymentApplications', {
  ...application,
  merchantType: text().$type<'individual' | 'enterprise'>().notNull().default('individual'),
  storeName: text().notNull(),
  storeAddress: words(),
  contactPhone: words(),
  licenceNumber: words(),
  companyName: words(),
  contactName: words(),
  contactEmail: words(),
  /** STORE, ONLINE or BOTH. */
  scene: words(),
  /** The payment service's number for what the shop does. */
  trade: integer(),
  idValidity: words(),
  /** Somebody else who applies for the person who answers for the shop. */
  agent: record<Agent>(),
  accountHolder: words(),
  /** Locked. */
  bankAccount: words(),
  bankName: words(),
  bankBranch: words(),
  /** The code of the bank's district. */
  bankRegion: words(),
  /** The shop's number at the payment service, which it gets with the approval. */
  subMerchantId: text(),
}, row => [
  index('paymentApplications_shop').on(row.shopId, row.standing), index('paymentApplications_member').on(row.memberId),
  index('paymentApplications_partner').on(row.partnerId), index('paymentApplications_employee').on(row.employeeId),
])
export type PaymentApplication = Row<typeof paymentApplications>

/** A photo that only few may see. */
export const documents = table('documents', {
  id: id(), name: text().notNull(), ownerKind: text().$type<IdentityKind>(), ownerId: integer(),
  /** Whose record it is, once it came with an application. */
  shopId: integer().$type<ShopId>(),
  at: time(),
}, row => [uniqueIndex('documents_name').on(row.name)])

/** Somebody signed a contract in the app. */
export const signatures = table('signatures', {
  id: id(),
  /** Can't be guessed: whoever names it has signed. */
  recordId: text().notNull(),
  contractType: text().notNull(),
  version: text().notNull(),
  partyName: words(), partyCode: words(), partyRepresentative: words(), partyPhone: words(),
  memberId: integer().$type<MemberId>(),
  /** Whose application it belongs to. */
  shopId: integer().$type<ShopId>(),
  at: time(),
}, row => [uniqueIndex('signatures_record').on(row.recordId)])
