import type { DataOf, RowOf } from '@/types/call'
import type { Listing, ListingSummary, PostComment, Promotion, TownPost } from '@/types/community'
import { shortYuan } from '../format'
import { readCoupon } from './coupon'
import { extraOf, flagOf, idOf, isRecord, numberOf, type Raw, type RawOf, readTexts, textOf, words } from './fields'
import { readPost } from './post'

export function readTownPost(raw: RawOf<DataOf<`GET /api/ugc/post/${string}`>>): TownPost {
  const coupon = raw.merchant_coupon
  return {
    ...readPost(raw),
    title: words(raw.title),
    content: words(raw.content),
    member_id: idOf(raw, 'member_id'),
    is_merchant: flagOf(raw, 'is_merchant', 'business_id'),
    merchant_coupon: isRecord(coupon) ? readCoupon({ ...coupon, id: coupon.coupon_id || coupon.id }) : undefined,
    tags: readTexts(raw.tags),
    is_private: flagOf(raw, 'is_private'),
    status: numberOf(raw, 'status'),
    status_text: textOf(raw, 'status_text'),
    reject_reason: textOf(raw, 'reject_reason'),
    extra: Object.fromEntries(Object.entries(extraOf(raw)).map(([name, value]) => [name, String(value ?? '')])),
  }
}

export const readComment = (raw: RawOf<DataOf<`GET /api/ugc/comments/${string}`>['comments'][number]>): PostComment => ({
  id: idOf(raw, 'id') ?? 0,
  member_id: idOf(raw, 'member_id'),
  member_name: textOf(raw, 'member_name'),
  member_avatar: textOf(raw, 'member_avatar'),
  content: words(raw.content),
  status: numberOf(raw, 'status'),
  created_at: textOf(raw, 'created_at'),
})

/** "3000-4200元/月", "3000元/月起", "4200元/月以内", or "面议" without a figure. */
export function payText(least?: string, most?: string, unit = ''): string {
  if (least && most) return `${least}-${most}${unit}`
  return least ? `${least}${unit}起` : most ? `${most}${unit}以内` : '面议'
}

const listing = { note: '', text: '', tags: [] as string[], urgent: false, place: '' }

export const readServiceSummary = (raw: RawOf<RowOf<'GET /api/ugc/service/list'>>): ListingSummary => ({
  ...listing,
  id: idOf(raw, 'id') ?? 0,
  title: textOf(raw, 'title', 'name'),
  worth: textOf(raw, 'price_desc'),
  text: textOf(raw, 'description'),
  // Before its review a service is there for its author alone.
  tags: [...numberOf(raw, 'status') === 2 ? ['审核中'] : [], ...readTexts(raw.service_tags)],
  place: textOf(raw, 'service_area'),
})

const jobTypes: Record<number, string | undefined> = { 1: '全职', 2: '兼职', 3: '临时' }

export const readOfferSummary = (raw: RawOf<RowOf<'GET /job/job-posting/list'>>): ListingSummary => ({
  ...listing,
  id: idOf(raw, 'id') ?? 0,
  title: textOf(raw, 'title'),
  worth: raw.salary_negotiable ? '面议' : payText(textOf(raw, 'salary_min'), textOf(raw, 'salary_max'), textOf(raw, 'salary_unit')),
  note: textOf(raw, 'company_name') || '未知公司',
  tags: [jobTypes[numberOf(raw, 'job_type')] ?? []].flat(),
  urgent: flagOf(raw, 'urgency'),
})

export function readSeekerSummary(raw: RawOf<RowOf<'GET /job/job-seeking/list'>>): ListingSummary {
  const pay = payText(textOf(raw, 'expected_salary_min'), textOf(raw, 'expected_salary_max'), '元')
  const age = textOf(raw, 'age')
  return {
    ...listing,
    id: idOf(raw, 'id') ?? 0,
    title: textOf(raw, 'name'),
    worth: raw.expected_salary_negotiable || pay === '面议' ? '面议' : `期望${pay}`,
    note: age && `${age}岁`,
    text: textOf(raw, 'self_intro'),
    tags: readTexts(raw.skills),
  }
}

const readFacts = (raw: Raw, names: Record<string, string>) =>
  Object.entries(names).map(([field, name]) => ({ name, value: textOf(raw, field) })).filter(({ value }) => value)

const readListing = (raw: RawOf<DataOf<`GET /api/ugc-service/${string}`> | DataOf<`GET /api/ugc-job/${string}`>>) => ({
  id: idOf(raw, 'id') ?? 0,
  title: textOf(raw, 'title'),
  contact_name: textOf(raw, 'contact_name'),
  contact_phone: textOf(raw, 'contact_phone'),
  contact_wechat: textOf(raw, 'contact_wechat'),
  content: textOf(raw, 'content', 'description'),
  images: readTexts(raw.images),
  member_name: textOf(raw, 'member_name'),
  member_avatar: textOf(raw, 'member_avatar'),
  created_at: textOf(raw, 'created_at'),
  like_count: numberOf(raw, 'like_count'),
  view_count: numberOf(raw, 'view_count'),
})

export function readService(raw: RawOf<DataOf<`GET /api/ugc-service/${string}`>>): Listing {
  const price = textOf(raw, 'price')
  const unit = textOf(raw, 'price_unit')
  return {
    ...readListing(raw),
    badge: textOf(raw, 'category_name') || '便民服务',
    worth: textOf(raw, 'price_desc') || price && `¥${shortYuan(price)}${unit && `/${unit}`}`,
    facts: readFacts(raw, { service_area: '服务区域' }),
    is_seeker: false,
  }
}

export function readJob(raw: RawOf<DataOf<`GET /api/ugc-job/${string}`>>): Listing {
  const pay = payText(textOf(raw, 'salary_min'), textOf(raw, 'salary_max'))
  const unit = textOf(raw, 'salary_unit')
  const is_seeker = raw.type === 'job-seeking'
  return {
    ...readListing(raw),
    badge: is_seeker ? '求职' : '招聘',
    worth: pay === '面议' ? '' : `${pay}${unit && `/${unit}`}`,
    facts: readFacts(raw, { category_name: '职位类别', experience_req: '经验要求', education_req: '学历要求', work_area: '工作地点' }),
    is_seeker,
  }
}

/** JSON that is no list, or no JSON at all, is the address of one picture. */
function readPictures(value: unknown): string[] {
  const pictures = readTexts(value)
  return pictures.length || typeof value !== 'string' || !value || value === '[]' ? pictures : [value]
}

export const readPromotion = (raw: RawOf<DataOf<'GET /api/promotion/detail'>>): Promotion => ({
  id: idOf(raw, 'id') ?? 0,
  title: textOf(raw, 'title'),
  business_id: idOf(raw, 'business_id'),
  business_name: textOf(raw, 'business_name'),
  business_logo: textOf(raw, 'business_logo'),
  promotion_type: textOf(raw, 'promotion_type'),
  promotion_price: textOf(raw, 'promotion_price'),
  original_price: textOf(raw, 'original_price'),
  start_time: textOf(raw, 'start_time'),
  end_time: textOf(raw, 'end_time'),
  images: readPictures(raw.images),
  address: textOf(raw, 'address', 'business_address'),
  description: textOf(raw, 'description'),
  usage_notes: textOf(raw, 'usage_notes'),
  contact_phone: textOf(raw, 'contact_phone'),
})
