/** What a shop without any business sees of the cockpit; the page marks it as "示例数据". */
import type { ForwardWarning, Insight, MetricKey } from './cockpit'

/**
 * Each MetricKey must have its entry, so a new key needs a sample too. The trend is a change in
 * percent and falls below 0 when things go down.
 */
export type Metrics = Record<MetricKey, { value: number; trend: number; bars: number[] }>

/**
 * For members, coupon and repurchase the last bar equals the value; revenue's bars have a scale of
 * their own, 85 beside 8520.
 */
export const sampleMetrics: Metrics = {
  revenue: { value: 8520, trend: 15.3, bars: [45, 62, 58, 71, 68, 82, 85] }, members: { value: 23, trend: 12.5, bars: [15, 22, 18, 25, 28, 20, 23] },
  coupon: { value: 68, trend: 8.2, bars: [55, 60, 58, 62, 65, 70, 68] }, repurchase: { value: 42, trend: -3.1, bars: [48, 45, 46, 44, 43, 42, 42] },
}

/**
 * Fixed texts: the countdown of 12 days doesn't move with the calendar.
 */
export const sampleWarnings: ForwardWarning[] = [
  { level: 'high', text: '5名VIP已30天未消费', shortText: 'VIP沉睡', actionText: '一键召回', action: 'recall', time: '刚刚' },
  { level: 'medium', text: '3件商品高访问低转化', shortText: '商品低转化', actionText: '优化话术', action: 'optimize', time: '今日' },
  { level: 'high', text: '七夕倒计时12天', shortText: '七夕倒计时', actionText: '准备活动', action: 'marketing', time: '2小时前' },
]

/**
 * The summary repeats the sample metrics in words, 8520 as ¥8.5k and 15.3 as +15%, so they change
 * together. The tags' counts, 28, 12 and 8, add up to the 48 tagged members, as if nobody had two.
 */
export const sampleInsight: Insight = {
  businessSummary: '本周营收¥8.5k，环比+15%。会员活跃度提升，但复购率微降。建议重点跟进高价值会员召回，同时优化低转化商品的话术展示。',
  peerBenchmark: [{ label: '营收', percent: 68, trend: 1 }, { label: '会员', percent: 72, trend: 1 }, { label: '核销', percent: 45, trend: -1 }],
  tagInsight: [{ name: '高价值', count: 28, percent: 85 }, { name: '沉睡', count: 12, percent: 45 }, { name: '生日月', count: 8, percent: 30 }],
  taggedMembers: 48,
}
