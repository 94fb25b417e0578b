/** The coupon that a resident speaks of, theirs or one that they could claim, and whether it can be used for what they say. */
import { couponDiscount, couponOfferText } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { claimsOf, couponValue, endIfClaimedNow, heldCoupon, isClaimable, scopeText } from '../../../promotion/coupons/record'
import { type Claim, claims, type Coupon, coupons } from '../../../promotion/coupons/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Said } from '../../../tools/hearing/said'
import type { Asked } from './asked'
import { dateWords, yuan } from './rows'
import { type Own, shopCalled } from './shops'

/**
 * Finds the coupon that is meant and words an answer about it. couponsOf joins the member's claims
 * with their coupons; couponNamed picks from those and from coupons still open to claim, and the
 * presence of a claim in its result tells tellCoupon whether the member has it already. tellCoupon
 * tries the questions in a fixed order: claiming again, when it was claimed or used, what stands
 * in the way, a bill, then dates, places and worth. Minimum spends and bills are in fen, so
 * amounts heard in yuan are multiplied by 100 first.
 */
export interface Held { claim: Claim; coupon: Coupon; isOver: boolean }
/** Without a claim they don't have it yet. */
export interface Named { coupon: Coupon; claim?: Claim }

/**
 * The order by validUntil matters to callers: the list of usable coupons tells the resident that
 * the first to expire come first.
 */
export const couponsOf = ({ store, member }: Own): Held[] => store.all(claims, { memberId: member.id }, { order: 'validUntil' }).flatMap(claim => {
  const coupon = heldCoupon(store, claim)
  // Both times are compared as strings, which needs validUntil in the same ISO form as
  // toISOString. A claim that ends at this very moment counts as over.
  return coupon && coupon.kind !== 5 ? [{ claim, coupon, isOver: Boolean(claim.validUntil && claim.validUntil <= new Date().toISOString()) }] : []
})

export const isUsable = ({ claim, isOver }: Held) => !claim.usedAt && !isOver

const TERMS = new RegExp(`满(${NUMBER})[元块]?减(${NUMBER})`)
/**
 * "满100减20" fits a coupon with minSpend 10000 and value 2000; both must be equal, so near terms
 * don't match.
 */
const hasTerms = ({ minSpend, value }: Coupon, [, least, off]: string[]) => minSpend === numberOf(least) * 100 && value === numberOf(off) * 100

/** By its title, its terms or its shop: "鸡汤馆那张券", "剪发券", "满100减20的券". */
export function couponNamed(asker: Own, { said: { about }, shop }: Pick<Asked, 'said' | 'shop'>): Named | undefined {
  const { store } = asker
  const own = couponsOf(asker)
  // The order is the preference, since the searches below take the first match: usable claims,
  // then used or expired ones, then coupons open to claim that the member doesn't hold. The sort
  // is stable, so claims within a group stay in order of expiry.
  const all: Named[] = [...own.toSorted((a, b) => Number(isUsable(b)) - Number(isUsable(a))), ...store.all(coupons, { active: true, hidden: false }).filter(coupon => coupon.kind !== 5 && isClaimable(coupon) && !own.some(held => held.coupon.id === coupon.id)).map(coupon => ({ coupon }))]
  const terms = TERMS.exec(about)
  // Cutting up to "那张" leaves just "券" of "鸡汤馆那张券", so nothing is taken as a title and the shop
  // decides instead.
  const [, called = ''] = /([^ 的张·]{2,6}?)券/.exec(about.replace(/优惠券|代金券/g, '券').replace(/.*[那这]张/, '')) ?? []
  // Comparing only the last two characters lets extra words in front do no harm: "用剪发券" gives
  // "用剪发", of which "剪发" is looked for at the end of the title.
  const byTitle = called ? all.filter(({ coupon }) => coupon.title.replace(/券$/, '').endsWith(called.slice(-2))) : []
  const meant = shop(all.flatMap(({ claim, coupon }) => claim && coupon.shopId ? coupon.shopId : []))
  const there = meant ? all.filter(({ coupon }) => coupon.shopId === meant.shop.id) : []
  // A title beats a shop, and a shop beats the whole list.
  const fitting = [byTitle, there, all].find(({ length }) => length) ?? []
  // Spoken terms overrule a title. The meant shop's coupons are tried first, and if none has these
  // amounts the result is undefined rather than a coupon with others.
  if (terms) return [...there, ...all].find(({ coupon }) => hasTerms(coupon, terms))
  // Falling back to the whole list means that neither title nor shop matched, so no coupon was
  // named.
  return fitting === all ? undefined : fitting[0]
}

/**
 * The lookahead keeps "20元的券" from being read as a bill of 20 yuan, because there the amount
 * describes the coupon.
 */
const BILL = new RegExp(`(${NUMBER})(?:多)?(?:块|元)(?!钱?的?券)`)
const isSum = (coupon: Coupon) => coupon.kind === 1 || coupon.kind === 2 || coupon.kind === 3

export const worthOf = (coupon: Coupon) => ({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) })
export const offerOf = (coupon: Coupon) => couponOfferText(worthOf(coupon))

/** "满100元才能用，80元还差20元" */
function judgeBill(coupon: Coupon, bill: Fen): { isFine: boolean; why: string } {
  if (bill < coupon.minSpend) return { isFine: false, why: `要满${yuan(coupon.minSpend)}才能用，${yuan(bill)}还差${yuan(coupon.minSpend - bill)}` }
  // couponDiscount is given yuan, so the bill is converted first: 12000 fen less a discount of 20
  // leaves 100 to pay.
  const left = inYuan(bill) - couponDiscount(worthOf(coupon), inYuan(bill))
  return { isFine: true, why: isSum(coupon) ? `${yuan(bill)}用了券付${Math.round(left * 100) / 100}元` : '' }
}

