/** Whoever asks how an order stands, or wants it otherwise, hears which one waits and whom to call. */
import { shops } from '../../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { linesText, whenText } from '../../../sales/orders/in-words'
import { type Order, orders } from '../../../sales/orders/tables'
import { dueOf } from '../../../sales/purchases/pairs'
import { money } from '../../records/measure'
import type { Question, Telling } from '../abilities/ability'
import { myOrders, toLogin } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { callShops, dateText, isKnown, type Own, reach, shopName, shopsIn } from './shops'

const FEW = 3
const LATELY = 3
/** Speaks of what is on its way: an order of next week isn't meant. */
const NOW = /外卖|骑手|快递|盒饭|我的[饭餐菜]|刚|没[到送来]|到哪|送到|催|等了|分钟|(?<!提前.{0,4})小时|取[餐货]|中午|早上/

const orderText = (asker: Own, order: Order) => {
  const phone = asker.store.find(shops, order.shopId)?.phone
  return [whenText(order) || '时间待定', `${shopName(asker, order.shopId)}的${linesText(order).replaceAll('\n', '、') || '预约'}`, phone && `电话${phone}`].filter(Boolean).join('，')
}

/** One that was written off a while ago. */
function doneOf({ store, member, town }: Own): string | undefined {
  const order = store.first(orders, { memberId: member.id, state: 'done' }, '-id')
  return order?.doneAt && dayOf(order.doneAt) >= dayAfter(dayOf(), -LATELY)
    ? `你最近的一单${dateText(order.doneAt)}已经核销了：${town.shops.find(({ id }) => id === order.shopId)?.name ?? '一家店'}的${linesText(order).replaceAll('\n', '、') || '预约'}，${money(dueOf(order))}。没收到的话，马上打电话给店家。` : undefined
}

/** The order that they speak of, else all that wait; nothing is passed off as what they meant. */
function waitingFor(asker: Own, { words }: Pick<Question, 'words'>): { text: string; list: Order[]; isFound: boolean } {
  const { store, member, town } = asker
  const all = store.all(orders, { memberId: member.id, state: 'booked' }, { order: 'day' })
  const named = shopsIn(asker, () => all.map(({ shopId }) => shopId))(words).flatMap(({ rows }) => rows)
  const meant = named.length ? all.filter(({ shopId }) => named.includes(shopId)) : NOW.test(words) ? all.filter(({ day }) => !day || day <= dayOf()) : all
  const shop = town.shops.find(({ id }) => id === named[0])
  const missing = meant.length ? '' : !shop && NOW.test(words) && doneOf(asker) || `没查到你说的这一单，可能是打电话或在别处订的。${shop ? `${reach(shop, asker)}。` : ''}`
  const list = meant.length ? meant : all
  const told = list.length ? `${missing && '这里只有：'}${list.slice(0, FEW).map(order => orderText(asker, order)).join('；')}。` : ''
  return { text: `${missing}${told}`, list, isFound: meant.length > 0 }
}

/** What is always said, and the order that it is about. */
export const onOrder = (text: string): Telling => (asker, question) => {
  if (!isKnown(asker)) return { text: `${text}登录以后，你的订单我都能帮你查。`, suggestions: [toLogin] }
  const { text: waiting, list, isFound } = waitingFor(asker, question)
  return { text: `${isFound ? text : ''}${waiting}`, suggestions: [...callShops(list.map(({ shopId }) => asker.store.find(shops, shopId))), list.length === 1 ? opens('看订单', `/pages/my/my-order-detail?id=${list[0].id}`) : myOrders] }
}
