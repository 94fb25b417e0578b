/**
 * What has happened in the town before today: sixty days of business, busy in the shops whose merchants one can log in as.
 * It happens in the order of time and by the same functions as everything since, so that every balance and counter is true.
 */
import type { Fen, MemberId } from '../../../src/types/numbers'
import { type Product, products } from '../../catalog/products/tables'
import { popularity } from '../../catalog/shops/sample'
import { type Shop, shops } from '../../catalog/shops/tables'
import { Chance } from '../../core/sample/chance'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { DAY, dayAfter, dayOf } from '../../core/town-time'
import { members, merchants } from '../../identity/accounts/tables'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { cards, cardTemplates } from '../../loyalty/cards/tables'
import { joinShop } from '../../loyalty/members/membership'
import { phoneSharedBy } from '../../loyalty/members/sample'
import { giveCoupon } from '../../promotion/coupons'
import { isClaimable, termsOf } from '../../promotion/coupons/record'
import { countClaims } from '../../promotion/coupons/sample'
import { claims, coupons } from '../../promotion/coupons/tables'
import { orders } from '../../sales/orders/tables'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { renewMonthlySales } from '../../sales/purchases/monthly'
import { type Happening, writeOff } from './happening'
import { ownPast } from './own'
import { residentsOf } from './residents'

export const after = ['accounts', 'shops', 'coupons', 'cards', 'members', 'partners']

const DAYS = 60
const MINUTE = 60_000
const DEPOSIT = 5000

export default function fill(store: Store) {
  const chance = new Chance(20)
  const people = residentsOf(store, chance)
  const busy = new Set(store.all(merchants).map(({ shopId }) => shopId))
  const now = new Date().toISOString()
  const business = store.all(shops, { open: true }).flatMap(shop => new Business(store, chance, shop, people).past(busy.has(shop.id)))
  const happened = [...business, ...ownPast(store)].filter(({ at }) => at < now).sort((a, b) => a.at < b.at ? -1 : 1)
  for (const { at, happen } of happened) happen(at)
  renewMonthlySales(store)
  takeCouponsHome(store, new Chance(21), people)
  countClaims(store)
}

/** Not every coupon comes back. */
function takeCouponsHome(store: Store, chance: Chance, people: number[]) {
  for (const { id } of store.all(coupons, { kind: [1, 2, 3, 4] })) {
    for (const memberId of people.filter(() => chance.happens(0.3))) {
      const coupon = store.find(coupons, id)!
      if (isClaimable(store, coupon)) giveCoupon(store, coupon, memberId, daysAgo(chance.next() * 20))
    }
  }
}

/** One shop's days. */
class Business {
  readonly #menu: Product[]
  readonly #ordered = new Map<number, number>()
  readonly #regulars: number[]
  readonly #coupons
  readonly #cards

  constructor(private readonly store: Store, private readonly chance: Chance, private readonly shop: Shop, people: number[]) {
    this.#menu = store.all(products, { shopId: shop.id, onSale: true }).sort((a, b) => popularity(b.id) - popularity(a.id))
    this.#regulars = people.filter((_, index) => (index * 7 + shop.id * 3) % 5 < 2)
    this.#coupons = store.all(coupons, { shopId: shop.id, kind: [1, 3] }).filter(({ batchSize }) => batchSize === 1)
    this.#cards = store.all(cardTemplates, { shopId: shop.id, listed: true })
  }

