/** What they booked and ordered: what waits, what is done, and what was cancelled. */
import { products } from '../../../../catalog/products/tables'
import { shops } from '../../../../catalog/shops/tables'
import { dayOf } from '../../../../core/town-time'
import { linesText } from '../../../../sales/orders/in-words'
import { dueOf } from '../../../../sales/orders/paid-for'
import { orderStatus, soonestFirst } from '../../../../sales/orders/status'
import { type Order, orders as records } from '../../../../sales/orders/tables'
import { money } from '../../../records/measure'
import { dateText, type Own } from '../shops'
import { ofShops, ownTable } from '../table'

const dueAt = ({ day, time, createdAt }: Order) => day ? new Date(`${day}T${time ?? '12:00'}`).toISOString() : createdAt
/** Who ordered from their cart hasn't said when. */
const dueText = (order: Order) => order.day ? `${dateText(dueAt(order))}${order.time ?? ''}` : ''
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
  const phoneOf = ({ shopId }: Order) => store.find(shops, shopId)?.phone
  const lengthOf = ({ lines }: Order) => {
    const minutes = store.find(products, lines.at(0)?.productId)?.duration
    return minutes ? `大约${minutes}分钟` : '要多久没有写'
  }
  return ownTable<Order>('orders', {
    ...own, called: '预约', unit: '个单次', said: /预[约订定]|订单|[约订定][了过的]?|[那这]?单子?|安排|来|别的|接下来|当时/, isAhead: true,
    stands: isAhead, off: ({ state }) => state === 'cancelled' ? '取消了，谁取消的没有记，打电话问店家最清楚' : undefined, at: dueAt, text: order => linesText(order),
    call: order => `${dueText(order)}${own.nameOf(order)}的${linesText(order).replaceAll('\n', '、') || '预约'}${order.state === 'cancelled' ? '（取消了）' : ''}`,
    traits: [
      { said: /取消[了过掉]?/, called: '取消', not: '没取消', is: ({ state }) => state === 'cancelled' },
      { said: /完成|做[完好]了?|核销[了过]|去[了过]|(?<=没有?)[去用来]/, called: '去过', not: '还没去', is: ({ state }) => state === 'done', can: ({ state }) => state !== 'cancelled' },
      { said: /等着|待(?:核销|服务|使用|确认)/, called: '等着', is: isWaiting },
    ],
    values: [{ said: /花?[钱贵元块价]/, called: '一共', isPlain: true, unit: '元块', most: '最贵', least: '最便宜', of: order => dueOf(order) }],
    facts: [
      { said: /几点|几号|几时|哪一?天|什么时[候间]|星期几|周几/, of: order => dueText(order) || orderStatus(store, order).next.resident },
      { said: /(?:怎么|为什么)[^，]*没[^，]*|还在不在|取消了?[吗没]/, of: order => { const { state, next } = orderStatus(store, order); return `${state}，${next.resident}` } },
      { said: /[要得]?做?多久|多长时间|几个?小时|几分钟/, of: lengthOf },
      { said: /地址|(?:来|去|到|送到?)哪里|哪个?小区|几[栋楼]/, of: ({ address }) => address ? `地址填的是${address.replace(/^.*?[市县](?=.*区)/, '')}` : '不上门，要你去店里' },
      {
        said: /[付给交花][过了]*(?:多少)?钱?|先付|要不要付/,
        of: order => { const { pay } = orderStatus(store, order); return [pay.resident, pay.paid].filter(Boolean).join('，') },
      },
      { said: /核销码|预约码|验证码|什么码/, of: order => { const { code, state } = orderStatus(store, order); return code ? `核销码${code}` : state } },
      { said: /几个人(?!来)|几位|人数/, of: ({ people }) => people ? `订的是${people}个人` : '人数没有填' },
      { said: /备注/, of: ({ remark }) => remark ? `备注写的是“${remark}”` : '没写备注' },
      { said: /[留填写]的?[^，]{0,3}电话|电话[留填写]/, of: ({ phone }) => phone ? `留的电话是${phone}` : '没留电话' },
      { said: /(?<!我的)电话/, of: order => phoneOf(order) ? `店里的电话${phoneOf(order)}` : '店里没留电话' },
      { said: /多少钱|什么价|几块/, of: order => `一共${money(dueOf(order))}` },
    ],
  })
}
