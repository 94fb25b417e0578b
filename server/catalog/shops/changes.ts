/** What others change of a shop, each under its name: no other folder writes the table. */
import { plainCode } from '../../../src/shared/format'
import type { ShopId } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { categoryName } from './categories'
import { type Shop, shops, technicians } from './tables'

/** What whoever opens or looks after a shop says of it. */
type Described = Pick<typeof shops.$inferSelect,
  'name' | 'type' | 'categoryId' | 'industryCode' | 'logo' | 'intro' | 'pictures' | 'phone' | 'contactName' | 'contactPhone'
  | 'address' | 'latitude' | 'longitude' | 'districtCode' | 'hours' | 'scene'>

/** A shop's number is known before the shop stands: nobody else gets it. */
export function newShopNumber(store: Store): ShopId {
  const { id } = store.add(shops, { name: '', type: 1, categoryId: 0 })
  store.remove(shops, id)
  return id
}

export function addShop(store: Store, id: ShopId, described: Pick<Described, 'name' | 'type' | 'categoryId'> & Partial<Described>) {
  store.add(shops, { ...described, id, categoryName: categoryName(described.categoryId) })
}

/** What a name adds to pass for the shop itself. */
const CLAIM = /(?:官方|旗舰|直营|专卖|总)+店?$|客服$/
/** What people take it for, however it is spaced or dotted, and whatever stands in it that nobody sees. */
export const looksLike = (name: string) => plainCode(name).replace(/\p{Default_Ignorable_Code_Point}/gu, '').replace(CLAIM, '')

/** The shops that people would take somebody of this name for. */
export function shopsCalled(store: Store, name: string): Shop[] {
  const called = looksLike(name)
  return called ? store.kept(shops).filter(shop => looksLike(shop.name) === called) : []
}

/** Two branches may be called alike from the beginning, but no shop takes another's name. */
function refuseAnothersName(store: Store, id: ShopId, name: string) {
  const alike = shopsCalled(store, name)
  if (alike.length && !alike.some(shop => shop.id === id)) refuse('已有店铺叫这个名字，请换一个')
}

/** What isn't named stays; null empties a field. */
export function describeShop(store: Store, id: ShopId, described: Partial<Described>) {
  const { categoryId, name } = described
  if (name) refuseAnothersName(store, id, name)
  store.change(shops, id, { ...described, ...categoryId !== undefined && { categoryName: categoryName(categoryId) } })
}

/** For good, or back again. */
export function closeShop(store: Store, id: ShopId, closed: boolean) {
  store.change(shops, id, { closed })
}

/** 技师, 发型师, 美容师, but not who cooks or pours. */
const SERVES = /教练|(?<!厨|点|焙|啡|酒|会计)师/

/** Customers may choose those of a shop's staff who serve them, as long as these work there. */
export function offerTechnician(store: Store, { id: staffId, shopId, name, position, active }: { id: number; shopId: ShopId; name: string; position: string; active: boolean }) {
  const serves = active && SERVES.test(position)
  const offered = { shopId: serves ? shopId : null, name, description: position }
  if (!store.change(technicians, { staffId }, offered) && serves) store.add(technicians, { ...offered, staffId })
}

/** What others calculate: lists of shops are sorted and searched by it, so the shop carries it. */
export function noteCalculated(store: Store, id: ShopId, calculated: Partial<Pick<typeof shops.$inferSelect, 'score' | 'reviewCount' | 'followCount' | 'likeCount' | 'monthlySales' | 'profileTags' | 'story' | 'averageSpend'>>) {
  store.change(shops, id, calculated)
}

/** Somebody looked at the shop's page, or scanned its join code. */
export function countLook(store: Store, shop: Shop, at: 'viewCount' | 'joinScans') {
  store.change(shops, shop.id, { [at]: shop[at] + 1 })
}
