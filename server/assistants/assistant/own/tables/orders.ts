/** What they booked and ordered: what waits, what is done, and what was cancelled. */
import { products } from '../../../../catalog/products/tables'
import { shops } from '../../../../catalog/shops/tables'
import { dayOf } from '../../../../core/town-time'
import { linesText } from '../../../../sales/orders/in-words'
import { dueOf } from '../../../../sales/orders/paid-for'
import { orderStatus, soonestFirst } from '../../../../sales/orders/status'
import { type Order, orders as records } from '../../../../sales/orders/tables'
import { dayWithWeekday } from '../../../records/aims'
import { money } from '../../../records/measure'
import { type Own } from '../shops'
import { ofShops, ownTable } from '../table'

const dueAt = ({ day, time, createdAt }: Order) => day ? new Date(`${day}T${time ?? '12:00'}`).toISOString() : createdAt
/** Who ordered from their cart hasn't said when. */
const dueText = (order: Order) => order.day ? `${dayWithWeekday(order.day)}${order.time ?? ''}` : ''
const isWaiting = ({ state }: Order) => state === 'booked'
/** Whose day has passed was missed, or nobody wrote it off. */
const isAhead = (order: Order) => isWaiting(order) && !(order.day && order.day < dayOf())

/** What comes next stands first, then what is over, the latest first. */
function nextFirst(all: Order[]): Order[] {
  return [...soonestFirst(all.filter(isAhead)), ...all.filter(order => isWaiting(order) && !isAhead(order)).reverse(), ...all.filter(order => !isWaiting(order)).reverse()]
}

export function orders(asker: Own) {
  const { store, member } = asker
  const all = nextFirst(store.all(records, { memberId: member.id }, { order: 'day' }))
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  /** "98元，还没付过钱，待上门，大约120分钟，核销码20003101" */
  const wholeOf = (order: Order): string => {
    const { pay, code, state } = orderStatus(store, order)
    const minutes = store.find(products, order.lines.at(0)?.productId)?.duration
    const phone = store.find(shops, order.shopId)?.phone
    return [
      money(dueOf(order)), pay.paid || (isWaiting(order) ? '还没付过钱' : ''), state, minutes && `大约${minutes}分钟`, order.people && `${order.people}个人`,
      order.address && `地址填的是${order.address.replace(/^.*?[市县](?=.*区)/, '')}`, order.remark && `备注“${order.remark}”`, code && `核销码${code}`, order.state === 'cancelled' && '谁取消的没有记，问店家最清楚', phone && `店家电话${phone}`,
    ].filter(Boolean).join('，')
  }
  return ownTable<Order>('orders', {
    ...own, called: '预约', unit: '个单次', said: /预[约订定]|订单|[约订定][了过的]?|[那这]?单子?|安排|来|别的|接下来|当时/, isAhead: true,
    stands: isAhead, at: dueAt, text: order => linesText(order),
    call: order => `${dueText(order)}${own.nameOf(order)}的${linesText(order).replaceAll('\n', '、') || '预约'}${order.state === 'cancelled' ? '（取消了）' : ''}`,
    traits: [
      { said: /取消[了过掉]?/, called: '取消', not: '没取消', is: ({ state }) => state === 'cancelled' },
      { said: /没[完做][成完]|完成|做[完好]了?|核销[了过]|去[了过]|(?<=没有?)[去用来]/, called: '去过', not: '还没去', is: ({ state }) => state === 'done', can: ({ state }) => state !== 'cancelled' },
      { said: /等着|待(?:核销|服务|使用|确认)/, called: '等着', is: isWaiting },
    ],
    values: [{ said: /花?[钱贵元块价]/, called: '一共', isPlain: true, unit: '元块', most: '最贵', least: '最便宜', of: order => dueOf(order) }],
    whole: wholeOf,
  })
}
