/** The coupons that they hold or held, each as it was when they got it. */
import { couponDiscount, couponOfferText } from '../../../../../src/shared/coupon'
import type { Fen } from '../../../../../src/types/numbers'
import { inYuan } from '../../../../billing/money/amounts'
import { dayAfter, dayOf } from '../../../../core/town-time'
import { claimsOf, couponValue, heldCoupon, isClaimable, scopeText } from '../../../../promotion/coupons/record'
import { savedWith } from '../../../../promotion/coupons/saved'
import { type Claim, claims, type Coupon, coupons as records } from '../../../../promotion/coupons/tables'
import { NUMBER, numberOf } from '../../../../tools/hearing/numbers'
import { source } from '../../../records/answer'
import { money } from '../../../records/measure'
import { namedIn } from '../../../records/named'
import type { Named, Trait } from '../../../records/table'
import { type When, within } from '../../../records/when'
import { costOf } from '../../find/prices'
import { waresAt } from '../../find/wares'
import { waresMeant } from '../../hear/wanted'
import { dateText, type Own, shopName, shopsIn } from '../shops'

/** So many days are soon. */
const SOON = 7

/** Without a claim they don't have it yet. */
interface Held { claim?: Claim; coupon: Coupon }

const isOver = ({ claim }: Held) => Boolean(claim?.validUntil && claim.validUntil <= new Date().toISOString())
const isUsable = (held: Held) => held.claim !== undefined && !held.claim.usedAt && !isOver(held)
const worthOf = (coupon: Coupon) => ({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) })
const on = (when: When | undefined, timeOf: (held: Held) => string | undefined | null) => {
  const isMeant = when ? within(when) : () => true
  return (held: Held) => { const time = timeOf(held); return Boolean(time) && isMeant(time!) }
}

const kind = (said: RegExp, called: string, own: Coupon['kind']): Trait<Held> => ({ said, called, kind: 'kind', isName: true, is: ({ coupon }) => coupon.kind === own })

/** What they would buy with it: a sum that they name, or goods. */
const BILL = new RegExp(`(${NUMBER})[元块](?!钱?的?券)`)
function billIn(asker: Own, { shopId }: Coupon, question: string): Fen {
  const sum = BILL.exec(question.replace(TERMS, ''))?.[1]
  const shop = asker.town.shops.find(({ id }) => id === shopId)
  const wanted = sum || !shop ? [] : waresMeant(waresAt(asker, [shop]), question.replace(/[^ ，]*券/, ' ')).wanted
  return (sum ? numberOf(sum) * 100 : wanted.reduce((all, one) => all + costOf(one).sum, 0)) as Fen
}

const TERMS = new RegExp(`满(${NUMBER})[元块]?减(${NUMBER})`)

/** Whether it holds for what they would buy, or why it doesn't any more. */
const JUDGES = /[\d一二三四五六七八九十百][元块]|拿去|行不行|付多少|用不了|怎么/

