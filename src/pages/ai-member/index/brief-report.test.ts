/*
 * Pins the whole text around the thresholds: 31 dormant against 30, 16 lost, 25 new, and 1 active
 * of 8, which is 12.5% and rounds to 13%.
 */
import { expect, test } from 'vitest'
import { briefReport } from './brief-report'

test.each([
  [{ total: 0, active: 5 }, '暂无会员数据，建议通过优惠活动吸引首批会员入驻。'],
  [{ total: 100, active: 60, dormant: 31, lost: 20, newThisMonth: 25 }, '当前会员100人，活跃度60%表现优秀，沉睡会员占比31%较高，建议启动唤醒活动；本月新增25人势头良好。'],
  [{ total: 100, active: 39, dormant: 30, lost: 16, newThisMonth: 0 }, '当前会员100人，活跃度39%偏低需关注，流失会员16人需重点挽回；本月暂无新增，建议配合营销活动引流。'],
  [{ total: 8, active: 1, newThisMonth: 1 }, '当前会员8人，活跃度13%偏低需关注，会员结构整体健康。本月新增1人，可加大拉新力度。'],
])('%j', (counts, report) => expect(briefReport(counts)).toBe(report))
