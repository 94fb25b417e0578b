/** What a merchant should do today: the members who wait for a word first, then the day's advice. */
export interface DailyAdvice { action_items?: unknown; suggestion?: string }
/**
 * Plain counts; suggestionsOf makes one suggestion from each of the last two when it is above 0,
 * and leaves the total alone.
 */
export interface MemberStats { totalMembers: number; sleepingMembers: number; birthdayMembers: number }
export interface AdviceSuggestion { level: 'high' | 'medium'; title: string; desc: string; actionText: string; action: 'recall' | 'birthday' | 'execute' }

/** They come as a list, as its JSON, or as lines. */
export function parseActionItems(items: unknown): string[] {
  // An entry that isn't a string shows as its JSON, so the titles made from a list are text.
  if (Array.isArray(items)) return items.map(item => typeof item === 'string' ? item : JSON.stringify(item))
  if (typeof items !== 'string' || !items) return []
  try {
    const parsed: unknown = JSON.parse(items)
    // A list inside the string follows the rule for lists above. Other valid JSON gives nothing:
    // "3" parses to a number and so never gets to the lines below.
    return Array.isArray(parsed) ? parseActionItems(parsed) : []
  } catch {
    return items.split('\n').filter(line => line.trim())
  }
}

/**
 * Without advice the list is empty, even when members wait; without member figures the advice's
 * own items still come.
 */
export function suggestionsOf(advice: DailyAdvice | undefined, members: MemberStats | undefined): AdviceSuggestion[] {
  if (!advice) return []
  const { sleepingMembers = 0, birthdayMembers = 0 } = members ?? {}
  const all: AdviceSuggestion[] = [
    ...birthdayMembers > 0 ? [{ level: 'medium', title: `${birthdayMembers}位会员今日生日`, desc: '发送生日祝福可提升好感度', actionText: '发送祝福', action: 'birthday' } as const] : [],
    ...sleepingMembers > 0 ? [{ level: 'high', title: `${sleepingMembers}名沉睡会员待召回`, desc: '超过60天未消费，建议发送召回消息', actionText: '一键召回', action: 'recall' } as const] : [],
    ...parseActionItems(advice.action_items).map(title => ({ level: 'medium', title, desc: advice.suggestion ?? '', actionText: '执行', action: 'execute' } as const)),
  ]
  // The first of equal titles stays. With 上新 at 2 and again at 3, findIndex gives 2 both times, so
  // the one at 3 goes.
  return all.filter(({ title }, index) => all.findIndex(other => other.title === title) === index)
}
