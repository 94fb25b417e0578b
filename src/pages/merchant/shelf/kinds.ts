/** What a shop sells, and how its lists differ by that. */
import { apiEndpoints as at } from '@/shared/endpoints'
import { shortYuan } from '@/shared/format'
import { firstOf, idOf, numberOf, type Raw, type RawOf, readList, textOf } from '@/shared/records/fields'
import type { RowOf } from '@/types/call'
import type { Id } from '@/types/id'
import type { PagedList, Reply } from '@/types/reply'
import { merchantPost } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'

export type ProductType = 'retail' | 'food' | 'service'

export interface ShelfItem { id: Id; name: string; price: string; /** What else the row tells. */ note: string; picture: string; onSale: boolean; type: ProductType }

type OnShelf = RawOf<RowOf<'POST /api/ai-product/list'> | RowOf<'POST /api/ai-product/booking-service-list'>>

interface ShelfKind {
  title: string
  empty: string
  picture: 'product' | 'food' | 'service'
  load: (page: number, productType: ProductType) => Promise<Reply<PagedList<Raw>>>
  /** The field that holds what is paid. */
  price: 'sell_price' | 'price'
  note: (raw: OnShelf) => string
  confirmText: string
}

export const PAGE_SIZE = 50

const listOfType = (page: number, product_type: ProductType) => merchantPost(at.aiProductList, { pagenum: page, pernum: PAGE_SIZE, product_type })
const specNames = (raw: OnShelf) => readList(raw.guigedata).map(spec => textOf(spec as Raw, 'name')).join('/')

export const shelfKinds: Record<'goods' | 'dishes' | 'services', ShelfKind> = {
  goods: {
    title: '商品管理', empty: '暂无商品，请先使用AI拍照创建', picture: 'product', confirmText: '确认',
    load: listOfType, price: 'sell_price', note: raw => `库存: ${String(raw.stock ?? '不限')}`,
  },
  dishes: {
    title: '菜品管理', empty: '暂无菜品，请先使用AI菜单拍照创建', picture: 'food', confirmText: '确定',
    load: listOfType, price: 'sell_price', note: specNames,
  },
  services: {
    title: '服务管理', empty: '暂无服务，请先使用AI拍照创建', picture: 'service', confirmText: '确认',
    load: page => merchantPost(at.aiBookingServiceList, { page, pageSize: PAGE_SIZE }), price: 'price', note: raw => `${numberOf(raw, 'duration') || 30}分钟`,
  },
}

const kindOf: Record<ProductType, keyof typeof shelfKinds> = { retail: 'goods', food: 'dishes', service: 'services' }

/** What stayed from a former trade keeps its own kind. */
export const readItem = ({ price }: ShelfKind, productType: ProductType) => (raw: OnShelf): ShelfItem => {
  const type = Object.keys(kindOf).includes(textOf(raw, 'product_type')) ? raw.product_type as ProductType : productType
  return {
    id: idOf(raw, 'id') ?? 0,
    name: textOf(raw, 'name'),
    price: shortYuan(textOf(raw, price)),
    note: shelfKinds[kindOf[type]].note(raw),
    picture: textOf(raw, 'cover_image', 'pic'),
    onSale: firstOf(raw, 'status') === 1,
    type,
  }
}

/** What the logged-in merchant's shop sells. */
export function ownProductType(): ProductType {
  const type = Number(authStore.getMerchantInfo()?.business_type)
  if (type === 1) return 'retail'
  return type === 2 || type === 3 ? 'service' : 'food'
}
