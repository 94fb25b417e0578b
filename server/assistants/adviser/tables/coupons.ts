/** The shop's coupons, each by how many were taken and used, and each that somebody holds. */
import { eq, inArray, isNotNull, lt, type SQL, sql } from 'drizzle-orm'
import { couponOfferText } from '../../../../src/shared/coupon'
import { inYuan } from '../../../billing/money/amounts'
import { dayAfter, dayOf } from '../../../core/town-time'
import { batchesLeft, couponValue, isClaimable, isUsable } from '../../../promotion/coupons/record'
import { type Claim, claims, type Coupon, coupons } from '../../../promotion/coupons/tables'
import { orders } from '../../../sales/orders/tables'
import { payments, received } from '../../../sales/payments/tables'
import { dayText } from '../../records/aims'
import { namedBySums, namedIn } from '../../records/named'
import { source } from '../../records/source'
import { boundsOf, type When, within } from '../../records/when'
import { during, fewDaysAtOnce, nameIn, NEVER, ofCustomers, type Whose } from './whose'

const RED_PACKET = 5
/** So many days before its end a coupon is soon over. */
const SOON = 7
const KINDS: Partial<Record<Coupon['kind'], string>> = { 1: '满减券', 2: '折扣券', 3: '代金券', 4: '礼品券' }

const ownCoupons = ({ store, shop }: Whose) => store.all(coupons, { shopId: shop.id }).filter(({ kind }) => kind !== RED_PACKET)

const packetsOf = ({ store, shop }: Whose) => store.all(coupons, { shopId: shop.id, kind: RED_PACKET })

/** By their title or terms, else by their kind. */
function namedOf(whose: Whose) {
  return (text: string) => {
    const all = ownCoupons(whose)
    const named = [namedIn(text, all, ({ title }) => title), namedBySums(text, all, ({ minSpend, value }) => [minSpend, value])].find(({ length }) => length)
    return named ?? namedIn(text, all, ({ kind }) => KINDS[kind] ?? '')
  }
}

function whyUnclaimable(coupon: Coupon): string {
  const { validUntil, active } = coupon
  if (validUntil && dayOf(validUntil) < dayOf()) {
    return `${dayText(dayOf(validUntil))}就到期了${active ? '' : '，也停用了'}，没人领得到。要再发，在商户中心点“优惠券”改有效期`
  }
  return batchesLeft(coupon) > 0 ? '停用了，没人领得到。在商户中心点“优惠券”，找到它点“启用”' : '领完了。要再发，在商户中心点“优惠券”加数量'
}

export function couponKinds(whose: Whose) {
  const { store } = whose
  const used = (when?: When) => ({ id }: Coupon) => store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt), during(claims.usedAt, when)])
  const taken = (when?: When) => ({ id }: Coupon) => store.count(claims, [{ couponId: id }, during(claims.claimedAt, when)])
  const usersIn = (when?: When) => ({ id }: Coupon) => new Set(store.values(claims, 'memberId', [{ couponId: id }, isNotNull(claims.usedAt), during(claims.usedAt, when)])).size
  const expired = (when?: When) => ({ id }: Coupon) => store.count(claims, [{ couponId: id, usedAt: null }, lt(claims.validUntil, new Date().toISOString()), during(claims.validUntil, when)])
  /** Of those that were taken then, whenever that was. */
  const usedOf = (when?: When) => ({ id }: Coupon) => store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt), during(claims.claimedAt, when)])
  /** What was paid with the used ones, and what they took off: with a payment or an order; at the counter only a sum of its own is known. */
  const summed = (what: SQL) => (when?: When) => ({ id }: Coupon) => {
    const [from, until] = when ? boundsOf(when) : ['', '9']
    return store.db.get<{ sum: number }>(sql`select coalesce(sum(${what}), 0) as sum from ${claims} left join ${payments} on ${payments.claimId} = ${claims.id} and ${payments.state} = 'success'
      left join ${orders} on ${orders.claimId} = ${claims.id} left join ${coupons} on ${coupons.id} = ${claims.couponId}
      where ${claims.couponId} = ${id} and ${claims.usedAt} >= ${from} and ${claims.usedAt} < ${until}`).sum
  }
  const whole = (coupon: Coupon) => [
    couponOfferText({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) }), coupon.minSpend ? `满${coupon.minSpend / 100}元能用` : '没有门槛',
    coupon.validUntil ? `${dayText(dayOf(coupon.validUntil))}到期` : coupon.validDays ? `领到后${coupon.validDays}天内有效` : '一直有效', `每人限领${coupon.perMember}张`,
  ].join('，')
  return source<Coupon>('couponKinds', {
    called: '券', each: '每种券', unit: '种张个', said: /[优惠]*券|优惠|活动/, rows: () => ownCoupons(whose), call: ({ title }) => title, named: namedOf(whose),
    traits: [
      { said: /在发|正在|还在|还能领(?!多少|几)|有效|停[了掉着]|下架/, called: '还能领', not: '停了，领不了', is: coupon => coupon.active && isClaimable(store, coupon) },
      { said: /[领发抢][完光]/, called: '领完了', not: '没领完', is: coupon => batchesLeft(coupon) <= 0 },
      { said: /一张[^，]{0,3}没[^，]{0,3}用?[^，]{0,2}|没(?:有|什么|几个)?人用过?|(?<!没)有人用[过了吗]?/, called: '用掉过', during: when => row => used(when)(row) > 0 },
    ],
    values: [
      { said: /(?<!没有?|能)用掉?|核销/, called: '用掉', unit: '张', most: '用得最多', least: '用得最少', during: when => row => used(when)(row) },
      { said: /领|发出|发了/, called: '领走', unit: '张个', most: '领的人最多', least: '领的人最少', during: taken },
      {
        said: /率|比例|几成|回来/,
        called: '用掉的占', unit: '%', most: '用掉的比例最高', least: '用掉的比例最低', isEach: true,
        during: when => row => { const all = taken(when)(row); return all ? Math.round(usedOf(when)(row) / all * 100) : 0 },
      },
      {
        said: /过期|作废/,
        called: '过期', unit: '张', most: '过期的最多', least: '过期的最少',
        during: expired,
      },
      { said: /没有?用掉?/, called: '没用掉', unit: '张', most: '没用掉的最多', least: '没用掉的最少', during: when => row => taken(when)(row) - usedOf(when)(row) },
      { said: NEVER, called: '手里还能用', unit: '张', most: '', least: '', of: coupon => store.count(claims, { couponId: coupon.id, usedAt: null }) - expired()(coupon) },
      { said: NEVER, called: '用过的人', unit: '位', most: '', least: '', isEach: true, during: usersIn },
      { said: /生意|带|收/, called: '带来收款', unit: '元块', most: '带来的收款最多', least: '带来的收款最少', during: summed(received) },
      {
        said: /[让省]|优惠了|减[了掉]|送出/,
        called: '让出', unit: '元块', most: '让得最多', least: '让得最少',
        during: summed(sql`coalesce(${payments.discount}, ${orders.discount}, case when ${coupons.kind} in (1, 3) then ${coupons.value} end)`),
      },
      { said: /剩|还能领|没领|还有(?=(?:(?:多少|几)张?)?$)/, called: '还剩', unit: '张', most: '剩得最多', least: '剩得最少', of: ({ total, claimed }) => total < 0 ? 0 : total - claimed, tell: (left, row) => row && row.total < 0 ? '很多，不限量' : `${left}张` },
    ],
    facts: [{ said: /(?<!快要?)[到过]期(?!的|了?[几多])|截止|结束|有效期|什么时候|几时|哪天|几号|[几少]折|[减抵值](?:多少|几块)|面[值额]|门槛|满多少|[每一]个?人[^，]{0,3}[领几]/, of: whole }], whole,
    off: coupon => isClaimable(store, coupon) ? undefined : whyUnclaimable(coupon),
  })
}

