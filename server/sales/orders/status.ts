/**
 * How an order stands: its state, what each side does next, its code, and what is due.
 * Whoever tells of an order reads it here, so that the resident, the merchant and the counter hear the same.
 */
import { isOpen, openingHours } from '../../../src/shared/opening-hours'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { isClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { clockOf, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { dayInWords, isServed, knownToShop } from './in-words'
import { dueOf, paymentsFor } from './paid-for'
import { shortagesOf } from './shortages'
import { type Order, orders } from './tables'
import { isBrought, type Way, wayOf, ways } from './ways'

interface BothSides { resident: string; shop: string }

/** "到店付¥19" for who pays and "待收¥19" for who gets it, "¥19/份" where several come for one; "共¥19" once it is paid, or over. */
interface Payment extends BothSides {
  isDue: boolean
  /** What was paid for it: "今天12:00在App付过¥30". */
  paid: string
  /** The last time. */
  paidAt?: string
  /** "¥19", as long as it isn't paid. */
  toPay: string
  /** What of its price isn't paid; below nothing where more was paid, also of what has no price yet. */
  left: Fen
  /** Only the shop knows what it comes to in all. */
  isOpen: boolean
}

export interface OrderStatus {
  way: Way
  /** For both: "待到店", "待送达", "待上门", "服务中", "已核销", "已取消". */
  state: string
  /** The day that was agreed on has passed, or a week since it was ordered without one, and nobody has written it off. */
  isLate: boolean
  /** What each does next: "请按时到店核销", "今天10:00上门：桂语花园". */
  next: BothSides
  /** The eight digits that the counter takes, for as long as it does. */
  code: string
  /** In place of a sum where nobody knows one yet: "到店定价", "价格待定". */
  unpriced?: string
  pay: Payment
}

export function orderStatus(store: Store, order: Order): OrderStatus {
  const unpriced = unpricedText(order)
  const isLate = order.state === 'booked' && (order.day ? order.day < dayOf() : isServed(order))
  return {
    way: wayOf(order), state: stateOf(order), isLate,
    next: whileOpen(store, order, isLate ? missed(order) : withDoubts(store, order, nextOf(store, order))),
    code: order.state === 'booked' ? order.verifyCode : '',
    unpriced,
    // Few want to know it, and what was paid is looked up for each order.
    get pay() { return payOf(store, order, unpriced) },
  }
}

/** By its code or its number, which ends with the code: people read out either. */
export function orderCalled(store: Store, code: string): Order | undefined {
  const order = store.first(orders, { verifyCode: code.slice(-8) })
  return order && [order.verifyCode, order.number].includes(code) ? order : undefined
}

/** As the lists of a shop's merchant and their staff show them. */
export function shopStatusOf(store: Store, shopId: ShopId) {
  const shortagesIn = shortagesOf(store, shopId)
  return (order: Order) => {
    const { state, isLate, next, pay } = orderStatus(store, order)
    return { status_str: state, is_late: isLate, next: [next.shop, ...shortagesIn(order)].join('。'), pay: pay.shop, paid: pay.paid, is_due: pay.isDue }
  }
}

/** What whoever has just booked reads. Who comes to the shop at a time is told so by each page in words of its own. */
export function bookedText(store: Store, order: Order) {
  const { way, state, next, pay, unpriced } = orderStatus(store, order)
  const further = way === 'delivered' ? `，${order.day ? '' : '时间'}请电话与商家确认` : way === 'pickedUp' ? '，到店请出示核销码' : ''
  return { status_text: `已预约 · ${isBrought(order) ? state : '待到店核销'}`, next: isBrought(order) || !order.day ? next.resident + further : '', pay: pay.resident, unpriced }
}

/** Late ones first, then as they come; last those who haven't said when. */
export const soonestFirst = (orders: Order[]): Order[] => orders.toSorted((a, b) => turnOf(a).localeCompare(turnOf(b)))
const turnOf = ({ day = '9999', time = '', createdAt }: Order) => `${day} ${time.padEnd(5, '~')} ${createdAt}`

/** Its time has come today, and nobody has written it off yet. What is only handed over takes no time. */
export const isBegun = (order: Order) =>
  order.state === 'booked' && order.day === dayOf() && order.time !== undefined && order.time <= clockOf() && ['inShop', 'table', 'atHome'].includes(wayOf(order))

function stateOf(order: Order): string {
  if (order.state === 'booked') return isBegun(order) ? '服务中' : ways[wayOf(order)].waits
  return order.state === 'done' ? '已核销' : '已取消'
}

function nextOf(store: Store, order: Order): BothSides {
  if (order.state === 'done') return { resident: '订单已完成', shop: '' }
  if (order.state === 'cancelled') return { resident: '订单已取消', shop: '' }
  const way = wayOf(order)
  if (!order.day && way === 'pickedUp') return { resident: `${ANY_TIME}，要提前做的先打电话`, shop: `${ANY_TIME}。${ways[way].shop}` }
  // Who ordered a service from their cart hasn't said when, nor where. One of the two calls, and the other waits for it.
  if (!order.day && way === 'inShop') return agreedByPhone(order, '时间')
  if (!isBrought(order)) return { resident: '请按时到店核销', shop: ways[way].shop }
  if (!order.address) return agreedByPhone(order, '上门时间和地址')
  const when = order.day ? `${dayInWords(order.day)}${order.time ?? ''}` : ''
  const where = `${when}${way === 'atHome' ? '上门：' : '送到'}${placeName(order.address)}`
  const opening = way === 'delivered' && !when && opensLater(store.find(shops, order.shopId)?.hours)
  return { resident: opening ? `商家${opening}开门后配送，${where}` : where, shop: `${where}，${ways[way].shop}` }
}

/** What has to be cleared up before anybody comes, or cooks. */
function withDoubts(store: Store, order: Order, next: BothSides): BothSides {
  // Without a login anybody can order to any door, and give somebody else's number.
  const isDoubtful = order.state === 'booked' && ['pickedUp', 'delivered', 'atHome'].includes(wayOf(order)) && !store.has(members, { id: order.memberId, guestDevice: null })
  return isDoubtful ? { ...next, shop: `客人没有登录，${order.phone ? '先致电确认' : '等客人来了'}再准备。${next.shop}` } : next
}

/** Its customer would stand before a locked door, or wait for nobody. */
const whileOpen = (store: Store, order: Order, next: BothSides): BothSides =>
  order.state === 'booked' && isClosed(store, order.shopId) ? { ...next, resident: `商家已停业，${isBrought(order) ? '请' : '去之前'}先打电话` } : next

function missed(order: Order): BothSides {
  const why = order.day ? '已过预约时间' : '下单已过一周'
  return { resident: `${why}，请联系商家`, shop: isServed(order) ? `${why}，客人的联系方式已隐藏` : `${why}，请联系客人` }
}

const ANY_TIME = '营业时间内来取'

const agreedByPhone = (order: Order, what: string): BothSides => knownToShop(order).phone
  ? { resident: `商家会打电话和您约${what}`, shop: `请致电客人，约定${what}` }
  : { resident: `请致电商家，约定${what}`, shop: `客人会来电约${what}` }

/** The map puts the street before the name that people know: "咸宁市咸安区金桂路26号桂语花园3栋". What follows a number may also be its house. */
const placeName = (address: string) => address.replace(/^\S*?[市区县]\S*?号 *(?=[一-龥])(?![院楼栋幢座室单店铺门之])/, '')

/** When a shop that is closed at this hour opens. */
function opensLater(hours = ''): string | undefined {
  const range = openingHours(hours)
  return range && !isOpen({ open_time: hours, status: 1 }) ? clockOf(new Date().setHours(0, range.opens, 0, 0)) : undefined
}

function payOf(store: Store, order: Order, unpriced?: string): Payment {
  const paid = paymentsFor(store, order)
  const left = paid.reduce((left, { price }) => left - price, dueOf(order))
  const sum = `¥${yuanWords(dueOf(order))}`
  // Two who come for a massage want two; a package may be for both. Only the shop knows.
  const open = unpriced ?? (wayOf(order) === 'inShop' && (order.people ?? 1) > 1 ? `${sum}/份` : undefined)
  const toPay = left > 0 || unpriced ? open ?? `¥${yuanWords(left)}` : ''
  const told = open ?? `共${sum}`
  const isDue = order.state === 'booked' && !unpriced && left > 0
  return {
    isDue, resident: isDue ? ways[wayOf(order)].pays + toPay : told, shop: isDue ? `待收${toPay}` : told,
    paid: paid.map(({ text }) => text).join('，'), paidAt: paid.at(-1)?.at, toPay, left, isOpen: open !== undefined,
  }
}

/** What has no price yet stands in an order at 0, but for what was added to it. */
function unpricedText(order: Order): string | undefined {
  if (!order.lines.length) return '价格待定'
  return order.lines.some(({ price, extras = 0 }) => price <= extras) ? ways[wayOf(order)].unpriced : undefined
}
