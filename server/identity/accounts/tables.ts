import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Position } from '../../../src/types/place'
import type { Row } from '../../core/store'
import { count, flag, gone, id, index, integer, number, real, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** Logins from before it are over, but for the one that made it. Both in seconds, as tokens have them. */
export interface PasswordChange { at: number; by?: number }

export const members = table('members', {
  id: id<MemberId>(),
  nickname: text().notNull(),
  /** A picture's path, as in every record. */
  avatar: words(),
  phone: text(),
  /** When a code last proved it. */
  phoneAt: text(),
  openid: text(),
  /** A guest is known by their phone's id and can't act in public. */
  guestDevice: text(),
  inviterId: integer().$type<MemberId>(),
  /** When they were counted for their inviter. */
  invitedAt: text(),
  /** They have no password, but their logins end as if it had changed when the operator gives them another number. */
  passwordChange: record<PasswordChange>(),
  /** The account that has the same person's phone number, and everything that was here. */
  joinedId: integer().$type<MemberId>(),
  /** Who was logged in on their phone before them. */
  previousMemberId: integer().$type<MemberId>(),
  lastPlace: record<Position>(),
  createdAt: time(),
}, row => [
  uniqueIndex('members_openid').on(row.openid),
  uniqueIndex('members_guest').on(row.guestDevice),
  index('members_phone').on(row.phone),
  index('members_inviter').on(row.inviterId),
  index('members_nickname').on(row.nickname),
])
gone(members, 'unionid', 'lastPage')
export type Member = Row<typeof members>

/** Who signs in with a name and a password. */
const account = {
  id: id(), name: text().notNull(), phone: text().notNull(), passwordHash: text().notNull(), passwordChange: record<PasswordChange>(),
  memberId: integer().$type<MemberId>(), createdAt: time(),
}

export const merchants = table('merchants', {
  ...account, username: text().notNull(), shopId: number<ShopId>(),
}, row => [uniqueIndex('merchants_username').on(row.username), index('merchants_phone').on(row.phone), index('merchants_shop').on(row.shopId)])
export type Merchant = Row<typeof merchants>

export const staff = table('staff', {
  ...account, shopId: number<ShopId>(), staffCode: text().notNull(), active: flag(true),
  position: words(),
  /** How often the code was opened. */
  scans: count(),
  /** What they brought stays with the shop. */
  removedAt: text(),
  /** Whose wish it was to add them, and what the phone called it. */
  addedBy: text(),
}, row => [index('staff_phone').on(row.phone), index('staff_shop').on(row.shopId), uniqueIndex('staff_code').on(row.staffCode)])
export type Staff = Row<typeof staff>

export const partners = table('partners', {
  ...account, city: words(), companyName: words(),
  /** 1 for the city itself, 2 for whoever works below such a partner. */
  level: integer().notNull().default(1),
  /** Until they quit. */
  active: flag(true),
}, row => [index('partners_phone').on(row.phone)])
export type Partner = Row<typeof partners>

export const employees = table('employees', {
  ...account, partnerId: number(), position: words(),
  /** Their partner's own number for them. */
  number: words(),
  /** Their share of what their partner earns by them: 0.3 for 30 %. */
  profitRate: real().notNull().default(0.3),
  /** An "admin" leads the others. */
  role: text().$type<'employee' | 'admin'>().notNull().default('employee'),
  active: flag(true),
  /** Whose wish it was to add them, and what the phone called it. */
  addedBy: text(),
}, row => [index('employees_phone').on(row.phone), index('employees_partner').on(row.partnerId)])
export type Employee = Row<typeof employees>

/** Where each kind of login is kept. */
export const accountTables = { member: members, merchant: merchants, partner: partners, employee: employees, staff }

/** Somebody agreed to a legal text; a newcomer does so before anybody knows them. */
export const consents = table('consents', { id: id(), type: text().notNull(), version: text().notNull(), memberId: integer().$type<MemberId>(), at: time() })
