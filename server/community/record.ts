import { distanceBetween, distanceText } from '../../src/utils/format'
import { members, type Member } from '../accounts/tables'
import type { Place } from '../geography/place'
import { yuan } from '../money/amounts'
import { shops } from '../shops/tables'
import type { Store } from '../store'
import type { Post, ServicePost } from './tables'

/** A post in the words that the phone's pages read. */
export function postRecord(store: Store, post: Post, asker?: Member) {
  const author = store.find(members, post.memberId)
  const shop = store.find(shops, post.shopId)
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
  const author = store.find(members, service.memberId)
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
