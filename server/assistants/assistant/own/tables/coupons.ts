/** The coupons that they hold or held, each as it was when they got it, and the coupons and red packets that they could still claim. */
import { dayAfter, dayOf } from '../../../../core/town-time'
import { claimsOf, heldCoupon, isClaimable, scopeText } from '../../../../promotion/coupons/record'
import { savedWith } from '../../../../promotion/coupons/saved'
import { claims, type Coupon, coupons as records } from '../../../../promotion/coupons/tables'
import { money } from '../../../records/measure'
import { namedBySums, namedIn } from '../../../records/named'
import type { Named, Table, Trait } from '../../../records/table'
import { type When, within } from '../../../records/when'
import { type Held, isOver, isUsable, standing, whetherUsable } from '../coupon-use'
import { dateText, type Own, shopName, streetOf } from '../shops'
import { ofShops, ownTable } from '../table'

/** So many days are soon. */
const SOON = 7
const soon = (): When => ({ name: '', from: dayOf(), to: dayAfter(dayOf(), SOON) })

const on = (when: When | undefined, timeOf: (held: Held) => string | undefined | null) => {
  const isMeant = when ? within(when) : () => true
  return (held: Held) => { const time = timeOf(held); return Boolean(time) && isMeant(time!) }
}

const kind = (said: RegExp, called: string, own: Coupon['kind']): Trait<Held> => ({ said, called, kind: 'kind', isName: true, is: ({ coupon }) => coupon.kind === own })
/** Red packets are money, not coupons: who claims one has it in their wallet. */
const PACKET = 5

/** Also what they would buy with it: "我一个人吃80块". */
const SAID = /[优惠]*券|找不到|我那|一个人|吃|[\d一二三四五六七八九十百]+[元块]/

/** By its title or its terms: "满100减20的券". */
function namedBy(text: string, all: Held[]): Named<Held>[] {
  const byTerms = namedBySums(text, all, ({ coupon }) => [coupon.minSpend, coupon.value])
  return byTerms.length ? byTerms : namedIn(text.replace(/优惠券|代金券|满减券|折扣券|(?<=我的?)券包/g, '···'), all, ({ coupon }) => coupon.title)
}

/** What is asked of a coupon, whether they have it or could claim it. */
function couponTable(asker: Own, all: Held[]) {
  const { store, member } = asker
  const again = ({ coupon }: Held) => {
    const limit = `每人限领${coupon.perMember}${coupon.kind === PACKET ? '个' : '张'}`
    if (claimsOf(store, coupon, member) >= coupon.perMember) return `不能再领，${limit}，你领过了`
    return isClaimable(store, coupon) ? `还没领过，能领，${limit}` : '已经领完了'
  }
  const whole = (held: Held) => {
    const { coupon, claim } = held
    const shop = claim?.usedAt ? claim.usedShopId ?? coupon.shopId : coupon.shopId
    const where = shop && coupon.kind !== PACKET ? `在${shopName(asker, shop)}（${streetOf(store, shop)}）用，${scopeText(store, coupon)}` : '在App内付款时哪家店都能用'
    return [
      whetherUsable(held), !coupon.minSpend && '没有门槛', !isUsable(held) && again(held), claim && `${dateText(claim.claimedAt)}领的`,
      claim?.usedAt ? `在${shopName(asker, shop)}用掉的，省了${money(savedWith(store, claim))}` : where,
    ].filter(Boolean).join('，')
  }
  return {
    ...ofShops(asker, all, ({ coupon }) => coupon.shopId), unit: '张个', said: SAID, named: text => namedBy(text, all),
    traits: [
      kind(/满减/, '满减券', 1), kind(/折扣|打折/, '折扣券', 2), kind(/(?:代金|抵用)(?!券满)/, '代金券', 3),
      { said: /(?:不[用要]|无)[^，]{0,2}(?:满(?:多少|几[块元])?|门槛)/, called: '不用满多少', is: ({ coupon }) => !coupon.minSpend },
      { said: /(?<=没有?)门槛/, called: '有门槛', not: '没有门槛', is: ({ coupon }) => coupon.minSpend > 0 },
    ],
    whole,
  } satisfies Partial<Table<Held>>
}

export function coupons(asker: Own) {
  const { store, member } = asker
  const all = store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap((claim): Held[] => {
    const coupon = heldCoupon(store, claim)
    return coupon && coupon.kind !== PACKET ? [{ claim, coupon }] : []
  })
  const own = couponTable(asker, all)
  const untilOf = ({ claim }: Held) => claim?.validUntil
  return ownTable<Held>('coupons', {
    ...own, called: '券', alone: '能用的券', never: /红包/,
    stands: isUsable, off: held => isUsable(held) ? undefined : standing(held), call: held => `${held.coupon.title}${isUsable(held) ? '' : `（${standing(held)}）`}`,
    traits: [
      ...own.traits,
      {
        said: /(?:要|会|快|快要|将要?|得|赶)[^，过]{0,4}(?:过期|到期|作废|失效)/, called: '要过期', isAhead: true,
        during: (when = soon()) => { const isThen = on(when, untilOf); return held => isUsable(held) && isThen(held) },
      },
      { said: /过了?期了?的|过期(?=没用)|过了?期了?(?=几)|作废/, called: '过期', during: when => { const isThen = on(when, untilOf); return held => !held.claim?.usedAt && isOver(held) && isThen(held) } },
      { said: /(?<!几号|哪天|时候|没)领(?:了|走|过|到)?的?(?!一张|几|[^，]*能用)/, called: '领过', during: when => on(when, ({ claim }) => claim?.claimedAt) },
      { said: /用(?:了|掉|过|完)(?:的)?|(?<=没有?)用/, called: '用过', during: when => on(when, ({ claim }) => claim?.usedAt) },
      {
        said: /能用的|可用|有效|(?<=[有哪][^，]*)能用/, called: '能用', not: '不能用了', isAhead: true,
        during: when => held => isUsable(held) && !(when && untilOf(held) && dayOf(untilOf(held)!) < when.from),
      },
    ],
    values: [
      {
        said: /到期|过期/, called: '', unit: '', most: '最晚到期', least: '最先到期', isEach: true,
        of: held => Date.parse(untilOf(held) ?? '') || Infinity, tell: (_, held) => held ? standing(held) : '',
      },
      { said: /省/, called: '省了', unit: '元块', most: '省得最多', least: '省得最少', of: ({ claim }) => claim?.usedAt ? savedWith(store, claim) : 0 },
    ],
  })
}

/** "还有哪些券没领的", "奶茶红包哪天截止" */
export function unclaimed(asker: Own) {
  const all = asker.store.all(records, { active: true, plaza: true })
    .filter(coupon => isClaimable(asker.store, coupon) && !claimsOf(asker.store, coupon, asker.member)).map(coupon => ({ coupon }))
  const own = couponTable(asker, all)
  return ownTable<Held>('unclaimed', { ...own, traits: [kind(/红包/, '红包', PACKET), ...own.traits], called: '能领的券', said: new RegExp(`${SAID.source}|红包|[没能可]领的?`), never: /领[了过到](?!.*能用)/, call: ({ coupon }) => coupon.title })
}
