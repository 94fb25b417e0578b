/** Members and their cards, and how the shop speaks with them. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'

/** Where a shop writes to its members, with a coupon or without. */
export const LETTER = '打开“生意Marrowind”→“标签”→“精准营销”'

/** Two who are called alike are told apart by their phones. */
export function tellSame({ member }: Question): string {
  const all = member?.others.length ? [member.row, ...member.others] : []
  return all.length
    ? `不是重复，是${all.length}个人：${all.map(({ phone, purchases }) => `${phone ? `电话尾号${phone.slice(-4)}` : '没留电话'}，来过${purchases}次`).join('；')}。不用删，App里也删不了会员。`
    : '看电话：两个号码不一样，就是两个人。在“会员列表”点开就能看到。App里不能删会员，也合不到一起。'
}

const PLAN = new RegExp(`[充存]值?(${NUMBER})[元块]?[，, ]?(?:就|再)?[送赠](${NUMBER})`)

/** "充500送80", as the page asks for it. */
export function planForm({ words }: Question): string {
  const [, paid, extra] = PLAN.exec(words) ?? []
  return /停|关|太多|少送/.test(words) ? '在商户中心点“充值方案”，找到那一条：点“编辑”改赠送的数，或者点“停用”。以前充的不变。'
    : `在商户中心点“充值方案”，右上角“+”：${paid ? `“实付金额”填${numberOf(paid)}，“赠送金额”填${numberOf(extra)}` : '填“实付金额”和“赠送金额”，比如500和50'}，保存后客人就能选。`
}

/** "除了站内信还能怎么告诉客人" */
export const otherThanLetters = ({ words }: Question) => /(?:除了?|不[用发靠]|别用)[^，,]{0,3}(?:站内信|发?消息)/.test(words)
  ? '还有四个办法：门口贴张纸；写在“店铺设置”的“店铺简介”最前面；在“AI自媒体”往社区发一条；已经订了的客人，照“今日预定”上的电话打过去。' : undefined