  past(isBusy: boolean): Happening[] {
    if (!this.#menu.length) return []
    const today = dayOf()
    return Array.from({ length: DAYS }, (_, index) => dayAfter(today, index - DAYS + 1)).flatMap((day, index) => {
      const weekend = [0, 6].includes(new Date(`${day}T12:00`).getDay()) ? 1.5 : 1
      const usual = isBusy ? Math.min(12, 5 + 10000 / this.#menu[0].price) : 0.3
      const times = (share: number, happen: (at: string, memberId: MemberId) => void): Happening[] =>
        Array.from({ length: Math.floor(usual * weekend * share * (0.6 + this.chance.next() * 0.8) + this.chance.next()) }, () => ({
          at: this.#momentOf(day), happen: at => happen(at, this.#customer(index)),
        }))
      return [
        ...times(1, (at, memberId) => this.#sell(at, memberId)),
        ...times(isBusy ? 0.12 : 1, (at, memberId) => this.#book(at, memberId)),
        ...this.#cards.length ? [...times(0.05, (at, memberId) => this.#sellCard(at, memberId)), ...times(0.2, at => this.#takeCard(at))] : [],
      ]
    })
  }

  /** New ones come all the time, and of the first some stay away. */
  #customer(day: number): number {
    const known = Math.ceil(this.#regulars.length * (0.35 + 0.65 * day / DAYS))
    return this.chance.oneOf(this.#regulars.slice(Math.floor(known * 0.2), known), 1.4)
  }

  /** Some time while the shop is open. */
  #momentOf(day: string): string {
    const [opens, closes] = (this.shop.hours ?? '09:00-21:00').split('-').map(time => Number(time.slice(0, 2)) * 60 + Number(time.slice(3)))
    const minute = this.chance.between(opens, closes > opens ? closes : 24 * 60 - 1)
    return new Date(Date.parse(`${day}T00:00`) + minute * MINUTE + this.chance.between(0, MINUTE - 1)).toISOString()
  }

  #sell(at: string, memberId: MemberId) {
    const { store, chance, shop } = this
    const amount = Array.from({ length: chance.oneOf([1, 1, 2, 3], 1.5) }, () => chance.oneOf(this.#menu, 2).price).reduce((sum, price) => sum + price, 0)
    if (chance.happens(0.25)) joinShop(store, shop.id, memberId, { joinedAt: at, phone: phoneSharedBy(store, memberId) })
    const coupon = this.#coupons.find(({ minSpend }) => minSpend <= amount)
    const claim = coupon && chance.happens(0.15)
      ? store.add(claims, {
          couponId: coupon.id, memberId, terms: termsOf(coupon), code: `Q${chance.between(1e10, 1e11 - 1)}`,
          claimedAt: new Date(Date.parse(at) - DAY).toISOString(),
        })
      : undefined
    bookPayment(store, openPayment(store, {
      shopId: shop.id, memberId, amount, claimId: claim?.id, discount: claim && coupon ? Math.min(coupon.value, amount) : 0,
      channel: chance.happens(0.25) ? 'alipay' : 'wechat', transactionId: `42000${chance.between(1e14, 1e15)}`, createdAt: at,
    }), at)
  }

  /** As often as it is popular: a favourite is one in every town that is made, whatever the luck. */
  #wanted(): Product {
    const weight = ({ id }: Product) => ((this.#ordered.get(id) ?? 0) + 1) / popularity(id)
    const product = this.#menu.reduce((best, next) => weight(next) < weight(best) ? next : best)
    this.#ordered.set(product.id, (this.#ordered.get(product.id) ?? 0) + 1)
    return product
  }

  /** Most orders were done on their day; some wait, few were cancelled. */
  #book(at: string, memberId: MemberId) {
    const { store, chance, shop } = this
    const { id: productId, name, price, type } = this.#wanted()
    const wanted = new Date(Date.parse(at) + chance.between(2, 40) * 60 * MINUTE)
    const verifyCode = String(chance.between(1e7, 1e8 - 1))
    const order = store.add(orders, {
      number: `${dayOf(at).replaceAll('-', '')}${verifyCode}`, verifyCode, shopId: shop.id, memberId, type,
      lines: [{ productId, name, choices: [], price, quantity: 1 }], total: price, day: dayOf(wanted), time: '18:00',
      phone: store.find(members, memberId)?.phone, createdAt: at,
    })
    const isOver = wanted.getTime() <= Date.now()
    if (isOver && chance.happens(0.08)) return void store.change(orders, order.id, { state: 'cancelled' })
    const pay = (amount: Fen, at: string) => bookPayment(store, openPayment(store, { shopId: shop.id, memberId, amount, createdAt: at }, [order]), at)
    // What is dear is often paid in the app: a deposit first, and the rest as they come.
    const isPaid = price > DEPOSIT && order.id % 2 === 0
    if (isPaid) pay(DEPOSIT, at)
    if (!isOver) return
    if (isPaid) pay(price - DEPOSIT, wanted.toISOString())
    writeOff(store, order, wanted.toISOString())
  }

  #sellCard(at: string, memberId: MemberId) {
    const { store, chance, shop } = this
    const template = chance.oneOf(this.#cards)
    if (store.has(cards, { shopId: shop.id, memberId })) return
    joinShop(store, shop.id, memberId, { joinedAt: at, phone: phoneSharedBy(store, memberId) })
    issueCard(store, template, { memberId, paid: template.price, method: 'wechat', at })
  }

  #takeCard(at: string) {
    const { store, chance, shop } = this
    const held = store.all(cards, { shopId: shop.id, memberId: this.#regulars }).filter(card => (!card.expiresAt || card.expiresAt > at) && (card.kind === 3 || card.usesLeft || card.balance))
    if (!held.length) return
    const card = chance.oneOf(held)
    useCard(store, card, { amount: Math.min(card.balance, chance.oneOf(this.#menu, 2).price), at })
  }
}
