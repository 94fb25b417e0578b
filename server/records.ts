/** The town's records in the words that the phone's pages read. Amounts leave in yuan. */
import { distanceBetween, distanceText } from '../src/utils/format'
import type { Call } from './call'
import type { Member, Place, Coupon, Post, Product, Review, ServicePost, Shop } from './town'
import { relationsOf } from './relations'
import type { Store } from './store'

export const yuan = (fen: number) => fen / 100
export const fen = (yuan: number) => Math.round(yuan * 100)

export const average = (values: number[]) =>
  values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length * 10) / 10 : 0

export const publishedReviews = (store: Store, shopId: number) =>
  store.town.reviews.filter(review => review.shopId === shopId && review.published)

export const shopScore = (store: Store, shopId: number) => average(publishedReviews(store, shopId).map(review => review.score))

/** `near` is where the asker is; without it the shop has no distance. */
export function shopRecord(store: Store, shop: Shop, near?: Place, asker?: Member) {
  const score = shopScore(store, shop.id)
  const metres = near && distanceBetween(near, shop)
  return {
    id: shop.id,
    business_id: shop.id,
    name: shop.name,
    business_name: shop.name,
    logo: shop.logo,
    pic: shop.pictures[0] ?? shop.logo,
    cover_image: shop.pictures[0] ?? '',
    images: shop.pictures,
    address: shop.address,
    category_id: shop.categoryId,
    category_name: shop.categoryName,
    business_type: shop.type,
    phone: shop.phone ?? '',
    latitude: shop.latitude,
    longitude: shop.longitude,
    distance: metres === undefined ? undefined : Math.round(metres / 10) / 100,
    juli: metres === undefined ? '' : distanceText(metres),
    rating: score,
    score_avg: score,
    review_count: publishedReviews(store, shop.id).length,
    sales: shop.monthlySales,
    // Hours would call a shop open that has closed for good or for a while.
    open_time: shop.open && shop.hours || '',
    status: shop.open ? 1 : 0,
    tags: shop.tags,
    intro: shop.intro,
    description: shop.description,
    price_range: shop.averageSpend ? `人均¥${yuan(shop.averageSpend)}` : '',
    view_count: shop.viewCount,
    ...relationsOf(store, shop, asker),
  }
}

export function productRecord(store: Store, product: Product) {
  const shop = store.find('shops', product.shopId)
  const choices = (list: Product['addons']) => list?.map(({ id, name, price }) => ({ id, name, price: yuan(price) })) ?? []
  return {
    id: product.id,
    name: product.name,
    title: product.name,
    price: yuan(product.price),
    // Both are shown struck through.
    original_price: product.listPrice && yuan(product.listPrice),
    sell_price: product.listPrice && yuan(product.listPrice),
    images: product.pictures,
    image: product.pictures[0] ?? '',
    cover_image: product.pictures[0] ?? '',
    thumb: product.pictures[0] ?? '',
    description: product.description,
    detail: product.detail,
    tags: product.tags,
    category: product.category,
    sales: product.sales,
    sales_count: product.sales,
    duration: product.duration,
    taste_options: product.tastes ?? [],
    addons: choices(product.addons),
    specs: choices(product.specs),
    business_id: product.shopId,
    merchant_id: product.shopId,
    business_name: shop?.name ?? '',
    merchant_name: shop?.name ?? '',
    shop_name: shop?.name ?? '',
    business_address: shop?.address ?? '',
    business_type: product.type,
    phone: shop?.phone ?? '',
  }
}

export const isClaimable = ({ active, total, claimed, batchSize, validUntil }: Coupon, now = Date.now()) =>
  active && (total < 0 || claimed + batchSize <= total) && (!validUntil || Date.parse(validUntil) > now)

export const claimsOf = (store: Store, coupon: Coupon, member: Member | undefined) =>
  store.town.claims.filter(claim => claim.couponId === coupon.id && claim.memberId === member?.id)

/** He holds, or has used, as many as one member may. */
export const hasClaimed = (store: Store, coupon: Coupon, member: Member | undefined) =>
  claimsOf(store, coupon, member).length >= coupon.perMember * coupon.batchSize

