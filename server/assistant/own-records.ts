/** Looks into what a resident has in the town, and tells the part that he speaks of. */
import { sql } from 'drizzle-orm'
import { couponLine, couponValueText } from '../../src/utils/coupon'
import { distanceBetween } from '../../src/utils/format'
import type { Member } from '../accounts/tables'
import { standingOf } from '../cards/record'
import { cards } from '../cards/tables'
import { couponValue, heldCoupon } from '../coupons/record'
import { claims } from '../coupons/tables'
import { NUMBER, numberOf } from '../hearing/numbers'
import { periodIn } from '../hearing/period'
import { plainly, wordsIn } from '../hearing/words'
import { shopMembers } from '../members/tables'
import { inYuan } from '../money/amounts'
import { whenText } from '../orders/in-words'
import { type Order, orders } from '../orders/tables'
import { type Bought, boughtBy } from '../purchases/list'
import { visits } from '../purchases/tables'
import { searchAmong } from '../shops/search'
import { type Shop, shops } from '../shops/tables'
import type { Store } from '../store'
import { dayAfter, dayOf, startOf } from '../town-time'
import type { Answer } from './answer'
import { type Asker, districtOf } from './asker'
import { shopsNamed } from './names'
import { vocabulary } from './needs'
import { promiseOf } from './quotes'
import { hoursWords } from './shop-words'
import { asks, calls, claims as offerChip, opens } from './suggestions'

const FEW = 3

export type Own = Asker & { member: Member }

const myOrders = opens('我的订单', '/pages/my/my-order')
const shopCalled = (store: Store, shopId: number) => store.find(shops, shopId)?.name ?? '一家店'
export const callShops = (list: (Shop | undefined)[]) => [...new Set(list)].flatMap(shop => shop?.phone ? calls(shop.name, shop.phone) : [])
/** "藕香人家，电话0715-5550106，现在开着" */
export const reach = (shop: Shop, { now }: Asker) => `${shop.name}，${shop.phone ? `电话${shop.phone}` : '没有留电话'}，${hoursWords(shop, now)}`

/** The shop that a question speaks of: by its name, or by what it sells; those of `his` records come first, then where else he has been. "我那张推拿卡" is of 松竹推拿. */
export function shopMeant({ store, member, town, place, district }: Own, question: string, his: (number | undefined)[] = []): Shop | undefined {
  const [named] = shopsNamed(town, question)
  if (named) return named.shop
  // "花多了" speaks of no flowers.
  const words = vocabulary().in(wordsIn(plainly(question).replace(/花(?=[了多钱在哪掉费])/g, ''))).flatMap(({ word, means }) => [...word.length > 1 ? [word] : [], ...means.found])
  if (!words.length) return undefined
  const been = store.all(visits, { memberId: member.id }).map(({ shopId }) => shopId)
  const near = town.shops.filter(shop => his.includes(shop.id) || been.includes(shop.id) || districtOf(shop) === district)
  const [best] = searchAmong(store, 'shop', near, [words])
    .sort((a, b) => Number(his.includes(b.row.id)) - Number(his.includes(a.row.id)) || b.weight - a.weight || Number(been.includes(b.row.id)) - Number(been.includes(a.row.id)) || (place ? distanceBetween(place, a.row) - distanceBetween(place, b.row) : 0))
  return best?.row
}

/** Those to come first, then those whose day has passed. */
export function booked({ store, member }: Own): Order[] {
  const waiting = store.all(orders, { memberId: member.id, state: 'booked' }, { order: 'day' })
  const isLate = ({ day }: Order) => Boolean(day && day < dayOf())
  return [...waiting.filter(order => !isLate(order)), ...waiting.filter(isLate).reverse()]
}

const orderWords = (store: Store, order: Order) =>
  `${whenText(order) || '时间待定'}，${shopCalled(store, order.shopId)}${order.lines.length ? `的${order.lines.map(({ name }) => name).join('、')}` : ''}，核销码${order.verifyCode}`

