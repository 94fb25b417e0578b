import type { Id } from '@/types/id'

export type RuleParameters = Record<string, string | number | boolean>

/** What the app does for a shop by itself, whenever its occasion comes. */
export interface CruiseRule {
  id: Id
  rule_type: string
  rule_name: string
  enabled: boolean
  total_triggered?: number
  total_converted?: number
  trigger_config?: RuleParameters
  action_config?: RuleParameters
}

const emojis: Record<string, string> = { birthday: '🎂', sleep_wake: '😴', new_customer: '👋', repurchase: '🔄', lost_warning: '⚠️', amount_reward: '💰', festival: '🎉' }
export const ruleEmoji = (type: string) => emojis[type] ?? '⚙️'
