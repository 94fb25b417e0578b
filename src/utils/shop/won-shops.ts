/** How the shops stand that partners and their employees win, and where each state leads. */
import type { Tone } from '@/components/tints'
import type { WonShop } from '@/types/won-shop'
import type { Actor } from '@/utils/identity/acting'
import { openPage, openShop } from '@/utils/links'
import { ui } from '@/utils/ui'

interface State { text: string; tone?: Tone }

const waiting = { text: '待提交', tone: 'warn' } as const
const auditing = { text: '审核中', tone: 'accent' } as const
const settled = { text: '已入驻', tone: 'good' } as const
const passed = { text: '已通过', tone: 'good' } as const
const refused = { text: '已拒绝', tone: 'bad' } as const
const entryStates: Record<string, State> = {
  pending: auditing, approved: settled, rejected: refused, 0: waiting, 1: settled, 2: auditing, PENDING: waiting, AUDITING: auditing,
  APPROVED: passed, SUCCESS: passed, REJECTED: refused,
}
export const entryState = ({ apply_status, is_closed, status }: WonShop): State => is_closed ? { text: '已停业' } : entryStates[apply_status || status || 0
  ? String(apply_status || status)
  : String(status)] ?? { text: '未知', tone: 'warn' }

const paymentStates: Record<string, State> = { REJECTED: { text: '已驳回', tone: 'bad' }, AUDITING: auditing, SUCCESS: { text: '已通过', tone: 'warn' } }
export const paymentState = ({ wx_sub_mchid, onboarding_status = '' }: WonShop): State =>
  wx_sub_mchid ? { text: '已进件', tone: 'good' } : paymentStates[onboarding_status] ?? { text: '待进件', tone: 'warn' }

const notYet = { text: '未进件', tone: 'warn' } as const

/** The same within a row of any list, which offers what comes next. */
export const onboardingState = ({ wx_sub_mchid, onboarding_status }: WonShop) =>
  wx_sub_mchid ? { text: '已进件', tone: 'good' } as const : onboarding_status === 'AUDITING' ? auditing : notYet

export interface Way { name: string; go: () => unknown; /** The one that the list is for. */ main?: boolean }

/** The ways from one shop; they hand on who acts. */
export function waysOf(shop: WonShop, { ids }: Actor) {
  const { employee_id } = ids
  const way = (name: string, go: (id: number) => unknown, main?: boolean): Way => ({ name, main, go: () => shop.id ? go(shop.id) : ui.showToast('商家信息不完整') })
  const detail = (name: string): Way => ({ name, go: () => openPage('pages/partner/apply-detail', { id: shop.apply_id ?? shop.id, employee_id }) })
  const onboard = way('代进件', business_id => openPage('pages/partner/onboarding', { business_id, employee_id }), true)
  return {
    /** While its place in the town isn't decided, or was refused, there is only that to see. */
    waiting: shop.apply_status === 'pending' ? [detail('查看详情')] : shop.apply_status === 'rejected' ? [detail('查看原因')] : undefined,
    onboarding: [...onboardingState(shop) === notYet && !shop.is_closed ? [onboard] : [], way('查看', business_id => openPage('pages/partner/onboarding-status', { business_id, employee_id }))],
    plain: [way('编辑', business_id => openPage('pages/partner/onboarding', { business_id, edit: 1, employee_id })), way('主页', openShop)],
    way,
  }
}
