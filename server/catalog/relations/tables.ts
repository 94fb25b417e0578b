import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** What a member did to a shop. Follows and likes last until they are taken back; each sharing counts. */
export const relations = table('relations', {
  id: id(), memberId: number<MemberId>(), shopId: number<ShopId>(), kind: text().$type<'follow' | 'like' | 'share'>().notNull(), at: time(),
}, row => [index('relations_member').on(row.memberId, row.shopId, row.kind), index('relations_shop').on(row.shopId, row.kind)])
export type Relation = Row<typeof relations>

/** Products that a member has taken to. */
export const productLikes = table('productLikes', {
  id: id(), memberId: number<MemberId>(), productId: number(), at: time(),
}, row => [uniqueIndex('productLikes_once').on(row.memberId, row.productId)])
