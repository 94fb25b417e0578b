import type { ProductChoice } from '../../products/tables'
import type { CategoryId } from '../categories'

export interface Extras {
  listPrice?: number
  tags?: string[]
  duration?: number
  tastes?: string[]
  addons?: ProductChoice[]
  specs?: ProductChoice[]
  giftCouponId?: number
  onSale?: boolean
}
/** Price in fen, picture as in "dish-noodles-2", and how well it sells beside the others. */
type MenuRow = [name: string, price: number, picture: string, popularity: number, description: string, extras?: Extras]

export interface SampleShop {
  id: number
  name: string
  /** One or two characters for its logo. */
  sign: string
  category: CategoryId
  /** Of a service trade; food and retail are one each. */
  industry?: string
  /** What its window shows, as in "milktea-1". */
  front: string
  districtCode: string
  address: string
  place: [latitude: number, longitude: number]
  phone?: string
  hours?: string
  closed?: true
  openedDaysAgo: number
  averageSpend?: number
  tags: string[]
  intro: string
  /** What holds for everything that it sells; stands under each product. */
  notes: string[]
  /** Rows by their heading in the shop. */
  menu: Record<string, MenuRow[]>
  /** Who serves, with a number of an avatar. */
  technicians?: [name: string, avatar: number, description: string][]
}

export const choices = (prices: Record<string, number>): ProductChoice[] =>
  Object.entries(prices).map(([name, price], index) => ({ id: index + 1, name, price }))
