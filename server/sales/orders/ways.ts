/** How people get what they ordered: they come for it, or it comes to them. What is said of the one would be wrong of the other. */
import { unpricedText } from '../../../src/shared/business-type'
import type { Order } from './tables'

export type Way = 'pickedUp' | 'inShop' | 'table' | 'delivered' | 'atHome'

interface Words {
  service: string
  /** Its state until it is written off. */
  waits: string
  /** When they pay; it stands before the sum. */
  pays: string
  /** In place of a price that nobody has set. */
  unpriced: string
  /** What the shop does for it. */
  shop: string
}

const visit = { waits: '待到店', pays: '到店付', unpriced: unpricedText(2) }

export const ways: Record<Way, Words> = {
  pickedUp: { ...visit, service: '到店自取', shop: '备好货，客人到店出示核销码' },
  inShop: { ...visit, service: '到店服务', shop: '客人到店出示核销码' },
  table: { ...visit, service: '堂食', shop: '留好位子，客人到店出示核销码' },
  delivered: { service: '配送到家', waits: '待送达', pays: '送到后付', unpriced: '价格待定', shop: '送到后请客人出示核销码' },
  atHome: { service: '上门服务', waits: '待上门', pays: '上门后付', unpriced: unpricedText(3), shop: '做完后请客人出示核销码' },
}

export function wayOf({ type, address, people, lines }: Pick<Order, 'type' | 'address' | 'people' | 'lines'>): Way {
  if (type === 3) return 'atHome'
  if (address) return 'delivered'
  if (type === 4 && (people || !lines.length)) return 'table'
  return type === 2 || !lines.length ? 'inShop' : 'pickedUp'
}

/** Whoever waits at home isn't told to come, nor their address to anybody later. */
export const isBrought = (order: Order) => ['delivered', 'atHome'].includes(wayOf(order))
