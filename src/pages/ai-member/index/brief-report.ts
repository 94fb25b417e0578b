/*
 * Turns member counts into one Chinese paragraph, with shares rounded to whole percents before
 * they are compared.
 */
import type { DataOf } from '@/types/call'
export type MemberCounts = Partial<DataOf<'GET /api/merchant-dashboard/overview'>['members']>

/** The shop's members in one sentence of each kind: how active, how sound, how growing. */
export function briefReport({ total = 0, active = 0, dormant = 0, lost = 0, newThisMonth = 0 }: MemberCounts): string {
  // Also keeps share from dividing by zero.
  if (!total) return '暂无会员数据，建议通过优惠活动吸引首批会员入驻。'
  const share = (part: number) => Math.round(part / total * 100)
  const activity = share(active) >= 60 ? `活跃度${share(active)}%表现优秀，` : share(active) >= 40 ? `活跃度${share(active)}%处于中等水平，` : `活跃度${share(active)}%偏低需关注，`
  // Dormancy is asked first, so 31 dormant and 20 lost of 100 mention only the dormant. Exactly
  // 30% or 15% still passes.
  const structure = share(dormant) > 30 ? `沉睡会员占比${share(dormant)}%较高，建议启动唤醒活动；` : share(lost) > 15 ? `流失会员${lost}人需重点挽回；` : '会员结构整体健康。'
  const growth = newThisMonth > 20 ? `本月新增${newThisMonth}人势头良好。` : newThisMonth > 0 ? `本月新增${newThisMonth}人，可加大拉新力度。` : '本月暂无新增，建议配合营销活动引流。'
  return `当前会员${total}人，${activity}${structure}${growth}`
}
