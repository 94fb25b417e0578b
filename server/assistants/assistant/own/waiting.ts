/** Whoever asks how an order stands, or wants it otherwise, hears which one waits and whom to call. */
import { shops } from '../../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { linesText, whenText } from '../../../sales/orders/in-words'
import { dueOf } from '../../../sales/orders/paid-for'
import { orderStatus, soonestFirst } from '../../../sales/orders/status'
import { type Order, orders } from '../../../sales/orders/tables'
import { money } from '../../records/measure'
import type { Telling } from '../abilities/telling'
import { myOrders, toLogin } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { callShops, dateText, isKnown, type Own, reach, shopName, shopsIn } from './shops'

const FEW = 3
const LATELY = 3
/** Speaks of what is on its way: an order of next week isn't meant. */
const NOW = /外卖|骑手|快递|盒饭|我的[饭餐菜]|刚|没[到送来]|到哪|送到|催|等了|分钟|(?<!提前.{0,4})小时|取[餐货]|中午|早上/

/** Names none of them: whichever waits is meant. */
const ANY = /^(请问|帮我|[查看问]一?下?)*我?的?(订单|单子|预约)/

const thingsOf = (asker: Own, order: Order) => `${shopName(asker, order.shopId)}的${linesText(order).replaceAll('\n', '、') || '预约'}`

function orderText(asker: Own, order: Order): string {
  const phone = asker.store.find(shops, order.shopId)?.phone
  return `${whenText(order) || orderStatus(asker.store, order).next.resident}，${thingsOf(asker, order)}${phone ? `，电话${phone}` : ''}`
}

/** Where none waits of which they speak, one that was written off a while ago may be meant. */
function missing(asker: Own, words: string, shopId: unknown): string {
  const { store, member, town } = asker
  const done = NOW.test(words) && !shopId ? store.first(orders, { memberId: member.id, state: 'done' }, '-id') : undefined
  if (done?.doneAt && dayOf(done.doneAt) >= dayAfter(dayOf(), -LATELY)) return `你最近的一单${dateText(done.doneAt)}已经核销了：${thingsOf(asker, done)}，${money(dueOf(done))}。没收到的话，马上打电话给店家。`
  const shop = town.shops.find(({ id }) => id === shopId)
  return `没查到你说的这一单，可能是打电话或在别处订的。${shop ? `${reach(shop, asker)}。` : ''}`
}

/** What is always said, and the order that it is about, else all that wait: nothing is passed off as what they meant. */
export const onOrder = (text: string): Telling => (asker, { words }) => {
  if (!isKnown(asker)) return { text: `${text}登录以后，你的订单我都能帮你查。`, suggestions: [toLogin] }
  const all = soonestFirst(asker.store.all(orders, { memberId: asker.member.id, state: 'booked' }))
  const [named] = shopsIn(asker, () => all.map(({ shopId }) => shopId))(words)
  const isMeant = ({ shopId, day }: Order) => named ? named.rows.includes(shopId) : !NOW.test(words) || ANY.test(words) || !day || day <= dayOf()
  const meant = all.filter(isMeant)
  const list = (meant.length ? meant : all).slice(0, FEW)
  const told = list.length ? `${list.map(order => orderText(asker, order)).join('；')}。` : ''
  return {
    isOwn: true, about: '我的订单', text: meant.length ? text + told : `${missing(asker, words, named?.rows[0])}${told && `这里只有：${told}`}`,
    suggestions: [...callShops(list.map(({ shopId }) => asker.store.find(shops, shopId))), all.length === 1 ? opens('看订单', `/pages/my/my-order-detail?id=${list[0].id}`) : myOrders],
  }
}