/** The order that he speaks of, else all that wait; nothing is passed off as what he meant. */
export function tellOrders(asker: Own, question: string, advice = ''): Answer {
  const { store, member } = asker
  const all = booked(asker)
  const meant = shopMeant(asker, question, all.map(({ shopId }) => shopId))
  const there = all.filter(({ shopId }) => shopId === meant?.id)
  const [past] = meant && !there.length ? store.all(orders, { memberId: member.id, shopId: meant.id }, { order: '-id', limit: 1 }) : []
  const missing = past ? `你在${meant!.name}的${past.lines.map(({ name }) => name).join('、') || '预约'}（${whenText(past)}）${past.state === 'cancelled' ? '已经取消了，是谁取消的我看不到' : '已经完成了'}，有疑问打电话问：${reach(meant!, asker)}。`
    : meant && !there.length ? `没查到你在${meant.name}等着的订单或预约，可能是打电话约的：${reach(meant, asker)}。` : ''
  const list = there.length ? there : all
  if (!list.length) return { text: `${missing || '你现在没有等着的订单或预约。'}${missing ? '' : advice}`, suggestions: [...callShops([meant]), myOrders] }
  const callees = there.length || !meant ? list.map(({ shopId }) => store.find(shops, shopId)) : [meant]
  return {
    text: `${missing}你${missing ? '在等的' : ''}有${list.length}个没用的预约：${list.slice(0, FEW).map(order => `\n· ${orderWords(store, order)}`).join('')}\n${missing ? '' : advice}`.trim(),
    suggestions: [...callShops(callees), opens('看订单', list.length > 1 ? '/pages/my/my-order' : `/pages/my/my-order-detail?id=${list[0].id}`)],
  }
}

const SOON = 7

/** The coupon that he speaks of comes first, also when it can't be used any more. */
export function tellCoupons(asker: Own, question: string): Answer {
  const { store, member } = asker
  const now = new Date().toISOString()
  const all = store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap(claim => {
    const coupon = heldCoupon(store, claim)
    return coupon && coupon.kind !== 5 ? [{ claim, coupon, isOver: Boolean(claim.validUntil && claim.validUntil <= now) }] : []
  })
  const held = all.filter(({ claim, isOver }) => !claim.usedAt && !isOver)
  const meant = shopMeant(asker, question, all.map(({ coupon }) => coupon.shopId))
  const there = all.filter(({ coupon }) => coupon.shopId === meant?.id)
  const claimable = asker.offers.find(({ business_id }) => business_id === meant?.id)
  const [gone] = there.some(one => held.includes(one)) ? [] : there.toReversed()
  const opening = gone ? `你那张${gone.coupon.title}（${meant!.name}）${gone.claim.usedAt ? `${dayOf(gone.claim.usedAt)}已经用掉了` : `${dayOf(gone.claim.validUntil!)}过期了，不能再用`}。`
    : meant && !there.length ? `你没有${meant.name}的券${claimable ? `，现在能领${couponLine(claimable)}` : ''}。` : ''
  const more = [...!there.length && claimable ? [offerChip(claimable)] : [], opens('我的优惠券', '/pages/my/my-coupon')]
  if (!held.length) return { text: `${opening}你现在没有能用的优惠券，领几张再去更划算。`, suggestions: [asks('今天有什么优惠'), ...more] }
  const soon = dayAfter(dayOf(), SOON)
  const calm = /过期|到期|浪费/.test(question) && !held.some(({ claim }) => claim.validUntil && dayOf(claim.validUntil) <= soon) ? `${SOON}天内没有要过期的券。` : ''
  const lines = held.slice(0, FEW).map(({ claim, coupon }) => `\n· ${coupon.title}（${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}），${coupon.shopId ? shopCalled(store, coupon.shopId) : '全城通用'}，${claim.validUntil ? `${dayOf(claim.validUntil)}到期` : '一直有效'}`)
  return { text: `${opening}${calm}你有${held.length}张能用的券${held.length > 1 ? '，先到期的在前' : ''}：${lines.join('')}`, suggestions: [...more, asks('券怎么用')] }
}

export function tellCards(asker: Own, question: string): Answer {
  const { store, member } = asker
  const all = store.all(cards, { memberId: member.id }, { order: '-id' }).map(card => ({ card, ...standingOf(card) }))
  const meant = shopMeant(asker, question, all.map(({ card }) => card.shopId))
  const there = all.filter(({ card }) => card.shopId === meant?.id)
  const held = there.length ? there : all
  const joined = store.all(shopMembers, { memberId: member.id, leftAt: null }).map(({ shopId }) => shopCalled(store, shopId))
  const clubs = joined.length ? `你是${joined.slice(0, 5).join('、')}${joined.length > 5 ? `等${joined.length}家店` : ''}的会员。` : '你还没有加入店铺的会员。'
  const missing = meant && !there.length ? `你在${meant.name}没有会员卡。` : ''
  if (!held.length) return { text: `${missing || clubs}${missing ? clubs : '还没有办会员卡。'}`, suggestions: [opens('已入会商家', '/pages/my/my-memberships'), opens('我的会员卡', '/pages/my/my-cards')] }
  const lines = held.slice(0, 4).map(({ card, status, text }) =>
    `\n· ${shopCalled(store, card.shopId)}的${card.name}：${status === 1 ? [card.kind === 1 ? `余额${inYuan(card.balance)}元` : card.kind === 2 ? `剩${card.usesLeft}次` : '期限内不限次', card.expiresAt ? `${dayOf(card.expiresAt)}到期` : '不会过期'].filter(Boolean).join('，') : text}`)
  const rules = /转[给让]|给[^ ]{1,4}用|借给|退|倒闭|关门/.test(plainly(question)) ? '能不能转给别人、退钱，由店家定，打电话问一声。' : there.length ? '' : clubs
  return { text: `${missing}你${there.length ? '在那里' : ''}有${held.length}张会员卡：${lines.join('')}\n${rules}`.trim(), suggestions: [opens('我的会员卡', '/pages/my/my-cards'), ...there.length ? callShops([meant]) : [], opens('已入会商家', '/pages/my/my-memberships')] }
}

