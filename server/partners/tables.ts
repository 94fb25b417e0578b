import { id, index, number, table, time, uniqueIndex } from '../store/columns'

/** The shops that a partner's employee looks after. */
export const assignments = table('assignments', {
  id: id(), employeeId: number(), shopId: number(), at: time(),
}, row => [uniqueIndex('assignments_employee').on(row.employeeId, row.shopId), index('assignments_shop').on(row.shopId)])