const claimsOf = fewDaysAtOnce((store, shop, when) => store.all(claims, [
  inArray(claims.couponId, store.db.select({ id: coupons.id }).from(coupons).where(eq(coupons.shopId, shop.id))), during(claims.claimedAt, when),
], { order: '-claimedAt' }))

/** "十一月领的见面券用掉了几张" */
export function couponsHeld(whose: Whose) {
  const titles = new Map(ownCoupons(whose).map(({ id, title }) => [id, title]))
  return source<Claim>('coupons', {
    called: '券', each: '客人领的每张券', unit: '张', stands: isUsable, said: /[优惠]*券/, call: claim => `${nameIn(whose, claim)}的${titles.get(claim.couponId)!}${isUsable(claim) ? '' : claim.usedAt ? '（用掉了）' : '（过期了）'}`, ...ofCustomers(whose),
    rows: () => claimsOf(whose).filter(({ couponId }) => titles.has(couponId)),
    named: text => namedOf(whose)(text).map(({ rows, ...named }) => ({ ...named, rows: claimsOf(whose).filter(({ couponId }) => rows.some(({ id }) => id === couponId)) })),
    traits: [
      {
        said: /快要?(?:过期|到期|作废)/,
        called: `${SOON}天内到期`,
        is: ({ validUntil, usedAt }) => !usedAt && Boolean(validUntil) && within({ name: '', from: dayOf(), to: dayAfter(dayOf(), SOON) })(validUntil!),
      },
      {
        said: /过期|到期|作废/,
        called: '过期',
        during: when => ({ validUntil, usedAt }) => !usedAt && Boolean(validUntil) && (when ? within(when)(validUntil!) : validUntil! < new Date().toISOString()),
      },
      { said: NEVER, called: '没用，还能用', is: isUsable },
      { said: /领(?:了|走|过|出去?)?的?|发出去?的?|发了/, called: '领走', on: ({ claimedAt }) => claimedAt },
      { said: /(?<!新|能)用(?!户)(?:了|掉|过|完)?的?|核销(?=.*券)|(?<=券.*)核销/, called: '用掉', on: ({ usedAt }) => usedAt },
    ],
    parts: [{ said: /哪[张种个]/, of: ({ couponId }) => titles.get(couponId)! }],
    details: ({ validUntil, usedAt }) => usedAt ? '' : validUntil ? `${dayOf(validUntil)}到期` : '一直有效',
  })
}

/** Those that a text names. */
export const couponTitles = (whose: Whose, text: string) => namedIn(text, [...ownCoupons(whose), ...packetsOf(whose)], ({ title }) => title)
