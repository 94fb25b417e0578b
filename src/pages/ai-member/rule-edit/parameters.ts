import type { CruiseRule, RuleParameters } from '@/utils/customers/rules'

/** The values that rules know; a `word` is typed with letters. */
export const parameters: Record<string, { label: string; hint: string; word?: true; long?: true }> = {
  sleep_days: { label: '沉睡天数', hint: '如：30' },
  lost_days: { label: '流失天数', hint: '如：60' },
  days_before_birthday: { label: '提前天数', hint: '如：7' },
  dormant_days: { label: '休眠天数', hint: '如：90' },
  min_visits: { label: '最低消费次数', hint: '如：3' },
  event: { label: '触发事件', hint: '如：member_join', word: true },
  no_review: { label: '未评价', hint: 'true/false' },
  action_type: { label: '动作类型', hint: '如：send_coupon', word: true },
  coupon_amount: { label: '券面额(元)', hint: '如：10' },
  coupon_count: { label: '发券数量', hint: '如：1' },
  min_amount: { label: '消费门槛(元)', hint: '如：100' },
  valid_days: { label: '有效天数', hint: '如：30' },
  discount: { label: '折扣率(%)', hint: '如：85' },
  message_template: { label: '消息模板', hint: '消息模板ID', word: true },
  title: { label: '标题', hint: '标题内容', word: true },
  content: { label: '内容', hint: '正文内容', word: true, long: true },
}

/** Values that are words of the rules' own, by what they mean. A rule without a coupon's terms has none to send. */
export function choicesOf(key: string, values: RuleParameters) {
  if (key === 'action_type') return [{ value: 'send_message', name: '发消息' }, ...'coupon_amount' in values ? [{ value: 'send_coupon', name: '发优惠券' }] : []]
  if (values[key] === 'member_join') return [{ value: 'member_join', name: '会员加入' }]
}

export const sectionsOf = ({ trigger_config = {}, action_config = {} }: CruiseRule) => [{ title: '触发条件', values: trigger_config }, { title: '执行动作', values: action_config }]
