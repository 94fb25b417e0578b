/** What a post's form holds, in words. */
import { payText } from '../../../../src/shared/records/community'
import type { Post } from '../../../messaging/community/tables'

/** What a job pays, or what a promotion or a second-hand thing costs. */
export const priceOfPost = ({ extra = {} }: Post): string =>
  extra.salary_min || extra.salary_max ? payText(extra.salary_min, extra.salary_max, extra.salary_unit ?? '元/月') : extra.promotion_price ? `${extra.promotion_price}元` : extra.selling_price ? `${extra.selling_price}元` : ''
