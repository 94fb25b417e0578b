/** What their own wares come to: "两袋米加一份鸡蛋，收她多少". */
import { couponRecord, openCouponsOf } from '../../promotion/coupons/record'
import { plainly } from '../../tools/hearing/words'
import { districtOf } from '../assistant/asker'
import { productsOf, townOf } from '../assistant/find/town'
import { sumAt, sumInTalk } from '../assistant/tell/sum-in-talk'
import { namedIn } from '../records/named'
import type { Turn } from '../talk/turn'
import type { Whose } from './tables/whose'

const PAYS = /收[他她客]|(?:券|减)[^，]{0,4}收多少|哪个划算|一起|到手|减(?:了|完)|用完?券?.{0,3}多少|(?<!参)加(?!盟|[入班])|搭|[两三四五六七八九十\d][袋瓶份杯个盒桶箱条].*(?:多少|几[块元])/
/** Of what was sold the records tell. */
const SOLD = /[卖收赚花用]了|今天|昨天|[上这本]个?[周月星]|近|每|平均|送|定|合适/

export function sumFor({ store, shop }: Whose, question: string, talk: Turn[]): string | undefined {
  const words = plainly(question)
  if (!PAYS.test(words) || SOLD.test(words)) return undefined
  const whole = townOf(store)
  const town = { ...whole, shops: [shop], products: productsOf(whole, shop.id), services: [] }
  const asker = { store, town, now: new Date(), district: districtOf(shop), offers: openCouponsOf(store, shop.id).map(coupon => couponRecord(store, coupon)) }
  const turns = talk.map(turn => ({ ...turn, shopId: shop.id, product: [turn.question, turn.answer].flatMap(text => namedIn(text, town.products, ({ name }) => name)).at(0)?.rows[0].name }))
  const sum = (sumInTalk(asker, question, turns) ?? sumAt(asker, shop, question))?.text
  return sum && /一共|划算：/.test(sum) ? sum : undefined
}
