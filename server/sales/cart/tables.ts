import type { MemberId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, integer, number, table, uniqueIndex } from '../../core/store/columns'

/** What a resident means to order, until they do. */
export const cartLines = table('cartLines', {
  id: id(), memberId: number<MemberId>(), productId: number(), quantity: integer().notNull().default(1),
}, row => [uniqueIndex('cartLines_once').on(row.memberId, row.productId)])
export type CartLine = Row<typeof cartLines>
