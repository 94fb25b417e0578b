/** Customers that the town's shops sent each other lately; the busy ones have some to answer. */
import { products } from '../../catalog/products/tables'
import { Chance } from '../../core/sample/chance'
import { daysAgo, daytimeAgo, inDays } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { employees, staff } from '../../identity/accounts/tables'
import { allianceActivities, reports } from './tables'

export const after = ['staff', 'products']

const customers = [['周敏', '13900000031'], ['何先生', '13900000032'], ['林晓', '13900000033'], ['邓阿姨', ''], ['小郑', '13900000035']]
const remarks = ['第一次来，已告诉怎么走', '', '两个人一起去', '']

export default function fill(store: Store) {
  const chance = new Chance(24)
  store.add(allianceActivities, { name: '秋日联盟周', from: daysAgo(60), until: daysAgo(21) })
  store.add(allianceActivities, { name: '岁末同城联盟', from: daysAgo(20), until: inDays(30) })
  const reporters = [
    ...store.all(staff, { active: true }).map(({ id, shopId }) => ({ reporterKind: 'staff' as const, reporterId: id, fromShopId: shopId })),
    ...store.all(employees).map(({ id }) => ({ reporterKind: 'employee' as const, reporterId: id, fromShopId: undefined })),
  ]
  for (let index = 0; index < 72; index++) {
    const reporter = chance.oneOf(reporters)
    const age = (72 - index) * 0.55 - 0.4
    const isRecent = age < 5
    const shopId = chance.oneOf([1, 15, 25, 7, 3].filter(id => id !== reporter.fromShopId), isRecent ? 4 : 1.5)
    const createdAt = daytimeAgo(age)
    const product = chance.oneOf(store.all(products, { shopId }))
    const type = chance.happens(0.7) ? 1 : 2
    const state = isRecent && chance.happens(0.8) ? 'open' : chance.happens(0.8) ? 'confirmed' : chance.happens(0.6) ? 'rejected' : 'open'
    const answeredAt = daysAgo(Math.max(0.02, age - chance.next() * 2))
    const [customerName, customerPhone] = chance.oneOf(customers)
    const estimate = type === 1 ? product.price * chance.between(1, 3) : 0
    store.add(reports, {
      ...reporter, type, state, shopId, customerName, customerPhone, productName: product.name, content: chance.oneOf(remarks), estimate, createdAt,
      number: `KD${dayOf(createdAt).replaceAll('-', '')}${String(index + 1).padStart(6, '0')}`, activityId: age > 20 ? 1 : 2,
      ...state !== 'open' && { answeredAt }, ...state === 'confirmed' && { actual: type === 1 ? estimate : undefined, actualDay: dayOf(answeredAt) },
      ...state === 'rejected' && { answer: '顾客未到店' },
    })
  }
}
