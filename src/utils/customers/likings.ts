const timeSlots: Record<string, string> = { morning: '上午', afternoon: '下午', evening: '晚间', night: '深夜', all_day: '全天' }

/** What somebody buys most and when, as figures; none while nobody knows. */
export function likingsOf({ preferredTimeSlot: slot, preferredCategories: categories = [] }: { preferredTimeSlot?: string; preferredCategories?: string[] }) {
  if (!slot && !categories.length) return undefined
  return [{ name: '偏好品类', value: categories.slice(0, 2).join('·') || '暂无数据' }, { name: '消费时段', value: slot ? timeSlots[slot] ?? slot : '暂无数据' }]
}