/** Why it can't be used any more, or yet. */
function obstacle({ coupon, claim }: Named): string | undefined {
  // Use is checked before expiry, so a coupon that was used and whose date has since passed is
  // told as used. Without a claim, only the start date can stand in the way.
  if (claim?.usedAt) return `你那张${coupon.title}${dateWords(claim.usedAt)}已经用掉了`
  if (claim?.validUntil && claim.validUntil <= new Date().toISOString()) return `你那张${coupon.title}${dateWords(claim.validUntil)}过期了，不能再用`
  return coupon.validFrom && coupon.validFrom > new Date().toISOString() ? `${coupon.title}${dateWords(coupon.validFrom)}才能开始用` : undefined
}

const AGAIN = /能领几|领几次|再领|还能领|能不能领|可以领|领[几一两二]张|多领|重新领/
const UNTIL = /到期|过期|几[号时天]|哪[一]?天|什么时候|为止|期限|有效|还有多久/
const WHERE = /哪里|哪家|在哪|什么店|哪些店/
const WORTH = /[减省便抵]宜?多少|多少钱|付多少|几折|满多少|多少能|打几折/
const YET = '这张你还没领'

/** Its first words answer what is asked of it: whether it holds, how much is left to pay, until when. */
export function tellCoupon(asker: Own, named: Named, { about, wants, days: [day] }: Said, bill?: Fen): string {
  const { store } = asker
  const { coupon, claim } = named
  // A claim has its own end; for a coupon not yet claimed, the end is the one it would get if
  // claimed now.
  const until = claim ? claim.validUntil : endIfClaimedNow(coupon)
  const end = until ? `${dateWords(until)}前用` : '一直有效'
  const shop = coupon.shopId ? shopCalled(store, coupon.shopId) : '哪家店'
  if (AGAIN.test(about)) {
    const count = claimsOf(store, coupon, asker.member)
    const open = isClaimable(coupon)
    // The member's limit is checked before whether the coupon is still open: with perMember 1 and
    // one claim the answer is no, even if others can still claim it.
    return count >= coupon.perMember ? `不能，每人限领${coupon.perMember}张，你已经领过了${claim?.usedAt ? `，${dateWords(claim.usedAt)}用掉的` : ''}。`
      : open ? `能领，每人限领${coupon.perMember}张${count ? `，你领过${count}张` : ''}：${shop}的${coupon.title}，${offerOf(coupon)}。` : `${coupon.title}已经领完了。`
  }
  if (/什么时候领|哪一?天领|几号领/.test(about) && claim) return `${dateWords(claim.claimedAt)}领的：${coupon.title}。${claim.usedAt ? `${dateWords(claim.usedAt)}用掉了。` : ''}`
  if (/用过了?[没吗]|用掉?了[没吗]/.test(about) && claim) return claim.usedAt ? `用过了，${dateWords(claim.usedAt)}用掉的：${coupon.title}。` : `还没用：${coupon.title}，${end}。`
  // Comes after the questions about when it was claimed or used, so that those get their date even
  // for a coupon that no longer holds.
  const trouble = obstacle(named)
  if (trouble) return `${wants.yesNo ? '不能，' : ''}${trouble}${claim?.usedAt ? `，${offerOf(coupon)}` : ''}。${isClaimable(coupon) && claimsOf(store, coupon, asker.member) < coupon.perMember ? '现在还能再领一张。' : ''}`
  // A bill worked out by the caller wins over an amount in the words. The terms are removed first,
  // or "满100元减20元" would itself be read as a bill of 100. No amount gives 0, which skips the
  // branch below.
  const sum = bill ?? (numberOf(BILL.exec(about.replace(TERMS, ''))?.[1] ?? '0') * 100 as Fen)
  const what = `${shop}${coupon.shopId ? scopeText(store, coupon) : '都能用'}，${offerOf(coupon)}`
  const yet = claim ? '' : `，${YET}`
  if (sum) {
    const { isFine, why } = judgeBill(coupon, sum)
    return `${!isFine ? '不能，' : /多少/.test(about) ? '' : '能，'}${why}${isFine ? `。${what}，${end}` : ''}${yet}。`
  }
  // Only the first day of the period is compared, so a coupon that ends midway through it still
  // counts as usable.
  if (day && until && wants.yesNo) return `${day.ahead.from <= until.slice(0, 10) ? '能' : '不能'}，${end}：${what}${yet}。`
  const least = /最低|门槛|满多少/.test(about) ? `，${coupon.minSpend ? `要满${yuan(coupon.minSpend)}` : '没有最低消费'}` : ''
  if (UNTIL.test(about)) return `${until ? dateWords(until) : '没有期限'}${until ? '到期' : ''}${least}：${coupon.title}，${what}${yet}。`
  if (WHERE.test(about)) return `${shop}${coupon.shopId ? '' : '都能用'}：${coupon.title}，${offerOf(coupon)}，${end}${yet}。`
  if (WORTH.test(about)) return `${offerOf(coupon)}：${shop}的${coupon.title}，${end}${yet}。`
  // The minimum spend, if asked for, opens the answer without its comma. Otherwise a yes/no
  // question gets "能" for a coupon they hold and "有" for one they could still claim.
  return `${least ? `${least.slice(1)}：` : wants.yesNo ? claim ? '能，' : '有，' : ''}${coupon.title}在${what}，${end}${yet}。`
}
