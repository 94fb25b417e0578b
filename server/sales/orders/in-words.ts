/** An order in words, as somebody at a counter takes it in: when, what, how many, how, where to, and the wish. */
import { monthDayText } from '../../../src/shared/format'
import { technicians } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { giftText } from '../../promotion/coupons/record'
import type { Order, OrderLine } from './tables'
import { isBrought, wayOf, ways } from './ways'

/** "今天", "12月24日". */
export const dayInWords = (day: string): string => ({ [dayAfter(dayOf(), -1)]: '昨天', [dayOf()]: '今天', [dayAfter(dayOf(), 1)]: '明天' })[day] ?? monthDayText(day)

/** As the resident's calendar and clock show it: "12月24日 18:30". */
export const whenText = ({ day, time = '' }: Order) => day ? `${monthDayText(day)} ${time}`.trim() : ''

const lineText = ({ name, quantity, choices }: OrderLine) =>
  `${name}${quantity > 1 ? `×${quantity}` : ''}${choices.length ? `（${choices.join('、')}）` : ''}`

/** Each thing on a line of its own, with all that was chosen for it. */
export const linesText = ({ lines }: Order) => lines.map(lineText).join('\n')

/** How it is handed over, to how many people, and by whom. */
export function serviceText(store: Store, order: Order): string {
  const technician = store.find(technicians, order.technicianId)
  return [ways[wayOf(order)].service, order.people && `${order.people}人`, technician && `技师${technician.name}`].filter(Boolean).join(' ')
}

/** Who brings things to a door often writes nothing off. */
const DAYS_KNOWN = 7

/** A week after its day an order counts as served, written off or not; one without a day, a week after it was placed. */
export const isServed = ({ state, day, createdAt }: Order): boolean => state !== 'booked' || dayAfter(day ?? dayOf(createdAt), DAYS_KNOWN) <= dayOf()

/** Where its customer lives, and their number, the shop knows until they are served: so people are promised. The flat's number may stand in the remark. */
export function knownToShop(order: Order): Partial<Pick<Order, 'phone' | 'address' | 'remark'>> {
  const { phone, address, remark } = order
  return !isServed(order) ? { phone, address, remark } : isBrought(order) ? {} : { remark }
}

/** All of it, for those who carry it out. */
export function orderText(store: Store, order: Order): string {
  const { address, remark } = knownToShop(order)
  const service = serviceText(store, order)
  return [whenText(order), linesText(order), giftText(store, order.claimId), address ? `${service}：${address}` : service, remark && `备注：${remark}`].filter(Boolean).join('\n')
}
