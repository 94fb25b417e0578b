import type { MemberId, ShopId } from '../../src/types/numbers'
import type { Segment } from '../customers/standing'
import type { Row } from '../store'
import { id, index, number, table, text, time, uniqueIndex } from '../store/columns'

/** In which segment a member was seen last, and in which before. */
export const segmentMarks = table('segmentMarks', {
  id: id(), shopId: number<ShopId>(), memberId: number<MemberId>(), segment: text().$type<Segment>().notNull(), before: text().$type<Segment>(), at: time(),
}, row => [uniqueIndex('segmentMarks_once').on(row.shopId, row.memberId), index('segmentMarks_moved').on(row.shopId, row.at)])
export type SegmentMark = Row<typeof segmentMarks>
