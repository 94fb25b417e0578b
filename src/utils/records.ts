/** The one place that knows under which names, and in which odd forms, replies carry the town's records. */
import type { CsMessage, CsSession, MemberNotice } from '@/types/messages'
import type {
  Business, BusinessType, CardKind, CardTemplate, Coupon, CouponKind, Id, Post, Product, ProductChoice, Review, ReviewAggregate, ReviewTag, ServicePost,
} from '@/types/town'

/** A record as it arrives. */
export type Raw = Record<string, unknown>

/**
 * `typeof` also says "object" for null and for lists, hence the two further checks.
 */
const isRecord = (value: unknown): value is Raw => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The first of these fields that is set and neither empty nor zero. */
function first(raw: Raw, ...names: string[]): unknown {
  // The order of the names is their rank, but an unset value gives way to a later name: `{ id: 0,
  // goodsid: 9 }` asked for `id`, `goodsid` gives 9. The text "0" needs its own check because it
  // is truthy. When nothing qualifies the result is undefined, which the helpers below turn into
  // their own defaults.
  return names.map(name => raw[name]).find(value => Boolean(value) && value !== '0')
}

/**
 * Gives '' for a missing field and also for a record, a list or `true`. The type is checked after
 * the choice, so a later name isn't tried when the first set field has the wrong type.
 */
