import type { DataOf } from '@/types/call'

export type RuleParameters = Record<string, string | number | boolean>

/** What the app does for a shop by itself, whenever its occasion comes. */
export type CruiseRule = DataOf<'GET /api/auto-rule/my-rules'>['rules'][number]

const emojis: Record<string, string> = { birthday: '🎂', sleep_wake: '😴', new_customer: '👋', repurchase: '🔄', lost_warning: '⚠️', amount_reward: '💰', festival: '🎉' }
export const ruleEmoji = (type: string) => emojis[type] ?? '⚙️'
