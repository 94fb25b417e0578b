/*
 * Ties the payment statistics to the data type of their endpoint's answer, with no fields of its
 * own.
 */
import type { DataOf } from './call'

export type PaymentStats = DataOf<'GET /api/merchant-payment/stats'>
