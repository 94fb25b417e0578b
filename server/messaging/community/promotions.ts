/** What shops, and residents for them, offer for less. */
import { gt, isNull, or } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { ofOpenShops } from '../../catalog/shops/closed'
import { area, get } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { NewRow } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { rowsInNamed } from '../../tools/geography/regions'
import { linesIn } from './author'
import { promotionRecord } from './record'
import { posts } from './tables'
import { viewPost } from './view'

const PROMOTION = 5

declare module '../../core/calls' { interface Areas { promotion: typeof promotionAnswers } }
export const promotionAnswers = area({
  promotionList: get(listPromotions),
  promotionDetail: get((call: Call<{ id?: Id }>) => promotionRecord(call.store, viewPost(call, call.number('id'), [PROMOTION]))),
})

function listPromotions(call: Call<{ category_id?: Id; district?: string; city?: string } & Paging>) {
  const categoryId = call.number('category_id')
  return call.pageOf(posts, [
    { status: 1, type: PROMOTION },
    categoryId ? { categoryId } : undefined,
    or(isNull(posts.endsAt), gt(posts.endsAt, new Date().toISOString())),
    rowsInNamed(posts.districtCode, call.text('district', 'city')),
    ofOpenShops(posts.shopId),
  ], ['-createdAt', '-id'], post => promotionRecord(call.store, post))
}

/** What a post's form holds beside its text, when it is a promotion or something second-hand. */
export interface PostExtras {
  valid_until?: string
  merchant_name?: string
  contact_phone?: string
  address?: string
  original_price?: Id
  promotion_price?: Id
  selling_price?: Id
  category?: string
  location?: string
}

/** What makes a promotion of a post. The form sends the kind of shop as `business_id`: it names nobody's shop. */
export function promotionIn(call: Call<{ business_id?: ShopId | string }>, form: Call<PostExtras>): Partial<NewRow<typeof posts>> {
  const until = form.text('valid_until')
  const endsAt = lastDayIn(until)
  if (endsAt && endsAt < new Date().toISOString()) refuse('有效期已经过了')
  return {
    type: PROMOTION,
    categoryId: call.number('business_id'),
    endsAt,
    extra: {
      ...linesIn(form, ['merchant_name', 'contact_phone', 'address'], ['original_price', 'promotion_price']),
      ...until && !endsAt && { usage_notes: `有效期至${until}` },
    },
  }
}

/** The end of a day that somebody wrote as 2026-12-31 or 12月31日; nothing for other words. */
export function lastDayIn(written: string, today = dayOf()): string | undefined {
  const [, year, month, day] = /^(?:(\d{4})[-/.年])?(\d{1,2})[-/.月](\d{1,2})日?$/.exec(written.replaceAll(' ', '')) ?? []
  if (!month) return undefined
  const inYear = (year: number) => `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
  const thisYear = Number(today.slice(0, 4))
  const date = year ? inYear(Number(year)) : inYear(inYear(thisYear) < today ? thisYear + 1 : thisYear)
  const end = new Date(`${date}T23:59:59`)
  return dayOf(end) === date ? end.toISOString() : undefined
}
