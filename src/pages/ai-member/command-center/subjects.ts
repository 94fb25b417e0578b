/** The figures of the cockpit, and what a tap on each explains. */
import type { Query } from '@/platform/page'
import type { RoutePath } from '@/routes'
import { shortYuan } from '@/shared/format'
import type { AiContribution, AiMarketing, MetricKey } from './cockpit'

type Way = [text: string, route: RoutePath, query?: Query]
export type SubjectKey = MetricKey | 'ai-marketing'

interface Subject {
  name: string
  period: string
  tint: string
  before?: string
  after?: string
  /** What the app added to it. */
  share?: (ai: AiContribution) => [name: string, value: string]
  actions: Way[]
  report: RoutePath
}

export const subjects: Record<SubjectKey, Subject> = {
  revenue: {
    name: '营收', period: '近7日', tint: 'text-cyan', before: '¥', share: ({ amount = 0 }) => ['AI贡献', `+¥${shortYuan(amount)}`],
    actions: [['查看营收明细', 'pages/merchant/payment-list'], ['生成营销方案', 'pages/ai-member/advice']], report: 'pages/merchant/advice-report',
  },
  members: {
    name: '会员', period: '近7日新增', tint: 'text-green', before: '+', share: ({ newMembers = 0 }) => ['AI拉新', `+${newMembers}人`],
    actions: [['查看会员标签', 'pages/ai-member/member-tags'], ['发送欢迎语', 'pages/ai-member/advice']], report: 'pages/ai-member/member-tags',
  },
  coupon: {
    name: '核销', period: '近7日', tint: 'text-violet', after: '%', share: ({ usedCount = 0 }) => ['AI核销', `${usedCount}张`],
    actions: [['查看优惠券列表', 'pages/merchant/coupon-list'], ['优化发券策略', 'pages/ai-member/advice']], report: 'pages/merchant/coupon-list',
  },
  repurchase: {
    name: '复购', period: '近7日', tint: 'text-orange', after: '%', share: ({ orderCount = 0 }) => ['AI复购', `${orderCount}单`],
    actions: [['查看复购明细', 'pages/ai-member/advice'], ['制定召回方案', 'pages/ai-member/advice']], report: 'pages/ai-member/advice',
  },
  'ai-marketing': {
    name: 'AI营销', period: '近30日', tint: 'text-green',
    actions: [['沉睡会员召回', 'pages/merchant/notice-send', { type: 'recall' }], ['查看营销明细', 'pages/merchant/advice-report']], report: 'pages/merchant/advice-report',
  },
}

export const marketingRows = ({ ai_issued = 0, ai_redeemed = 0, ai_revenue = 0, ai_roi = 0 }: AiMarketing) => [
  { label: 'AI发券', value: `${ai_issued}张` },
  { label: '已核销', value: `${ai_redeemed}张` },
  { label: '带动营收', value: `¥${Math.round(ai_revenue)}` },
  { label: 'ROI', value: `1:${ai_roi}` },
]
