/** The figures of the cockpit, and what a tap on each explains. */
import type { Query } from '@/platform/page'
import type { RoutePath } from '@/routes'
import { shortYuan } from '@/shared/format'
import type { AiContribution, AiMarketing, MetricKey } from './cockpit'

/**
 * What the button says, the page it opens and, where that page needs one, a query. The route is
 * typed, so a path that the app doesn't have won't compile.
 */
type Way = [text: string, route: RoutePath, query?: Query]
/**
 * AI marketing can be explained like a metric but isn't one: it has no value, trend or bars in the
 * cockpit, and loadMetrics doesn't ask for its analysis.
 */
export type SubjectKey = MetricKey | 'ai-marketing'

/**
 * The optional before and after are the signs at either end of the figure, such as ¥ in front or %
 * behind.
 */
interface Subject {
  name: string
  period: string
  tint: string
  before?: string
  after?: string
  /** What the app added to it, as its card and its rows call that. */
  share?: { of: (ai: AiContribution) => number | undefined; card: [name: string, sign: string]; row: string; text: (count: number) => string }
  /** What the figure itself says, where there is no analysis of it. */
  words: (value: number, trend: number) => string
  actions: Way[]
  report: RoutePath
}

/**
 * Each subject carries its own signs, words and links, so a new key needs a full entry here. The
 * four metrics each pick one field of the AI's contribution as their share; AI marketing has none.
 */
export const subjects: Record<SubjectKey, Subject> = {
  revenue: {
    name: '营收', period: '近7日', tint: 'text-cyan', before: '¥', share: { of: ({ amount }) => amount, card: ['AI贡献', '+'], row: 'AI带动营收', text: sum => `¥${shortYuan(sum)}` },
    // A trend of 0 counts as a rise. The sentence for a fall already says that it went down, so
    // the sign is turned: -3.1 reads as 下降3.1%.
    words: (_, trend) => trend >= 0 ? `本周营收表现良好，环比上升${trend}%。建议继续保持当前营销策略，重点关注高客单价商品的推荐。`
      : `本周营收环比下降${-trend}%，建议检查库存充足度，优化商品陈列，考虑推出限时优惠活动刺激消费。`,
    actions: [['查看营收明细', 'pages/merchant/payment-list'], ['生成营销方案', 'pages/ai-member/advice']], report: 'pages/merchant/advice-report',
  },
  members: {
    name: '会员', period: '近7日新增', tint: 'text-green', before: '+', share: { of: ({ newMembers }) => newMembers, card: ['AI拉新', '+'], row: 'AI拉新会员', text: count => `${count}人` },
    // The trend alone picks the sentence, and the value stands in both: 5 new members with a trend
    // of -2 read as 仅新增5人.
    words: (value, trend) => trend >= 0 ? `会员增长势头良好，本周新增${value}人。建议及时发送欢迎语，引导新会员首单消费，提升转化率。`
      : `会员增长放缓，本周仅新增${value}人。建议推出"新人专享礼"活动，或优化会员注册流程，降低门槛。`,
    actions: [['查看会员标签', 'pages/ai-member/member-tags'], ['发送欢迎语', 'pages/ai-member/advice']], report: 'pages/ai-member/member-tags',
  },
  coupon: {
    name: '核销', period: '近7日', tint: 'text-violet', after: '%', share: { of: ({ usedCount }) => usedCount, card: ['AI核销', ''], row: 'AI核销券数', text: count => `${count}张` },
    // Here the value decides and the trend isn't used: 60 is still praised, 59 gets the advice.
    words: value => value >= 60 ? `核销率${value}%，表现优秀！说明优惠券投放精准，用户参与度高。建议继续保持当前发券策略。`
      : `核销率${value}%，偏低。建议优化优惠券面额和使用门槛，或缩短有效期制造紧迫感，提升核销转化。`,
    actions: [['查看优惠券列表', 'pages/merchant/coupon-list'], ['优化发券策略', 'pages/ai-member/advice']], report: 'pages/merchant/coupon-list',
  },
  repurchase: {
    name: '复购', period: '近7日', tint: 'text-orange', after: '%', share: { of: ({ orderCount }) => orderCount, card: ['AI复购', ''], row: 'AI促成复购', text: count => `${count}单` },
    // The bar is lower than for coupons: 42 counts as good from 40 on, even while its trend falls.
    words: value => value >= 40 ? `复购率${value}%，用户粘性良好。建议对高频复购会员给予专属权益，巩固忠诚度。`
      : `复购率${value}%，有提升空间。建议建立会员积分体系，或推出"集章换礼"活动，激励重复消费。`,
    actions: [['查看复购明细', 'pages/ai-member/advice'], ['制定召回方案', 'pages/ai-member/advice']], report: 'pages/ai-member/advice',
  },
  'ai-marketing': {
    name: 'AI营销', period: '近30日', tint: 'text-green', words: () => 'AI主动营销引擎已就绪，可识别沉睡会员自动发券，追踪核销归因。',
    actions: [['沉睡会员召回', 'pages/merchant/notice-send', { type: 'recall' }], ['查看营销明细', 'pages/merchant/advice-report']], report: 'pages/merchant/advice-report',
  },
}

/**
 * Figures left out count as 0, so the empty object that the cockpit starts with gives four rows of
 * zeros, down to 1:0 for the ROI. Revenue is rounded to whole yuan: 1234.5 shows as ¥1235.
 */
export const marketingRows = ({ ai_issued = 0, ai_redeemed = 0, ai_revenue = 0, ai_roi = 0 }: AiMarketing) => [
  { label: 'AI发券', value: `${ai_issued}张` },
  { label: '已核销', value: `${ai_redeemed}张` },
  { label: '带动营收', value: `¥${Math.round(ai_revenue)}` },
  { label: 'ROI', value: `1:${ai_roi}` },
]
