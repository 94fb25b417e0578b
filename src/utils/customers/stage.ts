import type { Tone } from '@/components/tints'

export const stageNames: Record<string, string> = { new: '新客', active: '活跃', loyal: '忠诚', dormant: '沉睡', lost: '流失' }
/** "新客" is called "新会员" where it is about one member. */
export const stageText = (stage: string) => stage === 'new' ? '新会员' : stageNames[stage] ?? stage
export const stageTones: Record<string, Tone> = { new: 'accent', active: 'good', loyal: 'good', dormant: 'warn', lost: 'bad' }

/** 0, 1 and 2 are levels; anything above is a percentage. */
export function riskOf(value = 0): { name: string; tone: Tone } {
  const level = value <= 2 ? value : value >= 70 ? 2 : value >= 40 ? 1 : 0
  return [{ name: '低风险', tone: 'good' as const }, { name: '中风险', tone: 'warn' as const }, { name: '高风险', tone: 'bad' as const }][Math.round(level)]
}

/** The same for lists that have no word for loyal ones. */
export const statusText = (stage = '') => stage in stageNames && stage !== 'loyal' ? stageText(stage) : '正常'
