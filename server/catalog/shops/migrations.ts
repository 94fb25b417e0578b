import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { districtNamed } from '../../tools/geography/address'
import { shopCategories } from './categories'
import { shops } from './tables'

export default {
  /** Shops that were signed up with a typed address stood in no district's list. */
  'districts by address': (store: Store) => {
    for (const { id, address } of store.all(shops, { districtCode: '' })) store.change(shops, id, { districtCode: districtNamed(address, '421200') })
  },
  /** Each shop had a line of its own beside the introduction, which nobody could change. */
  'one introduction': (store: Store) => {
    if (store.keeps(shops, 'description')) store.db.run(sql`update shops set intro = description || '。' || intro where description <> ''`)
  },
  /** The categories got other ids, and one another name. */
  'shop categories by name': (store: Store) => {
    store.change(shops, { categoryName: '生活服务' }, { categoryName: '本地服务' })
    for (const { id, name } of shopCategories) store.change(shops, { categoryName: name }, { categoryId: id })
  },
}