export function coupons(asker: Own, question: string) {
  const { store, member } = asker
  const own = store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap((claim): Held[] => {
    const coupon = heldCoupon(store, claim)
    return coupon && coupon.kind !== 5 ? [{ claim, coupon }] : []
  })
  const open = () => store.all(records, { active: true, hidden: false }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon)).map((coupon): Held => ({ coupon }))
  const [, least, off] = TERMS.exec(question) ?? []
  const isOfTerms = ({ coupon: { minSpend, value } }: Held) => minSpend === numberOf(least) * 100 && value === numberOf(off) * 100
  /** By its title or its terms: "满100减20的券" may be one that they could claim. */
  const named = (text: string): Named<Held>[] => least ? [{ rows: [...own, ...open()].filter(isOfTerms).slice(0, 1), called: TERMS.exec(text)?.[0] ?? '', at: Math.max(0, text.search(TERMS)) }].filter(({ rows }) => rows.length) : namedIn(text.replace(/优惠券|代金券|满减券|折扣券/g, '···'), own, ({ coupon }) => coupon.title)
  const people = shopsIn(asker, () => own.map(({ coupon }) => coupon.shopId))
  const isUnclaimed = question.includes('没领的')
  // "鸡汤馆那张券过期没有"
  const isWhether = /过了?期了?(?:吗|没有?)$/.test(question)
  const isOfAll = /用[了掉过]|能[^ ]{0,2}用|领[了过]?|过[了]?期|省|用不了/.test(question) || named(question).length + people(question).length > 0

  /** "不能，要满100元才能用，80元还差20元" */
  const judge = ({ coupon, claim }: Held): string => {
    if (claim?.usedAt) return `不能，${dateText(claim.usedAt)}已经用掉了`
    if (claim && isOver({ claim, coupon })) return `不能，${dateText(claim.validUntil!)}过期了`
    const bill = billIn(asker, coupon, question)
    const yet = claim ? '' : '，这张你还没领'
    if (bill && bill < coupon.minSpend) return `不能，要满${money(coupon.minSpend)}才能用，${money(bill)}还差${money(coupon.minSpend - bill)}${yet}`
    const off = couponDiscount(worthOf(coupon), inYuan(bill))
    return `能${bill && off ? `，${money(bill)}用了券付${Math.round((inYuan(bill) - off) * 100) / 100}元` : ''}${yet}`
  }
  const again = ({ coupon }: Held) => {
    const count = claimsOf(store, coupon, member)
    return count >= coupon.perMember ? `不能，每人限领${coupon.perMember}张，你领过了` : isClaimable(coupon) ? `能领，每人限领${coupon.perMember}张` : '已经领完了'
  }
  const standing = ({ claim }: Held) => !claim ? '' : claim.usedAt ? `${dateText(claim.usedAt)}用掉了` : claim.validUntil ? `${dateText(claim.validUntil)}${claim.validUntil <= new Date().toISOString() ? '过期了，不能再用' : '到期'}` : '一直有效'
  return source<Held>('coupons', {
    called: isUnclaimed ? '能领的券' : isOfAll ? '券' : '能用的券', unit: '张个', said: /[优惠]*券|没领的|找不到|我那|一个人|吃|[\d一二三四五六七八九十百]+[元块]/, rows: () => isUnclaimed ? open().filter(({ coupon }) => !claimsOf(store, coupon, member)) : isOfAll ? own : own.filter(isUsable), named,
    who: ({ coupon }) => coupon.shopId, nameOf: ({ coupon }) => shopName(asker, coupon.shopId), people, call: held => `${held.coupon.title}${isUsable(held) ? '' : isWhether && held.claim?.validUntil ? dateText(held.claim.validUntil) : `（${standing(held) || '还没领'}）`}`,
    traits: [
      kind(/满减/, '满减券', 1), kind(/折扣|打折/, '折扣券', 2), kind(/代金|抵用/, '代金券', 3),
      { said: /(?:要|会|快|快要|将要?|得|赶)[^，过]{0,4}(?:过期|到期|作废|失效)/, called: '要过期', isAhead: true, during: (when = { name: '', from: dayOf(), to: dayAfter(dayOf(), SOON) }) => { const isMeant = on(when, ({ claim }) => claim?.validUntil); return held => isUsable(held) && isMeant(held) } },
      { said: /过了?期(?:了|的)?|作废/, called: isWhether ? '过期了' : '过期', during: when => { const isMeant = on(when, ({ claim }) => claim?.validUntil); return held => !held.claim?.usedAt && isOver(held) && isMeant(held) } },
      { said: /(?<!几号|哪天|时候|没)领(?:了|走|过|到)?的?(?!一张|几)/, called: '领过', during: when => on(when, ({ claim }) => claim?.claimedAt) }, { said: /用(?:了|掉|过|完)(?:的)?/, called: '用过', during: when => on(when, ({ claim }) => claim?.usedAt) },
      ...JUDGES.test(question) ? [] : [{ said: /(?:别的[^，]{0,2})?[还可以]*能[不能]*[^，]{0,3}用的?|可用|有效/, called: '能用', not: '不能用了', isAhead: true, during: when => held => isUsable(held) && !(when && held.claim!.validUntil && dayOf(held.claim!.validUntil) < when.from) } satisfies Trait<Held>],
    ],
    values: [
      { said: /省/, called: '省了', unit: '元块', most: '省得最多', least: '省得最少', of: ({ claim }) => claim ? savedWith(store, claim) : 0 },
      { said: /到期|过期/, called: '', unit: '', most: '最晚到期', least: '最先到期', isEach: true, of: ({ claim }) => claim?.validUntil ? Date.parse(claim.validUntil) : Infinity, tell: (_, held) => held ? standing(held) : '' },
    ],
    facts: [
      { said: /(?:几[号时天]|哪一?天|什么时候)[^，]{0,2}领/, of: ({ claim }) => claim ? `${dateText(claim.claimedAt)}领的` : '还没领' },
      ...JUDGES.test(question) ? [{ said: /(?:拿去|能|可以|还能|怎么)[^，]*用(?:不了)?(?:[吗不没]|行不行)?了?|行不行|用不了|付多少/, of: judge }] : [],
      { said: /再领|重新领|能领|领几/, of: again },
      { said: /到期|过期|几[号时天]|哪一?天|什么时候|为止|期限|多久|找不到/, of: standing }, { said: /[减省便抵]宜?多少|几折|满多少|门槛|最低/, of: ({ coupon }) => couponOfferText(worthOf(coupon)) },
      { said: /哪里能?用|哪家|在哪|什么店/, of: ({ coupon, claim }) => claim?.usedAt ? `在${shopName(asker, claim.usedShopId ?? coupon.shopId)}用掉的` : coupon.shopId ? `在${shopName(asker, coupon.shopId)}用，${scopeText(store, coupon)}` : '哪家店都能用' },
    ],
  })
}
