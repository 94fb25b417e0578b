/** What a resident should know today, from their own records: all of it by the language model, once a day, or one thing by plain rules. */
import { randomInt } from 'node:crypto'
import { couponValueText } from '../../../src/shared/coupon'
import { isClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY, dayAfter, dayOf } from '../../core/town-time'
import { couponValue, heldCoupon } from '../../promotion/coupons/record'
import { claims } from '../../promotion/coupons/tables'
import { footprints } from '../../sales/footprints/tables'
import { dayInWords } from '../../sales/orders/in-words'
import { orderStatus, soonestFirst } from '../../sales/orders/status'
import { type Order, orders } from '../../sales/orders/tables'
import { isBrought } from '../../sales/orders/ways'
import { written } from '../../tools/language-model/written'
import { briefings } from './tables'

interface Thought { text: string; actions: { label: string; url: string }[] }

const another = { label: '换一条', url: 'refresh' }

export function briefingFor(call: Call) {
  const { store, member: { id: memberId, nickname } } = call
  const thoughts: Thought[] = []

  const [order] = soonestFirst(store.all(orders, { memberId, state: 'booked' }).filter(isNews))
  if (order) thoughts.push({ text: awaitedText(store, order), actions: [{ label: '看订单', url: `/pages/my/my-order-detail?id=${order.id}` }] })

  const soon = new Date(Date.now() + 7 * DAY).toISOString()
  const claim = store.all(claims, { memberId, usedAt: null }, { order: 'validUntil' }).find(({ validUntil }) =>
    validUntil && validUntil > new Date().toISOString() && validUntil < soon)
  const coupon = claim && heldCoupon(store, claim)
  if (coupon) {
    const value = couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })
    thoughts.push({ text: `你有一张${value}的“${coupon.title}”这周到期。`, actions: [{ label: '去用券', url: '/pages/my/my-coupon' }] })
  }

  const [favourite] = store.all(footprints, { memberId }, { order: '-visits', limit: 1 })
  const shop = store.find(shops, favourite?.shopId)
  if (shop) thoughts.push({
    text: `${shop.name}你去过${favourite.visits}次了${shop.hours ? `，它每天${shop.hours}开门` : ''}。`,
    actions: [{ label: '去看看', url: `/pages/mall/business-detail?id=${shop.id}` }],
  })

  if (!thoughts.length) return { text: `${nickname}，欢迎来到这座城。先看看附近有什么好吃的，领一张券再出门。`, actions: [{ label: '附近商家', url: '/pages/brain/index' }], source_type: 'newbie' }
  const told = writtenToday(call, thoughts.map(({ text }) => text).join('\n'))
  if (told) return { text: told, actions: thoughts.flatMap(({ actions }) => actions), source_type: 'llm' }
  const { text, actions } = thoughts[randomInt(thoughts.length)]
  return { text, actions: thoughts.length > 1 ? [...actions, another] : actions, source_type: 'rule_fallback' }
}

const LATELY = 7

/** What comes to them, or waits for them at a time; of what they missed, the latest. */
const isNews = (order: Order) => order.day ? order.day >= dayAfter(dayOf(), -LATELY) : isBrought(order)

function awaitedText(store: Store, order: Order): string {
  const shop = store.find(shops, order.shopId)?.name
  const { isLate, next } = orderStatus(store, order)
  const when = order.day ? `${dayInWords(order.day)}${order.time ?? ''}` : ''
  if (isLate || isClosed(store, order.shopId)) return `${when}在${shop}的预约，${next.resident}。`
  return isBrought(order) ? `你在${shop}订的单，${next.resident}。` : `${when}在${shop}有预约，出门前别忘了带上核销码。`
}

/** Nobody has asked for it: the page shows a gap until it comes. */
const PATIENCE = 6000

/** Nothing once something has changed since it was written. */
function writtenToday(call: Call, facts: string): string | undefined {
  const { store, member: { id: memberId } } = call
  const day = dayOf()
  const known = store.first(briefings, { memberId })
  if (known?.day === day) return known.facts === facts ? known.text : undefined
  const text = written(call, { facts, wish: '对这位居民说的话，把资料里的事都提到，像街坊提醒一句，称呼“你”', longest: 120, patience: PATIENCE })
  if (!text) return undefined
  store.remove(briefings, { memberId })
  store.add(briefings, { memberId, day, facts, text })
  return text
}
