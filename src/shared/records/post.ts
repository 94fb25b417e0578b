import type { RowOf } from '@/types/call'
import type { Post, ServicePost } from '@/types/post'
import { shortYuan } from '../format'
import { flagOf, idOf, numberOf, type Raw, type RawOf, readTexts, textOf } from './fields'

export function readPost(raw: RawOf<RowOf<'GET /api/ugc/posts'>>): Post {
  return {
    id: idOf(raw, 'id') ?? 0,
    post_type: numberOf(raw, 'post_type') || 1,
    title: textOf(raw, 'title'),
    content: textOf(raw, 'content'),
    images: readTexts(raw.images),
    member_name: textOf(raw, 'member_name'),
    member_avatar: textOf(raw, 'member_avatar'),
    created_at: textOf(raw, 'created_at'),
    like_count: numberOf(raw, 'like_count'),
    comment_count: numberOf(raw, 'comment_count'),
    view_count: numberOf(raw, 'view_count'),
    is_liked: flagOf(raw, 'is_liked'),
  }
}

export function readServicePost(raw: Raw): ServicePost {
  const price = textOf(raw, 'price')
  return {
    id: idOf(raw, 'id') ?? 0,
    title: textOf(raw, 'title', 'name'),
    images: readTexts(raw.images),
    category_name: textOf(raw, 'category_name'),
    price_desc: textOf(raw, 'price_desc') || (price && `¥${shortYuan(price)}`),
    phone: textOf(raw, 'phone', 'contact_phone'),
    juli: textOf(raw, 'juli'),
    description: textOf(raw, 'description'),
    address: textOf(raw, 'address'),
    business_id: idOf(raw, 'business_id'),
  }
}
