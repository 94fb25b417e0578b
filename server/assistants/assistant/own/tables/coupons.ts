/** The coupons that they hold or held, each as it was when they got it, and those that they could still claim. */
import { couponOfferText } from '../../../../../src/shared/coupon'
import { dayAfter, dayOf } from '../../../../core/town-time'
import { claimsOf, heldCoupon, isClaimable, scopeText } from '../../../../promotion/coupons/record'
import { savedWith } from '../../../../promotion/coupons/saved'
import { claims, type Coupon, coupons as records } from '../../../../promotion/coupons/tables'
import { numberOf } from '../../../../tools/hearing/numbers'
import { namedIn } from '../../../records/named'
import { source } from '../../../records/source'
import type { Named, Trait } from '../../../records/table'
import { type When, within } from '../../../records/when'
import { type Held, isOver, isUsable, standing, TERMS, whetherUsable, worthOf } from '../coupon-use'
import { dateText, ofShops, type Own, shopName } from '../shops'

/** So many days are soon. */
const SOON = 7
const soon = (): When => ({ name: '', from: dayOf(), to: dayAfter(dayOf(), SOON) })

const on = (when: When | undefined, timeOf: (held: Held) => string | undefined | null) => {
  const isMeant = when ? within(when) : () => true
  return (held: Held) => { const time = timeOf(held); return Boolean(time) && isMeant(time!) }
}

const kind = (said: RegExp, called: string, own: Coupon['kind']): Trait<Held> => ({ said, called, kind: 'kind', isName: true, is: ({ coupon }) => coupon.kind === own })
const kinds = [kind(/满减/, '满减券', 1), kind(/折扣|打折/, '折扣券', 2), kind(/代金|抵用/, '代金券', 3)]

/** Red packets are money, not coupons. */
const PACKET = 5
const claimable = ({ store }: Own): Held[] => store.all(records, { active: true, hidden: false }).filter(coupon => coupon.kind !== PACKET && isClaimable(coupon)).map(coupon => ({ coupon }))

/** By its title or its terms: "满100减20的券" may be one that they could claim. */
function namedBy(asker: Own, text: string, own: Held[]): Named<Held>[] {
  const [terms, least, off] = TERMS.exec(text) ?? []
  if (!terms) return namedIn(text.replace(/优惠券|代金券|满减券|折扣券/g, '···'), own, ({ coupon }) => coupon.title)
  const meant = [...own, ...claimable(asker)].find(({ coupon: { minSpend, value } }) => minSpend === numberOf(least) * 100 && value === numberOf(off) * 100)
  return meant ? [{ rows: [meant], called: terms, at: text.indexOf(terms) }] : []
}

export function coupons(asker: Own, question: string) {
  const { store, member } = asker
  const all = store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap((claim): Held[] => {
    const coupon = heldCoupon(store, claim)
    return coupon && coupon.kind !== PACKET ? [{ claim, coupon }] : []
  })
  const { who, nameOf, people } = ofShops(asker, () => all, ({ coupon }) => coupon.shopId)
  const again = ({ coupon }: Held) => {
    if (claimsOf(store, coupon, member) >= coupon.perMember) return `不能，每人限领${coupon.perMember}张，你领过了`
    return isClaimable(coupon) ? `能领，每人限领${coupon.perMember}张` : '已经领完了'
  }
  const placeOf = ({ coupon, claim }: Held) => {
    if (claim?.usedAt) return `在${shopName(asker, claim.usedShopId ?? coupon.shopId)}用掉的`
    return coupon.shopId ? `在${shopName(asker, coupon.shopId)}用，${scopeText(store, coupon)}` : '哪家店都能用'
  }
  return source<Held>('coupons', {
    who, nameOf, people, called: '券', alone: '能用的券', unit: '张个', said: /[优惠]*券|找不到|我那|一个人|吃|[\d一二三四五六七八九十百]+[元块]/,
    rows: () => all, stands: isUsable, named: text => namedBy(asker, text, all), off: held => isUsable(held) ? undefined : standing(held),
    call: held => `${held.coupon.title}${isUsable(held) ? '' : `（${standing(held)}）`}`,
    traits: [
      ...kinds,
      { said: /(?:要|会|快|快要|将要?|得|赶)[^，过]{0,4}(?:过期|到期|作废|失效)/, called: '要过期', isAhead: true, during: (when = soon()) => { const isThen = on(when, ({ claim }) => claim?.validUntil); return held => isUsable(held) && isThen(held) } },
      { said: /过了?期了?的|过了?期了?(?=几)|作废/, called: '过期', during: when => { const isThen = on(when, ({ claim }) => claim?.validUntil); return held => !held.claim?.usedAt && isOver(held) && isThen(held) } },
      { said: /(?<!几号|哪天|时候|没)领(?:了|走|过|到)?的?(?!一张|几)/, called: '领过', during: when => on(when, ({ claim }) => claim?.claimedAt) },
      { said: /用(?:了|掉|过|完)(?:的)?/, called: '用过', during: when => on(when, ({ claim }) => claim?.usedAt) },
      { said: /能用的|可用|有效|(?<=[有哪][^，]*)能用/, called: '能用', not: '不能用了', isAhead: true, during: when => held => isUsable(held) && !(when && held.claim!.validUntil && dayOf(held.claim!.validUntil) < when.from) },
    ],
    values: [
      {
        said: /到期|过期/, called: '', unit: '', most: '最晚到期', least: '最先到期', isEach: true,
        of: ({ claim }) => claim?.validUntil ? Date.parse(claim.validUntil) : Infinity, tell: (_, held) => held ? standing(held) : '',
      },
      { said: /省/, called: '省了', unit: '元块', most: '省得最多', least: '省得最少', of: ({ claim }) => claim?.usedAt ? savedWith(store, claim) : 0 },
    ],
    facts: [
      { said: /(?:几[号时天]|哪一?天|什么时候)[^，]{0,2}领/, of: ({ claim }) => claim ? `${dateText(claim.claimedAt)}领的` : '还没领' },
      { said: /(?:拿去|能|可以|还能|怎么)[^，]*用(?:不了)?(?:[吗不没]|行不行)?了?|行不行|用不了|付多少/, of: held => whetherUsable(asker, held, question) },
      { said: /再领|重新领|能领|领几/, of: again }, { said: /到期|过期|几[号时天]|哪一?天|什么时候|为止|期限|多久|找不到/, of: standing },
      { said: /[减省便抵]宜?多少|几折|满多少|门槛|最低|(?<!省了?)多少钱/, of: ({ coupon }) => couponOfferText(worthOf(coupon)) }, { said: /哪里能?用|哪家|在哪|什么店/, of: placeOf },
    ],
  })
}

/** "还有哪些券没领的" */
export function unclaimed(asker: Own) {
  const all = claimable(asker).filter(({ coupon }) => !claimsOf(asker.store, coupon, asker.member))
  const { who, nameOf, people } = ofShops(asker, () => all, ({ coupon }) => coupon.shopId)
  return source<Held>('unclaimed', { who, nameOf, people, called: '能领的券', unit: '张个', said: /[优惠]*券|[没能可]领的?/, rows: () => all, call: ({ coupon }) => coupon.title, traits: kinds, facts: [{ said: /[减省]多少|几折/, of: ({ coupon }) => couponOfferText(worthOf(coupon)) }] })
}
