/** What residents and shops publish, in the words that the phone's pages read. */
import { distanceBetween, distanceText } from '../../../src/shared/format'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { looksLike } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { elsewhere } from '../../core/area'
import type { Store } from '../../core/store'
import { shopsOf } from '../../identity/accounts/owners'
import { type Member, members } from '../../identity/accounts/tables'
import type { Place } from '../../tools/geography/place'
import { isLiked } from './likes'
import { statusText } from './review'
import type { Comment, Post, ServicePost } from './tables'

/** A shop stands for the person who wrote for it. */
function authorFields(store: Store, { memberId, shopId }: { memberId?: MemberId; shopId?: ShopId }) {
  const author = store.find(members, memberId)
  const shop = store.find(shops, shopId)
  return { member_name: shop?.name ?? author?.nickname ?? '', member_avatar: shop?.logo ?? author?.avatar ?? '' }
}

/** The field of a form that names whose offer it is, by kinds of posts. */
const offerer: Partial<Record<Post['type'], string>> = { 3: 'company_name', 5: 'merchant_name' }

/**
 * What the form of its kind told of a post. Anybody may tell of a shop's offer, but its owner alone speaks for it: of all others the name comes first,
 * where no long one of a shop pushes it out.
 */
export function toldIn(store: Store, post: Post): Record<string, string> {
  const { type, memberId, extra = {} } = post
  const field = offerer[type]
  if (!field || !memberId) return extra
  const named = extra[field] ?? ''
  const isOwn = named && shopsOf(store, memberId).some(id => looksLike(store.find(shops, id)?.name ?? '') === looksLike(named))
  return isOwn ? extra : { ...extra, [field]: [`邻居${authorFields(store, post).member_name}${type === 3 ? '发布' : '分享'}`, named].filter(Boolean).join(' · ') }
}

export function postRecord(store: Store, post: Post, asker?: Member) {
  return {
    ...authorFields(store, post),
    id: post.id,
    // Pages know a promotion as an ordinary post.
    post_type: post.type === 5 ? 1 : post.type,
    title: post.title,
    content: post.content,
    images: post.pictures,
    cover_image: post.pictures[0] ?? '',
    tags: post.tags,
    member_id: post.memberId,
    is_merchant: post.shopId !== undefined,
    business_id: post.shopId,
    like_count: post.likeCount,
    comment_count: post.commentCount,
    view_count: post.viewCount,
    is_liked: isLiked(store, 'post', post.id, asker),
    is_private: Number(post.isPrivate),
    status: post.status,
    status_text: statusText[post.status],
    reject_reason: post.rejectReason ?? '',
    district_code: post.districtCode,
    city_code: `${post.districtCode.slice(0, 4)}00`,
    extra_data: toldIn(store, post),
    created_at: post.createdAt,
  }
}

export function serviceRecord(store: Store, service: ServicePost, near?: Place) {
  return {
    ...authorFields(store, service),
    id: service.id,
    title: service.title,
    description: service.description,
    content: service.description,
    category_name: service.categoryName,
    service_tags: service.tags.join(','),
    price: service.price === undefined ? undefined : inYuan(service.price),
    price_unit: elsewhere<string>(),
    price_desc: service.priceText,
    service_area: service.area,
    contact_name: service.contactName,
    contact_phone: service.contactPhone,
    contact_wechat: elsewhere<string>(),
    phone: service.contactPhone,
    images: service.pictures,
    like_count: service.likeCount,
    view_count: service.viewCount,
    status: service.status,
    juli: near ? distanceText(distanceBetween(near, service)) : '',
    created_at: service.createdAt,
  }
}

/** A job offer as its list has it. */
export function offerRecord(store: Store, post: Post) {
  const { id, title } = post
  const { company_name = '', salary_min = '', salary_max = '', salary_unit = '元/月', job_type = '', urgency } = toldIn(store, post)
  return {
    id, title, company_name, salary_min, salary_max, salary_unit,
    salary_negotiable: !salary_min && !salary_max,
    job_type: Number(job_type),
    urgency: urgency === '1',
  }
}

/** Somebody who looks for work, as the list has them. */
export function seekerRecord({ id, title, content, extra = {} }: Post) {
  const { name = '', age = '', skills = '', expected_salary_min = '', expected_salary_max = '' } = extra
  return {
    id, name: name || title, age, self_intro: content, skills, expected_salary_min, expected_salary_max,
    expected_salary_negotiable: !expected_salary_min && !expected_salary_max,
  }
}

/** Offers and seekers in full, under one set of names. */
export function jobRecord(store: Store, post: Post) {
  const extra = toldIn(store, post)
  const isSeeker = post.type === 4
  const told = isSeeker
    ? { 技能: extra.skills, 性别: ['', '男', '女'][Number(extra.gender)], 年龄: extra.age }
    : { 公司: extra.company_name, 任职要求: extra.requirements }
  return {
    ...authorFields(store, post),
    id: post.id,
    type: isSeeker ? 'job-seeking' : 'job-posting',
    title: post.title,
    salary_min: extra[isSeeker ? 'expected_salary_min' : 'salary_min'],
    salary_max: extra[isSeeker ? 'expected_salary_max' : 'salary_max'],
    salary_unit: (extra.salary_unit ?? '元/月').replace('元/', ''),
    category_name: extra.category_name,
    education_req: extra.education,
    work_area: extra.work_address,
    contact_name: extra.contact_name ?? extra.name,
    contact_phone: extra.contact_phone,
    contact_wechat: elsewhere<string>(),
    content: [post.content, ...Object.entries(told).flatMap(([name, value]) => value ? `${name}：${value}` : [])].join('\n'),
    images: post.pictures,
    like_count: post.likeCount,
    view_count: post.viewCount,
    created_at: post.createdAt,
  }
}

export function promotionRecord(store: Store, post: Post) {
  const extra = toldIn(store, post)
  const shop = store.find(shops, post.shopId)
  return {
    id: post.id,
    title: post.title,
    business_id: shop?.id,
    business_name: shop?.name ?? extra.merchant_name ?? '',
    business_logo: shop?.logo ?? '',
    promotion_type: extra.promotion_type ?? '',
    promotion_price: extra.promotion_price ?? '',
    original_price: extra.original_price ?? '',
    start_time: post.createdAt,
    end_time: post.endsAt ?? '',
    images: post.pictures,
    address: extra.address || shop?.address || '',
    description: post.content,
    usage_notes: extra.usage_notes ?? '',
    contact_phone: extra.contact_phone || shop?.phone || '',
  }
}

const REJECTED = 3

/** What was rejected stands without its words, for its author alone. */
export function commentRecord(store: Store, comment: Comment) {
  return {
    ...authorFields(store, comment),
    id: comment.id,
    member_id: comment.memberId,
    content: comment.status === REJECTED ? '' : comment.content,
    status: comment.status,
    created_at: comment.createdAt,
  }
}
