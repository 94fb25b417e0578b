import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { sampleNumber } from './decide'
import { paymentApplications } from './tables'

export const after = ['shops']

/** The town's shops can be paid from the start. */
export default function fill(store: Store) {
  for (const { id, name, address, phone, createdAt } of store.all(shops)) {
    store.add(paymentApplications, {
      shopId: id, storeName: name, storeAddress: address, contactPhone: phone, documents: {}, standing: 'approved', subMerchantId: sampleNumber(id),
      at: createdAt, decidedAt: createdAt,
    })
  }
}
