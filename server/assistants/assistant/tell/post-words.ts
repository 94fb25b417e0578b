/** What a post's form holds, in words. */
import { monthDayText } from '../../../../src/shared/format'
import { payText } from '../../../../src/shared/records/community'
import { dayOf } from '../../../core/town-time'
import type { Post } from '../../../messaging/community/tables'

/** What holds for a promotion: "每天限三十份，到12月31日为止". */
export const termsOf = ({ extra, endsAt }: Pick<Post, 'extra' | 'endsAt'>): string => [extra?.usage_notes?.replace(/。$/, ''), endsAt && `到${monthDayText(dayOf(endsAt))}为止`].filter(Boolean).join('，')

/** What a job pays, or who looks for one wants, or what a promotion or a second-hand thing costs. */
export function priceOfPost({ extra = {} }: Post): string {
  if (extra.expected_salary_min || extra.expected_salary_max) return `期望${payText(extra.expected_salary_min, extra.expected_salary_max, extra.salary_unit ?? '元/月')}`
  if (extra.salary_min || extra.salary_max) return payText(extra.salary_min, extra.salary_max, extra.salary_unit ?? '元/月')
  if (extra.promotion_price) return `${extra.promotion_price}元`
  return extra.selling_price ? `${extra.selling_price}元` : ''
}
