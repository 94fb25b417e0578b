/** Logins with a password go by a phone number, too: who gets another one takes them along. */
import type { MemberId } from '../../../src/types/numbers'
import { describeShop } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { employees, merchants, partners, staff } from './tables'

interface Login { /** Tells the operator whose it is. */ called: string; renew: (phone: string) => void }

/** All under one number, but for those of another resident, who had it before. Where somebody works under the new one already, the old login stays. */
export function loginsUnder(store: Store, phone: string, next: string, memberId?: MemberId): Login[] {
  const isTaken = (table: typeof partners | typeof employees) => next !== phone && store.has(table, { phone: next, active: true })
  const shopNamed = (id: number) => `${id} ${store.find(shops, id)?.name}`
  const logins = [
    ...isTaken(partners) ? [] : store.all(partners, { phone, active: true }).map(one => ({ ...one, table: partners, called: `合伙人 ${one.name}` })),
    ...isTaken(employees) ? [] : store.all(employees, { phone, active: true })
      .map(one => ({ ...one, table: employees, called: `合伙人 ${store.find(partners, one.partnerId)?.name} 的员工 ${one.name}` })),
    ...store.all(staff, { phone, removedAt: null }).map(one => ({ ...one, table: staff, called: `${shopNamed(one.shopId)} 的店员 ${one.name}` })),
    ...store.all(merchants, { phone }).map(one => ({ ...one, table: merchants, called: `${shopNamed(one.shopId)} 的商户 ${one.name}` })),
  ]
  return logins.filter(one => !memberId || !one.memberId || one.memberId === memberId).map(({ id, table, called, ...one }) => ({
    called,
    renew(phone) {
      // Who has found the lost phone is in there, too.
      store.change(table as typeof partners, id, { phone, passwordChange: { at: Date.now() / 1000 } })
      if (table === merchants && 'shopId' in one && store.find(shops, one.shopId)?.contactPhone === one.phone) describeShop(store, one.shopId, { contactPhone: phone })
    },
  }))
}
