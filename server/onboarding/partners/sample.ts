/*
 * Fills a store with example applications, so that a partner and their employee have shops to see.
 * It first gives approved applications to the odd-numbered shops that have none, then takes away
 * one shop's payment application and adds one waiting and one refused application. Everything
 * hangs on partner 1 and employee 1, and on shops that are in the store already. Each shop meant
 * for the employee needs an assignment besides its application, because their view is found
 * through assignments.
 */
import { newShopNumber } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { entryApplications, paymentApplications } from '../applications/tables'
import { assignments } from './tables'

/**
 * What fill builds on. It reads the shops and removes a payment application, and one put in
 * afterwards would outlast that removal.
 */
export const after = ['accounts', 'shops', 'applications']

/**
 * It has to be an odd number that is among the shops: giveApplications passes over even ones, and
 * this shop would then be assigned without an application.
 */
const YOUNGEST_SHOP = 31

export default function fill(store: Store) {
  giveApplications(store)
  // One can't be paid yet, one waits, and one was refused.
  store.remove(paymentApplications, { shopId: YOUNGEST_SHOP })
  const entry = { partnerId: 1, employeeId: 1, documents: {} }
  const waiting = store.add(entryApplications, {
    ...entry, shopId: newShopNumber(store), name: '双鹤桥早点', type: 4, categoryId: 17, industryCode: 'restaurant', address: '双鹤路12号',
    contactName: '何双', contactPhone: '13800000041', username: '13800000041', at: daysAgo(1),
  })
  const refused = store.add(entryApplications, {
    ...entry, shopId: newShopNumber(store), name: '淦河渔具', type: 1, categoryId: 4, industryCode: 'retail', address: '滨河东街7号',
    contactName: '余江', contactPhone: '13800000042', username: '13800000042', at: daysAgo(6), decidedAt: daysAgo(4), standing: 'rejected', reason: '营业执照照片不清晰，请重新拍摄后再提交',
  })
  // The employeeId on an application doesn't show the shop to the employee: wonFor asks the
  // assignments.
  for (const { shopId } of [waiting, refused]) store.add(assignments, { employeeId: 1, shopId })
}

/** The first partner won every other shop; their employee looks after one of each kind: milk tea, goods, hair, and cleaning at home. */
export function giveApplications(store: Store) {
  // Has to come before the assignments are read below, or these four would get applications
  // without an employee.
  for (const shopId of [1, 15, 23, YOUNGEST_SHOP]) store.addOnce(assignments, { employeeId: 1, shopId })
  const tended = new Set(store.all(assignments).map(({ shopId }) => shopId))
  for (const { id: shopId, name, type, categoryId, industryCode, address, createdAt } of store.all(shops)) {
    // Shop 2 is skipped as even, and shop 15 if it has an application already. A second run
    // therefore adds none twice.
    if (shopId % 2 === 0 || store.has(entryApplications, { shopId })) continue
    // The phone is made from the shop's number: shop 15 gives 3015 and so 13800003015. It keeps
    // eleven digits up to shop 6999.
    store.add(entryApplications, {
      shopId, name, type, categoryId, industryCode, address, contactPhone: `1380000${3000 + shopId}`, username: `shop${shopId}`, documents: {}, standing: 'approved',
      at: createdAt, decidedAt: createdAt,
      partnerId: 1, employeeId: tended.has(shopId) ? 1 : undefined,
    })
  }
}
