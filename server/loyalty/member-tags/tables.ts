import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, number, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** A shop's words for its members: its own, and those that are given by rules. */
export const tagDefs = table('tagDefs', {
  id: id(), shopId: number<ShopId>(), name: text().notNull(), description: words(), color: text().notNull(), byRule: flag(), at: time(),
}, row => [uniqueIndex('tagDefs_name').on(row.shopId, row.name)])
export type TagDef = Row<typeof tagDefs>

export const memberTags = table('memberTags', {
  id: id(), shopId: number<ShopId>(), memberId: number<MemberId>(), tagId: number(), at: time(),
}, row => [uniqueIndex('memberTags_once').on(row.tagId, row.memberId), index('memberTags_member').on(row.shopId, row.memberId)])