/** "昨天付的十九块是买的什么" */
const PAID = new RegExp(`(${NUMBER})(?:多)?(?:块|元)`)
const sumOf = (bought: Bought[]) => inYuan(bought.reduce((sum, { amount }) => sum + amount, 0))

export function tellSpending(asker: Own, question: string): Answer {
  const { store, member } = asker
  const shop = shopMeant(asker, question)
  const all = boughtBy(member.id, shop?.id)
  const { name, from, to } = periodIn(question, { usual: '近30天', opened: dayOf(member.createdAt) })
  const bought = store.db.all<Bought>(sql`select * from (${all}) where at >= ${startOf(from)} and at < ${startOf(dayAfter(to, 1))} order by at desc`)
  const [last] = bought.length ? bought : store.db.all<Bought>(sql`select * from (${all}) order by at desc limit 1`)
  const lastWords = (last?: Bought) => last ? `最近一次是${dayOf(last.at)}在${shopCalled(store, last.shopId)}，${inYuan(last.amount)}元。` : ''
  const amount = numberOf(PAID.exec(question)?.[1] ?? '0') * 100
  const same = amount ? store.db.all<Bought>(sql`select * from (${boughtBy(member.id)}) where amount >= ${amount} and amount < ${amount + 100} order by at desc limit 1`).at(0) : undefined
  if (same) return { text: `${dayOf(same.at)}在${shopCalled(store, same.shopId)}付了${inYuan(same.amount)}元：${same.title}。`, suggestions: [opens('交易记录', '/pages/payment/records')] }
  if (!bought.length) return { text: `${name.replace('开店以来', '到现在')}没有查到你${shop ? `在${shop.name}` : ''}的消费。只有在这个App里付的、到店核销的才会记下来。${lastWords(last)}`, suggestions: [opens('交易记录', '/pages/payment/records')] }
  const byShop = [...new Set(bought.map(({ shopId }) => shopId))].map(id => ({ shopId: id, sum: sumOf(bought.filter(({ shopId }) => shopId === id)) })).sort((a, b) => b.sum - a.sum)
  const byCard = bought.filter(({ type }) => type === 'card')
  const details = [
    byShop.length > 1 ? `花在：${byShop.slice(0, 5).map(({ shopId, sum }) => `${shopCalled(store, shopId)}${sum}元`).join('、')}${byShop.length > 5 ? '等' : ''}。` : '',
    byCard.length && byCard.length < bought.length ? `其中${sumOf(byCard)}元是用会员卡付的。` : '',
    lastWords(last),
  ].join('')
  return {
    text: `${name.replace('开店以来', '到现在')}你${shop ? `在${shop.name}` : ''}消费了${bought.length}次，一共${sumOf(bought)}元。${details}`,
    suggestions: [opens('交易记录', '/pages/payment/records'), opens('消费足迹', '/pages/my/footprint-merchants')],
  }
}

/** Something went wrong with what he bought: the shop that it is about, what it promises, and how to reach it. */
export function makeGood(asker: Own, question: string): Answer {
  const shop = shopMeant(asker, question)
  const promise = shop && promiseOf(shop, asker.town)
  const whom = shop ? `找店家说最快：${reach(shop, asker)}。${promise ? `店里写着“${promise}”。` : ''}` : '退款、换货要和店家说：打开那张订单点“联系商家”，或者直接打电话。'
  const money = /[扣付]|钱|退/.test(question) || !shop ? '钱会原路退回，扣错的先看交易记录里有没有两笔。' : '拍张照片留着，说不通可以打 12315。'
  return { text: whom + money, suggestions: [...callShops([shop]), myOrders, opens('交易记录', '/pages/payment/records')] }
}
