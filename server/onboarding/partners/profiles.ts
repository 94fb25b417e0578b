/** Partners and their employees, with what they have achieved. */
import { and, eq, isNull, sql } from 'drizzle-orm'
import { inYuan } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { type Employee, employees, members, type Partner, partners } from '../../identity/accounts/tables'
import { shopMembers } from '../../loyalty/members/tables'
import { rowsInNamed } from '../../tools/geography/regions'
import { entryApplications } from '../applications/tables'
import { earnedBy } from '../earnings/sums'
import { countJoined, countOnboardings, wonFor } from './reach'

type Earner = 'partner' | 'employee'

/**
 * Both profiles share this part. Kind and id together pick the wallet and the earnings, so partner
 * 3 and employee 3 stay apart, while the shop counts go through the condition that wonFor builds.
 */
function achieved(store: Store, kind: Earner, { id, memberId }: Partner | Employee, partnerId: number) {
  // Without an employeeId wonFor goes by the partner's applications. With one it goes by the shops
  // assigned to that employee, and partnerId no longer narrows anything.
  const won = wonFor(store, { partnerId, employeeId: kind === 'employee' ? id : undefined })
  return {
    avatar: store.find(members, memberId)?.avatar ?? '',
    business_count: countJoined(store, won),
    pending_count: store.count(entryApplications, [won, { standing: 'pending' }]),
    balance: inYuan(balanceOf(store, walletOf(kind, id))),
    total_profit: inYuan(earnedBy(store, kind, id)),
  }
}

/**
 * The phone is sent under two names from the same column. The count of members goes by the city's
 * name, so it takes in shops there that this partner didn't win, while the other counts go by the
 * partner's id.
 */
export function partnerProfile(store: Store, partner: Partner) {
  const { id, name, phone, city, companyName, level } = partner
  return {
    id, name, phone, contact_phone: phone, company_name: companyName, level, city_name: city,
    ...achieved(store, 'partner', partner, id),
    member_count: membersIn(store, city),
    onboarding_count: countOnboardings(store, { partnerId: id }),
    employee_count: store.count(employees, { partnerId: id }),
  }
}

/**
 * Earnings are asked for by the month's text and payment applications by its beginning. For a day
 * written 2024-05-17 the slice leaves 2024-05. The beginning itself counts, as countOnboardings
 * compares with "at or after".
 */
export const thisMonth = (store: Store, { id }: Partner) => ({
  month_profit: inYuan(earnedBy(store, 'partner', id, dayOf().slice(0, 7))),
  month_onboarding: countOnboardings(store, { partnerId: id }, startOf(monthOf(dayOf()))),
})

/** Residents who joined a shop of the city. */
const membersIn = ({ db }: Store, city: string): number =>
  db.select({ count: sql<number>`count(distinct ${shopMembers.memberId})` }).from(shopMembers).innerJoin(shops, eq(shops.id, shopMembers.shopId))
    .where(and(isNull(shopMembers.leftAt), rowsInNamed(shops.districtCode, city))).get()!.count

/**
 * If the partner's row isn't found, their name, company and city are sent as empty text and the
 * level as undefined. The onboardings are those of the shops assigned to the employee now, so
 * another assignment can raise the number with nothing new sent in.
 */
export function employeeProfile(store: Store, employee: Employee) {
  const { id, name, phone, partnerId, position, number, profitRate } = employee
  const partner = store.find(partners, partnerId)
  return {
    id, name, phone, position, employee_no: number, profit_rate: profitRate,
    partner_id: partnerId, partner_name: partner?.name ?? '', partner_company_name: partner?.companyName ?? '', partner_level: partner?.level,
    partner_city_name: partner?.city ?? '',
    ...achieved(store, 'employee', employee, partnerId),
    total_onboarding: countOnboardings(store, { partnerId, employeeId: id }),
  }
}