function text(raw: Raw, ...names: string[]): string {
  const value = first(raw, ...names)
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

/**
 * "12.50" becomes 12.5, while text with a unit such as "3km" is no number and gives undefined. A
 * zero gives undefined as well, since `first` passes over it.
 */
function optionalNumber(raw: Raw, ...names: string[]): number | undefined {
  const value = Number(first(raw, ...names) ?? NaN)
  return Number.isFinite(value) ? value : undefined
}

/**
 * For counts and sums, where missing, unreadable and zero may all read as 0. Use `optionalNumber`
 * where a page must tell an unknown value from a number.
 */
const number = (raw: Raw, ...names: string[]) => optionalNumber(raw, ...names) ?? 0
/**
 * The cast checks nothing: a number stays a number and a text stays a text. Readers that need an
 * id add `?? 0`.
 */
const id = (raw: Raw, ...names: string[]) => first(raw, ...names) as Id | undefined
/**
 * 1, "1" and true are set; 0, "0", '' and a missing field are not.
 */
const flag = (raw: Raw, ...names: string[]) => Boolean(first(raw, ...names))

/** A list, also when it comes as JSON text or as one text joined by ",". */
export function readList(value: unknown): unknown[] {
  // The very list of the reply, not a copy, and its items are unchecked; the callers filter them.
  if (Array.isArray(value)) return value
  if (typeof value !== 'string' || !value.trim()) return []
  // Text that opens like JSON is never split at commas: a broken list such as `["broken` gives no
  // items rather than fragments with brackets in them.
  if (value.trim().startsWith('[')) {
    try {
      const list: unknown = JSON.parse(value)
      return Array.isArray(list) ? list : []
    } catch {
      return []
    }
  }
  // "茶, 甜品," gives two items: blanks are trimmed and empty pieces dropped.
  return value.split(',').map(item => item.trim()).filter(Boolean)
}

/**
 * Numbers inside a real list are dropped, `[1, "a"]` gives only "a", whereas the joined text "1,a"
 * gives both, because its pieces are texts already.
 */
export const readTexts = (value: unknown): string[] => readList(value).filter(item => typeof item === 'string' && item !== '') as string[]

function choices(value: unknown): ProductChoice[] {
  // Entries that are no records are dropped. A choice without an id goes by its name, so that it
  // can still be told from the others; a missing price counts as 0.
  return readList(value).filter(isRecord).map(raw => ({ id: id(raw, 'id') ?? text(raw, 'name'), name: text(raw, 'name'), price: number(raw, 'price') }))
}

/**
 * `distance`, the ratings and the coordinates stay undefined when unset, while counts fall back to
 * 0 and the type to 1. `status` is read straight from the record, because `first` would lose a
 * status of 0.
 */
export function readBusiness(raw: Raw): Business {
  // Only a nested record is read as a coupon; anything else leaves the field undefined.
  const coupon = raw.recommended_coupon
  return {
    id: id(raw, 'id', 'business_id', 'businessId', 'businessid') ?? 0,
    name: text(raw, 'name', 'business_name', 'businessname'),
    logo: text(raw, 'logo'),
    pic: text(raw, 'pic', 'image', 'business_pic'),
    cover_image: text(raw, 'cover_image'),
    address: text(raw, 'address', 'fulladdress'),
    category_name: text(raw, 'category_name', 'category'),
    distance: optionalNumber(raw, 'distance'),
    juli: text(raw, 'juli'),
    rating: optionalNumber(raw, 'rating'),
    score_avg: optionalNumber(raw, 'score_avg'),
    review_count: number(raw, 'review_count'),
    sales: number(raw, 'sales'),
    phone: text(raw, 'phone', 'service_phone', 'tel'),
    latitude: optionalNumber(raw, 'latitude'),
    longitude: optionalNumber(raw, 'longitude'),
    business_type: number(raw, 'business_type', 'type') as BusinessType || 1,
    open_time: text(raw, 'business_hours', 'open_time', 'hours'),
    status: raw.status === undefined ? undefined : Number(raw.status),
    tags: readTexts(raw.tags),
    intro: text(raw, 'intro'),
    description: text(raw, 'description'),
    view_count: number(raw, 'view_count'),
    is_followed: flag(raw, 'is_followed'),
    is_liked: flag(raw, 'is_liked'),
    is_joined: flag(raw, 'is_joined'),
    follow_count: number(raw, 'follow_count'),
    like_count: number(raw, 'like_count'),
    recommended_coupon: isRecord(coupon) ? readCoupon(coupon) : undefined,
  }
}

/**
 * Stands in when a product has no numeric `business_type`: "food" gives 4. A word that isn't
 * listed here leaves the type undefined.
 */
const productTypes: Record<string, BusinessType> = { retail: 1, service: 2, food: 4 }

export function readProduct(raw: Raw): Product {
  const images = readTexts(raw.images)
  // Used only when `images` holds no text, and then becomes a list of one, so that pages find
  // every picture in `images`.
  const single = text(raw, 'image', 'cover_image', 'pic', 'thumb')
  return {
    id: id(raw, 'id', 'goodsid') ?? 0,
    name: text(raw, 'name', 'title', 'goodsname'),
    price: number(raw, 'price', 'sell_price'),
    original_price: number(raw, 'original_price'),
    sales: number(raw, 'sales', 'sales_count'),
    images: images.length || !single ? images : [single],
    description: text(raw, 'description'),
    tags: readTexts(raw.tags),
    detail: text(raw, 'detail', 'content'),
    duration: optionalNumber(raw, 'duration'),
    business_id: id(raw, 'business_id', 'merchant_id', 'merchantId', 'businessid'),
    business_name: text(raw, 'business_name', 'merchant_name', 'shop_name', 'businessname'),
    business_address: text(raw, 'business_address'),
    business_type: number(raw, 'business_type') as BusinessType || productTypes[text(raw, 'product_type')],
    phone: text(raw, 'phone'),
    taste_options: readTexts(raw.taste_options),
    addons: choices(raw.addons),
    specs: choices(raw.specs),
  }
}

/**
 * Tags may come as records or as bare texts. A bare text is wrapped as `tag_name` first, so both
 * take the same way through `reviewTag`; tags without a name are dropped afterwards.
 */
export function readReviewAggregate(raw: Raw): ReviewAggregate {
  return {
    review_count: number(raw, 'review_count'),
    score_overall: number(raw, 'score_overall'),
    score_taste: number(raw, 'score_taste'),
    score_env: number(raw, 'score_env'),
    score_service: number(raw, 'score_service'),
    good_rate: number(raw, 'good_rate'),
    review_30d: number(raw, 'review_30d'),
    tag_top10: readList(raw.tag_top10).map(tag => reviewTag(isRecord(tag) ? tag : { tag_name: tag })).filter(tag => tag.tag_name),
  }
}

function reviewTag(raw: Raw): ReviewTag {
  // Whatever isn't exactly "negative" counts as positive, a missing type included.
  return { tag_name: text(raw, 'tag_name'), tag_type: raw.tag_type === 'negative' ? 'negative' : 'positive', count: number(raw, 'count') }
}

/**
 * Of the replies only the words are kept, without who wrote them or when, and replies without
 * content disappear.
 */
export function readReview(raw: Raw): Review {
  return {
    id: id(raw, 'id') ?? 0,
    business_id: id(raw, 'business_id'),
    product_id: id(raw, 'product_id'),
    product_name: text(raw, 'product_name'),
    order_id: id(raw, 'order_id'),
    member_id: id(raw, 'member_id'),
    nickname: text(raw, 'nickname'),
    avatar: text(raw, 'avatar'),
    is_anonymous: flag(raw, 'is_anonymous'),
    score_overall: number(raw, 'score_overall'),
    content: text(raw, 'content'),
    images: readTexts(raw.images),
    replies: readList(raw.replies).filter(isRecord).map(reply => text(reply, 'content')).filter(Boolean),
    created_at: text(raw, 'created_at'),
  }
}

/**
 * A balance of its own wins; without one it is the sum of face value and gift value, so 100 and 20
 * give 120.
 */
export function readCardTemplate(raw: Raw): CardTemplate {
  return {
    id: id(raw, 'id') ?? 0,
    name: text(raw, 'name', 'card_name'),
    card_type: number(raw, 'card_type') as CardKind,
    price: number(raw, 'price'),
    balance: number(raw, 'balance') || number(raw, 'face_value') + number(raw, 'gift_value'),
    times: number(raw, 'times', 'total_count'),
    valid_days: number(raw, 'valid_days'),
  }
}

export function readCoupon(raw: Raw): Coupon {
  // Kept apart from 0 because `left` depends on it: without a total, `left` stays undefined
  // instead of falling below zero by the number claimed.
  const total = optionalNumber(raw, 'total', 'stock')
  // Settled before the record is built, as it is needed twice: kind 5 marks a red packet even when
  // `is_redpacket` isn't set. Kind 1 is the default.
  const kind = number(raw, 'discount_type', 'discountType') as CouponKind || 1
  return {
    id: id(raw, 'id', 'coupon_id') ?? 0,
    title: text(raw, 'title', 'couponName', 'name'),
    business_id: id(raw, 'business_id', 'businessId', 'merchant_id'),
    business_name: text(raw, 'merchant_name', 'businessName', 'business_name'),
    category_name: text(raw, 'categoryName', 'category_name'),
    discount_type: kind,
    discount_value: number(raw, 'discount_value', 'discountValue', 'money', 'discount'),
    min_amount: number(raw, 'min_amount', 'minAmount', 'minprice'),
    valid_end: text(raw, 'valid_end', 'end_time', 'endtime'),
    left: total === undefined ? undefined : total - number(raw, 'claimed_count', 'getnum'),
    batch_size: number(raw, 'batch_size') || 1,
    is_redpacket: flag(raw, 'is_redpacket') || kind === 5,
    is_got: flag(raw, 'is_got', 'is_claimed'),
    distance: optionalNumber(raw, 'distance'),
    rating: optionalNumber(raw, 'rating'),
    expire_text: text(raw, 'expire_text'),
  }
}

/** A coupon as a suggestion, a message or a red packet offers it: its own id and words may belong to something else. */
export const readOffer = (raw: Raw): Coupon => readCoupon({ ...raw, id: raw.coupon_id, title: first(raw, 'value_desc', 'title') })

export function readPost(raw: Raw): Post {
  // Only `id` and `post_type` have defaults of their own, 0 and 1; the rest falls back to '', 0,
  // false or an empty list.
  return {
    id: id(raw, 'id') ?? 0,
    post_type: number(raw, 'post_type') || 1,
    title: text(raw, 'title'),
    content: text(raw, 'content'),
    images: readTexts(raw.images),
    member_name: text(raw, 'member_name'),
    member_avatar: text(raw, 'member_avatar'),
    created_at: text(raw, 'created_at'),
    like_count: number(raw, 'like_count'),
    comment_count: number(raw, 'comment_count'),
    view_count: number(raw, 'view_count'),
    is_liked: flag(raw, 'is_liked'),
  }
}

export function readServicePost(raw: Raw): ServicePost {
  // The backend's own wording in `price_desc` goes first; otherwise a price of 50 reads "¥50".
  // Without a price the wording stays empty, with no lone "¥".
  const price = text(raw, 'price')
  return {
    id: id(raw, 'id') ?? 0,
    title: text(raw, 'title', 'name'),
    images: readTexts(raw.images),
    category_name: text(raw, 'category_name'),
    price_desc: text(raw, 'price_desc') || (price && `¥${price}`),
    phone: text(raw, 'phone', 'contact_phone'),
    juli: text(raw, 'juli'),
    description: text(raw, 'description'),
    address: text(raw, 'address'),
    business_id: id(raw, 'business_id'),
  }
}

/** What somebody wrote, to the letter: "0" is an answer too. */
const words = (value: unknown) => typeof value === 'string' ? value : ''

/** What stands in `extra_data`: a record or its JSON text. */
function extraOf(raw: Raw): Raw {
  let extra = raw.extra_data
  try {
    // If parsing fails, `extra` is still the text, which the check at the end turns into an empty
    // record.
    if (typeof extra === 'string') extra = JSON.parse(extra)
  } catch {
    // Told by an offer without a value.
  }
  return isRecord(extra) ? extra : {}
}

export function readSession(raw: Raw): CsSession {
  // `last_message` goes through `words`, not `text`, so that a message of just "0" is shown; the
  // placeholder appears only for an empty or missing one.
  return {
    id: id(raw, 'id') ?? 0,
    business_id: id(raw, 'business_id'),
    business_name: text(raw, 'business_name') || '商户',
    last_message: words(raw.last_message) || '暂无消息',
    last_message_at: text(raw, 'last_message_at', 'created_at'),
    unread_count: number(raw, 'unread_count'),
  }
}

export function readMessage(raw: Raw): CsMessage {
  // The offer is read from `extra_data` only for messages of type "ad". If that can't be read, the
  // offer still exists, with id and value 0.
  return {
    id: id(raw, 'id') ?? 0,
    by_member: number(raw, 'sender_type') === 1,
    content: words(raw.content),
    created_at: text(raw, 'created_at'),
    offer: raw.msg_type === 'ad' ? readOffer(extraOf(raw)) : undefined,
  }
}

export function readNotice(raw: Raw): MemberNotice {
  // Works like `readMessage`, but notices mark an offer with "ad_push".
  return {
    id: id(raw, 'id') ?? 0,
    title: text(raw, 'title'),
    content: text(raw, 'content'),
    business_name: text(raw, 'business_name'),
    is_read: flag(raw, 'is_read'),
    created_at: text(raw, 'created_at'),
    offer: raw.msg_type === 'ad_push' ? readOffer(extraOf(raw)) : undefined,
  }
}
