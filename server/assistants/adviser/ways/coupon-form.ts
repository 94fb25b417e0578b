/** A coupon as somebody wants it, field by field as its page asks: "满30减5，每人限领一张". */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { termsIn } from '../fixed/terms'
import type { Question } from '../question'

const N = `(${NUMBER})`

/** "八五折" and "85折" are 8.5. */
const rateOf = (said: string) => Number(`${numberOf(said[0])}.${said[1] ? numberOf(said.at(-1)!) : 0}`)

/** The kinds of coupon, and what the page asks of each. */
const kinds: [said: RegExp, fields: (...numbers: string[]) => string][] = [
  [new RegExp(`[满到够]${N}[元块]?(?:钱)?的?[，, ]?(?:就|立|可以)?减${N}`), (least, off) => `选“满减券”，“满减金额”填${numberOf(off)}，“门槛金额”填${numberOf(least)}`],
  [new RegExp(`(?<!几|多少)${N}折`), rate => `选“折扣券”，“折扣”填${rateOf(rate)}`],
  [/满减/, () => '选“满减券”，填减多少、买满多少'],
  [/半价/, () => '选“折扣券”，“折扣”填5'],
  [/[送赠]一?[杯份瓶个碗件]|[买满]\S{1,3}[送赠]|免费|免单|兑换|礼品/, () => '选“礼品券”，写清楚送什么、什么条件能用'],
  [new RegExp(`(?:减|抵|便宜|优惠|少收|超过|最多)${N}[元块]|${N}[元块]钱?(?:以内|的?\\S{0,3}券)`), (...worth) => `选“代金券”，面值填${numberOf(worth.find(Boolean)!)}`],
]
/** They are known by what they show at the counter. */
const SHOWN = /学生|老师|教师|军人|老人|环卫工?人?|医生|护士|司机|外卖小哥|骑手|快递员/

/** All that they have named is filled in; what the app can't check, the counter does. */
export function couponFields(asked: Question): string {
  const { words, goods } = asked
  const { each, weekdays, hours } = termsIn(asked)
  const [kind] = kinds.flatMap(([said, fields]) => { const found = said.exec(words); return found ? fields(...found.slice(1)) : [] })
  return [
    weekdays || hours || SHOWN.test(words) ? '选“礼品券”，名称里写清楚给谁、什么时候用、便宜多少，核销时看一眼' : kind ?? '选满减、折扣、代金或礼品券',
    // "给买过鸡蛋的人" names whom they mean, and no goods for which it is.
    (goods && !/过/.test(words) || /只能?买|指定/.test(words)) && '“使用范围”选“指定商品”，勾上要的那几样',
    each && `“每人限领”填${each}`, '再填数量和有效期',
  ].filter(Boolean).join('，')
}