/** A rate's value leaves as tenths of the price: 8.5. */
export const couponValue = ({ kind, value }: Coupon) => kind === 2 ? value / 10 : yuan(value)

export function couponRecord(store: Store, coupon: Coupon, asker?: Member, near?: Place) {
  const shop = store.find('shops', coupon.shopId)
  const value = couponValue(coupon)
  const isClaimed = hasClaimed(store, coupon, asker)
  return {
    id: coupon.id,
    coupon_id: coupon.id,
    title: coupon.title,
    name: coupon.title,
    value_desc: coupon.title,
    business_id: coupon.shopId,
    business_name: shop?.name ?? '',
    merchant_name: shop?.name ?? '',
    category_name: shop?.categoryName ?? '',
    discount_type: coupon.kind,
    discount_value: value,
    money: value,
    min_amount: yuan(coupon.minSpend),
    minprice: yuan(coupon.minSpend),
    valid_end: coupon.validUntil ?? '',
    endtime: coupon.validUntil ?? '',
    total: Math.max(coupon.total, 0),
    stock: Math.max(coupon.total, 0),
    claimed_count: coupon.claimed,
    getnum: coupon.claimed,
    batch_size: coupon.batchSize,
    is_redpacket: coupon.kind === 5,
    is_claimed: isClaimed,
    is_got: isClaimed,
    distance: shop && near && Math.round(distanceBetween(near, shop)),
    rating: shop ? average(publishedReviews(store, shop.id).map(review => review.score)) : 0,
  }
}

export function postRecord(store: Store, post: Post, asker?: Member) {
  const author = store.find('members', post.memberId)
  const shop = store.find('shops', post.shopId)
  return {
    id: post.id,
    post_type: post.type,
    title: post.title,
    content: post.content,
    images: post.pictures,
    tags: post.tags,
    member_id: post.memberId,
    member_name: shop?.name ?? author?.nickname ?? '',
    member_avatar: shop?.logo ?? author?.avatar ?? '',
    is_merchant: Boolean(shop),
    business_id: post.shopId,
    like_count: post.likes.length,
    comment_count: 0,
    view_count: post.viewCount,
    is_liked: Boolean(asker && post.likes.includes(asker.id)),
    status: post.status,
    district_code: post.districtCode,
    city_code: `${post.districtCode.slice(0, 4)}00`,
    extra_data: post.extra,
    created_at: post.createdAt,
  }
}

export function serviceRecord(store: Store, service: ServicePost, near?: Place) {
  const author = store.find('members', service.memberId)
  return {
    id: service.id,
    title: service.title,
    description: service.description,
    content: service.description,
    category_name: service.categoryName,
    service_tags: service.tags.join(','),
    price: service.price === undefined ? undefined : yuan(service.price),
    price_desc: service.priceText,
    service_area: service.area,
    contact_name: service.contactName,
    contact_phone: service.contactPhone,
    phone: service.contactPhone,
    images: service.pictures,
    member_name: author?.nickname ?? '',
    member_avatar: author?.avatar ?? '',
    juli: near ? distanceText(distanceBetween(near, service)) : '',
    created_at: service.createdAt,
  }
}

export function reviewRecord(store: Store, review: Review) {
  const author = store.find('members', review.memberId)
  return {
    id: review.id,
    business_id: review.shopId,
    product_id: review.productId,
    product_name: store.find('products', review.productId)?.name,
    order_id: review.bookingId,
    member_id: review.anonymous ? undefined : review.memberId,
    nickname: review.anonymous ? '匿名用户' : author?.nickname ?? '',
    avatar: review.anonymous ? '' : author?.avatar ?? '',
    is_anonymous: review.anonymous,
    score_overall: review.score,
    content: review.content,
    images: review.pictures,
    replies: review.replies.map(content => ({ content })),
    created_at: review.createdAt,
  }
}

/** Where the asker says he is, under any of the names that pages use; else where he was last. */
export function placeOf(call: Pick<Call, 'number' | 'maybeMember'>): Place | undefined {
  const latitude = call.number('latitude', 'lat')
  const longitude = call.number('longitude', 'lng', 'lon')
  return latitude && longitude ? { latitude, longitude } : call.maybeMember?.lastPlace
}
