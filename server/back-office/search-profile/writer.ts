/** Fills a shop's profile from what the town knows of it; the language model words it where there is one. */
import type { Facility } from '../../../src/shared/facilities'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import type { BusinessType, Shop } from '../../catalog/shops/tables'
import type { MerchantCall } from '../../core/call'
import type { Store } from '../../core/store'
import { namesIn, sentence } from '../../core/text'
import { praiseOf } from '../../messaging/reviews'
import { openCouponsOf } from '../../promotion/coupons/record'
import { shopInWords } from '../../promotion/offers/shop-in-words'
import { written } from '../../tools/language-model/written'
import { complete, type Profile } from './form'

interface Scene { ambiance: string[]; scenes: string[]; facilities: Facility[] }

/** What is usual in each kind of shop. */
const scenes: Record<string, Scene | undefined> = {
  餐饮美食: { ambiance: ['热闹欢聚', '街边烟火气', '亲子友好'], scenes: ['朋友聚餐', '家庭聚会'], facilities: ['has_wifi', 'reservation_needed'] },
  奶茶咖啡: { ambiance: ['温馨舒适', '文艺清新', 'ins风'], scenes: ['朋友小坐', '下午茶'], facilities: ['has_wifi', 'photo_friendly'] },
  蛋糕甜品: { ambiance: ['温馨舒适', '亲子友好', 'ins风'], scenes: ['生日聚会', '下午茶'], facilities: ['photo_friendly', 'reservation_needed'] },
  丽人美发: { ambiance: ['轻奢精致', '安静私密'], scenes: ['换个造型', '约会之前'], facilities: ['has_wifi', 'reservation_needed'] },
  休闲娱乐: { ambiance: ['温馨舒适', '安静私密'], scenes: ['下班放松', '周末消遣'], facilities: ['has_wifi', 'reservation_needed'] },
  亲子母婴: { ambiance: ['亲子友好', '温馨舒适'], scenes: ['带孩子来', '给宝宝挑东西'], facilities: ['wheelchair_accessible'] },
}

const features: Record<BusinessType, string[]> = { 1: ['到店自取', '商家配送'], 2: ['可预约'], 3: ['上门服务', '可预约'], 4: ['可预约', '外卖'] }
const isFacility = (tag: string) => /停车|包间|WiFi|插座|宠物|露天|河景|儿童|24小时|充电|无障碍/i.test(tag)

const evidence: Partial<Record<Facility, RegExp>> = {
  pet_friendly: /带宠物/, private_room: /包间|包厢/, free_parking: /停车/, outdoor_seating: /露天|户外/, delivery_available: /送货|配送|外卖/, has_wifi: /wifi/i,
}

export const templateOf = ({ categoryName }: Shop) => {
  const scene = scenes[categoryName]
  return scene
    ? { has_template: true, category_name: categoryName, ambiance_tags: scene.ambiance, all_facilities: Object.fromEntries(scene.facilities.map(flag => [flag, 1])) }
    : { has_template: false, category_name: categoryName, message: `${categoryName || '该'}行业暂无预设模板` }
}

/** Fills what is empty with what shop, menu, reviews and coupons tell. */
export function enrich(store: Store, shop: Shop, profile: Profile): Profile {
  const menu = store.all(products, { shopId: shop.id, onSale: true }, { order: '-sales' })
  const prices = menu.map(({ price }) => inYuan(price))
  const scene = scenes[shop.categoryName]
  return complete(profile, {
    ...flagsOf(shop),
    service_items: [...new Set(menu.map(({ category }) => category))].filter(Boolean).slice(0, 8),
    signature_products: menu.slice(0, 3).map(({ name }) => name),
    price_range: shop.averageSpend ? `人均${yuanWords(shop.averageSpend)}元` : menu.length ? `${Math.min(...prices)}-${Math.max(...prices)}元` : '',
    customer_highlights: praiseOf(store, shop.id).slice(0, 5),
    popular_tags: shop.tags,
    suitable_scenarios: scene?.scenes,
    ambiance: scene?.ambiance.join('、'),
    facilities: shop.tags.filter(isFacility),
    // The tags of a shop are those of its kind and its own; who has some has chosen.
    template_tags: profile.ambiance_tags?.length ? [] : scene?.ambiance,
    ambiance_tags: scene?.ambiance,
    business_hours: shop.hours,
    parking_info: parkingOf(shop),
    service_features: features[shop.type],
    promotions_tags: openCouponsOf(store, shop.id).map(({ title }) => title),
    brand_story: shop.intro,
    address: shop.address,
    phone: shop.phone,
  })
}

function writtenOf(call: MerchantCall, wish: string, longest: number, more = '') {
  const { store, ownShop: shop } = call
  return written(call, { facts: `${shopInWords(store, shop, [])}\n顾客夸过：${praiseOf(store, shop.id).slice(0, 5).join('、')}\n${more}`, wish, longest })
}

const parkingOf = ({ tags }: Shop) => tags.find(tag => tag.includes('停车'))

const flagsOf = ({ tags }: Shop): Partial<Record<Facility, 0 | 1>> =>
  Object.fromEntries(Object.entries(evidence).filter(([, words]) => words.test(tags.join())).map(([flag]) => [flag, 1]))

/** The phone puts them in place of the tags that it sends, so those are among them. */
export function sceneTags(call: MerchantCall, keywords: string[] = []): Profile {
  const { ownShop: shop } = call
  const written = writtenOf(call, '六到八个词，说这家店适合什么时候、和谁来、是什么感觉，每个词最多六个字，用逗号隔开', 80)
  const tags = [...new Set([...keywords, ...written ? namesIn(written) : scenes[shop.categoryName]?.ambiance ?? [], ...shop.tags.filter(tag => !isFacility(tag))])]
  return { ...flagsOf(shop), ambiance_tags: tags, business_hours: shop.hours, parking_info: parkingOf(shop) }
}

/** More its field doesn't hold. */
const LONGEST_STORY = 200

/** Goes on where the merchant has begun. */
export function storyOf(call: MerchantCall, begun = ''): string {
  return writtenOf(call, `这家店的品牌故事，用店主的口气，分两三段${begun && '，保留店主写的开头的意思'}`, LONGEST_STORY, begun && `店主写的开头：${begun}`) ?? storyFromRecords(call.store, call.ownShop, begun)
}

function storyFromRecords(store: Store, shop: Shop, begun: string): string {
  const [best] = store.all(products, { shopId: shop.id, onSale: true }, { order: '-sales', limit: 1 })
  const more = [
    shop.intro,
    best && `来过的人选得最多的是${best.name}${best.description && `，${best.description}`}。`,
    shop.address && `${shop.name}就在${shop.address}，有需要随时找我们。`,
  ].filter(sentence => sentence && !begun.includes(sentence))
  return [begun, ...more].filter(Boolean).map(text => sentence(text!)).join('')
}
