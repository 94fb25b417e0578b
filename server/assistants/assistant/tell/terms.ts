/** On what terms a coupon stands open to them: "奶茶红包哪天到期", "推拿舒缓券能做艾灸吗", "有没有无门槛的券". */
import { couponLine, couponTermsText } from '../../../../src/shared/coupon'
import { monthDayText } from '../../../../src/shared/format'
import { scopeText } from '../../../promotion/coupons/record'
import { coupons } from '../../../promotion/coupons/tables'
import { namedIn } from '../../records/named'
import type { Asker } from '../asker'
import type { Answer } from '../reply'
import { lines } from './lines'
import { claims, type Offer, toClaim } from './suggestions'

const COUPON = /券|红包/
const ASKS = /到期|过期|多久|几[号张]|哪天|什么时候|满多少|门槛|能|可以/
const NO_LEAST = /(?:无|没有?|不要|不限)门槛|不用满|不管(?:买|花)多少/

const offersNamed = (text: string, offers: Offer[]) => namedIn(text, offers, ({ title }) => title)
  .filter(({ called, rows }) => rows.length === 1 && COUPON.test(called) && called.length > 2).flatMap(({ rows }) => rows)

export function tellTerms({ store, offers }: Asker, text: string): Answer | undefined {
  if (!COUPON.test(text) || text.includes('我')) return undefined
  const named = ASKS.test(text) ? offersNamed(text, offers) : []
  const meant = NO_LEAST.test(text) ? offers.filter(({ min_amount }) => !min_amount).slice(0, 4) : named
  const termsOf = (offer: Offer) => {
    const { discount_type: kind, min_amount: least, valid_end: end, batch_size: batch, is_redpacket: isPacket, business_name: shop } = offer
    const until = end && monthDayText(end)
    const time = isPacket ? `领了进零钱，不过期${until && `，${until}前能领`}` : until && `现在领，${until}到期`
    return [
      couponLine(offer), shop, !isPacket && scopeText(store, store.find(coupons, offer.id)!), kind === 3 && couponTermsText(least),
      time, batch > 1 && `一次领${batch}张，每次付款用一张`,
    ].filter(Boolean).join('，')
  }
  if (!meant.length) return undefined
  const told = meant.length > 1 ? lines(meant, termsOf).trim() : `${termsOf(meant[0])}。`
  return { text: `${told}\n${toClaim(meant)}`, offers: meant, suggestions: meant.map(claims) }
}
