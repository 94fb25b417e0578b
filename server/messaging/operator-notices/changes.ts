import { gte, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import { operatorNotices } from './tables'

/** Whoever applied for a shop may have no login but its merchant's: there it is read. */
export const tellShop = (store: Store, shopId: ShopId, title: string, text: string) => void store.add(operatorNotices, { shopId, kind: 'system', title, text })

const LONG = 2000

/** Partners and their employees change a shop in its merchant's sight: a day's changes stand in one notice, until it has been read or is long. */
export function tellChange(call: Call, shopId: ShopId, change: string) {
  const { store } = call
  const title = call.caller?.kind === 'employee' ? `合伙人的员工${call.employee.name}修改了店铺` : `合伙人${call.partner.name}修改了店铺`
  const notice = store.first(operatorNotices, [{ shopId, title, read: false }, gte(operatorNotices.at, startOf(dayOf())), sql`length(${operatorNotices.text}) < ${LONG}`], '-id')
  if (notice) store.change(operatorNotices, notice.id, { text: `${notice.text}\n${change}` })
  else tellShop(store, shopId, title, change)
}
