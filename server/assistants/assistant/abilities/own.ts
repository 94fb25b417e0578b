/** What a resident asks of their own things. */
import { fromRecords } from '../own/records'
import { asWritten, fixed, says } from './ability'

export const ownThings = {
  ...asWritten('cancel', 'remarks', 'refund', 'reviewing', 'joinClub', 'recharge', 'leftBehind'),
  orders: says({ 查一下我的订单: fromRecords('orders'), 我的核销码是多少: fromRecords('orders'), ...fixed.written('orders') }),
  coupons: says({ 我的优惠券在哪里看: fromRecords('coupons'), ...fixed.written('coupons') }),
  cards: says({ 我有哪些会员卡: fromRecords('cards', 'cardUses'), ...fixed.written('cards') }),
  balance: says({ 我余额多少: fromRecords('balance'), ...fixed.written('balance') }),
  points: says({ 我有多少积分: fromRecords('points'), ...fixed.written('points') }),
  spending: says({ 我这个月花了多少钱: fromRecords('spending'), ...fixed.written('spending') }),
}
