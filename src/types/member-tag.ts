import type { Id } from './id'

/** A shop's word for its members; `custom` ones are its merchant's own. */
export interface MemberTagDef { id: Id; tag_name: string; tag_color: string; tag_type: string; usage_count: number }

export interface TaggedMember {
  member_id: Id
  nickname?: string
  member_name?: string
  member_phone?: string
  /** In yuan. */
  total_consume?: number
  visit_count?: number
  tags?: { id: Id; name: string; color: string }[]
}
