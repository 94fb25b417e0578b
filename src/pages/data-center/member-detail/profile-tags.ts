import type { DataOf } from '@/types/call'
import { stageText } from '@/utils/customers/stage'

/** What a member's portrait says of them, from their stage to the shop's own words. */
type Portrait = DataOf<'GET /api/merchant-member/member-detail'>
export type Lifecycle = Portrait['lifecycle']
export type Rfm = Portrait['rfm']
export type Tags = { name: string; type?: string }[] | { systemTags?: string[]; behaviorTags?: string[] }
interface ProfileTag { name: string; type: 'lifecycle' | 'rfm' | 'custom' | 'system' | 'behavior' }

export function formatTags(tags: Tags = [], rfm?: Rfm, lifecycle?: Lifecycle): ProfileTag[] {
  const own: ProfileTag[] = Array.isArray(tags)
    ? tags.map(({ name, type }) => ({ name, type: type === 'custom' ? 'custom' : 'system' }))
    : [...(tags.systemTags ?? []).map(name => ({ name, type: 'system' as const })), ...(tags.behaviorTags ?? []).map(name => ({ name, type: 'behavior' as const }))]
  const all: ProfileTag[] = [
    ...lifecycle?.stage ? [{ name: stageText(lifecycle.stage), type: 'lifecycle' as const }] : [],
    ...rfm?.label ? [{ name: rfm.label, type: 'rfm' as const }] : [],
    ...own,
  ]
  // The shop may have a word for a stage too.
  return all.filter(({ name }, index) => all.findIndex(tag => tag.name === name) === index)
}
