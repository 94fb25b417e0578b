/** Bookings and orders: when somebody comes for them, when they were placed, and what they are worth. */
import { dayOf } from '../../../../core/town-time'
import { linesText } from '../../../../sales/orders/in-words'
import { type Order, orders } from '../../../../sales/orders/tables'
import type { Days } from '../../../../tools/hearing/period'
import { money } from '../../ability'
import { type Asked, isMeant } from '../../question'
import { dayText } from '../../takings/days'
import { customerOf } from '../payments'
import type { Figure, Subject, Trait } from './subject'

/** Who ordered from their cart hasn't said when they come. */
const dueOn = ({ day, createdAt }: Order) => day ?? dayOf(createdAt)
/**
 * Days compare as strings with both ends included, so dueOn must give the same format as from and
 * to. An order for a day without a time is tested by isMeant as noon of that day; one without a
 * day is tested at the moment it was placed.
 */
const isDue = (asked: Asked, order: Order, { from, to }: Days) => dueOn(order) >= from && dueOn(order) <= to && isMeant(asked, order.day ? `${order.day}T${order.time ?? '12:00'}` : order.createdAt)

/**
 * narrowedBy goes through these in order and cuts out the words each one takes, so an earlier
 * trait wins: "退订" has to be read as cancelled before the looser patterns see it. The first trait
 * matches only when goods are set, which is what makes the later goods! sound. Placing is judged
 * by createdAt, while cancelling and coming are judged by isDue.
 */
const traits: Trait<Order>[] = [
  { said: ({ goods }) => goods && new RegExp(goods.called), isNow: true, what: ({ goods }) => `订了${goods!.called}`, whose: ({ goods }) => ({ lines }) => lines.some(({ name }) => goods!.rows.some(row => row.name === name)) },
  { said: /取消|退单|退订/, what: () => '取消', isUsual: true, whose: (asked, days) => order => order.state === 'cancelled' && (!days || isDue(asked, order, days)) },
  { said: /(?:新|·)?下的?(?:单|订)的?|·下的/, what: () => '下单', isUsual: true, whose: (_, days) => ({ createdAt }) => !days || dayOf(createdAt) >= days.from && dayOf(createdAt) <= days.to },
  { said: /(?:约|订|预约)(?:好|在|到)+(?:·*来?[拿取])?的?|(?:要|·)?来?[拿取](?:货|的|$)/, what: () => '来取', isUsual: true, whose: (asked, days) => order => !days || isDue(asked, order, days) },
  { isNow: true, said: /备注|写了|(?:[少多半无去加不]|全)[糖冰辣]+/, what: ({ said: { about } }) => WISH.test(about) ? `备注里有“${WISH.exec(about)![0]}”` : '写了备注', whose: ({ said: { about } }) => order => (WISH.exec(about)?.[0] ? `${order.remark}${linesText(order)}`.includes(WISH.exec(about)![0]) : Boolean(order.remark)) },
  { isNow: true, said: /用了?券/, what: () => '用券', whose: () => ({ claimId }) => Boolean(claimId) },
]
/**
 * Picks the wish itself out of the question, such as "少糖" from "少糖的有几单". It is then looked for in
 * the remark and in the order's lines together. When the question holds no such wish, the trait
 * asks only for a remark that isn't empty.
 */
const WISH = /[少多半无去加不全][糖冰辣]/

/**
 * The last figure is the fallback when a rank names nothing known, so money has to stay at the
 * end. Amounts are in hundredths of a yuan: a total of 2500 less a discount of 300 gives 2200,
 * that is 22 yuan. createdAt is negated so that the earliest order is the greatest and fits the
 * wording of most.
 */
const figures: Figure<Order>[] = [
  { said: /电话|联系/, asked: /电话|联系/, called: '电话', most: '', least: '', of: () => 0, tell: (_, { phone }) => phone ?? '没留电话' },
  { said: /[先早晚新近]/, asked: /什么时候下|几点下/, called: '下单', most: '最先下单', least: '最后下单', of: ({ createdAt }) => -Date.parse(createdAt), tell: (_, { createdAt }) => `${dayText(dayOf(createdAt))}下的` },
  { said: /[杯份个件]/, asked: /(?:几|多少)[杯份件]/, called: '', unit: '份杯件个', most: '份数最多', least: '份数最少', of: ({ lines }) => lines.reduce((sum, { quantity }) => sum + quantity, 0), tell: value => `${value}份`, isSum: true },
  { said: /[钱贵元块价]/, asked: /多少钱|值多少|损失|少收|一共多少$/, called: '', unit: '元', most: '最贵', least: '最便宜', of: ({ total, discount }) => total - (discount ?? 0), tell: money, isSum: true },
]

export const ofOrders: Subject<Order> = {
  unit: '个', called: '预订', traits, figures, alone: ['trait', 'rank', 'sum'],
  name: (order, asked) => `${customerOf(asked, order)}的${linesText(order).replaceAll('\n', '、') || '预约'}`,
  // tellSeveral checks what is left out against these words instead of the name. The prefix lets
  // an exception about cancelled orders find them.
  words: (order, asked) => `${order.state === 'cancelled' ? '取消' : ''}${customerOf(asked, order)}${linesText(order)}`,
  all(asked, days) {
    const { store, shop, said: { about, hours, without = '' } } = asked
    // Cancelled orders are loaded as well when only the exception speaks of them. They must be
    // among the known rows first, or leaving them out would change no count and go unnoticed.
    const rows = store.all(orders, { shopId: shop.id }, { order: 'createdAt' }).filter(({ state }) => state !== 'cancelled' || /取消|退/.test(about + without))
    // "上个月的预订" were placed then, "明天的预订" are for that day.
    if (days) return rows.filter(order => days.from < dayOf() ? dayOf(order.createdAt) >= days.from && dayOf(order.createdAt) <= days.to && isMeant(asked, order.createdAt) : isDue(asked, order, days))
    // Without a day only those count that are still expected; those of an hour are today's.
    const isOpen = ({ state }: Order) => state === 'booked'
    // A question about cancelling has to skip the isOpen filter, since a cancelled order is never
    // 'booked' and its trait would find nobody.
    return /·|取消|退/.test(about) && !hours ? rows : rows.filter(order => isOpen(order) && (!hours || isDue(asked, order, { name: '今天', from: dayOf(), to: dayOf() })))
  },
}
