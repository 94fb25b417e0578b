import type { RowOf } from './call'

/** A shop's word for its members; `custom` ones are its merchant's own. */
export type MemberTagDef = RowOf<'GET /api/member-tags/defs'>
export type TaggedMember = RowOf<'GET /api/member-tags/list'>
