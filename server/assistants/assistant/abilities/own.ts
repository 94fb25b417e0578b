/** What a resident asks of their own things. */
import { asWritten } from './ability'

export const ownThings = asWritten('cancel', 'remarks', 'refund', 'reviewing', 'joinClub', 'recharge', 'leftBehind', 'orders', 'coupons', 'cards', 'balance', 'points', 'spending')
